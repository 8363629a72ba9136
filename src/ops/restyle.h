// Writes a package anew in the font of a preset.
#pragma once

#include <string_view>

#include "ops/operation.h"

namespace quirebox::ops {

Output restyle(Bytes data, std::string_view preset);

}  // namespace quirebox::ops
