// Documents and single sections as JSON trees.
#pragma once

#include "ops/operation.h"

namespace quirebox::ops {

/// {"document": an exported document, "warnings"}
Json to_json(Bytes data, bool styles);

/// {"section": an exported section, which `patch` takes back, "warnings"}
Json export_section(Bytes data, std::uint64_t section, bool styles);

}  // namespace quirebox::ops
