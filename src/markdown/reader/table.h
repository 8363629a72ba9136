// Tables as Markdown and HTML give them, made into what the word processor can show.
#pragma once

#include "core/table.h"
#include "markdown/limits.h"

namespace quirebox::md {

/// Makes the cells tile a grid: spans end at the last row and at other cells, and copies of `empty` fill short rows.
/// Only leading rows stay header rows. The table must have a cell. Returns how many it adds. Throws MdError.
std::size_t complete_grid(Table& table, const TableCell& empty, Budget& budget);

/// Gives all columns of a complete table the same width, also in the tables that its cells hold.
void share_width(Table& table, HwpUnit width);

}  // namespace quirebox::md
