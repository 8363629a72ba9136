// What a document's references into its style store mean. Answers are null, none or empty where the store has no such
// entry.
#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "core/paragraph.h"
#include "core/style_store.h"

namespace quirebox {

const HwpxCharShape* find_char_shape(const HwpxStyleStore& store, CharShapeIndex index);
const HwpxParaShape* find_para_shape(const HwpxStyleStore& store, ParaShapeIndex index);
const HwpxStyle* find_style(const HwpxStyleStore& store, StyleIndex index);

// ---- Headings and lists

struct ListClass {
    enum Kind : std::uint8_t { Bullet, Numbered, Heading };

    Kind kind;
    std::uint8_t level;           ///< of a heading 1 to 6, in a list from 0
    bool from_style;              ///< said by the named style and not by the paragraph shape
    std::optional<bool> checked;  ///< the mark of a bullet that has one
    bool operator==(const ListClass&) const = default;
};

/// What a store says about headings and lists, found out once for all paragraphs of a document.
struct ListClasses {
    std::vector<std::optional<ListClass>> of_shapes;  ///< none where the named style decides
    std::unordered_map<std::uint64_t, std::optional<ListClass>> of_styles;
};
ListClasses list_classes(const HwpxStyleStore& store);

/// None for body text.
std::optional<ListClass> classify_list_paragraph(const Paragraph& paragraph, const ListClasses& classes);

// ---- Characters

/// The font of Hangul; empty when it is not in the store.
std::string_view char_font_name(const HwpxStyleStore& store, const HwpxCharShape& shape);

/// The fonts of all languages, each name once.
std::vector<std::string_view> char_font_names(const HwpxStyleStore& store, const HwpxCharShape& shape);

/// The character shape of a character style, by its Korean or English name.
std::optional<CharShapeIndex> char_style_char_shape(const HwpxStyleStore& store, std::string_view name);

/// The first paragraph style with this paragraph shape.
const HwpxStyle* find_para_style(const HwpxStyleStore& store, ParaShapeIndex shape);

// ---- Borders and backgrounds

struct BorderSide {
    enum Kind : std::uint8_t { None, Solid, Other };  ///< Other: a line of another kind, or one that makes no sense

    Kind kind = None;
    HwpUnit width;
    Color color;
    bool operator==(const BorderSide&) const = default;
};

struct Background {
    enum Kind : std::uint8_t { None, Solid, Other };  ///< Other: a gradient, an image, a hatching

    Kind kind = None;
    Color color;
    bool operator==(const Background&) const = default;
};

/// Left, right, top, bottom.
std::optional<std::array<BorderSide, 4>> border_fill_sides(const HwpxStyleStore& store, std::uint32_t id);
std::optional<Background> border_fill_background(const HwpxStyleStore& store, std::uint32_t id);

// ---- Pictures

/// The name and the bytes of a picture: by its name, or without the extension if that names only one.
const std::pair<const std::string, std::string>* find_image(const std::map<std::string, std::string>& images,
                                                            std::string_view reference);

}  // namespace quirebox
