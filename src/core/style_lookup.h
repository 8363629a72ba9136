// What a document's references to styles and pictures mean, for code that knows no file format.
#pragma once

#include <array>
#include <optional>
#include <string_view>
#include <vector>

#include "core/paragraph.h"
#include "core/style_store.h"

namespace quirebox {

/// Other: a line of another kind, or one that makes no sense.
enum class BorderSideKind : std::uint8_t { None, Solid, Other };

struct BorderSide {
    BorderSideKind kind = BorderSideKind::None;
    HwpUnit width;
    Color color;
    bool operator==(const BorderSide&) const = default;
};

/// Other: a gradient, an image, a hatching.
enum class BackgroundKind : std::uint8_t { None, Solid, Other };

struct FillSpec {
    BackgroundKind kind = BackgroundKind::None;
    Color color;
    bool operator==(const FillSpec&) const = default;
};

struct ListNumbering {
    std::uint32_t id = 0;     ///< paragraphs with the same count together
    std::uint32_t start = 1;  ///< the first number on the paragraph's level
};

/// Answers are none or empty where there is no such entry. Texts and bytes live as long as what is looked into.
class StyleLookup {
public:
    virtual ~StyleLookup() = default;

    virtual std::optional<bool> char_bold(CharShapeIndex) const = 0;
    virtual std::optional<bool> char_italic(CharShapeIndex) const = 0;
    virtual std::optional<UnderlineType> char_underline_type(CharShapeIndex) const = 0;
    virtual std::optional<bool> char_strikeout(CharShapeIndex) const = 0;
    virtual std::optional<bool> char_superscript(CharShapeIndex) const = 0;
    virtual std::optional<bool> char_subscript(CharShapeIndex) const = 0;
    /// The font of Hangul.
    virtual std::optional<std::string_view> char_font_name(CharShapeIndex) const = 0;
    /// The fonts of all languages, each name once.
    virtual std::vector<std::string_view> char_font_names(CharShapeIndex) const = 0;
    virtual std::optional<HwpUnit> char_height(CharShapeIndex) const = 0;
    /// The shape of a character style, by its Korean or English name.
    virtual std::optional<CharShapeIndex> char_style_char_shape(std::string_view name) const = 0;
    virtual std::optional<Color> char_text_color(CharShapeIndex) const = 0;

    virtual std::optional<Alignment> para_alignment(ParaShapeIndex) const = 0;
    /// Number or Bullet, for the items of lists.
    virtual std::optional<HeadingType> para_heading_kind(ParaShapeIndex) const = 0;
    /// From 0.
    virtual std::optional<std::uint8_t> para_list_level(ParaShapeIndex) const = 0;
    virtual std::optional<ListNumbering> para_numbering(ParaShapeIndex) const = 0;
    /// The mark of a bullet that has one.
    virtual std::optional<bool> para_checked(ParaShapeIndex) const = 0;
    /// The first paragraph style with this shape.
    virtual std::optional<std::string_view> para_style_name(ParaShapeIndex) const = 0;
    /// 1 to 6.
    virtual std::optional<std::uint8_t> para_outline_level(ParaShapeIndex) const = 0;

    virtual std::optional<std::string_view> style_name(StyleIndex) const = 0;
    /// 1 to 6: that of the style's paragraph shape, else the one that its name tells.
    virtual std::optional<std::uint8_t> style_outline_level(StyleIndex) const = 0;

    /// The picture that a path means: the one of that name, or the only one with that name before its extension.
    virtual std::optional<std::string_view> image_name(std::string_view path) const = 0;
    virtual std::optional<std::string_view> image_bytes(std::string_view path) const = 0;

    /// Left, right, top, bottom.
    virtual std::optional<std::array<BorderSide, 4>> border_fill_sides(std::uint32_t id) const = 0;
    virtual std::optional<FillSpec> border_fill_background(std::uint32_t id) const = 0;
};

struct ListClass {
    enum Kind : std::uint8_t { Bullet, Numbered, Heading };

    Kind kind;
    std::uint8_t level;           ///< of a heading 1 to 6, in a list from 0
    bool from_style;              ///< said by the named style and not by the paragraph shape
    std::optional<bool> checked;  ///< the mark of a bullet that has one
    bool operator==(const ListClass&) const = default;
};

/// None for body text.
std::optional<ListClass> classify_list_paragraph(const Paragraph& paragraph, const StyleLookup& styles);

}  // namespace quirebox
