/*
 * Moves the style tables between the header's structures and the style store, one statement for
 * both directions wherever the two sides have the same form. copy_styles picks a FromWire or
 * ToWire, copy_tables hands it as `copy` to copy_table for each table, and the list calls copy
 * items through the copy_fields overload for their types. Where the sides differ, the code asks
 * copy.reading, which is true from header to store. Order matters in places: counts follow their
 * lists, and fixed header values go into elements that child calls made before.
 */
#include "hwpx/mapping/style.h"

#include <algorithm>
#include <bit>

#include "foundation/text.h"
#include "hwpx/mapping/copy.h"
#include "hwpx/mapping/words/style.h"

namespace quirebox {
inline namespace {  // so that FromWire and ToWire find copy_fields

// Reading leaves the shape's border fill unset for this id and writing puts it back, so a stored 2
// and an unset one give the same header.
constexpr std::uint32_t usual_border_fill = 2;  // of characters; the store has none for it
constexpr std::uint32_t no_char_shape = 0xFFFFFFFF;

// ---- Values with a form of their own

/// Unlike those of drawings, these colours cannot be "none".
void copy_color(auto copy, std::string& header, Color& color) {
    // Text that is no colour, "none" included, gives a default Color and not an error.
    if (copy.reading) color = parse_hwpx_color(header).value_or(Color());
    else header = color.fmt_hex();
}

/// Black is as good as no colour.
void copy_color(auto copy, std::string& header, std::optional<Color>& color, std::string_view none) {
    // value_or makes an unset colour and a default one alike, so color-> is reached only with a
    // value. On reading, an empty optional is unequal to Color() and stays empty. With `none` as
    // "#000000", that text is read as unset, and an unset colour is written as "#000000".
    if (!copy.reading) header = color.value_or(Color()) == Color() ? none : color->fmt_hex();
    else if (color = parse_hwpx_color(header); color == Color()) color.reset();
}

void copy_length(auto copy, std::optional<HxUnitValue>& header, HwpUnit& length) {
    if (auto* number = copy.child(header)) {
        copy(number->value, length);
        number->unit = "HWPUNIT";
    }
}

/// One value for all languages.
void copy_languages(auto copy, std::optional<HxLangValues>& header, std::int32_t& value) {
    // Reading takes the Hangul value for all; writing repeats the one value, so 95 becomes seven
    // times 95.
    if (!copy.reading) header = {value, value, value, value, value, value, value};
    else if (header) value = header->hangul;
}

/// The same, and one for each language where they differ.
void copy_languages(auto copy, std::optional<HxLangValues>& header, std::int32_t& value,
                    std::optional<LanguageValues>& by_language) {
    copy_languages(copy, header, value);
    // The cast moves bytes and not names, so both structs must list the languages in the same
    // order. The compiler checks only that they are equal in size and trivially copyable.
    if (copy.reading && header) by_language = unless_alike(std::bit_cast<LanguageValues>(*header));
    // This must come after the call above, which has filled all seven with the common value; the
    // separate values replace them.
    if (!copy.reading && by_language) header = std::bit_cast<HxLangValues>(*by_language);
}

// ---- Borders

void copy_fields(auto copy, HxBorderLine& header, HwpxBorderLine& line) {
    copy(header.type, line.line_type);
    copy(header.width, line.width);
    copy(header.color, line.color);
}

void copy_fields(auto copy, HxDiagonalBorder& header, HwpxDiagonalLine& line) {
    copy(header.type, line.border_type);
    copy(header.Crooked, line.crooked);
    copy(header.isCounter, line.is_counter);
}

void copy_fields(auto copy, header::HxWinBrush& header, HwpxFill& fill) {
    // The fill must already hold a WinBrush, on reading too, or std::get throws
    // std::bad_variant_access.
    auto& brush = std::get<WinBrush>(fill);
    copy(header.faceColor, brush.face_color);
    copy(header.hatchColor, brush.hatch_color);
    copy(header.alpha, brush.alpha);
}

void copy_fields(auto copy, HxGradColor& header, Color& color) { copy_color(copy, header.value, color); }

void copy_fields(auto copy, HxGradation& header, HwpxGradientFill& fill) {
    copy(header.type, fill.gradient_type);
    copy(header.angle, fill.angle);
    copy(header.centerX, fill.center_x);
    copy(header.centerY, fill.center_y);
    copy(header.step, fill.step);
    copy(header.stepCenter, fill.step_center);
    copy(header.alpha, fill.alpha);
    copy.list(header.color, fill.colors);
    // Taken from the list just copied, so it has to follow that call. On reading it changes only
    // the header; the number of colours in the store is the length of its vector.
    header.colorNum = static_cast<std::int32_t>(header.color.size());
}

void copy_fields(auto copy, header::HxImgBrush& header, HwpxImageFill& fill) {
    copy(header.mode, fill.mode);
    // Dereferenced without a test: on reading, copy_brush comes here only if the img element is
    // there, and on writing the child call makes it.
    auto& image = *copy.child(header.img);
    copy(image.binaryItemIDRef, fill.binary_item_id_ref);
    copy(image.bright, fill.bright);
    copy(image.contrast, fill.contrast);
    copy(image.effect, fill.effect);
    copy(image.alpha, fill.alpha);
}

/// One brush counts: the first in the header, the last in the store.
void copy_brush(auto copy, header::HxFillBrush& header, HwpxBorderFill& fill) {
    // On writing, image goes before gradient and gradient before solid, so a store with a solid
    // and a gradient fill writes the gradient alone. On reading the order is reversed: a header
    // with winBrush and gradation gives the solid fill. Writing needs at least one fill set, which
    // the caller makes sure of, as the solid case is taken when the other two are missing.
    const bool is_solid = copy.reading ? header.winBrush.has_value() : !fill.gradient_fill && !fill.image_fill;
    const bool is_gradient = copy.reading ? header.gradation.has_value() : !fill.image_fill;
    if (is_solid) {
        copy.child(header.winBrush, fill.fill);
        copy(header.winBrush->hatchStyle, fill.fill_hatch_style);
    } else if (is_gradient) {
        copy.child(header.gradation, fill.gradient_fill);
    } else if (!copy.reading || (header.imgBrush && header.imgBrush->img)) {
        copy.child(header.imgBrush, fill.image_fill);
    }
}

/// A diagonal has its kind twice in the store. The one in the line counts, unless it says that there is none.
void copy_diagonal(auto copy, HxDiagonalBorder& header, HwpxDiagonalLine& line, std::string& type) {
    copy_fields(copy, header, line);
    // At this point header.type is what the line gave. If that is "NONE" on writing, the separate
    // type replaces it: a line with "NONE" and a type of "CENTER" gives "CENTER". On reading both
    // places get the header's type.
    if (copy.reading || header.type == "NONE") copy(header.type, type);
}

void copy_fields(auto copy, HxBorderFill& header, HwpxBorderFill& fill) {
    copy(header.id, fill.id);
    copy(header.threeD, fill.three_d);
    copy(header.shadow, fill.shadow);
    copy(header.centerLine, fill.center_line);
    copy_diagonal(copy, header.slash, fill.slash, fill.slash_type);
    copy_diagonal(copy, header.backSlash, fill.back_slash, fill.back_slash_type);
    copy_fields(copy, header.leftBorder, fill.left);
    copy_fields(copy, header.rightBorder, fill.right);
    copy_fields(copy, header.topBorder, fill.top);
    copy_fields(copy, header.bottomBorder, fill.bottom);
    copy.child(header.diagonal, fill.diagonal);

    // A border fill with no brush gets no fillBrush element. Through this test copy_brush can also
    // count on one of the three being set when it writes.
    if (!copy.reading && (fill.fill || fill.gradient_fill || fill.image_fill)) header.fillBrush.emplace();
    if (header.fillBrush) copy_brush(copy, *header.fillBrush, fill);
}

// ---- Characters

void copy_fields(auto copy, HxFontRef& header, HwpxFontRef& fonts) {
    copy(header.hangul, fonts.hangul);
    copy(header.latin, fonts.latin);
    copy(header.hanja, fonts.hanja);
    copy(header.japanese, fonts.japanese);
    copy(header.other, fonts.other);
    copy(header.symbol, fonts.symbol);
    copy(header.user, fonts.user);
}

void copy_fields(auto copy, HxCharPr& header, HwpxCharShape& shape) {
    copy(header.height, shape.height);
    copy_color(copy, header.textColor, shape.text_color);
    copy_color(copy, header.shadeColor, shape.shade_color, "none");
    copy(header.useFontSpace, shape.use_font_space);
    copy(header.useKerning, shape.use_kerning);
    copy(header.symMark, shape.emphasis);
    if (auto* fonts = copy.child(header.fontRef)) copy_fields(copy, *fonts, shape.font_ref);
    copy_languages(copy, header.ratio, shape.ratio, shape.ratio_by_language);
    copy_languages(copy, header.spacing, shape.spacing, shape.spacing_by_language);
    copy_languages(copy, header.relSz, shape.rel_sz);
    copy_languages(copy, header.offset, shape.char_offset);
    copy(header.bold, shape.bold);
    copy(header.italic, shape.italic);
    if (auto* underline = copy.child(header.underline)) {
        copy(underline->type, shape.underline_type);
        copy(underline->shape, shape.underline_shape);
        copy_color(copy, underline->color, shape.underline_color, "#000000");
    }
    if (auto* strikeout = copy.child(header.strikeout)) {
        copy(strikeout->shape, shape.strikeout_shape);
        copy_color(copy, strikeout->color, shape.strikeout_color, "#000000");
    }
    if (auto* outline = copy.child(header.outline)) copy(outline->type, shape.outline_type);
    if (auto* shadow = copy.child(header.shadow)) copy(shadow->type, shape.shadow_type);
    copy(header.emboss, shape.emboss_type);
    copy(header.engrave, shape.engrave_type);

    using enum VerticalPosition;
    if (copy.reading) {
        // With both marks in the header, superscript wins.
        shape.vertical_position = header.supscript ? Superscript : header.subscript ? Subscript : Normal;
        if (header.borderFillIDRef != usual_border_fill) shape.border_fill_id = header.borderFillIDRef;
    } else {
        header.supscript = shape.vertical_position == Superscript;
        header.subscript = shape.vertical_position == Subscript;
        header.borderFillIDRef = shape.border_fill_id.value_or(usual_border_fill);
        // The child call above has made the shadow element by now. Only its type comes from the
        // store; colour and offsets are fixed.
        header.shadow->color = "#B2B2B2";
        header.shadow->offsetX = header.shadow->offsetY = 10;
    }
}

// ---- Paragraphs

void copy_border(auto copy, HxBorder& header, HwpxParaShape& shape) {
    // The header has a plain number with 0 for no border fill, the store an optional, so the id
    // goes through a local. Reading leaves the store's id unset for 0, and writing gives 0 for an
    // unset one, as when only the offsets are set.
    std::uint64_t id = shape.border_fill_id.value_or(0);
    copy(header.borderFillIDRef, id);
    if (copy.reading && id != 0) shape.border_fill_id = id;
    copy(header.offsetLeft, shape.border_offsets.left);
    copy(header.offsetRight, shape.border_offsets.right);
    copy(header.offsetTop, shape.border_offsets.top);
    copy(header.offsetBottom, shape.border_offsets.bottom);
}

void copy_fields(auto copy, HxParaPr& header, HwpxParaShape& shape) {
    copy(header.tabPrIDRef, shape.tab_pr_id_ref);
    copy(header.condense, shape.condense);
    copy(header.snapToGrid, shape.snap_to_grid);
    copy(header.checked, shape.checked);
    if (auto* align = copy.child(header.align)) copy(align->horizontal, shape.alignment);
    if (auto* heading = copy.child(header.heading)) {
        copy(heading->type, shape.heading_type);
        copy(heading->idRef, shape.heading_id_ref);
        copy(heading->level, shape.heading_level);
    }
    if (auto* margin = copy.child(header.margin)) {
        copy_length(copy, margin->intent, shape.indent);
        copy_length(copy, margin->left, shape.margin_left);
        copy_length(copy, margin->right, shape.margin_right);
        copy_length(copy, margin->prev, shape.spacing_before);
        copy_length(copy, margin->next, shape.spacing_after);
    }
    if (auto* spacing = copy.child(header.lineSpacing)) {
        copy(spacing->type, shape.line_spacing_type);
        copy(spacing->value, shape.line_spacing);
        spacing->unit = "HWPUNIT";
    }
    if (auto* breaks = copy.child(header.breakSetting)) {
        copy(breaks->breakLatinWord, shape.break_latin_word);
        copy(breaks->widowOrphan, shape.widow_orphan);
        copy(breaks->keepWithNext, shape.keep_with_next);
        copy(breaks->keepLines, shape.keep_lines_together);
        copy(breaks->lineWrap, shape.line_wrap);
        // Outside Latin text the two words have each other's meaning.
        using enum WordBreak;
        if (copy.reading) {
            shape.break_non_latin_word = breaks->breakNonLatinWord == "BREAK_WORD" ? KeepWord : BreakWord;
            // Any number but 0 means a page break before the paragraph. The other way, only
            // BreakType::Page gives 1, and other kinds of break give 0.
            shape.break_type = breaks->pageBreakBefore != 0 ? BreakType::Page : BreakType::None;
            // Replaces the raw text copied above, so that " break " and "BREAK" are stored alike.
            shape.line_wrap = upper_case(trimmed(breaks->lineWrap));
            if (shape.line_wrap.empty()) shape.line_wrap = "BREAK";
        } else {
            breaks->breakNonLatinWord = shape.break_non_latin_word == BreakWord ? "KEEP_WORD" : "BREAK_WORD";
            breaks->pageBreakBefore = shape.break_type == BreakType::Page;
        }
    }
    // A border element is made only if there is an id or an offset that differs from the initial
    // ones. Offsets alone are enough, or they would be lost.
    if (!copy.reading && (shape.border_fill_id || shape.border_offsets != BorderOffsets{})) header.border.emplace();
    if (header.border) copy_border(copy, *header.border, shape);
    if (!copy.reading) {
        header.align->vertical = "BASELINE";
        header.autoSpacing.emplace();
    }
}

// ---- Tabs, numberings, bullets, styles

void copy_fields(auto copy, HxTabItem& header, TabStop& stop) {
    copy(header.pos, stop.position);
    copy(header.type, stop.align);
    copy(header.leader, stop.leader);
    if (copy.reading) stop.leader = upper_case(stop.leader);
}

void copy_fields(auto copy, HxTabPr& header, TabDef& tab) {
    copy(header.id, tab.id);
    copy(header.autoTabLeft, tab.auto_tab_left);
    copy(header.autoTabRight, tab.auto_tab_right);
    copy.list(header.tabItem, tab.stops);
}

void copy_fields(auto copy, HxBulletParaHead& header, ParaHead& head) {
    copy(header.level, head.level);
    copy(header.autoIndent, head.auto_indent);
    copy(header.widthAdjust, head.width_adjust);
    if (header.textOffsetType != "HWPUNIT") copy(header.textOffset, head.text_offset);  // the store has percent only
    copy(header.numFormat, head.num_format);
    copy(header.checkable, head.checkable);
    copy(header.text, head.text);
    if (copy.reading) {
        if (header.charPrIDRef != no_char_shape) head.char_pr_id_ref = header.charPrIDRef;
    } else {
        header.charPrIDRef = head.char_pr_id_ref.value_or(no_char_shape);
        header.align = "LEFT";
        header.textOffsetType = "PERCENT";
    }
}

void copy_fields(auto copy, HxParaHead& header, ParaHead& head) {
    // The cast picks the overload for the part shared with bullets. Without it the call would
    // choose this same function and never end.
    copy_fields(copy, static_cast<HxBulletParaHead&>(header), head);
    copy(header.start, head.start);
    header.useInstWidth = 1;
}

void copy_fields(auto copy, HxNumbering& header, NumberingDef& numbering) {
    copy(header.id, numbering.id);
    copy(header.start, numbering.start);
    copy.list(header.paraHead, numbering.levels);
}

void copy_fields(auto copy, HxBullet& header, BulletDef& bullet) {
    copy(header.id, bullet.id);
    copy(header.char_, bullet.bullet_char);
    copy(header.checkedChar, bullet.checked_char);
    copy(header.useImage, bullet.use_image);
    // A header built for writing has no paraHead yet, and front() below needs one. On reading, a
    // bullet without any leaves the store's head at its initial values.
    if (!copy.reading) header.paraHead.emplace_back();
    if (header.paraHead.empty()) return;

    // The levels of bullets count from 0 in the header.
    HxBulletParaHead& head = header.paraHead.front();
    copy_fields(copy, head, bullet.para_head);
    // Store levels count from 1, so header level 0 is read as 1 and store level 3 is written as 2.
    // The max turns a store level of 0 into 0, where plain unsigned subtraction would wrap round
    // to the highest number.
    if (copy.reading) ++bullet.para_head.level;
    else head.level = std::max(head.level, 1U) - 1;
}

void copy_fields(auto copy, HxStyle& header, HwpxStyle& style) {
    copy(header.id, style.id);
    copy(header.type, style.style_type);
    copy(header.name, style.name);
    copy(header.engName, style.eng_name);
    copy(header.paraPrIDRef, style.para_pr_id_ref);
    copy(header.charPrIDRef, style.char_pr_id_ref);
    copy(header.nextStyleIDRef, style.next_style_id_ref);
    copy(header.langID, style.lang_id);
    copy(header.lockForm, style.lock_form);
}

/// One of the header's tables, which is not there when the store has nothing for it.
template <class Table, class Item, class Value>
void copy_table(auto copy, std::optional<Table>& table, std::vector<Item> Table::*items, std::vector<Value>& values) {
    // Reading never makes a table: a header without one leaves `values` as it was. `items` is a
    // member pointer, as each table type has its own name for its vector.
    if (!copy.reading && !values.empty()) table.emplace();
    if (!table) return;
    copy.list((*table).*items, values);
    table->itemCnt = static_cast<std::uint32_t>(values.size());
}

// References between tables, such as a style's paraPrIDRef, are copied as plain numbers and not
// looked up, so no table has to come before another.
void copy_tables(auto copy, HxRefList& header, HwpxStyleStore& store) {
    copy_table(copy, header.borderFills, &HxBorderFills::borderFill, store.border_fills);
    copy_table(copy, header.charProperties, &HxCharProperties::charPr, store.char_shapes);
    copy_table(copy, header.tabProperties, &HxTabProperties::tabPr, store.tabs);
    copy_table(copy, header.numberings, &HxNumberings::numbering, store.numberings);
    copy_table(copy, header.bullets, &HxBullets::bullet, store.bullets);
    copy_table(copy, header.paraProperties, &HxParaProperties::paraPr, store.para_shapes);
    copy_table(copy, header.styles, &HxStyles::style, store.styles);
}

}  // namespace

// The header is changed on reading too, as counts and units are set in both directions, so a
// caller cannot count on it staying as it was parsed.
void copy_styles(CopyTo side, HxRefList& header, HwpxStyleStore& store) {
    if (side == CopyTo::store) copy_tables(FromWire{.any_case = true}, header, store);
    else copy_tables(ToWire{}, header, store);
}

}  // namespace quirebox
