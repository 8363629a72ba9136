/*
 * Turns a style registry into the store of a written document. The built-in character shapes,
 * paragraph shapes and styles go in first, at fixed positions by which the styles refer to the
 * shapes, and those of the registry follow. While the registry's shapes are added, their new
 * positions are noted in the result. The registry's styles are added last because they are
 * resolved through these notes. Fonts are repeated for each language, while numberings, bullets
 * and tabs are copied as they are.
 */
#include "hwpx/writer/style_store_builder.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "core/style_defaults.h"
#include "hwpx/error.h"

namespace quirebox {
namespace {

// One id can serve all seven members because fonts_of_all_langs gives a face the same id in each
// language.
HwpxFontRef same_font(std::uint64_t id) { return {id, id, id, id, id, id, id}; }

// ---- The word processor's own styles

constexpr std::string_view default_face = "함초롬바탕";

struct BuiltinCharShape {
    std::int32_t height;
    Color color{};
};
// builtin_styles refers to these by index, so their order is fixed. There are 7, which puts the
// registry's first character shape at 7.
constexpr BuiltinCharShape builtin_char_shapes[] = {
    {1000}, {1000}, {900}, {900}, {900}, {1600, Color::from_rgb(0x2E, 0x74, 0xB5)}, {1100},
};

// Below zero, since 0 is a real level, that of Outline 1.
constexpr int no_outline = -1;

struct BuiltinParaShape {
    std::int32_t margin_left = 0, indent = 0, spacing_before = 0, spacing_after = 0;
    std::int32_t line_spacing = 160;
    int outline_level = no_outline;
    Alignment alignment = Alignment::Justify;
};
// Referred to by index as well, and not in the order of the levels: level 7 stands at 18, after
// levels 8 and 9 at 16 and 17. There are 20, so the registry's shapes start at 20.
constexpr BuiltinParaShape builtin_para_shapes[] = {
    {},
    {.margin_left = 1500},
    {.margin_left = 1000, .outline_level = 0},
    {.margin_left = 2000, .outline_level = 1},
    {.margin_left = 3000, .outline_level = 2},
    {.margin_left = 4000, .outline_level = 3},
    {.margin_left = 5000, .outline_level = 4},
    {.margin_left = 6000, .outline_level = 5},
    {.margin_left = 7000, .outline_level = 6},
    {.line_spacing = 150},
    {.indent = -1310, .line_spacing = 130},
    {.line_spacing = 130, .alignment = Alignment::Left},
    {.spacing_before = 1200, .spacing_after = 300, .alignment = Alignment::Left},
    {.spacing_after = 700, .alignment = Alignment::Left},
    {.margin_left = 1100, .spacing_after = 700, .alignment = Alignment::Left},
    {.margin_left = 2200, .spacing_after = 700, .alignment = Alignment::Left},
    {.margin_left = 9000, .outline_level = 8},
    {.margin_left = 10000, .outline_level = 9},
    {.margin_left = 8000, .outline_level = 7},
    {.spacing_after = 800, .line_spacing = 150},
};

struct BuiltinStyle {
    std::string_view name, eng_name;
    std::uint32_t para_shape, char_shape;
};
// The position of an entry becomes its style id: Normal is 0, Page Number 12 and Caption 21, and
// the registry's first style gets 22.
constexpr BuiltinStyle builtin_styles[] = {
    {"바탕글", "Normal", 0, 0},       {"본문", "Body", 1, 0},         {"개요 1", "Outline 1", 2, 0},
    {"개요 2", "Outline 2", 3, 0},    {"개요 3", "Outline 3", 4, 0},  {"개요 4", "Outline 4", 5, 0},
    {"개요 5", "Outline 5", 6, 0},    {"개요 6", "Outline 6", 7, 0},  {"개요 7", "Outline 7", 8, 0},
    {"개요 8", "Outline 8", 18, 0},   {"개요 9", "Outline 9", 16, 0}, {"개요 10", "Outline 10", 17, 0},
    {"쪽 번호", "Page Number", 0, 1}, {"머리말", "Header", 9, 2},     {"각주", "Footnote", 10, 3},
    {"미주", "Endnote", 10, 3},       {"메모", "Memo", 11, 4},        {"차례 제목", "TOC Heading", 12, 5},
    {"차례 1", "TOC 1", 13, 6},       {"차례 2", "TOC 2", 14, 6},     {"차례 3", "TOC 3", 15, 6},
    {"캡션", "Caption", 19, 0},
};
constexpr std::string_view only_char_style = "Page Number";

HwpxCharShape char_shape(const BuiltinCharShape& builtin) {
    return {.height = builtin.height, .text_color = builtin.color};
}

HwpxParaShape para_shape(const BuiltinParaShape& builtin) {
    HwpxParaShape shape{.alignment = builtin.alignment,
                        .margin_left = builtin.margin_left,
                        .indent = builtin.indent,
                        .spacing_before = builtin.spacing_before,
                        .spacing_after = builtin.spacing_after,
                        .line_spacing = builtin.line_spacing,
                        .widow_orphan = false};
    if (builtin.outline_level == no_outline) return shape;
    // Shapes without an outline level have returned above and keep the defaults of HwpxParaShape
    // for these fields.
    shape.heading_type = HeadingType::Outline;
    shape.heading_level = static_cast<std::uint32_t>(builtin.outline_level);
    shape.tab_pr_id_ref = 1;
    shape.condense = 20;
    return shape;
}

HwpxStyle style(const BuiltinStyle& builtin, std::uint32_t id) {
    const bool is_char_style = builtin.eng_name == only_char_style;
    return {.id = id,
            .style_type = is_char_style ? "CHAR" : "PARA",
            .name = std::string(builtin.name),
            .eng_name = std::string(builtin.eng_name),
            .para_pr_id_ref = builtin.para_shape,
            .char_pr_id_ref = builtin.char_shape,
            .next_style_id_ref = is_char_style ? 0 : id};
}

// ---- What the registry adds

void set_list(HwpxParaShape& shape, const ResolvedListRef& list, const StyleRegistry& registry) {
    using enum ResolvedListRef::Kind;
    shape.heading_level = list.level;
    if (list.kind == Outline) {
        shape.heading_type = HeadingType::Outline;
        return;
    }
    if (list.kind == Number) {
        shape.heading_type = HeadingType::Number;
        // The list refers to its definition by position, but the shape needs the id which that
        // definition carries: position 0 with id 5 gives 5.
        shape.heading_id_ref = checked_at(registry.numberings, list.definition, "numbering definition").id;
        return;
    }

    const BulletDef& bullet = checked_at(registry.bullets, list.definition, "bullet definition");
    const std::string id = std::to_string(bullet.id);
    // The kind of the paragraph and its definition must agree on whether there is a check box; a
    // mismatch either way throws.
    if (list.kind == Bullet && is_checkable(bullet))
        throw invalid_structure(
            "plain bullet paragraph references checkable bullet definition {}; use CheckBullet semantics", {id});
    if (list.kind == CheckBullet && !is_checkable(bullet))
        throw invalid_structure("checkable bullet paragraph references non-checkable bullet definition {}", {id});
    shape.heading_type = HeadingType::Bullet;
    shape.heading_id_ref = bullet.id;
    shape.checked = list.kind == CheckBullet && list.checked;
}

std::int32_t round_line_spacing(double spacing) {
    if (std::isnan(spacing)) return 0;
    using Limits = std::numeric_limits<std::int32_t>;
    return static_cast<std::int32_t>(std::clamp<double>(std::round(spacing), Limits::min(), Limits::max()));
}

HwpxParaShape para_shape(const ResolvedParaShape& resolved, const StyleRegistry& registry) {
    HwpxParaShape shape = resolved.shape;
    shape.line_spacing = round_line_spacing(resolved.line_spacing);
    if (resolved.list) set_list(shape, *resolved.list, registry);
    return shape;
}

HwpxCharShape char_shape(const ResolvedCharShape& resolved, const std::vector<std::string>& fonts) {
    HwpxCharShape shape = resolved.shape;
    const auto font = std::ranges::find(fonts, resolved.font);
    // The position in the registry's list is the font id that fonts_of_all_langs assigns: with
    // fonts A and B, B gives 1. An unlisted font falls back to 0, which exists even for an empty
    // list, as the default face.
    shape.font_ref = same_font(font == fonts.end() ? 0 : font - fonts.begin());
    return shape;
}

std::vector<HwpxFont> fonts_of_all_langs(std::vector<std::string> faces) {
    if (faces.empty()) faces.emplace_back(default_face);
    std::vector<HwpxFont> fonts;
    for (const std::string_view lang : font_langs)
        for (std::uint32_t id = 0; id < faces.size(); ++id) fonts.push_back({id, faces[id], std::string(lang)});
    return fonts;
}

}  // namespace

BuiltStyleStore style_store_from_registry(const StyleRegistry& registry) {
    BuiltStyleStore built;
    HwpxStyleStore& store = built.store;
    store.fonts = fonts_of_all_langs(registry.fonts);
    store.numberings = registry.numberings;
    store.bullets = registry.bullets;
    store.tabs = registry.tabs;
    // Fills count from 1 and a table without a fill of its own refers to number 3, so the third
    // entry must stay.
    store.border_fills = {default_border_fill_1(), default_border_fill_2(), default_border_fill_3()};

    for (const BuiltinCharShape& builtin : builtin_char_shapes) store.char_shapes.push_back(char_shape(builtin));
    for (const ResolvedCharShape& shape : registry.char_shapes) {
        // Taken before the push, the size is the index that the shape is about to get.
        built.char_shapes.push_back({store.char_shapes.size()});
        store.char_shapes.push_back(char_shape(shape, registry.fonts));
    }

    for (const BuiltinParaShape& builtin : builtin_para_shapes) store.para_shapes.push_back(para_shape(builtin));
    for (const ResolvedParaShape& shape : registry.para_shapes) {
        built.para_shapes.push_back({store.para_shapes.size()});
        store.para_shapes.push_back(para_shape(shape, registry));
    }

    // Ids equal positions as long as this is called before the style is pushed.
    const auto next_id = [&] { return static_cast<std::uint32_t>(store.styles.size()); };
    for (const BuiltinStyle& builtin : builtin_styles) store.styles.push_back(style(builtin, next_id()));
    for (const StyleEntry& entry : registry.styles) {
        // From the registry's numbering to the store's: paragraph shape 2 becomes 22.
        const auto para = checked_at(built.para_shapes, entry.para_shape_id.value, "registry para_shape");
        const auto character = checked_at(built.char_shapes, entry.char_shape_id.value, "registry char_shape");
        store.styles.push_back({.id = next_id(),
                                .name = entry.name,
                                .eng_name = entry.name,
                                .para_pr_id_ref = static_cast<std::uint32_t>(para.value),
                                .char_pr_id_ref = static_cast<std::uint32_t>(character.value)});
    }
    return built;
}

// Changes the face in each language that has it. The ids stay, so shapes that refer to the font
// need no change.
void replace_font_face(HwpxStyleStore& store, std::string_view old_name, std::string_view new_name) {
    for (HwpxFont& font : store.fonts)
        if (font.face_name == old_name) font.face_name = new_name;
}

}  // namespace quirebox
