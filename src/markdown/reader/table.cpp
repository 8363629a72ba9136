/*
 * Turns rows of cells with spans into a grid without overlaps or holes, and gives its columns
 * their widths. complete_grid has cut_spans place the cells and report what stays uncovered in
 * each row, then fills that with copies. share_width relies on the finished grid and goes down
 * into the tables within cells.
 */
#include "markdown/reader/table.h"

#include <algorithm>

namespace quirebox::md {

namespace {

/// Returns for each row how many of the columns no cell covers.
std::vector<std::size_t> cut_spans(Table& table, Counter& places) {
    const std::size_t rows = table.rows.size();
    std::vector<std::size_t> free_from;      // for each column, the first row that no cell so far covers
    std::vector<std::size_t> covered(rows);  // for each row, the number of its columns that cells cover
    for (std::size_t row = 0; row < rows; ++row) {
        const auto is_taken = [&](std::size_t column) { return column < free_from.size() && free_from[column] > row; };
        std::size_t column = 0;
        for (TableCell& cell : table.rows[row].cells) {
            while (is_taken(column)) ++column;
            cell.row_span = static_cast<std::uint16_t>(std::min<std::size_t>(cell.row_span, rows - row));
            const std::size_t first = column;
            // Stops early at a cell that reaches down from above: if column 2 is taken, a cell
            // that asks for columns 0 to 2 is cut to a span of 2.
            for (; column < first + cell.col_span && !is_taken(column); ++column) {
                if (column == free_from.size()) {
                    places.add(rows);
                    free_from.emplace_back();
                }
                free_from[column] = row + cell.row_span;
            }
            cell.col_span = static_cast<std::uint16_t>(column - first);
            for (std::size_t i = 0; i < cell.row_span; ++i) covered[row + i] += cell.col_span;
        }
    }
    // Waits for the last row, since a later row may add columns that earlier ones lack.
    for (std::size_t& count : covered) count = free_from.size() - count;
    return covered;
}

}  // namespace

std::size_t complete_grid(Table& table, const TableCell& empty, Budget& budget) {
    const std::vector<std::size_t> holes = cut_spans(table, budget.cells);
    Counter cells("cells in one table", 128 * 1024);  // more than a section has room for
    bool is_header = true;
    std::size_t added = 0;
    for (std::size_t i = 0; i < holes.size(); ++i) {
        TableRow& row = table.rows[i];
        budget.copied_bytes.add(holes[i] * cell_bytes);
        // Cells take the first free columns, so what is free in a row lies behind its last cell,
        // and the copies belong at the end.
        row.cells.insert(row.cells.end(), holes[i], empty);
        added += holes[i];
        cells.add(row.cells.size());
        // A row that spans from above cover entirely has no cells, and ends the header.
        is_header = row.is_header = is_header && row.is_header && !row.cells.empty();
    }
    return added;
}

void share_width(Table& table, HwpUnit width) {
    constexpr std::int32_t margins = 1600, narrowest = 200;  // those in a cell and around a table
    std::int64_t columns = 0;
    // No span reaches the first row from above, so its own cells cover all columns.
    for (const TableCell& cell : table.rows[0].cells) columns += cell.col_span;
    // An inner table may be offered less than nothing: a cell of 200 leaves 200 - 1600 = -1400,
    // and the columns then take the narrowest width.
    const std::int64_t column =
        std::max<std::int64_t>(std::min<std::int64_t>(narrowest, HwpUnit::max / columns), width.value / columns);
    table.width = column * columns;
    for (TableRow& row : table.rows) {
        for (TableCell& cell : row.cells) {
            cell.width = column * cell.col_span;
            for (Paragraph& paragraph : cell.paragraphs)
                for (Run& run : paragraph.runs)
                    if (auto* inner = std::get_if<Box<Table>>(&run.content))
                        share_width(**inner, cell.width.value - margins);
        }
    }
}

}  // namespace quirebox::md
