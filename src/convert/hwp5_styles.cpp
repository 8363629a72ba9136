/*
 * Turns the decoded tables of a HWP 5.0 file into a style store. carry_styles first finds the
 * package ids of the pictures in fills, then runs one projection function over each table of
 * records. The projections unpack bit fields and replace numeric codes with the enumerations and
 * names of the store. Records refer to each other by number, so a projected table keeps the order
 * and length of its source. A tab stop before zero or an unknown kind of fill is dropped with a
 * warning, but the entry that held it stays.
 */
#include "convert/hwp5_styles.h"

#include <ranges>
#include <set>

#include "core/style_defaults.h"
#include "foundation/text.h"
#include "hwp5/projection/looks.h"
#include "hwpx/mapping/copy.h"
#include "hwpx/package_names.h"

namespace quirebox {
namespace {

using namespace hwp5;

// ---- Fonts and characters

/// The file lists the fonts of all languages one after the other.
std::vector<HwpxFont> project_fonts(const Hwp5DocInfo& info) {
    // Without id mappings the first count is UINT32_MAX and the others are 0, so all names go to
    // the first language.
    const auto counts = info.id_mappings.value_or(record::IdMappings{{UINT32_MAX}}).font_counts;
    std::vector<HwpxFont> fonts;
    // Ids start again at 0 for each language, while fonts.size() runs on as the index into
    // face_names. With counts 2 and 1, names 0 and 1 become ids 0 and 1 of the first language, and
    // name 2 becomes id 0 of the second. The loop also ends when the names run out, so a count
    // that is too high reads nothing past the list.
    for (std::size_t language = 0; language < counts.size(); ++language)
        for (std::uint32_t id = 0; id < counts[language] && fonts.size() < info.face_names.size(); ++id)
            fonts.push_back({id, info.face_names[fonts.size()].name, std::string(font_langs[language])});
    return fonts;
}

// Copying converts each value to the element type of LanguageValues, so tables of different number
// types can share this. `values` must not have more entries than `wide`.
std::optional<LanguageValues> by_language(const auto& values) {
    LanguageValues wide;
    std::ranges::copy(values, wide.begin());
    return unless_alike(wide);
}

/// The store has no colour where packages have none or black.
std::optional<Color> unless_plain(std::uint32_t word) {
    // The mark for no colour is compared with the raw word, before the word is read as a colour.
    if (word == no_color.value || color_of(word) == Color()) return {};
    return color_of(word);
}

/// The shapes of lines under and through text count from the solid one.
template <class Shape>
Shape stroke_shape(std::uint32_t code) {
    // Codes 10 and 11 are mapped by hand and do not take part in the shift by one: code 0 asks
    // line_kind for 1, and code 9 asks it for 10.
    constexpr std::uint32_t three_lines = 10, wave = 11;
    if (code == three_lines) return Shape::ThickSlimThick;
    return code == wave ? Shape::Wave : line_kind<Shape>(code + 1);
}

HwpxCharShape project_char_shape(const record::CharShape& shape) {
    using enum VerticalPosition;
    const std::uint32_t word = shape.properties;
    const auto& fonts = shape.fonts;
    // Shape 0 is a solid line, so the shape bits alone cannot say that there is no strikeout. Bits
    // 18 to 20 must be set too, and shape 15 also counts as none.
    const bool is_struck_out = bits(word, 18, 20) != 0 && bits(word, 26, 29) != 15;
    // Two bits choose the entry, so the index is 0 to 3 and the table needs all four entries. Code
    // 2 gives no underline.
    constexpr UnderlineType underlines[] = {UnderlineType::None, UnderlineType::Bottom, UnderlineType::None,
                                            UnderlineType::Top};
    // The store has one main value for ratio, spacing, size and offset, taken from the first
    // language. Ratio and spacing also go through by_language, for shapes whose languages differ.
    // If bits 15 and 16 are both set, superscript wins.
    return {
        .font_ref = {fonts[0], fonts[1], fonts[2], fonts[3], fonts[4], fonts[5], fonts[6]},
        .height = length_of(shape.height),
        .text_color = color_of(shape.text_color),
        .shade_color = unless_plain(shape.shade_color),
        .bold = bit(word, 1),
        .italic = bit(word, 0),
        .underline_type = underlines[bits(word, 2, 3)],
        .underline_shape = stroke_shape<UnderlineShape>(bits(word, 4, 7)),
        .underline_color = unless_plain(shape.underline_color),
        .strikeout_shape = is_struck_out ? stroke_shape<StrikeoutShape>(bits(word, 26, 29)) : StrikeoutShape::None,
        .strikeout_color = unless_plain(shape.strikeout_color),
        .vertical_position = bit(word, 15)   ? Superscript
                             : bit(word, 16) ? Subscript
                                             : Normal,
        .outline_type = bits(word, 8, 10) != 0 ? OutlineType::Solid : OutlineType::None,
        .shadow_type = bits(word, 11, 12) != 0 ? ShadowType::Drop : ShadowType::None,
        .emboss_type = bit(word, 13) ? EmbossType::Emboss : EmbossType::None,
        .engrave_type = bit(word, 14) ? EngraveType::Engrave : EngraveType::None,
        .emphasis = value_up_to(EmphasisType::DotBelow, bits(word, 21, 24)),
        .ratio = shape.ratios[0],
        .spacing = shape.spacings[0],
        .rel_sz = shape.sizes[0],
        .char_offset = shape.offsets[0],
        .use_kerning = bit(word, 30),
        .use_font_space = bit(word, 25),
        .border_fill_id = shape.border_fill,  // even 0: without one it would be fill 2, which may have lines
        .ratio_by_language = by_language(shape.ratios),
        .spacing_by_language = by_language(shape.spacings),
    };
}

// ---- Paragraphs

HwpxParaShape project_para_shape(const record::ParaShape& shape) {
    using enum Alignment;
    using enum WordBreak;
    const std::uint32_t word = shape.properties;
    // The type and the amount of the line spacing must come from the same place. With line_spacing
    // present, the type is in the low five bits of line_properties. Without it, the type is in the
    // low two bits of the main word and the amount is old_line_spacing.
    const std::uint32_t spacing_type = shape.line_spacing ? bits(shape.line_properties, 0, 4) : bits(word, 0, 1);
    const auto& offsets = shape.border_offsets;
    // The heading type has two bits, so the cast sees 0 to 3 and relies on HeadingType having its
    // values in the order of the file. The heading level comes from its own field if there is one,
    // else from three bits, which give 0 to 7. It is capped at 9, so 12 becomes 9.
    HwpxParaShape result{
        .alignment =
            meaning_of(bits(word, 2, 4), std::array{Justify, Left, Right, Center, Distribute, DistributeFlush}),
        .margin_left = length_of(shape.left),
        .margin_right = length_of(shape.right),
        .indent = length_of(shape.indent),
        .spacing_before = length_of(shape.before),
        .spacing_after = length_of(shape.after),
        .line_spacing = shape.line_spacing.value_or(shape.old_line_spacing),
        .line_spacing_type = value_up_to(LineSpacingType::AtLeast, spacing_type),
        .snap_to_grid = bit(word, 8),
        .break_type = bit(word, 19) ? BreakType::Page : BreakType::None,
        .keep_with_next = bit(word, 17),
        .keep_lines_together = bit(word, 18),
        .widow_orphan = bit(word, 16),
        .break_latin_word = meaning_of(bits(word, 5, 6), std::array{KeepWord, Hyphenation, BreakWord}),
        .break_non_latin_word = bit(word, 7) ? BreakWord : KeepWord,
        .heading_type = static_cast<HeadingType>(bits(word, 23, 24)),
        .heading_id_ref = shape.numbering,
        .heading_level = std::min(shape.level.value_or(bits(word, 25, 27)), 9U),
        .tab_pr_id_ref = shape.tabs,
        .condense = bits(word, 9, 15),
        .border_offsets = {offsets[0], offsets[1], offsets[2], offsets[3]},
    };
    // Border fills count from 1, so 0 refers to none and the store's own default stays. Character
    // shapes differ: they pass the 0 on.
    if (shape.border_fill != 0) result.border_fill_id = shape.border_fill;
    return result;
}

// Only the bad stop is left out. The definition stays even if it has no stops left, because
// dropping it would shift the ids of those after it.
TabDef project_tab_def(const record::TabDef& record, std::uint32_t id, Hwp5Warnings& warnings) {
    TabDef tabs{.id = id, .auto_tab_left = bit(record.properties, 0), .auto_tab_right = bit(record.properties, 1)};
    // Positions are halved on the way to the store: 8000 becomes 4000.
    for (const auto& [position, kind, leader] : record.stops) {
        if (position >= 0)
            tabs.stops.push_back(
                {length_of(position / 2), value_up_to(TabAlign::Decimal, kind), std::string(line_name(leader))});
        else
            warnings.add(
                Hwp5Warning::ProjectionFallback,
                {"style.tab_def.stop", filled("tab_def={} negative_position={}; dropping_stop", id, position / 2)});
    }
    return tabs;
}

// The values are given by position, so their order must match the fields of HwpxStyle. The numbers
// of the shapes and of the next style are copied unchanged, which works because those tables keep
// their order.
HwpxStyle project_style(const record::Style& style, std::uint32_t id) {
    return {id,
            bit(style.properties, 0) ? "CHAR" : "PARA",
            style.name,
            style.english_name,
            style.para_shape,
            style.char_shape,
            style.next,
            style.language,
            style.lock_form};
}

// ---- Numberings and bullets

ParaHead project_head(const record::Hwp5ParaHead& record) {
    ParaHead head{.checkable = bit(record.properties, 5),
                  .width_adjust = record.width_adjust,
                  .auto_indent = bit(record.properties, 3)};
    if (!bit(record.properties, 4)) head.text_offset = record.text_offset;  // else a length, and the store has percent
    // UINT32_MAX marks a head without a character shape of its own. Passed on, it would refer to a
    // shape that does not exist.
    if (record.char_shape != UINT32_MAX) head.char_pr_id_ref = record.char_shape;
    return head;
}

// The record splits its levels into two lists and the store has one, so the deep levels go behind
// the others and continue their count.
NumberingDef project_numbering_def(const record::Numbering& record, std::uint32_t id) {
    using enum NumberFormatType;
    // Digits stand in for the formats that the store has no name for.
    constexpr NumberFormatType formats[] = {
        Digit,      CircledDigit, RomanCapital,      RomanSmall,     LatinCapital,
        LatinSmall, Digit,        CircledLatinSmall, HangulSyllable, CircledHangulSyllable,
        HangulJamo};
    NumberingDef numbering{.id = id, .start = record.start};
    for (const auto* levels : {&record.levels, &record.deep_levels}) {
        for (const record::NumberingLevel& level : *levels) {
            ParaHead& head = numbering.levels.emplace_back(project_head(level.head));
            head.start = level.start;
            // The size is read after the head was added, so the first level is 1, not 0.
            head.level = static_cast<std::uint32_t>(numbering.levels.size());
            // Codes 0 and 6 both give Digit; code 8 gives HangulSyllable.
            head.num_format = meaning_of(bits(level.head.properties, 5, 9), formats);
            head.text = level.text;
        }
    }
    return numbering;
}

std::string bullet_text(char16_t unit) {
    std::string text;
    // A unit from 0xD800 to 0xDFFF is half of a surrogate pair. Alone it is no character and has
    // no valid UTF-8 form, so a black circle takes its place. Other units, such as 0x2022, are
    // encoded as they are.
    append_utf8(unit >= 0xD800 && unit <= 0xDFFF ? U'●' : unit, text);
    return text;
}

BulletDef project_bullet_def(const record::Bullet& record, std::uint32_t id) {
    // Of the image only its presence is carried, not its number.
    BulletDef bullet{.id = id,
                     .bullet_char = bullet_text(record.character),
                     .use_image = record.image != 0,
                     .para_head = project_head(record.head)};
    // Both 0 and a space count as no checked character, and checked_char then keeps its default.
    if (record.checked_character != 0 && record.checked_character != u' ')
        bullet.checked_char = bullet_text(record.checked_character);
    return bullet;
}

// ---- Borders and fills

HwpxBorderLine project_line(const record::BorderLine& line) {
    // Kind and width are codes in the record and names in the store, so both go through lookups.
    return {std::string(line_name(line.kind)), std::string(line_width(line.width)),
            write_color(color_or_none(line.color))};
}

// `shape` indexes a table of eight, so it must be 0 to 7; the callers pass three bits. Code 0
// draws nothing, codes 3, 6 and 7 have names of their own, and the other four all give CENTER.
HwpxDiagonalLine project_diagonal(std::uint32_t shape, bool is_crooked, bool is_counter) {
    constexpr const char* shapes[] = {"NONE",   "CENTER", "CENTER",       "CENTER_BELOW",
                                      "CENTER", "CENTER", "CENTER_ABOVE", "ALL"};
    return {shapes[shape], is_crooked, is_counter};
}

HwpxGradientFill project_gradient(const record::GradationFill& fill, std::uint8_t transparency) {
    // The first seven fields are given by position and must follow the order in HwpxGradientFill.
    // The colours are added below in the order of the record.
    HwpxGradientFill gradient{gradient_type(fill.type), fill.angle,  fill.center_x, fill.center_y, fill.blur,
                              fill.blur_center,         transparency};
    for (const std::uint32_t color : fill.colors) gradient.colors.push_back(color_of(color));
    return gradient;
}

// The mode code is the index into the names, so their order must not change: 0 is TILE, 5 is TOTAL
// and 6 is CENTER.
HwpxImageFill project_image_fill(const record::Fill& fill, const std::string& picture_id) {
    // clang-format off
    constexpr const char* modes[] = {
        "TILE", "TILE_HORZ_TOP", "TILE_HORZ_BOTTOM", "TILE_VERT_LEFT", "TILE_VERT_RIGHT", "TOTAL", "CENTER", "CENTER_TOP",
        "CENTER_BOTTOM", "LEFT_CENTER", "LEFT_TOP", "LEFT_BOTTOM", "RIGHT_CENTER", "RIGHT_TOP", "RIGHT_BOTTOM", "ZOOM"};
    // clang-format on
    const std::string mode = meaning_of(fill.image_mode, modes), effect(effect_name(fill.image.effect));
    return {mode, picture_id, fill.image.brightness, fill.image.contrast, effect, fill.transparency};
}

/// The ids that the pictures of fills will have in the package, by the numbers that the fills hold.
using FillPictures = std::map<std::uint16_t, std::string>;

// Joins two tables: the number in a fill leads to a name, and the name to an id. The ids are made
// from the names of all pictures, not just those that fills use.
FillPictures fill_pictures(const Hwp5Decoded& decoded) {
    const auto names = std::views::keys(decoded.images);
    const auto ids = picture_ids({names.begin(), names.end()});
    FillPictures pictures;
    // Each name here must also be a key of decoded.images, because `at` throws for a name without
    // an id.
    for (const auto& [number, name] : decoded.fill_images) pictures[number] = ids.at(name);
    return pictures;
}

// Sets at most one of the solid, gradient and image fills. border.id must be set before the call,
// because the warning names it.
void project_fill(const record::Fill& fill, const FillPictures& pictures, HwpxBorderFill& border,
                  Hwp5Warnings& warnings) {
    switch (fill.type) {
        case record::Fill::None: break;
        case record::Fill::Solid:
            border.fill = WinBrush{write_color(color_or_none(fill.solid.color)),
                                   write_color(color_or_none(fill.solid.pattern_color)), value_text(fill.transparency)};
            // Without a known pattern the brush keeps its colours and gets no hatch.
            if (const auto pattern = pattern_type(fill.solid.pattern)) border.fill_hatch_style = wire_name(*pattern);
            break;
        case record::Fill::Gradation: border.gradient_fill = project_gradient(fill.gradation, fill.transparency); break;
        case record::Fill::Image:  // the reader has told of those that are missing
            // A number without a picture leaves the border with no fill, and no second warning is
            // added.
            if (const auto picture = pictures.find(fill.image.bin_item); picture != pictures.end())
                border.image_fill = project_image_fill(fill, picture->second);
            break;
        default:
            warnings.add(Hwp5Warning::ProjectionFallback,
                         {"style.border_fill.fill",
                          filled("border_fill={} unknown_fill_type={}; dropping_fill", border.id, fill.type)});
    }
}

// The two diagonals have separate bits for shape, crookedness and direction. With the word 0x48,
// bits 3 and 6 are set, so both shapes read as 2 and both diagonals are CENTER.
HwpxBorderFill project_border_fill(const record::BorderFill& record, std::uint32_t id, const FillPictures& pictures,
                                   Hwp5Warnings& warnings) {
    const std::uint32_t word = record.properties;
    HwpxBorderFill border{
        .id = id,
        .three_d = bit(word, 0),
        .shadow = bit(word, 1),
        .left = project_line(record.left),
        .right = project_line(record.right),
        .top = project_line(record.top),
        .bottom = project_line(record.bottom),
        .diagonal = project_line(record.diagonal),
        .slash = project_diagonal(bits(word, 2, 4), bits(word, 8, 9) != 0, bit(word, 11)),
        .back_slash = project_diagonal(bits(word, 5, 7), bit(word, 10), bit(word, 12)),
    };
    // The store has each diagonal type twice, in the line and beside it, and the two must agree.
    border.slash_type = border.slash.border_type;
    border.back_slash_type = border.back_slash.border_type;
    project_fill(record.fill, pictures, border, warnings);
    return border;
}

/// A table whose ids count from `id`.
auto project_all(const auto& records, std::uint32_t id, auto project, auto&... more) {
    // The call inside decltype is not evaluated, so records[0] is harmless for an empty table.
    std::vector<decltype(project(records[0], id, more...))> table;
    table.reserve(records.size());
    // No record is skipped, so an id is the first id plus the position: counted from 1, the third
    // border fill gets 3.
    for (const auto& record : records) table.push_back(project(record, id++, more...));
    return table;
}

}  // namespace

HwpxStyleStore carry_styles(Hwp5Decoded& decoded) {
    const Hwp5DocInfo& info = decoded.style_source;
    const FillPictures pictures = fill_pictures(decoded);
    // Styles and tabs count from 0, but border fills, numberings and bullets from 1. Another start
    // would make the references in shapes and text miss by one. The initialisers run in order, so
    // warnings about border fills come before those about tabs.
    HwpxStyleStore store{
        .fonts = project_fonts(info),
        .styles = project_all(info.styles, 0, project_style),
        .border_fills = project_all(info.border_fills, 1, project_border_fill, pictures, decoded.warnings),
        .numberings = project_all(info.numberings, 1, project_numbering_def),
        .bullets = project_all(info.bullets, 1, project_bullet_def),
        .tabs = project_all(info.tab_defs, 0, project_tab_def, decoded.warnings),
    };
    // Character and paragraph shapes are projected without an id, so their position is what the
    // references count on.
    std::ranges::transform(info.char_shapes, std::back_inserter(store.char_shapes), project_char_shape);
    std::ranges::transform(info.para_shapes, std::back_inserter(store.para_shapes), project_para_shape);
    return store;
}

}  // namespace quirebox
