// What reader and writer both ask of the rows of a table.
#pragma once

#include <vector>

#include "core/table.h"

namespace quirebox {

/// Throws HwpxError unless the header rows stand before all others.
void check_header_rows(const std::vector<TableRow>& rows);

}  // namespace quirebox
