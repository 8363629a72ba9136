#include "hwpx/mapping/table.h"

#include <algorithm>

#include "hwpx/error.h"

namespace quirebox {

void check_header_rows(const std::vector<TableRow>& rows) {
    const auto body = std::ranges::find(rows, false, &TableRow::is_header);
    const auto late = std::find_if(body, rows.end(), [](const TableRow& row) { return row.is_header; });
    if (late != rows.end())
        throw invalid_structure("non-leading table header row at index {}; header rows must form a leading block",
                                {std::to_string(late - rows.begin())});
}

}  // namespace quirebox
