/*
 * Finds a preset by name and builds its store from a registry that holds nothing but fonts, so the
 * store has just the built-in shapes and styles.
 */
#include "hwpx/writer/style_presets.h"

#include <algorithm>

#include "hwpx/writer/style_store_builder.h"

namespace quirebox {

std::span<const StylePreset> builtin_presets() {
    // Static, because the returned span only points at the array.
    static constexpr StylePreset presets[] = {
        {"default", "한컴 Modern 기본 스타일 (함초롬돋움 10pt, A4)", "함초롬돋움", "A4"},
        {"modern", "깔끔한 현대적 스타일 (맑은 고딕, A4)", "맑은 고딕", "A4"},
        {"classic", "전통적 문서 스타일 (바탕, A4)", "바탕", "A4"},
        {"latest", "최신 한컴 스타일 (함초롬바탕 10pt, A4)", "함초롬바탕", "A4"},
    };
    return presets;
}

std::optional<HwpxStyleStore> preset_style_store(std::string_view name) {
    const auto presets = builtin_presets();
    const auto preset = std::ranges::find(presets, name, &StylePreset::name);
    if (preset == presets.end()) return std::nullopt;
    // Two fonts, as the documents of the word processor begin.
    const std::string font(preset->font);
    // Font ids 0 and 1 both name the preset's face.
    return style_store_from_registry({.fonts = {font, font}}).store;
}

}  // namespace quirebox
