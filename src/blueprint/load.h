// A style template from its YAML text.
#pragma once

#include <string_view>

#include "blueprint/template.h"

namespace quirebox {

/// Checks the form alone, and does not follow `extends`. Unknown keys are skipped. Throws BlueprintError.
Template load_template_yaml(std::string_view text);

}  // namespace quirebox
