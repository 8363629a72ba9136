// The checked and complete styles of a template.
#pragma once

#include "blueprint/template.h"
#include "core/style_registry.h"

namespace quirebox {

/// Of a template whose inheritance is resolved. What is still unset gets its default. Throws BlueprintError.
StyleRegistry build_style_registry(const Template& resolved);

}  // namespace quirebox
