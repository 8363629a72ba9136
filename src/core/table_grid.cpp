/*
 * Works out where cells stand on the grid, since a table stores just their order and spans. Rows
 * are filled from top to bottom: each takes over the ranges of cells that reach down from above,
 * puts its own cells into the free columns between them, and leaves a sorted list of ranges for
 * the next row to read. build_table_grid bounds the area first and throws on overlaps, overruns
 * and holes; compute_cell_addresses shares the placing but skips these checks.
 */
#include "core/table_grid.h"

#include <algorithm>
#include <iterator>
#include <string>
#include <string_view>

#include "foundation/message.h"

namespace quirebox {
namespace {

using Ranges = std::vector<CoveredRange>;

// Indexed by TableGridError::Kind, so the order must match the enum; the assertion below compares
// the counts alone. The constructor supplies two numbers and then the limit, which just the first
// text uses.
constexpr std::string_view messages[] = {
    "table grid {}x{} exceeds the {}-position limit",
    "cell spans overlap at logical position ({}, {})",
    "cell row span extends past the last table row at ({}, {})",
    "no cell covers logical position ({}, {})",
};
static_assert(std::size(messages) == TableGridError::Uncovered + 1);

std::uint16_t effective(std::uint16_t span) { return std::max<std::uint16_t>(span, 1); }

/// `next_start` is where the next cell from above begins in the row.
void check_cell(const GridAnchor& cell, std::uint64_t row_count, std::uint32_t next_start) {
    const std::uint32_t end = cell.col + cell.col_span;
    // In a table of 3 rows, a cell in row 2 that spans 2 gives 4 > 3 and is reported at row 3, the
    // first one past the end.
    if (cell.row + cell.row_span > row_count) throw TableGridError(TableGridError::RowSpanPastEnd, row_count, cell.col);
    // The area of the cells does not bound the grid: 1000 rows of which one is 2000 columns wide
    // may hold few cells, yet make 2000000 positions.
    if (row_count * end > grid_position_limit) throw TableGridError(TableGridError::TooLarge, row_count, end);
    // A cell in column 1 that spans 2 ends at 3; if a cell from above begins at column 2, they
    // overlap there.
    if (next_start < end) throw TableGridError(TableGridError::SpanOverlap, cell.row, next_start);
}

/// The first column that no cell covers.
std::uint32_t find_hole(const Ranges& ranges) {
    // Ranges 0-2 and 3-4 give 2. Without a hole the result is the width of the row, which the
    // caller compares with that of the grid, so a short row is found as well.
    std::uint32_t covered = 0;
    for (const CoveredRange& range : ranges) {
        if (range.start_col != covered) break;
        covered = range.end_col;
    }
    return covered;
}

/// The ranges of the cells that reach from above into the row that comes next.
Ranges ranges_from_above(const TableGrid& grid) {
    Ranges above;
    if (grid.ranges.empty()) return above;
    std::ranges::copy_if(grid.ranges.back(), std::back_inserter(above), [&](const CoveredRange& range) {
        const GridAnchor& cell = grid.anchors[range.anchor];
        // The number of finished rows is also the index of the next one. A cell in row 1 that
        // spans 2 reaches row 2, as 1 + 2 > 2.
        return cell.row + cell.row_span > grid.ranges.size();
    });
    return above;
}

/// Each cell takes the first free column of its row.
TableGrid place_cells(const Table& table, bool checked) {
    TableGrid grid{.rows = static_cast<std::uint32_t>(table.rows.size())};
    for (std::uint32_t row = 0; row < grid.rows; ++row) {
        // This has to come before emplace_back, because it reads the last finished row and takes
        // the row number from the size of the list.
        const Ranges above = ranges_from_above(grid);
        Ranges& ranges = grid.ranges.emplace_back();
        ranges.reserve(above.size() + table.rows[row].cells.size());
        auto next = above.begin();
        std::uint32_t col = 0;
        const auto& cells = table.rows[row].cells;
        for (std::size_t i = 0; i < cells.size(); ++i) {
            for (; next != above.end() && next->start_col <= col; ++next) {
                // Unchecked cells may overlap, so a range from above can end left of the current
                // column, which must not move back.
                col = std::max(col, next->end_col);
                ranges.push_back(*next);
            }
            const GridAnchor cell{row, col, i, effective(cells[i].row_span), effective(cells[i].col_span)};
            if (checked) check_cell(cell, grid.rows, next == above.end() ? UINT32_MAX : next->start_col);
            col += cell.col_span;
            ranges.push_back({static_cast<std::uint32_t>(grid.anchors.size()), cell.col, col});
            grid.anchors.push_back(cell);
        }
        // What is left lies to the right of the row's own cells. Its columns were counted in
        // grid.cols in the row where each cell began.
        ranges.insert(ranges.end(), next, above.end());
        grid.cols = std::max(grid.cols, col);
    }
    // Holes can be told only now, when the widest row is known.
    for (std::uint32_t row = 0; checked && row < grid.rows; ++row)
        if (const std::uint32_t hole = find_hole(grid.ranges[row]); hole != grid.cols)
            throw TableGridError(TableGridError::Uncovered, row, hole);
    return grid;
}

}  // namespace

TableGridError::TableGridError(Kind kind, std::uint64_t first, std::uint64_t second)
    : runtime_error(fill_message(messages[kind], std::vector{std::to_string(first), std::to_string(second),
                                                             std::to_string(grid_position_limit)})),
      kind(kind) {}

const GridAnchor* TableGrid::anchor_at(std::uint32_t row, std::uint32_t col) const {
    if (row >= rows) return nullptr;
    // Ends are exclusive: for ranges 0-2 and 2-5, column 2 finds the second. The test of start_col
    // then rules out a hole in front of the range found.
    const auto found = std::ranges::upper_bound(ranges[row], col, {}, &CoveredRange::end_col);
    return found != ranges[row].end() && found->start_col <= col ? &anchors[found->anchor] : nullptr;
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
    return place_cells(table, true);
}

TableGrid compute_cell_addresses(const Table& table) { return place_cells(table, false); }

}  // namespace quirebox
