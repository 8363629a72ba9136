// From a HWP 5.0 file to the package that all other operations take.
#pragma once

#include "ops/operation.h"

namespace quirebox::ops {

Output convert_hwp5(Bytes data, bool carry_layout_cache);

}  // namespace quirebox::ops
