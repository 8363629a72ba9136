// Takes the edited texts of an exported section back into its package.
#pragma once

#include "ops/operation.h"

namespace quirebox::ops {

/// `text` is an exported section with edited texts. The report: {"section", "warnings"}
Output patch(Bytes data, std::uint64_t section, std::string_view text);

}  // namespace quirebox::ops
