// Where the cells of a table stand on its grid of rows and columns.
#pragma once

#include <cstddef>
#include <cstdint>
#include <stdexcept>
#include <vector>

#include "core/table.h"

namespace quirebox {

/// More positions than this are refused, so that a few bytes of spans cannot claim gigabytes.
inline constexpr std::uint64_t grid_position_limit = 1024 * 1024;

class TableGridError : public std::runtime_error {
public:
    enum Kind : std::uint8_t { TooLarge, SpanOverlap, RowSpanPastEnd, Uncovered };

    /// The numbers are the size for TooLarge, else the row and column of the position.
    TableGridError(Kind kind, std::uint64_t first, std::uint64_t second);

    Kind kind;
};

/// One cell and its top-left position.
struct GridAnchor {
    std::uint32_t row;  ///< also the index of its row in the table
    std::uint32_t col;
    std::size_t cell_index;  ///< in its row
    std::uint16_t row_span;  ///< at least 1
    std::uint16_t col_span;  ///< at least 1
    bool operator==(const GridAnchor&) const = default;
};

/// The columns of one row that one cell covers.
struct CoveredRange {
    std::uint32_t anchor;  ///< index of the cell among the anchors
    std::uint32_t start_col, end_col;
};

struct TableGrid {
    std::vector<GridAnchor> anchors;  ///< row by row, in the order of the cells
    std::uint32_t rows = 0, cols = 0;
    std::vector<std::vector<CoveredRange>> ranges;  ///< of each row, sorted by column

    /// The cell that covers a position, or null outside the grid.
    const GridAnchor* anchor_at(std::uint32_t row, std::uint32_t col) const;
};

/// The number of positions that the cells cover.
std::uint64_t table_grid_area(const Table& table);

/// Throws TableGridError unless the cells tile the grid.
TableGrid build_table_grid(const Table& table);

/// Places the cells of any table whose area is within the limit; they may overlap and leave holes.
TableGrid compute_cell_addresses(const Table& table);

}  // namespace quirebox
