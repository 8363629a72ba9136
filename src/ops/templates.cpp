#include "ops/templates.h"

#include "hwpx/writer/style_presets.h"

namespace quirebox::ops {

Json templates() {
    Json::Array presets;
    for (const auto& [name, description, font, page_size] : builtin_presets())
        presets.push_back(
            Json::Object{{"name", name}, {"description", description}, {"font", font}, {"page_size", page_size}});
    return Json::Object{{"presets", std::move(presets)}};
}

}  // namespace quirebox::ops
