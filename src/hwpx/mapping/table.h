// How the parts of a table stand in a file.
#pragma once

#include <vector>

#include "core/table.h"

namespace quirebox {

void copy_cell_zone(auto copy, auto& wire, auto& zone) {
    copy(wire.startRowAddr, zone.start_row);
    copy(wire.startColAddr, zone.start_col);
    copy(wire.endRowAddr, zone.end_row);
    copy(wire.endColAddr, zone.end_col);
    copy(wire.borderFillIDRef, zone.border_fill_id);
}

/// Files mark cells, not rows. Header rows are those at the top whose cells are all marked.
void mark_header_rows(std::vector<TableRow>& rows);

}  // namespace quirebox
