// The style presets that documents can be built with.
#pragma once

#include "hwpx/writer/style_presets.h"
#include "ops/operation.h"

namespace quirebox::ops {

Json templates();

/// For the operations that take the name of one.
const StylePreset& find_preset(std::string_view name);

}  // namespace quirebox::ops
