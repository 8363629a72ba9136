#include "hwpx/style_lookup.h"

#include <algorithm>

#include "core/style_defaults.h"
#include "foundation/text.h"
#include "hwpx/mapping/words/style.h"
#include "hwpx/package_names.h"

namespace quirebox {
namespace {

template <class T>
const T* at(const std::vector<T>& list, std::uint64_t index) {
    return index < list.size() ? &list[index] : nullptr;
}

template <class T>
const T* with_id(const std::vector<T>& list, std::uint64_t id) {
    const auto found = std::ranges::find(list, id, &T::id);
    return found == list.end() ? nullptr : &*found;
}

// ---- Headings and lists

constexpr std::uint32_t max_heading = 6;

std::optional<std::uint8_t> outline_level(const HwpxParaShape& shape) {
    if (shape.heading_type != HeadingType::Outline) return {};
    return std::min(shape.heading_level % 256 + 1, max_heading);
}

/// The word processor's own outline styles are called "개요 1" to "개요 10"; people call theirs "제목".
std::optional<std::uint8_t> outline_level(std::string_view style_name) {
    static constexpr std::string_view outline = "개요 ", titles[] = {"제목", "+제목", "타이들", "큰제목"};
    const std::string_view name = trimmed(style_name);
    if (name.starts_with(outline))
        if (const auto level = read_number<std::uint8_t>(trimmed(name.substr(outline.size()))))
            return std::clamp<std::uint32_t>(*level, 1, max_heading);
    if (std::ranges::find(titles, name) != std::end(titles)) return 1;
    return {};
}

using Checkable = std::unordered_map<std::uint32_t, bool>;  // bullets by their ids

std::optional<ListClass> classify(const HwpxParaShape& shape, const Checkable& bullets) {
    if (shape.heading_type == HeadingType::None) return {};
    if (const auto level = outline_level(shape)) return ListClass{ListClass::Heading, *level, false, {}};
    const auto level = static_cast<std::uint8_t>(shape.heading_level < 256 ? shape.heading_level : 0);
    if (shape.heading_type == HeadingType::Number) return ListClass{ListClass::Numbered, level, false, {}};
    const auto bullet = bullets.find(shape.heading_id_ref);
    const bool has_mark = bullet != bullets.end() && bullet->second;
    return ListClass{ListClass::Bullet, level, false, has_mark ? std::optional(shape.checked) : std::nullopt};
}

std::optional<ListClass> classify(const HwpxStyle& style, const HwpxStyleStore& store) {
    const HwpxParaShape* shape = find_para_shape(store, {style.para_pr_id_ref});
    auto level = shape ? outline_level(*shape) : std::nullopt;
    if (!level) level = outline_level(style.name);
    if (level) return ListClass{ListClass::Heading, *level, true, {}};
    for (const std::string_view bullet : {"글머리", "개조"})
        if (style.name.contains(bullet)) return ListClass{ListClass::Bullet, 0, true, {}};
    if (style.name.contains("번호")) return ListClass{ListClass::Numbered, 0, true, {}};
    return {};
}

// ---- Borders and backgrounds

BorderSide border_side(const HwpxBorderLine& line) {
    if (equal_but_for_case(line.line_type, "none")) return {};
    const auto width = parse_line_width(line.width);
    const auto color = parse_hwpx_color(line.color);
    if (!width || !color) return {.kind = BorderSide::Other};
    return {equal_but_for_case(line.line_type, "solid") ? BorderSide::Solid : BorderSide::Other, *width, *color};
}

// ---- Fonts

const HwpxFont* find_font(const HwpxStyleStore& store, std::string_view lang, std::uint64_t id) {
    const auto is_meant = [&](const HwpxFont& font) { return font.lang == lang && font.id == id; };
    const auto found = std::ranges::find_if(store.fonts, is_meant);
    return found == store.fonts.end() ? nullptr : &*found;
}

}  // namespace

const HwpxCharShape* find_char_shape(const HwpxStyleStore& store, CharShapeIndex index) {
    return at(store.char_shapes, index.value);
}

const HwpxParaShape* find_para_shape(const HwpxStyleStore& store, ParaShapeIndex index) {
    return at(store.para_shapes, index.value);
}

const HwpxStyle* find_style(const HwpxStyleStore& store, StyleIndex index) {
    return with_id(store.styles, index.value);
}

ListClasses list_classes(const HwpxStyleStore& store) {
    Checkable bullets;
    for (const BulletDef& bullet : store.bullets) bullets.emplace(bullet.id, is_checkable(bullet));
    ListClasses classes;
    for (const HwpxParaShape& shape : store.para_shapes) classes.of_shapes.push_back(classify(shape, bullets));
    for (const HwpxStyle& style : store.styles) classes.of_styles.emplace(style.id, classify(style, store));
    return classes;
}

std::optional<ListClass> classify_list_paragraph(const Paragraph& paragraph, const ListClasses& classes) {
    const auto* by_shape = at(classes.of_shapes, paragraph.para_shape_id.value);
    if (by_shape && *by_shape) return *by_shape;
    const auto by_style =
        paragraph.style_id ? classes.of_styles.find(paragraph.style_id->value) : classes.of_styles.end();
    return by_style == classes.of_styles.end() ? std::nullopt : by_style->second;
}

std::string_view char_font_name(const HwpxStyleStore& store, const HwpxCharShape& shape) {
    const HwpxFont* font = find_font(store, font_langs[0], shape.font_ref.hangul);
    return font ? std::string_view(font->face_name) : std::string_view();
}

std::vector<std::string_view> char_font_names(const HwpxStyleStore& store, const HwpxCharShape& shape) {
    const HwpxFontRef& ref = shape.font_ref;
    const std::uint64_t ids[] = {ref.hangul, ref.latin, ref.hanja, ref.japanese, ref.other, ref.symbol, ref.user};
    std::vector<std::string_view> names;
    for (std::size_t i = 0; i < font_langs.size(); ++i) {
        const HwpxFont* font = find_font(store, font_langs[i], ids[i]);
        if (font && std::ranges::find(names, font->face_name) == names.end()) names.push_back(font->face_name);
    }
    return names;
}

std::optional<CharShapeIndex> char_style_char_shape(const HwpxStyleStore& store, std::string_view name) {
    for (const HwpxStyle& style : store.styles)
        if (style.style_type == "CHAR" && (style.name == name || style.eng_name == name))
            return CharShapeIndex{style.char_pr_id_ref};
    return {};
}

const HwpxStyle* find_para_style(const HwpxStyleStore& store, ParaShapeIndex shape) {
    for (const HwpxStyle& style : store.styles)
        if (style.style_type == "PARA" && style.para_pr_id_ref == shape.value) return &style;
    return nullptr;
}

std::optional<std::array<BorderSide, 4>> border_fill_sides(const HwpxStyleStore& store, std::uint32_t id) {
    const HwpxBorderFill* border = with_id(store.border_fills, id);
    if (!border) return {};
    return std::array{border_side(border->left), border_side(border->right), border_side(border->top),
                      border_side(border->bottom)};
}

std::optional<Background> border_fill_background(const HwpxStyleStore& store, std::uint32_t id) {
    const HwpxBorderFill* border = with_id(store.border_fills, id);
    if (!border) return {};
    if (border->gradient_fill || border->image_fill) return Background{Background::Other};
    if (!border->fill) return Background{};
    if (border->fill_hatch_style && !equal_but_for_case(*border->fill_hatch_style, "none"))
        return Background{Background::Other};
    const std::string_view face = trimmed(std::get<WinBrush>(*border->fill).face_color);
    if (face.empty() || equal_but_for_case(face, "none")) return Background{};
    const auto color = parse_hwpx_color(face);
    return color ? Background{Background::Solid, *color} : Background{Background::Other};
}

const std::pair<const std::string, std::string>* find_image(const std::map<std::string, std::string>& images,
                                                            std::string_view reference) {
    if (reference.starts_with(binary_folder)) reference.remove_prefix(binary_folder.size());
    if (const auto exact = images.find(std::string(reference)); exact != images.end()) return &*exact;
    const std::pair<const std::string, std::string>* found = nullptr;
    for (const auto& image : images) {
        const std::string_view name = image.first;
        if (name.substr(0, name.rfind('.')) != reference) continue;
        if (found) return nullptr;
        found = &image;
    }
    return found;
}

}  // namespace quirebox
