// Writes the document of a JSON tree as a package.
#pragma once

#include <optional>

#include "ops/operation.h"

namespace quirebox::ops {

/// Of `base`, only the pictures are taken.
Output from_json(std::string_view text, std::optional<Bytes> base);

}  // namespace quirebox::ops
