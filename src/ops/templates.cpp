/*
 * Gives the built-in style presets as JSON and finds one of them by name, both from the same list.
 */
#include "ops/templates.h"

#include "ops/error.h"

namespace quirebox::ops {

Json templates() {
    Json::Array presets;
    for (const auto& [name, description, font, page_size] : builtin_presets())
        presets.push_back(
            Json::Object{{"name", name}, {"description", description}, {"font", font}, {"page_size", page_size}});
    return Json::Object{{"presets", std::move(presets)}};
}

// The name has to match exactly, case included; an unknown one throws PRESET_NOT_FOUND.
const StylePreset& find_preset(std::string_view name) {
    for (const StylePreset& preset : builtin_presets())
        if (preset.name == name) return preset;
    throw OpsError(ErrorCode::PRESET_NOT_FOUND, "preset not found: " + std::string(name));
}

}  // namespace quirebox::ops
