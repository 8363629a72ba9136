// The style presets that documents can be built with.
#pragma once

#include "ops/operation.h"

namespace quirebox::ops {

Json templates();

}  // namespace quirebox::ops
