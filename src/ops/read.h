// Questions about one part of a document.
#pragma once

#include <optional>

#include "ops/operation.h"

namespace quirebox::ops {

/// Takes exactly one of `section`, `table` (its ordinal in the document) and `field` (its name). `paras` narrows a
/// section to "3..5" or "4".
Json read(Bytes data, std::optional<std::uint64_t> section, std::optional<std::string_view> paras,
          std::optional<std::uint64_t> table, std::optional<std::string_view> field);

}  // namespace quirebox::ops
