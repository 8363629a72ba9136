// The words with which packages name the values of sections: pages, columns, what shows where.
#include "core/section.h"
#include "foundation/spellings.h"

namespace quirebox {

// clang-format off
template <> constexpr Spellings spellings<ApplyPageType>{"", {"BOTH Both both", "EVEN Even even", "ODD Odd odd"}};
template <> constexpr Spellings spellings<PageStartsOn>{"", {"BOTH Both both", "EVEN Even even", "ODD Odd odd"}};
template <> constexpr Spellings spellings<ColumnType>{"", {"NEWSPAPER", "PARALLEL"}};
template <> constexpr Spellings spellings<ColumnLayoutMode>{"", {"LEFT", "RIGHT", "MIRROR"}};
template <> constexpr Spellings spellings<GutterType>{"", {"LEFT_ONLY", "LEFT_RIGHT", "TOP_ONLY", "TOP_BOTTOM"}};
template <> constexpr Spellings spellings<PageNumberPosition>{
    "", {"NONE", "TOP_LEFT", "TOP_CENTER", "TOP_RIGHT", "BOTTOM_LEFT", "BOTTOM_CENTER", "BOTTOM_RIGHT", "OUTSIDE_TOP",
         "OUTSIDE_BOTTOM", "INSIDE_TOP", "INSIDE_BOTTOM"}};
template <> constexpr Spellings spellings<ShowMode>{"", {"SHOW_ALL", "HIDE_ALL", "SHOW_ODD", "SHOW_EVEN"}};
template <> constexpr Spellings spellings<TextDirection>{"", {"HORIZONTAL", "VERTICAL", "VERTICALALL"}};
// A column line cannot be of the three kinds that are written as solid.
template <> constexpr Spellings spellings<BorderLineType>{
    "", {"NONE", "SOLID", "DASH", "DOT", "DASH_DOT", "DASH_DOT_DOT", "LONG_DASH", "SOLID", "SOLID", "DOUBLE_SLIM",
         "SOLID"}};
// clang-format on

SPELLED(ApplyPageType);
SPELLED(PageStartsOn);
SPELLED(ColumnType);
SPELLED(ColumnLayoutMode);
SPELLED(GutterType);
SPELLED(PageNumberPosition);
SPELLED(ShowMode);
SPELLED(TextDirection);
SPELLED(BorderLineType);

}  // namespace quirebox
