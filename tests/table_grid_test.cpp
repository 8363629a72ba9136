// Cells on the grid of their table.
#include "core/table_grid.h"

#include <gtest/gtest.h>

#include <map>
#include <random>
#include <sstream>

namespace quirebox {
namespace {

/// "2x1 1x1 | 1x1": rows of cells with their row and column spans.
Table make_table(const std::string& text) {
    Table table;
    // The first row exists before any word is read, so an empty text makes one row and a single
    // bar makes two.
    table.rows.emplace_back();
    std::istringstream words(text);
    for (std::string word; words >> word;) {
        if (word == "|") {
            table.rows.emplace_back();
            continue;
        }
        TableCell& cell = table.rows.back().cells.emplace_back();
        // `stoi` stops at the x, so "2x1" gives 2 here, and the rest after the x gives 1 for the
        // columns.
        cell.row_span = static_cast<std::uint16_t>(std::stoi(word));
        cell.col_span = static_cast<std::uint16_t>(std::stoi(word.substr(word.find('x') + 1)));
    }
    return table;
}

/// "0,0 0,1 of 2 columns", or the error.
std::string placed(const Table& table) {
    try {
        const TableGrid grid = build_table_grid(table);
        std::string text;
        for (const GridAnchor& cell : grid.anchors)
            text += std::to_string(cell.row) + "," + std::to_string(cell.col) + " ";
        return text + "of " + std::to_string(grid.cols);
    } catch (const TableGridError& error) {
        return error.what();
    }
}

/// The same by painting cell after cell, position by position.
std::string painted(const Table& table) {
    using Position = std::pair<std::size_t, std::size_t>;
    const auto at = [](Position place) {
        return "(" + std::to_string(place.first) + ", " + std::to_string(place.second) + ")";
    };
    // Only the presence of a key counts. This slow way shares no code with the grid under test, so
    // the two can check each other, down to the wording of errors.
    std::map<Position, std::size_t> canvas;
    std::string text;
    std::size_t cols = 0;
    for (std::size_t row = 0; row < table.rows.size(); ++row) {
        std::size_t col = 0;
        for (const TableCell& cell : table.rows[row].cells) {
            while (canvas.count({row, col})) ++col;
            // A span of 0 counts as 1.
            const std::size_t row_span = std::max<std::size_t>(cell.row_span, 1);
            const std::size_t col_span = std::max<std::size_t>(cell.col_span, 1);
            // This comes before painting, so a cell that is too tall is reported as such even if
            // it also overlaps. The row named is the first one past the end.
            if (row + row_span > table.rows.size())
                return "cell row span extends past the last table row at " + at({table.rows.size(), col});
            // Going row by row makes the topmost, then leftmost clash the one that is reported.
            for (std::size_t r = row; r < row + row_span; ++r)
                for (std::size_t c = col; c < col + col_span; ++c)
                    if (!canvas.try_emplace({r, c}).second)
                        return "cell spans overlap at logical position " + at({r, c});
            text += std::to_string(row) + "," + std::to_string(col) + " ";
            // The column moves past the cell within this expression, so `cols` is compared with
            // the cell's right edge.
            cols = std::max(cols, col += col_span);
        }
    }
    // Holes are looked for only when all cells are painted, because a later cell may still fill
    // one. Overlaps and excessive spans are therefore reported first.
    for (std::size_t row = 0; row < table.rows.size(); ++row)
        for (std::size_t col = 0; col < cols; ++col)
            if (!canvas.count({row, col})) return "no cell covers logical position " + at({row, col});
    return text + "of " + std::to_string(cols);
}

}  // namespace

TEST(TableGrid, PlacesCellsOrSaysWhyNot) {
    // In the fifth case the third column is taken from above and one cell fills column 0, which
    // leaves (1, 1) empty. In the sixth, the wide cell starts at (1, 0) and runs into the tall one
    // at (1, 1). In the last, 65535 times 65535 is 4294836225, and the size is refused before the
    // row span is.
    static constexpr std::pair<const char*, const char*> cases[] = {
        {"2x1 1x1 | 1x1", "0,0 0,1 1,1 of 2"},
        {"2x1 2x1 |", "0,0 0,1 of 2"},
        {"0x0", "0,0 of 1"},
        {" | ", "of 0"},
        {"1x1 1x1 2x1 | 1x1", "no cell covers logical position (1, 1)"},
        {"1x1 2x1 | 1x2", "cell spans overlap at logical position (1, 1)"},
        {"1x1 | 1x1 | 2x1", "cell row span extends past the last table row at (3, 0)"},
        {"65535x65535", "table grid 1x4294836225 exceeds the 1048576-position limit"},
    };
    for (const auto& [cells, expected] : cases) EXPECT_EQ(placed(make_table(cells)), expected) << cells;
    EXPECT_EQ(placed(Table{}), "of 0");
}

TEST(TableGrid, AgreesWithPaintingAndWithTheUncheckedPlacement) {
    // The fixed seed gives the same tables in each run, so a failure can be repeated.
    std::mt19937 random(1);
    const auto below = [&](unsigned end) { return random() % end; };
    int sound = 0;
    for (int i = 0; i < 20000; ++i) {
        Table table;
        // One to four rows of up to three cells, with spans from 0 to 2: small enough that
        // overlaps, holes and sound tables all turn up.
        table.rows.resize(1 + below(4));
        for (TableRow& row : table.rows) {
            row.cells.resize(below(4));
            for (TableCell& cell : row.cells) {
                cell.row_span = static_cast<std::uint16_t>(below(3));
                cell.col_span = static_cast<std::uint16_t>(below(3));
            }
        }
        const std::string result = placed(table);
        ASSERT_EQ(result, painted(table));

        // This placement refuses nothing, so it is checked on broken tables as well: its anchors
        // must rise strictly by row, then column.
        const TableGrid addresses = compute_cell_addresses(table);
        for (std::size_t a = 1; a < addresses.anchors.size(); ++a) {
            const auto &last = addresses.anchors[a - 1], &next = addresses.anchors[a];
            ASSERT_LT(std::pair(last.row, last.col), std::pair(next.row, next.col));
        }
        // Errors about positions contain a bracket, and results contain "of" without one. Only
        // sound tables go on from here.
        if (result.find("of") == result.npos || result.find('(') != result.npos) continue;
        ++sound;
        const TableGrid grid = build_table_grid(table);
        ASSERT_EQ(addresses.anchors, grid.anchors);
        ASSERT_EQ(addresses.cols, grid.cols);
        // Each position under a cell must lead to that very anchor in the grid, not to an equal
        // copy, since addresses are compared.
        for (const GridAnchor& cell : grid.anchors)
            for (std::uint32_t row = 0; row < cell.row_span; ++row)
                for (std::uint32_t col = 0; col < cell.col_span; ++col)
                    ASSERT_EQ(grid.anchor_at(cell.row + row, cell.col + col), &cell);
        ASSERT_EQ(grid.anchor_at(0, grid.cols), nullptr);
        ASSERT_EQ(grid.anchor_at(grid.rows, 0), nullptr);
    }
    // Without this the loop could skip nearly all tables and still pass.
    EXPECT_GT(sound, 500);
}

TEST(TableGrid, HoldsAMillionPositionsAndNoMore) {
    // 1024 times 1024 is 1048576, exactly the limit.
    Table table{.rows = std::vector(1024, TableRow{.cells = std::vector<TableCell>(1024)})};
    EXPECT_EQ(build_table_grid(table).cols, 1024U);
    // One cell more makes 1048577. The message then gives the area of all cells together where the
    // columns would stand.
    table.rows[7].cells.emplace_back();
    EXPECT_EQ(placed(table), "table grid 1024x1048577 exceeds the 1048576-position limit");

    // Few cells, but one row is so long that the grid would be too large.
    table.rows.assign(1024, TableRow{.cells = std::vector<TableCell>(1)});
    // The cells now number only 1025 + 1023 = 2048, but 1024 rows of 1025 columns make 1049600
    // positions.
    table.rows[0].cells.resize(1025);
    EXPECT_EQ(placed(table), "table grid 1024x1025 exceeds the 1048576-position limit");
}

}  // namespace quirebox
