/*
 * Gives the spellings of the enumerations for objects and turns line styles, drawing colours and
 * line ends from one form into another. Each table lists its entries in the order of the
 * enumerators, and an entry can hold several spellings divided by spaces. The general lookups work
 * on these tables; parse_spelling for line styles adds an error on top of find_spelling, and
 * colours lean on parse_hwpx_color.
 */
#include "hwpx/mapping/words/object.h"

#include "core/error.h"
#include "foundation/spellings.h"
#include "hwpx/mapping/words/style.h"

namespace quirebox {

// Nobody shows errors with lists of most of these spellings, hence the empty texts.
// clang-format off
template <> constexpr Spellings spellings<BarShape>{"", {"box", "cylinder", "cone", "pyramid"}};
template <> constexpr Spellings spellings<CaptionSide>{"", {"LEFT", "RIGHT", "TOP", "BOTTOM"}};
template <> constexpr Spellings spellings<ChartGrouping>{"", {"clustered", "stacked", "percentStacked", "standard"}};
template <> constexpr Spellings spellings<DutmalAlign>{"", {"CENTER", "LEFT", "RIGHT"}};
template <> constexpr Spellings spellings<DutmalPosition>{"", {"TOP", "BOTTOM", "RIGHT", "LEFT"}};
template <> constexpr Spellings spellings<InlinePageKind>{"", {"PAGE", "TOTAL_PAGE"}};
template <> constexpr Spellings spellings<LegendPosition>{"", {"r", "b", "t", "l"}};
// The text is not empty here, as parse_spelling below puts it into its error message.
template <> constexpr Spellings spellings<LineStyle>{
    "SOLID, DASH, DOT, DASH_DOT, DASH_DOT_DOT, NONE",
    {"SOLID Solid solid", "DASH Dash dash", "DOT Dot dot", "DASH_DOT DashDot dash_dot",
     "DASH_DOT_DOT DashDotDot dash_dot_dot", "NONE None none"}};
template <> constexpr Spellings spellings<LineWrap>{"", {"BREAK", "SQUEEZE", "KEEP"}};
template <> constexpr Spellings spellings<NewNumberKind>{
    "", {"PAGE", "FOOTNOTE", "ENDNOTE", "PICTURE", "TABLE", "EQUATION"}};
template <> constexpr Spellings spellings<OfPieType>{"", {"pie", "bar"}};
template <> constexpr Spellings spellings<PathFieldCommand>{"", {"$F", "$P", "$P$F"}};
template <> constexpr Spellings spellings<RadarStyle>{"", {"standard", "marker", "filled"}};
template <> constexpr Spellings spellings<ScatterStyle>{"", {"", "lineMarker", "smoothMarker", "line", "smooth"}};
template <> constexpr Spellings spellings<TablePageBreak>{"", {"CELL", "TABLE", "NONE"}};
template <> constexpr Spellings spellings<TableVerticalAlign>{"", {"TOP", "CENTER", "BOTTOM"}};
// clang-format on

SPELLED(BarShape);
SPELLED(CaptionSide);
SPELLED(ChartGrouping);
SPELLED(DutmalAlign);
SPELLED(DutmalPosition);
SPELLED(InlinePageKind);
SPELLED(LegendPosition);
SPELLED(LineStyle);
SPELLED(LineWrap);
SPELLED(NewNumberKind);
SPELLED(OfPieType);
SPELLED(PathFieldCommand);
SPELLED(RadarStyle);
SPELLED(ScatterStyle);
SPELLED(TablePageBreak);
SPELLED(TableVerticalAlign);

template <>
LineStyle parse_spelling<LineStyle>(std::string_view text) {
    if (const auto style = find_spelling<LineStyle>(text)) return *style;
    throw CoreError(CoreError::InvalidStructure,
                    {"LineStyle", "unknown line style '" + std::string(text) +
                                      "', valid: " + std::string(spellings<LineStyle>.valid)});
}

// Only the exact word "none" means no_color. "None" or " none" goes on to parse_hwpx_color, which
// finds no six hex digits and gives an empty result.
std::optional<Color> read_color(std::string_view text) { return text == "none" ? no_color : parse_hwpx_color(text); }
std::string write_color(Color color) { return color == no_color ? "none" : color.fmt_hex(); }

std::string replace_line_ends(std::string_view text, std::string_view line_end) {
    std::string result;
    while (!text.empty()) {
        std::size_t size = 0;
        // The first match counts, so "\r\n" has to stand before "\r", or one line end would become
        // two. "a\r\nb" with "\n" as `line_end` gives "a\nb".
        for (const std::string_view known :
             {visible_line_end, std::string_view("\r\n"), std::string_view("\r"), std::string_view("\n")})
            if (size == 0 && text.starts_with(known)) size = known.size();
        // What is added is not searched again, so `line_end` may itself be one of the known line
        // ends.
        if (size != 0) result += line_end;
        else result += text[0];
        // Without a match one byte is taken off, so that the loop comes to an end.
        text.remove_prefix(std::max<std::size_t>(size, 1));
    }
    return result;
}

}  // namespace quirebox
