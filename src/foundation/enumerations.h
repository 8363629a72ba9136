// The enumerations that the model shares with the file formats, and their spellings there.
#pragma once

#include <optional>

#include "foundation/values.h"

namespace quirebox {

ENUMERATION(ApplyPageType, (Both, Even, Odd));
ENUMERATION(ArcType, (Normal, Pie, Chord));
ENUMERATION(ArrowSize, (Small, Medium, Large));
ENUMERATION(ArrowType, (None, Normal, Arrow, Concave, Diamond, Oval, Open));
ENUMERATION(BookmarkType, (Point, SpanStart, SpanEnd));
ENUMERATION(BorderLineType,
            (None, Solid, Dash, Dot, DashDot, DashDotDot, LongDash, TripleDot, Double, DoubleSlim, ThickBetweenSlim));
ENUMERATION(CurveSegmentType, (Line, Curve));
ENUMERATION(DropCapStyle, (None, DoubleLine, TripleLine, Margin));
ENUMERATION(FieldType, (ClickHere, Author, LastSavedBy, CreatedTime, ModifiedTime, Title));
ENUMERATION(Flip, (None, Horizontal, Vertical, Both));
ENUMERATION(GradientType, (Linear, Radial, Square, Conical));
ENUMERATION(GutterType, (LeftOnly, LeftRight, TopOnly, TopBottom));
ENUMERATION(ImageFillMode, (Tile, Center, Stretch, FitAll));
ENUMERATION(NumberFormatType, (Digit, CircledDigit, RomanCapital, RomanSmall, LatinCapital, LatinSmall, HangulSyllable,
                               HangulJamo, HanjaDigit, CircledHangulSyllable, CircledLatinSmall));
ENUMERATION(PageNumberPosition, (None, TopLeft, TopCenter, TopRight, BottomLeft, BottomCenter, BottomRight, OutsideTop,
                                 OutsideBottom, InsideTop, InsideBottom));
ENUMERATION(PatternType, (Horizontal, Vertical, BackSlash, Slash, Cross, CrossDiagonal));
ENUMERATION(RefContentType, (Page, Number, Contents, UpDownPos, Unknown));  // held as OpenCode<RefContentType>
ENUMERATION(RefType, (Bookmark, Table, Figure, Equation, Footnote, Endnote, Outline, Unknown));  // as OpenCode<RefType>
ENUMERATION(ShowMode, (ShowAll, HideAll, ShowOdd, ShowEven));
ENUMERATION(TextDirection, (Horizontal, Vertical, VerticalAll));
ENUMERATION(UnderlineShape, (Solid, Dash, Dot, DashDot, DashDotDot, LongDash, Circle, DoubleSlim, SlimThick, ThickSlim,
                             ThickSlimThick, Wave));
ENUMERATION(VerticalAlign, (Top, Center, Bottom));

// The three below serve ArcType, ArrowSize, ArrowType, CurveSegmentType, DropCapStyle, FieldType, GradientType,
// NumberFormatType, PatternType, RefContentType, RefType, UnderlineShape and VerticalAlign, and whatever else has a
// list of spellings (foundation/spellings.h).

/// The value with this spelling, or none.
template <class Enum>
std::optional<Enum> find_spelling(std::string_view text);

/// The value with this spelling. Throws FoundationError when there is none.
template <class Enum>
Enum parse_spelling(std::string_view text);

/// The spelling in HWPX packages.
template <class Enum>
std::string_view wire_name(Enum value);

/// The same for an enumeration that keeps every other text as it is.
template <class Enum>
OpenText<Enum> open_spelling(std::string_view text) {
    if (const auto value = find_spelling<Enum>(text)) return *value;
    return {static_cast<Enum>(describe::names<Enum>.list.size() - 1), std::string(text)};
}
template <class Enum>
std::string_view wire_name(const OpenText<Enum>& value) {
    return value.is_open() ? std::string_view(value.raw) : wire_name(value.value);
}

std::string wire_name(const OpenCode<RefType>& type);
std::string wire_name(const OpenCode<RefContentType>& type);

/// DropCapStyle alone is read from JSON by its spellings. Throws FoundationError.
void parse_json_text(std::string_view text, DropCapStyle& value);

}  // namespace quirebox
