// Tables as the plain grids of GitHub's Markdown, where a cell is one line of text.
#include <algorithm>

#include "core/table_grid.h"
#include "markdown/limits.h"
#include "markdown/writer/line.h"
#include "markdown/writer/printer.h"

namespace quirebox::md {
namespace {

// A cell that spans both ways counts once.
std::uint64_t count_merged(const Table& table) {
    const auto is_merged = [](const TableCell& cell) { return cell.col_span > 1 || cell.row_span > 1; };
    std::uint64_t count = 0;
    for (const TableRow& row : table.rows) count += std::ranges::count_if(row.cells, is_merged);
    return count;
}

// The one text block may also be a heading or a list item, since a grid can show it in a line. A
// nested table or a remark block in a cell rules the grid out.
bool is_plain_grid(const TableBlock& table) {
    const auto is_one_line = [](const Blocks& cell) {
        return cell.empty() || (cell.size() == 1 && std::holds_alternative<TextBlock>(cell[0]));
    };
    const auto is_narrow = [](const TableRow& row) { return row.cells.size() <= max_columns; };
    return count_merged(*table.table) == 0 && std::ranges::all_of(table.cells, is_one_line) &&
           std::ranges::all_of(table.table->rows, is_narrow);
}

// ---- What a cell holds, in one line

void flatten(const Blocks& blocks, std::string_view& gap, Inlines& line, Printer& printer);

/// Each row is a line of its own.
void flatten(const TableBlock& table, std::string_view& gap, Inlines& line, Printer& printer) {
    if (const std::uint64_t merged = count_merged(*table.table)) printer.flattened.push_back(merged);
    auto content = table.cells.begin();
    for (const TableRow& row : table.table->rows) {
        for (std::size_t i = 0; i < row.cells.size(); ++i) {
            const std::size_t size = line.size();
            flatten(*content++, gap, line, printer);
            // An empty cell leaves the gap as it was, so it adds no second blank. The rows (a, b)
            // and (empty, c) become "a b", a line break and "c".
            if (line.size() > size) gap = " ";
        }
        gap = "\n";
    }
}

/// `gap` goes before the next text.
void flatten(const Blocks& blocks, std::string_view& gap, Inlines& line, Printer& printer) {
    for (const Block& block : blocks) {
        if (const auto* table = std::get_if<TableBlock>(&block)) flatten(*table, gap, line, printer);
        const auto* text = std::get_if<TextBlock>(&block);
        if (!text) continue;
        const bool is_item = text->role && text->role->kind != ListClass::Heading;
        // The gap and the marker form a piece without marks, so that bold or a link in the item
        // does not reach over them. The marker is mere text here, as a cell cannot hold a list.
        line.push_back({Inline::Text, std::string(gap) + (is_item ? item_marker(*text, '.') : "")});
        line.insert(line.end(), text->line.begin(), text->line.end());
        gap = "\n";
    }
}

// ---- Where the cells stand

struct Columns {
    // One entry for each cell, counted through the rows in the same order as TableBlock::cells.
    std::vector<std::size_t> of_cell;
    std::size_t count = 1;
    bool is_filled = true;  ///< each row has all of them
};

/// For spans that would make a few cells claim millions of places.
Columns side_by_side(const Table& table) {
    // Each cell gets its index in its own row and the longest row sets the count. Shorter rows are
    // not filled up, since their true columns are not known here.
    Columns columns{.is_filled = false};
    for (const TableRow& row : table.rows) {
        for (std::size_t i = 0; i < row.cells.size(); ++i) columns.of_cell.push_back(i);
        columns.count = std::max(columns.count, row.cells.size());
    }
    return columns;
}

/// A column in which no cell begins would be empty, and is left out.
Columns place_cells(const TableBlock& table) {
    constexpr std::size_t places_per_cell = 64;
    // Asked before the grid is laid out, so that huge spans do not cost the work of laying them
    // out.
    if (table_grid_area(*table.table) > grid_position_limit) return side_by_side(*table.table);
    const TableGrid grid = compute_cell_addresses(*table.table);
    std::vector<std::uint32_t> begins;
    // Only the columns where cells begin are kept, sorted and without repeats. Cells that begin at
    // 0, 3, 3 and 5 end up in the columns 0, 1, 1 and 2 of three.
    for (const GridAnchor& anchor : grid.anchors) begins.push_back(anchor.col);
    std::ranges::sort(begins);
    begins.erase(std::ranges::unique(begins).begin(), begins.end());
    // Bounds the output by the number of cells: a table of 10 cells may fill at most 640 places,
    // or else its cells are set side by side.
    if (begins.size() * grid.rows > places_per_cell * table.cells.size()) return side_by_side(*table.table);

    Columns columns{.count = std::max<std::size_t>(begins.size(), 1)};
    // Relies on the anchors being in the order of the cells, as print_grid looks columns up by the
    // number of the cell.
    for (const GridAnchor& anchor : grid.anchors)
        columns.of_cell.push_back(std::ranges::lower_bound(begins, anchor.col) - begins.begin());
    return columns;
}

// The bar on the left is already written, by the row or by the cell before; this adds the content
// and the bar on the right.
void print_cell(const Blocks& content, Printer& printer) {
    Inlines line;
    std::string_view gap;
    flatten(content, gap, line, printer);
    if (!line.empty()) printer.out += ' ';
    write_markdown_line(line, Escaper::Place::Cell, 0, printer.out);
    printer.out += " |";
}

void print_grid(const TableBlock& table, Printer& printer) {
    // A grid cannot show spans, so the number of merged cells is noted for the printer.
    if (const std::uint64_t merged = count_merged(*table.table)) printer.flattened.push_back(merged);
    const Columns columns = place_cells(table);
    std::string& out = printer.out;
    std::size_t cell = 0;
    for (const TableRow& row : table.table->rows) {
        const bool is_first = &row == &table.table->rows.front();
        out += is_first ? "|" : "\n|";
        std::size_t column = 0;
        for (const std::size_t end = cell + row.cells.size(); cell < end; ++cell, ++column) {
            // Fills the columns that no cell of this row begins in. Cells in the columns 0 and 2
            // give "| a | | b |".
            for (; column < columns.of_cell[cell]; ++column) out += " |";
            print_cell(table.cells[cell], printer);
        }
        // The first row is filled up in any case: GitHub takes the lines for a table only if the
        // header has as many cells as the row of dashes. Other rows may stay short, but one
        // without cells still gets a place.
        for (const std::size_t least = is_first || columns.is_filled ? columns.count : 1; column < least; ++column)
            out += " |";
        if (!is_first) continue;
        out += "\n|";
        for (column = 0; column < columns.count; ++column) out += " --- |";
    }
}

}  // namespace

// Without HTML even merged or nested tables have to go into a grid, with their content flattened.
void print_table(const TableBlock& table, Printer& printer) {
    if (printer.uses_html && !is_plain_grid(table)) print_html_table(table, printer);
    else print_grid(table, printer);
}

}  // namespace quirebox::md
