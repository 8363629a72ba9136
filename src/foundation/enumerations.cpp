/*
 * Holds the spellings of thirteen enumerations and turns values to and from text. Each list gives
 * one text of names and then a row per value, save for Unknown, with its spellings parted by
 * spaces. A row does not name its value, so its position ties it to the order in the header: a
 * value inserted there needs its row at the same place. The functions at the end deal with codes
 * that no value covers, and with JSON.
 */
#include "foundation/enumerations.h"

#include "foundation/spellings.h"

namespace quirebox {

template <>
constexpr Spellings spellings<ArcType>{"NORMAL, PIE, CHORD",
                                       {"NORMAL Normal normal", "PIE Pie pie", "CHORD Chord chord"}};

// Of the nine sizes of arrow heads in packages, the model knows three.
template <>
constexpr Spellings spellings<ArrowSize>{
    "SMALL_SMALL, MEDIUM_MEDIUM, LARGE_LARGE",
    {"SMALL_SMALL Small small", "MEDIUM_MEDIUM Medium medium", "LARGE_LARGE Large large"}};

// In packages NORMAL is a line end without a head. Whether a head is filled is held beside its type.
template <>
constexpr Spellings spellings<ArrowType>{
    "NORMAL, ARROW, SPEAR, CONCAVE_ARROW, FILLED_DIAMOND, EMPTY_DIAMOND, FILLED_CIRCLE, EMPTY_CIRCLE, FILLED_BOX, "
    "EMPTY_BOX",
    {"NORMAL", "ARROW", "SPEAR", "CONCAVE_ARROW", "EMPTY_DIAMOND FILLED_DIAMOND", "EMPTY_CIRCLE FILLED_CIRCLE",
     "EMPTY_BOX FILLED_BOX"}};

template <>
constexpr Spellings spellings<CurveSegmentType>{"LINE, CURVE", {"LINE Line line", "CURVE Curve curve"}};

// None is also listed in lower case; the other three have only the two spellings given, so
// "doubleline" is not among them.
template <>
constexpr Spellings spellings<DropCapStyle>{
    "None, DoubleLine, TripleLine, Margin",
    {"None NONE none", "DoubleLine DOUBLE_LINE", "TripleLine TRIPLE_LINE", "Margin MARGIN"}};

// Several names share a value: DATE and MODIFIED_TIME both stand for ModifiedTime, and USER_INFO
// stands for LastSavedBy. The value does not tell which of them was read.
template <>
constexpr Spellings spellings<FieldType>{
    "CLICK_HERE, AUTHOR, LAST_SAVED_BY, CREATED_TIME, MODIFIED_TIME, TITLE",
    {"CLICK_HERE click_here ClickHere", "AUTHOR Author author DOC_SUMMARY doc_summary DocSummary",
     "LAST_SAVED_BY last_saved_by LastSavedBy USER_INFO user_info UserInfo",
     "CREATED_TIME created_time CreatedTime TIME Time time", "MODIFIED_TIME modified_time ModifiedTime DATE Date date",
     "TITLE Title title"}};

template <>
constexpr Spellings spellings<GradientType>{
    "LINEAR, RADIAL, SQUARE, CONICAL",
    {"LINEAR Linear linear", "RADIAL Radial radial", "SQUARE Square square", "CONICAL Conical conical"}};

// The lower-case forms have no underscore, so "circleddigit" is listed and "circled_digit" is not.
template <>
constexpr Spellings spellings<NumberFormatType>{
    "Digit, CircledDigit, RomanCapital, RomanSmall, LatinCapital, LatinSmall, HangulSyllable, HangulJamo, HanjaDigit, "
    "CircledHangulSyllable, CircledLatinSmall",
    {"DIGIT Digit digit", "CIRCLED_DIGIT CircledDigit circleddigit", "ROMAN_CAPITAL RomanCapital romancapital",
     "ROMAN_SMALL RomanSmall romansmall", "LATIN_CAPITAL LatinCapital latincapital",
     "LATIN_SMALL LatinSmall latinsmall", "HANGUL_SYLLABLE HangulSyllable hangulsyllable",
     "HANGUL_JAMO HangulJamo hanguljamo", "HANJA_DIGIT HanjaDigit hanjadigit",
     "CIRCLED_HANGUL_SYLLABLE CircledHangulSyllable circledhangulsyllable",
     "CIRCLED_LATIN_SMALL CircledLatinSmall circledlatinsmall"}};

// The two diagonals have each other's name in packages.
template <>
constexpr Spellings spellings<PatternType>{"HORIZONTAL, VERTICAL, BACK_SLASH, SLASH, CROSS, CROSS_DIAGONAL",
                                           {"HORIZONTAL horizontal", "VERTICAL vertical", "SLASH slash",
                                            "BACK_SLASH backslash", "CROSS cross", "CROSS_DIAGONAL crossdiagonal"}};

// Four rows for five values: Unknown has none, and as it stands last in the enumeration, the
// others keep their positions.
template <>
constexpr Spellings spellings<RefContentType>{
    "OBJECT_TYPE_PAGE, OBJECT_TYPE_NUMBER, OBJECT_TYPE_CONTENTS, OBJECT_TYPE_UPDOWNPOS",
    {"OBJECT_TYPE_PAGE Page page", "OBJECT_TYPE_NUMBER Number number", "OBJECT_TYPE_CONTENTS Contents contents",
     "OBJECT_TYPE_UPDOWNPOS UpDownPos updownpos"}};

// Unknown, the eighth value, has no row here either.
template <>
constexpr Spellings spellings<RefType>{
    "TARGET_BOOKMARK, TARGET_TABLE, TARGET_FIGURE, TARGET_EQUATION, TARGET_FOOTNOTE, TARGET_ENDNOTE, TARGET_OUTLINE",
    {"TARGET_BOOKMARK Bookmark bookmark", "TARGET_TABLE Table table", "TARGET_FIGURE Figure figure",
     "TARGET_EQUATION Equation equation", "TARGET_FOOTNOTE Footnote footnote", "TARGET_ENDNOTE Endnote endnote",
     "TARGET_OUTLINE Outline outline"}};

// Unlike the number formats, the lower-case forms keep their underscores: "dash_dot", not
// "dashdot".
template <>
constexpr Spellings spellings<UnderlineShape>{
    "SOLID, DASH, DOT, DASH_DOT, DASH_DOT_DOT, LONG_DASH, CIRCLE, DOUBLE_SLIM, SLIM_THICK, THICK_SLIM, "
    "THICK_SLIM_THICK, WAVE",
    {"SOLID solid Solid", "DASH dash Dash", "DOT dot Dot", "DASH_DOT dash_dot DashDot",
     "DASH_DOT_DOT dash_dot_dot DashDotDot", "LONG_DASH long_dash LongDash", "CIRCLE circle Circle",
     "DOUBLE_SLIM double_slim DoubleSlim", "SLIM_THICK slim_thick SlimThick", "THICK_SLIM thick_slim ThickSlim",
     "THICK_SLIM_THICK thick_slim_thick ThickSlimThick", "WAVE wave Wave"}};

template <>
constexpr Spellings spellings<VerticalAlign>{"TOP, CENTER, BOTTOM",
                                             {"TOP Top top", "CENTER Center center", "BOTTOM Bottom bottom"}};

// These stand below the lists because a specialization has to be declared before its first use.
// Each list above has its line here.
SPELLED(ArcType);
SPELLED(ArrowSize);
SPELLED(ArrowType);
SPELLED(CurveSegmentType);
SPELLED(DropCapStyle);
SPELLED(FieldType);
SPELLED(GradientType);
SPELLED(NumberFormatType);
SPELLED(PatternType);
SPELLED(RefContentType);
SPELLED(RefType);
SPELLED(UnderlineShape);
SPELLED(VerticalAlign);

// An open code keeps its number in the text: a raw 42 gives "TARGET_UNKNOWN(42)". It is caught
// before the lookup, as Unknown has no spelling to find. The list above has no such text.
std::string wire_name(const OpenCode<RefType>& type) {
    return type.is_open() ? "TARGET_UNKNOWN(" + std::to_string(type.raw) + ")" : std::string(wire_name(type.value));
}

// Works in the same way: an open raw 9 gives "OBJECT_TYPE_UNKNOWN(9)".
std::string wire_name(const OpenCode<RefContentType>& type) {
    return type.is_open() ? "OBJECT_TYPE_UNKNOWN(" + std::to_string(type.raw) + ")"
                          : std::string(wire_name(type.value));
}

// An unlisted text throws before the assignment, so the value keeps what it had.
void parse_json_text(std::string_view text, DropCapStyle& value) { value = parse_spelling<DropCapStyle>(text); }

}  // namespace quirebox
