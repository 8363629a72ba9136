// Writes a package anew with other texts in some table cells.
#pragma once

#include <optional>
#include <vector>

#include "hwpx/edit/anew/cells.h"
#include "ops/operation.h"

namespace quirebox::ops {

using CellBatch = std::optional<std::vector<CellEditSpec>>;

/// Takes either `specs`, or `table` and `text` with one of the three targets.
Output set_cell(Bytes data, std::optional<std::uint64_t> table, std::optional<std::string_view> at,
                std::optional<std::string_view> right_of, std::optional<std::string_view> below,
                std::optional<std::string_view> text, const CellBatch& specs);

}  // namespace quirebox::ops
