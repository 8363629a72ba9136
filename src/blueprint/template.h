// A style template as it is written. The names of the fields are its keys; what a style leaves unset is inherited.
#pragma once

#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "core/page.h"
#include "core/style_store.h"

namespace quirebox {

// ---- Styles

struct PartialCharShape {
    // Each field is optional so that "not written" stays apart from a written false or 0. Only
    // font and size must be set by the time resolve_char_shape runs.
    RECORD(PartialCharShape, "");
    FIELD(std::optional<std::string>, font, nullable, "");
    // Becomes the height of the resolved shape.
    FIELD(std::optional<HwpUnit>, size, nullable, "");
    FIELD(std::optional<bool>, bold, nullable, "");
    FIELD(std::optional<bool>, italic, nullable, "");
    // Becomes text_color in the resolved shape, which has colours for underline, strikeout and
    // shade besides.
    FIELD(std::optional<Color>, color, nullable, "");
    FIELD(std::optional<UnderlineType>, underline_type, nullable, "");
    FIELD(std::optional<UnderlineShape>, underline_shape, nullable, "");
    FIELD(std::optional<Color>, underline_color, nullable, "");
    FIELD(std::optional<StrikeoutShape>, strikeout_shape, nullable, "");
    FIELD(std::optional<Color>, strikeout_color, nullable, "");
    FIELD(std::optional<OutlineType>, outline, nullable, "");
    FIELD(std::optional<ShadowType>, shadow, nullable, "");
    FIELD(std::optional<EmbossType>, emboss, nullable, "");
    FIELD(std::optional<EngraveType>, engrave, nullable, "");
    FIELD(std::optional<VerticalPosition>, vertical_position, nullable, "");
    FIELD(std::optional<Color>, shade_color, nullable, "");
    FIELD(std::optional<EmphasisType>, emphasis, nullable, "");
    FIELD(std::optional<std::int32_t>, ratio, nullable, "");
    FIELD(std::optional<std::int32_t>, spacing, nullable, "");
    FIELD(std::optional<std::int32_t>, rel_sz, nullable, "");
    // Becomes char_offset in the resolved shape.
    FIELD(std::optional<std::int32_t>, offset, nullable, "");
    FIELD(std::optional<bool>, use_kerning, nullable, "");
    FIELD(std::optional<bool>, use_font_space, nullable, "");
    FIELD(std::optional<std::uint32_t>, char_border_fill_id, nullable, "");
};

struct LineSpacing {
    // The two fields part ways when resolved: the type goes into the shape, the value into
    // ResolvedParaShape. Either can be set without the other.
    RECORD(LineSpacing, "");
    FIELD(std::optional<LineSpacingType>, spacing_type, nullable, "");
    FIELD(std::optional<double>, value, nullable, "");  ///< written "160%", whatever the type
};

struct Spacing {
    // Both are resolved on their own, so a style can set the space before and leave the space
    // after at its default.
    RECORD(Spacing, "");
    FIELD(std::optional<HwpUnit>, before, nullable, "");
    FIELD(std::optional<HwpUnit>, after, nullable, "");
};

struct Indent {
    RECORD(Indent, "");
    FIELD(std::optional<HwpUnit>, left, nullable, "");
    FIELD(std::optional<HwpUnit>, right, nullable, "");
    // Becomes the indent of the resolved shape, whereas left and right become its margins.
    FIELD(std::optional<HwpUnit>, first_line, nullable, "");
};

namespace list_ref {  // levels count from 0

struct Outline {
    // The first outline level is 0, so the third one is written as 2. The initialiser keeps a
    // default-made value from holding an indeterminate level.
    ALTERNATIVE(Outline, "");
    FIELD(std::uint8_t, level, required, "") = 0;
};

struct Number {
    // Names the numbering by id and the depth in it by level; both must be written.
    ALTERNATIVE(Number, "");
    FIELD(std::uint32_t, numbering_id, required, "") = 0;
    FIELD(std::uint8_t, level, required, "") = 0;
};

struct Bullet {
    ALTERNATIVE(Bullet, "");
    FIELD(std::uint32_t, bullet_id, required, "") = 0;
    FIELD(std::uint8_t, level, required, "") = 0;
};

struct CheckBullet {
    // An alternative of its own rather than a flag in Bullet, so that a plain bullet has no
    // checked state to set by mistake.
    ALTERNATIVE(CheckBullet, "");
    FIELD(std::uint32_t, bullet_id, required, "") = 0;
    FIELD(std::uint8_t, level, required, "") = 0;
    FIELD(bool, checked, required, "") = false;
};

}  // namespace list_ref

using PartialParagraphListRef =
    std::variant<list_ref::Outline, list_ref::Number, list_ref::Bullet, list_ref::CheckBullet>;

struct PartialParaShape {
    // Groups such as spacing are optional, and so are the fields in them. An absent group and a
    // group with nothing set resolve to the same shape.
    RECORD(PartialParaShape, "");
    FIELD(std::optional<Alignment>, alignment, nullable, "");
    FIELD(std::optional<LineSpacing>, line_spacing, nullable, "");
    FIELD(std::optional<Spacing>, spacing, nullable, "");
    FIELD(std::optional<Indent>, indent, nullable, "");
    FIELD(std::optional<BreakType>, break_type, nullable, "");
    FIELD(std::optional<bool>, keep_with_next, nullable, "");
    FIELD(std::optional<bool>, keep_lines_together, nullable, "");
    FIELD(std::optional<bool>, widow_orphan, nullable, "");
    // This is 64 bits wide, while char_border_fill_id of a character shape has 32; do not pass one
    // for the other without a range check.
    FIELD(std::optional<std::uint64_t>, border_fill_id, nullable, "");
    // Resolved into tab_pr_id_ref, and then checked against the template by check_tab_reference.
    FIELD(std::optional<std::uint32_t>, tab_def_id, nullable, "");
    // Not copied field by field like the rest: checked_list is given the whole paragraph shape,
    // and so can see heading_type as well.
    FIELD(std::optional<PartialParagraphListRef>, list, nullable, "");
    FIELD(std::optional<HeadingType>, heading_type, nullable, "");  ///< the older way to say what `list` says
};

struct PartialStyle {
    // After inheritance para_shape may still be absent and then gives a default paragraph, but an
    // absent char_shape makes build_style_registry throw.
    RECORD(PartialStyle, "");
    FIELD(std::optional<PartialCharShape>, char_shape, nullable, "");
    FIELD(std::optional<PartialParaShape>, para_shape, nullable, "");
};

struct NamedStyle {
    // The name is the key of the mapping and not a field of the style, so this struct has no
    // RECORD line and declares its comparison itself. A member added here needs an operator== too,
    // or the defaulted one is deleted.
    std::string name;
    PartialStyle style;
    bool operator==(const NamedStyle&) const = default;
};

// ---- The template

struct TemplateTabStop {
    // None of the three may be left out, not even the alignment, although it has an initial value.
    RECORD(TemplateTabStop, "");
    FIELD(HwpUnit, position, required, "");
    FIELD(TabAlign, align, required, "") = TabAlign::Left;
    FIELD(std::string, leader, required, "");
};

struct TemplateTabDef {
    RECORD(TemplateTabDef, "");
    // Written by the template and carried over by resolve_tab as it stands; it is not derived from
    // the place in the list.
    FIELD(std::uint32_t, id, required, "") = 0;
    FIELD(bool, auto_tab_left, defaulted, "") = false;
    FIELD(bool, auto_tab_right, defaulted, "") = false;
    // The order written is the order kept, as resolve_tab does not sort by position.
    FIELD(std::vector<TemplateTabStop>, stops, defaulted, "");
};

struct TemplateMeta {
    // Only the name must be written.
    RECORD(TemplateMeta, "");
    FIELD(std::string, name, required, "");
    FIELD(std::string, version, defaulted, "") = "1.0.0";
    FIELD(std::optional<std::string>, description, nullable, "");
    // Loading leaves this as a bare name. The parent has to be merged in before
    // build_style_registry is called.
    FIELD(std::optional<std::string>, extends, nullable, "");  ///< the name of the parent
};

struct PageStyle {
    // Not part of the style registry: to_page_settings turns it into a page, and each side or
    // margin left unset keeps the default there.
    RECORD(PageStyle, "");
    FIELD(std::optional<HwpUnit>, width, nullable, "");
    FIELD(std::optional<HwpUnit>, height, nullable, "");
    FIELD(std::optional<HwpUnit>, margin_top, nullable, "");
    FIELD(std::optional<HwpUnit>, margin_bottom, nullable, "");
    FIELD(std::optional<HwpUnit>, margin_left, nullable, "");
    FIELD(std::optional<HwpUnit>, margin_right, nullable, "");
    FIELD(std::optional<HwpUnit>, header_margin, nullable, "");
    FIELD(std::optional<HwpUnit>, footer_margin, nullable, "");

    /// A4 but for what is set.
    PageSettings to_page_settings() const;
};

/// The name of the style for each kind of Markdown element.
struct MarkdownMapping {
    // An entry left unset names no style. The names that are set can be checked only against a
    // finished registry, so build_style_registry does that at its end.
    RECORD(MarkdownMapping, "");
    FIELD(std::optional<std::string>, body, nullable, "");
    FIELD(std::optional<std::string>, heading1, nullable, "");
    FIELD(std::optional<std::string>, heading2, nullable, "");
    FIELD(std::optional<std::string>, heading3, nullable, "");
    FIELD(std::optional<std::string>, heading4, nullable, "");
    FIELD(std::optional<std::string>, heading5, nullable, "");
    FIELD(std::optional<std::string>, heading6, nullable, "");
    FIELD(std::optional<std::string>, code, nullable, "");
    FIELD(std::optional<std::string>, blockquote, nullable, "");
    FIELD(std::optional<std::string>, list_item, nullable, "");
};

struct Template {
    // The same type holds a template as written and one with its inheritance resolved, and nothing
    // in it tells them apart. The caller must know which one it has, since build_style_registry
    // takes only the second.
    RECORD(Template, "");
    FIELD(TemplateMeta, meta, required, "");
    FIELD(std::optional<PageStyle>, page, nullable, "");
    // A list and not a map, because the order counts: the second style here gets position 1 among
    // the styles, character shapes and paragraph shapes of the registry. It may be left out when
    // written, but build_style_registry refuses an empty list.
    FIELD(std::vector<NamedStyle>, styles, defaulted, "");  ///< written as a mapping; each name once
    FIELD(std::vector<TemplateTabDef>, tabs, defaulted, "");
    // Numberings and bullets already have the types of the model and are copied into the registry
    // unchanged, unlike tabs, which resolve_tab converts.
    FIELD(std::vector<NumberingDef>, numberings, defaulted, "");
    FIELD(std::vector<BulletDef>, bullets, defaulted, "");
    FIELD(std::optional<MarkdownMapping>, markdown_mapping, nullable, "");
};

}  // namespace quirebox
