// How callers name a cell: by its place on the grid, or by the label in a cell next to it.
#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

#include "core/table_grid.h"

namespace quirebox {

struct GridCoord {
    RECORD(GridCoord, "");
    FIELD(std::uint32_t, row, required, "") = 0;
    FIELD(std::uint32_t, col, required, "") = 0;
    friend auto operator<=>(const GridCoord&, const GridCoord&) = default;
};

inline GridCoord coord_of(const GridAnchor& anchor) { return {anchor.row, anchor.col}; }

auto& cell_at(auto& table, const GridAnchor& anchor) { return table.rows[anchor.row].cells[anchor.cell_index]; }

/// The size in bytes of the white space character that the text starts with; 0 when it starts with none.
std::size_t white_space_size(std::string_view text);

/// The form in which labels are compared: composed (NFC), with one blank between words and none around them.
std::string normalize_label(std::string_view text);

}  // namespace quirebox
