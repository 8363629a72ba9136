#include "core/table_grid.h"

#include <algorithm>
#include <iterator>
#include <string>
#include <string_view>

#include "foundation/message.h"

namespace quirebox {
namespace {

using Ranges = std::vector<CoveredRange>;

constexpr std::string_view messages[] = {
    "table grid {}x{} exceeds the {}-position limit",
    "cell spans overlap at logical position ({}, {})",
    "cell row span extends past the last table row at ({}, {})",
    "no cell covers logical position ({}, {})",
};
static_assert(std::size(messages) == TableGridError::Uncovered + 1);

std::uint16_t effective(std::uint16_t span) { return std::max<std::uint16_t>(span, 1); }

/// What the cells above cover in this row.
Ranges ranges_from_above(const TableGrid& grid, std::size_t row) {
    Ranges result;
    if (row == 0) return result;
    std::ranges::copy_if(grid.rows[row - 1], std::back_inserter(result), [&](const CoveredRange& range) {
        const GridAnchor& anchor = grid.anchors[range.anchor];
        return anchor.row + anchor.row_span > row;
    });
    return result;
}

/// `next_start` is where the next cell from above begins in the row.
void check_cell(const GridAnchor& cell, std::uint64_t row_count, std::uint32_t next_start) {
    const std::uint32_t end = cell.col + cell.col_span;
    if (cell.row + cell.row_span > row_count) throw TableGridError(TableGridError::RowSpanPastEnd, row_count, cell.col);
    if (row_count * end > grid_position_limit) throw TableGridError(TableGridError::TooLarge, row_count, end);
    if (next_start < end) throw TableGridError(TableGridError::SpanOverlap, cell.row, next_start);
}

void check_coverage(const TableGrid& grid) {
    for (std::size_t row = 0; row < grid.rows.size(); ++row) {
        std::uint32_t covered = 0;
        for (const CoveredRange& range : grid.rows[row]) {
            if (range.start_col != covered) break;
            covered = range.end_col;
        }
        if (covered != grid.cols) throw TableGridError(TableGridError::Uncovered, row, covered);
    }
}

/// Each cell takes the first free column of its row.
TableGrid place_cells(const Table& table, bool checked) {
    TableGrid grid;
    grid.rows.resize(table.rows.size());
    for (std::uint32_t row = 0; row < table.rows.size(); ++row) {
        const Ranges above = ranges_from_above(grid, row);
        Ranges& ranges = grid.rows[row];
        auto next = above.begin();
        std::uint32_t col = 0;
        const auto& cells = table.rows[row].cells;
        for (std::size_t i = 0; i < cells.size(); ++i) {
            for (; next != above.end() && next->start_col <= col; ++next) {
                col = std::max(col, next->end_col);
                ranges.push_back(*next);
            }
            const GridAnchor cell{row, col, i, effective(cells[i].row_span), effective(cells[i].col_span)};
            if (checked) check_cell(cell, table.rows.size(), next == above.end() ? UINT32_MAX : next->start_col);
            col += cell.col_span;
            ranges.push_back({grid.anchors.size(), cell.col, col});
            grid.anchors.push_back(cell);
        }
        ranges.insert(ranges.end(), next, above.end());
        grid.cols = std::max(grid.cols, col);
    }
    return grid;
}

}  // namespace

TableGridError::TableGridError(Kind kind, std::uint64_t first, std::uint64_t second)
    : runtime_error(fill_message(messages[kind], std::vector{std::to_string(first), std::to_string(second),
                                                             std::to_string(grid_position_limit)})),
      kind(kind) {}

const GridAnchor* TableGrid::anchor_at(std::uint32_t row, std::uint32_t col) const {
    if (row >= rows.size()) return nullptr;
    const auto range = std::ranges::upper_bound(rows[row], col, {}, &CoveredRange::end_col);
    return range != rows[row].end() && range->start_col <= col ? &anchors[range->anchor] : nullptr;
}

std::uint64_t table_grid_area(const Table& table) {
    std::uint64_t area = 0;
    for (const TableRow& row : table.rows)
        for (const TableCell& cell : row.cells)
            area += std::uint64_t{effective(cell.row_span)} * effective(cell.col_span);
    return area;
}

TableGrid build_table_grid(const Table& table) {
    if (const auto area = table_grid_area(table); area > grid_position_limit)
        throw TableGridError(TableGridError::TooLarge, table.rows.size(), area);
    TableGrid grid = place_cells(table, true);
    check_coverage(grid);
    return grid;
}

TableGrid compute_cell_addresses(const Table& table) { return place_cells(table, false); }

}  // namespace quirebox
