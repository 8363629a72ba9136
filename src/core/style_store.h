// The style tables of a document: fonts, shapes, styles, border fills, numberings, bullets and tabs.
//
// Character and paragraph shapes are known by their position; everything else keeps the id that it
// has in the document, and references hold that id. Nothing here is checked.
#pragma once

#include <algorithm>
#include <array>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "foundation/enumerations.h"
#include "foundation/values.h"

namespace quirebox {

ENUMERATION(StyleSet, (Classic, Modern, Latest));
ENUMERATION(Alignment, (Left, Center, Right, Justify, Distribute, DistributeFlush));
ENUMERATION(LineSpacingType, (Percentage, Fixed, BetweenLines, AtLeast));
ENUMERATION(BreakType, (None, Column, Page));
ENUMERATION(WordBreak, (KeepWord, BreakWord, Hyphenation));
ENUMERATION(HeadingType, (None, Outline, Number, Bullet));
ENUMERATION(UnderlineType, (None, Bottom, Center, Top));
ENUMERATION(StrikeoutShape, (None, Solid, Dash, Dot, DashDot, DashDotDot, LongDash, Circle, DoubleSlim, SlimThick,
                             ThickSlim, ThickSlimThick, Wave));
ENUMERATION(VerticalPosition, (Normal, Superscript, Subscript));
ENUMERATION(OutlineType, (None, Solid));
ENUMERATION(ShadowType, (None, Drop));
ENUMERATION(EmbossType, (None, Emboss));
ENUMERATION(EngraveType, (None, Engrave));
ENUMERATION(EmphasisType, (None, DotAbove, RingAbove, Tilde, Caron, Side, Colon, GraveAccent, AcuteAccent, Circumflex,
                           Macron, HookAbove, DotBelow));
ENUMERATION(TabAlign, (Left, Right, Center, Decimal));

struct HwpxFont {
    RECORD(HwpxFont, "");
    FIELD(std::uint32_t, id, required, "") = 0;  ///< number within its language slot
    FIELD(std::string, face_name, required, "");
    FIELD(std::string, lang, required, "");  ///< HANGUL, LATIN, HANJA, JAPANESE, OTHER, SYMBOL or USER
};

/// The font of each language slot, by its id.
struct HwpxFontRef {
    RECORD(HwpxFontRef, "");
    FIELD(std::uint64_t, hangul, required, "") = 0;
    FIELD(std::uint64_t, latin, required, "") = 0;
    FIELD(std::uint64_t, hanja, required, "") = 0;
    FIELD(std::uint64_t, japanese, required, "") = 0;
    FIELD(std::uint64_t, other, required, "") = 0;
    FIELD(std::uint64_t, symbol, required, "") = 0;
    FIELD(std::uint64_t, user, required, "") = 0;
};

/// One value for each language slot, in the order of HwpxFontRef.
using LanguageValues = std::array<std::int32_t, 7>;

/// None when one value serves all.
inline std::optional<LanguageValues> unless_alike(const LanguageValues& values) {
    if (std::ranges::count(values, values[0]) == std::ssize(values)) return {};
    return values;
}

struct HwpxCharShape {
    RECORD(HwpxCharShape, "");
    FIELD(HwpxFontRef, font_ref, required, "");
    FIELD(HwpUnit, height, required, "") = {1000};
    FIELD(Color, text_color, required, "");
    FIELD(std::optional<Color>, shade_color, nullable, "");
    FIELD(bool, bold, required, "") = false;
    FIELD(bool, italic, required, "") = false;
    FIELD(UnderlineType, underline_type, required, "") = UnderlineType::None;
    FIELD(UnderlineShape, underline_shape, required, "") = UnderlineShape::Solid;
    FIELD(std::optional<Color>, underline_color, nullable, "");
    FIELD(StrikeoutShape, strikeout_shape, required, "") = StrikeoutShape::None;
    FIELD(std::optional<Color>, strikeout_color, nullable, "");
    FIELD(VerticalPosition, vertical_position, required, "") = VerticalPosition::Normal;
    FIELD(OutlineType, outline_type, required, "") = OutlineType::None;
    FIELD(ShadowType, shadow_type, required, "") = ShadowType::None;
    FIELD(EmbossType, emboss_type, required, "") = EmbossType::None;
    FIELD(EngraveType, engrave_type, required, "") = EngraveType::None;
    FIELD(EmphasisType, emphasis, required, "") = EmphasisType::None;
    // In percent, one value for all language slots.
    FIELD(std::int32_t, ratio, required, "") = 100;
    FIELD(std::int32_t, spacing, required, "") = 0;
    FIELD(std::int32_t, rel_sz, required, "") = 100;
    FIELD(std::int32_t, char_offset, required, "") = 0;
    FIELD(bool, use_kerning, required, "") = false;
    FIELD(bool, use_font_space, required, "") = false;
    FIELD(std::optional<std::uint32_t>, border_fill_id, nullable, "");  ///< none stands for border fill 2
    // Only where the language slots differ; `ratio` and `spacing` are then those of the first.
    FIELD(std::optional<LanguageValues>, ratio_by_language, kept, "");
    FIELD(std::optional<LanguageValues>, spacing_by_language, kept, "");
};

/// From the text of a paragraph to its border.
struct BorderOffsets {
    HwpUnit left, right, top, bottom;
    bool operator==(const BorderOffsets&) const = default;
};

struct HwpxParaShape {
    RECORD(HwpxParaShape, "");
    FIELD(Alignment, alignment, required, "") = Alignment::Left;
    FIELD(HwpUnit, margin_left, required, "");
    FIELD(HwpUnit, margin_right, required, "");
    FIELD(HwpUnit, indent, required, "");  ///< of the first line; negative: hanging
    FIELD(HwpUnit, spacing_before, required, "");
    FIELD(HwpUnit, spacing_after, required, "");
    FIELD(std::int32_t, line_spacing, required, "") = 160;  ///< percent or a length, as the next field says
    FIELD(LineSpacingType, line_spacing_type, required, "") = LineSpacingType::Percentage;
    FIELD(bool, snap_to_grid, required, "") = true;
    FIELD(BreakType, break_type, required, "") = BreakType::None;
    FIELD(bool, keep_with_next, required, "") = false;
    FIELD(bool, keep_lines_together, required, "") = false;
    FIELD(bool, widow_orphan, required, "") = true;
    FIELD(WordBreak, break_latin_word, required, "") = WordBreak::KeepWord;
    FIELD(WordBreak, break_non_latin_word, required, "") = WordBreak::KeepWord;
    FIELD(std::string, line_wrap, required, "") = "BREAK";
    FIELD(std::optional<std::uint64_t>, border_fill_id, nullable, "");
    FIELD(HeadingType, heading_type, required, "") = HeadingType::None;
    FIELD(std::uint32_t, heading_id_ref, required, "") = 0;  ///< of a numbering or a bullet
    FIELD(std::uint32_t, heading_level, required, "") = 0;   ///< from 0
    FIELD(bool, checked, required, "") = false;
    FIELD(std::uint32_t, tab_pr_id_ref, required, "") = 0;
    FIELD(std::uint32_t, condense, required, "") = 0;  ///< of blanks, in percent
    FIELD(BorderOffsets, border_offsets, kept, "");
};

struct HwpxStyle {
    RECORD(HwpxStyle, "");
    FIELD(std::uint32_t, id, required, "") = 0;
    FIELD(std::string, style_type, required, "") = "PARA";  ///< or CHAR
    FIELD(std::string, name, required, "");
    FIELD(std::string, eng_name, required, "");
    FIELD(std::uint32_t, para_pr_id_ref, required, "") = 0;
    FIELD(std::uint32_t, char_pr_id_ref, required, "") = 0;
    FIELD(std::uint32_t, next_style_id_ref, required, "") = 0;
    FIELD(std::uint32_t, lang_id, required, "") = 1042;  ///< Korean
    FIELD(std::uint32_t, lock_form, required, "") = 0;
};

/// Texts as the document spells them: "SOLID", "0.12 mm", "#000000".
struct HwpxBorderLine {
    RECORD(HwpxBorderLine, "");
    FIELD(std::string, line_type, required, "") = "NONE";
    FIELD(std::string, width, required, "") = "0.1 mm";
    FIELD(std::string, color, required, "") = "#000000";
};

struct HwpxDiagonalLine {
    RECORD(HwpxDiagonalLine, "");
    FIELD(std::string, border_type, required, "") = "NONE";
    FIELD(bool, crooked, required, "") = false;
    FIELD(bool, is_counter, required, "") = false;
};

/// Texts as the document spells them; a face colour of "none" fills nothing.
struct WinBrush {
    ALTERNATIVE(WinBrush, "");
    FIELD(std::string, face_color, required, "") = "none";
    FIELD(std::string, hatch_color, required, "") = "#000000";
    FIELD(std::string, alpha, required, "") = "0";
};

struct HwpxFill : std::variant<WinBrush> {
    UNION(HwpxFill, "");
};

struct HwpxGradientFill {
    RECORD(HwpxGradientFill, "");
    FIELD(GradientType, gradient_type, required, "") = GradientType::Linear;
    FIELD(std::int32_t, angle, required, "") = 0;
    FIELD(std::int32_t, center_x, required, "") = 0;
    FIELD(std::int32_t, center_y, required, "") = 0;
    FIELD(std::int32_t, step, required, "") = 0;
    FIELD(std::int32_t, step_center, required, "") = 0;
    FIELD(std::int32_t, alpha, required, "") = 0;
    FIELD(std::vector<Color>, colors, required, "");
};

struct HwpxImageFill {
    RECORD(HwpxImageFill, "");
    FIELD(std::string, mode, required, "");
    FIELD(std::string, binary_item_id_ref, required, "");  ///< the picture's id in the package
    FIELD(std::int32_t, bright, required, "") = 0;
    FIELD(std::int32_t, contrast, required, "") = 0;
    FIELD(std::string, effect, required, "");
    FIELD(std::int32_t, alpha, required, "") = 0;
};

/// At most one of fill, gradient_fill and image_fill is meant to be set.
struct HwpxBorderFill {
    RECORD(HwpxBorderFill, "");
    FIELD(std::uint32_t, id, required, "") = 0;
    FIELD(bool, three_d, required, "") = false;
    FIELD(bool, shadow, required, "") = false;
    FIELD(std::string, center_line, required, "") = "NONE";
    FIELD(HwpxBorderLine, left, required, "");
    FIELD(HwpxBorderLine, right, required, "");
    FIELD(HwpxBorderLine, top, required, "");
    FIELD(HwpxBorderLine, bottom, required, "");
    FIELD(std::optional<HwpxBorderLine>, diagonal, nullable, "");
    FIELD(std::string, slash_type, required, "") = "NONE";
    FIELD(std::string, back_slash_type, required, "") = "NONE";
    FIELD(HwpxDiagonalLine, slash, defaulted, "");
    FIELD(HwpxDiagonalLine, back_slash, defaulted, "");
    FIELD(std::optional<HwpxFill>, fill, nullable, "");
    FIELD(std::optional<std::string>, fill_hatch_style, nullable_tail, "");
    FIELD(std::optional<HwpxGradientFill>, gradient_fill, nullable_tail, "");
    FIELD(std::optional<HwpxImageFill>, image_fill, nullable_tail, "");
};

/// How one level of a numbering, or a bullet, heads its paragraphs.
struct ParaHead {
    RECORD(ParaHead, "");
    FIELD(std::uint32_t, start, required, "") = 0;
    FIELD(std::uint32_t, level, required, "") = 1;  ///< from 1
    FIELD(NumberFormatType, num_format, required, "") = NumberFormatType::Digit;
    FIELD(std::string, text, required, "");  ///< ^n stands for the number of level n
    FIELD(bool, checkable, required, "") = false;
    FIELD(std::uint32_t, text_offset, kept, "") = 50;  ///< between head and text, in percent of the character height
    FIELD(std::int32_t, width_adjust, kept, "") = 0;
    FIELD(bool, auto_indent, kept, "") = true;
    FIELD(std::optional<std::uint32_t>, char_pr_id_ref, kept, "");  ///< character shape of the head itself
};

struct NumberingDef {
    RECORD(NumberingDef, "");
    FIELD(std::uint32_t, id, required, "") = 0;
    FIELD(std::uint32_t, start, required, "") = 0;
    FIELD(std::vector<ParaHead>, levels, required, "");
};

struct BulletDef {
    RECORD(BulletDef, "");
    FIELD(std::uint32_t, id, required, "") = 0;
    FIELD(std::string, bullet_char, required, "");
    FIELD(std::optional<std::string>, checked_char, omitted, "");  ///< set for a checkable bullet
    FIELD(bool, use_image, required, "") = false;
    FIELD(ParaHead, para_head, required, "");
};

inline bool is_checkable(const BulletDef& bullet) { return bullet.checked_char || bullet.para_head.checkable; }

struct TabStop {
    RECORD(TabStop, "");
    FIELD(HwpUnit, position, required, "");
    FIELD(TabAlign, align, required, "") = TabAlign::Left;
    FIELD(std::string, leader, required, "") = "NONE";
};

struct TabDef {
    RECORD(TabDef, "");
    FIELD(std::uint32_t, id, required, "") = 0;
    FIELD(bool, auto_tab_left, required, "") = false;
    FIELD(bool, auto_tab_right, required, "") = false;
    FIELD(std::vector<TabStop>, stops, omitted, "");
};

struct HwpxStyleStore {
    RECORD(HwpxStyleStore, "");
    FIELD(StyleSet, style_set, required, "") = StyleSet::Modern;
    FIELD(std::vector<HwpxFont>, fonts, required, "");
    FIELD(std::vector<HwpxCharShape>, char_shapes, required, "");
    FIELD(std::vector<HwpxParaShape>, para_shapes, required, "");
    FIELD(std::vector<HwpxStyle>, styles, required, "");
    FIELD(std::vector<HwpxBorderFill>, border_fills, required, "");
    FIELD(std::vector<NumberingDef>, numberings, required, "");
    FIELD(std::vector<BulletDef>, bullets, required, "");
    FIELD(std::vector<TabDef>, tabs, required, "");
};

}  // namespace quirebox
