#include "hwpx/mapping/table.h"

#include <algorithm>

namespace quirebox {

void mark_header_rows(std::vector<TableRow>& rows) {
    auto body = std::ranges::find_if_not(
        rows, [](const TableRow& row) { return std::ranges::all_of(row.cells, &TableCell::is_header); });
    // A row that cells from above fill whole has none to mark. It is what the row below it is.
    while (body != rows.begin() && std::prev(body)->cells.empty()) --body;
    for (auto row = rows.begin(); row != rows.end(); ++row) row->is_header = row < body;
}

}  // namespace quirebox
