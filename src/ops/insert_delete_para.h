// Edits of whole paragraphs, which keep every byte that they need not change.
#pragma once

#include <cstdint>
#include <vector>

#include "ops/operation.h"

namespace quirebox::ops {

/// The report of both: {"inserted", "deleted", "warnings"}
Output insert_para(Bytes data, std::uint64_t section, std::uint64_t anchor, const Texts& texts, bool before);
Output delete_para(Bytes data, std::uint64_t section, const std::vector<std::uint64_t>& indexes);

}  // namespace quirebox::ops
