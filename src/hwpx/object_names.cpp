/*
 * Ties the enumerations of drawn objects, charts, captions and tables to their words in XML, and
 * turns colours into attribute text and back. Each list is a specialisation of the spellings
 * template, and the SPELLED lines below name the same types once more, so a new enumeration needs
 * both. No enumerator stands beside its word, so the order of a list is all that links the two: a
 * word moved or inserted in the middle shifts the meaning of those behind it.
 */
#include "hwpx/object_names.h"

#include "foundation/spellings.h"
#include "hwpx/style_names.h"

namespace quirebox {

// Nobody shows errors with lists of these spellings, hence the empty texts.
// clang-format off
template <> constexpr Spellings spellings<BarShape>{"", {"box", "cylinder", "cone", "pyramid"}};
template <> constexpr Spellings spellings<CaptionSide>{"", {"LEFT", "RIGHT", "TOP", "BOTTOM"}};
template <> constexpr Spellings spellings<ChartGrouping>{"", {"clustered", "stacked", "percentStacked", "standard"}};
template <> constexpr Spellings spellings<ImageFormat>{"", {"png", "jpg jpeg", "gif", "bmp", "wmf", "emf"}};
// LegendPosition::None has no word here. The chart reader sets it itself when a chart has no
// legend element.
template <> constexpr Spellings spellings<LegendPosition>{"", {"r", "b", "t", "l"}};
template <> constexpr Spellings spellings<LineStyle>{
    "", {"SOLID Solid solid", "DASH Dash dash", "DOT Dot dot", "DASH_DOT DashDot dash_dot",
         "DASH_DOT_DOT DashDotDot dash_dot_dot", "NONE None none"}};
template <> constexpr Spellings spellings<ObjectHorzAlign>{"", {"LEFT", "CENTER", "RIGHT", "INSIDE", "OUTSIDE"}};
template <> constexpr Spellings spellings<ObjectRelativeTo>{"", {"PAPER", "PAGE", "PARA", "COLUMN", "CHAR", "LINE"}};
template <> constexpr Spellings spellings<ObjectTextFlow>{"", {"BOTH_SIDES", "LEFT_ONLY", "RIGHT_ONLY", "LARGEST_ONLY"}};
template <> constexpr Spellings spellings<ObjectTextWrap>{
    "", {"TOP_AND_BOTTOM", "SQUARE", "BEHIND_TEXT", "IN_FRONT_OF_TEXT", "TIGHT", "THROUGH"}};
template <> constexpr Spellings spellings<ObjectVertAlign>{"", {"TOP", "CENTER", "BOTTOM", "INSIDE", "OUTSIDE"}};
template <> constexpr Spellings spellings<OfPieType>{"", {"pie", "bar"}};
template <> constexpr Spellings spellings<RadarStyle>{"", {"standard", "marker", "filled"}};
template <> constexpr Spellings spellings<TablePageBreak>{"", {"CELL", "TABLE", "NONE"}};
template <> constexpr Spellings spellings<TableVerticalAlign>{"", {"TOP", "CENTER", "BOTTOM"}};
// clang-format on

SPELLED(BarShape);
SPELLED(CaptionSide);
SPELLED(ChartGrouping);
SPELLED(ImageFormat);
SPELLED(LegendPosition);
SPELLED(LineStyle);
SPELLED(ObjectHorzAlign);
SPELLED(ObjectRelativeTo);
SPELLED(ObjectTextFlow);
SPELLED(ObjectTextWrap);
SPELLED(ObjectVertAlign);
SPELLED(OfPieType);
SPELLED(RadarStyle);
SPELLED(TablePageBreak);
SPELLED(TableVerticalAlign);

// The word "none" is a colour of its own here: the result then holds no_color and is not empty.
// The comparison is exact, so "None" goes on to parse_color.
std::optional<Color> read_color(std::string_view text) { return text == "none" ? no_color : parse_color(text); }
// Tests for no_color first, so that it goes out as the word read_color knows and not as hex
// digits.
std::string write_color(Color color) { return color == no_color ? "none" : color.fmt_hex(); }

}  // namespace quirebox
