// Edits that write the package anew. They fail rather than give one that lacks some of the document.
#pragma once

#include <optional>
#include <vector>

#include "hwpx/edit/cells.h"
#include "ops/operation.h"
#include "ops/warning.h"

namespace quirebox::ops {

/// The warnings of such an edit, the reader's first. Throws when either side left content out.
std::vector<WarningRecord> judge_rewrite(const HwpxDecodeWarnings& read, const std::vector<HwpxWarning>& written);

Output restyle(Bytes data, std::string_view preset);

using CellBatch = std::optional<std::vector<CellEditSpec>>;

/// Takes either `specs`, or `table` and `text` with one of the three targets.
Output set_cell(Bytes data, std::optional<std::uint64_t> table, std::optional<std::string_view> at,
                std::optional<std::string_view> right_of, std::optional<std::string_view> below,
                std::optional<std::string_view> text, const CellBatch& specs);

}  // namespace quirebox::ops
