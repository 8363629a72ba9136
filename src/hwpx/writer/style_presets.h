// The built-in style presets: a font each for documents that bring no styles of their own.
#pragma once

#include <optional>
#include <span>
#include <string_view>

#include "core/style_store.h"

namespace quirebox {

struct StylePreset {
    std::string_view name;
    std::string_view description;
    std::string_view font;
    std::string_view page_size;  ///< for people; no page is set up by it
};

std::span<const StylePreset> builtin_presets();

/// None when there is no preset with this name.
std::optional<HwpxStyleStore> preset_style_store(std::string_view name);

}  // namespace quirebox
