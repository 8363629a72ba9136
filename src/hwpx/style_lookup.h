// The answers of a package's style store and pictures to the questions of core/style_lookup.h.
#pragma once

#include <map>
#include <string>

#include "core/style_lookup.h"

namespace quirebox {

/// Knows no pictures. The store must outlive it.
class StoreLookup : public StyleLookup {
public:
    explicit StoreLookup(const HwpxStyleStore& store);

    std::optional<bool> char_bold(CharShapeIndex) const final;
    std::optional<bool> char_italic(CharShapeIndex) const final;
    std::optional<UnderlineType> char_underline_type(CharShapeIndex) const final;
    std::optional<bool> char_strikeout(CharShapeIndex) const final;
    std::optional<bool> char_superscript(CharShapeIndex) const final;
    std::optional<bool> char_subscript(CharShapeIndex) const final;
    std::optional<std::string_view> char_font_name(CharShapeIndex) const final;
    std::vector<std::string_view> char_font_names(CharShapeIndex) const final;
    std::optional<HwpUnit> char_height(CharShapeIndex) const final;
    std::optional<CharShapeIndex> char_style_char_shape(std::string_view name) const final;
    std::optional<Color> char_text_color(CharShapeIndex) const final;
    std::optional<Alignment> para_alignment(ParaShapeIndex) const final;
    std::optional<HeadingType> para_heading_kind(ParaShapeIndex) const final;
    std::optional<std::uint8_t> para_list_level(ParaShapeIndex) const final;
    std::optional<ListNumbering> para_numbering(ParaShapeIndex) const final;
    std::optional<bool> para_checked(ParaShapeIndex) const final;
    std::optional<std::string_view> para_style_name(ParaShapeIndex) const final;
    std::optional<std::uint8_t> para_outline_level(ParaShapeIndex) const final;
    std::optional<std::string_view> style_name(StyleIndex) const final;
    std::optional<std::uint8_t> style_outline_level(StyleIndex) const final;
    std::optional<std::string_view> image_name(std::string_view) const override { return {}; }
    std::optional<std::string_view> image_bytes(std::string_view) const override { return {}; }
    std::optional<std::array<BorderSide, 4>> border_fill_sides(std::uint32_t id) const final;
    std::optional<FillSpec> border_fill_background(std::uint32_t id) const final;

private:
    const HwpxStyleStore& store_;
    // Asked for each paragraph, so found out once.
    std::map<std::uint32_t, bool> checkable_bullets_;
    std::map<std::uint32_t, const NumberingDef*> numberings_;
    std::vector<std::optional<std::uint8_t>> style_levels_;
};

/// The same with the package's pictures, by their names below BinData. They must outlive it, too.
class OpsStyleView final : public StoreLookup {
public:
    OpsStyleView(const HwpxStyleStore& store, const std::map<std::string, std::string>& pictures);

    std::optional<std::string_view> image_name(std::string_view path) const override;
    std::optional<std::string_view> image_bytes(std::string_view path) const override;

private:
    using Picture = std::pair<const std::string, std::string>;
    const Picture* find_picture(std::string_view path) const;

    std::map<std::string_view, const Picture*> pictures_;  ///< by name and by stem; null for the stem of several
};

}  // namespace quirebox
