// The records of DocInfo: the tables that the text refers to. A new value is what stands in for a damaged record.
#pragma once

#include <optional>
#include <string>

#include "hwp5/records/lines_and_fills.h"

namespace quirebox::hwp5::record {

/// In the order of font_langs.
template <class Value>
using ByLanguage = std::array<Value, 7>;

struct IdMappings {
    ByLanguage<std::uint32_t> font_counts{};
};
// The order of the calls is the layout of the record, here and in the other fields functions,
// whatever the order of the members. The seven counts of four bytes fill bytes 4 to 31, between
// the two skips.
void fields(auto& io, IdMappings& mappings) {
    io.skip(4);
    io(mappings.font_counts);
    io.skip(28);  // the sizes of the other tables
}

struct BinData {
    std::uint16_t properties = 0;
    std::uint16_t id = 0;  ///< names the stream, and nothing else
    std::string extension;
};
void fields(auto& io, BinData& data) {
    io(data.properties);
    io(data.id);
    io(data.extension);
}

struct FaceName {
    std::uint8_t properties = 0;
    std::string name, alternate_name, default_name;
};
// Bits 7, 6 and 5 say which parts are there, in this order. With properties 0x60 the ten bytes are
// skipped and default_name is read, while alternate_name stays empty. Without that skip
// default_name would start ten bytes early.
void fields(auto& io, FaceName& face) {
    io(face.properties);
    io(face.name);
    if (bit(face.properties, 7)) {
        io.skip(1);
        io(face.alternate_name);
    }
    if (bit(face.properties, 6)) io.skip(10);
    if (bit(face.properties, 5)) io(face.default_name);
}

struct BorderFill {
    std::uint16_t properties = 0;
    BorderLine left, right, top, bottom, diagonal;
    Fill fill;
};
// The sides come as left, right, top and bottom, not around the box. They share one type, so a
// swap here would still compile.
void fields(auto& io, BorderFill& border) {
    io(border.properties);
    io(border.left);
    io(border.right);
    io(border.top);
    io(border.bottom);
    io(border.diagonal);
    io(border.fill);
}

struct CharShape {
    ByLanguage<std::uint16_t> fonts{};
    // sizes copies ratios, so ratios must be declared before it.
    ByLanguage<std::uint8_t> ratios{100, 100, 100, 100, 100, 100, 100}, sizes = ratios;
    ByLanguage<std::int8_t> spacings{}, offsets{};
    std::int32_t height = 1000;
    std::uint32_t properties = 0;
    std::uint32_t text_color = 0, underline_color = 0, shade_color = 0xFFFFFFFF, strikeout_color = 0;
    std::uint16_t border_fill = 0;
};
// The record has spacings between ratios and sizes, and strikeout_color at its very end, apart
// from the other colours. Up to may_end it takes 14 + 4 * 7 + 4 + 4 + 2 + 3 * 4 + 4 = 68 bytes.
void fields(auto& io, CharShape& shape) {
    io(shape.fonts);
    io(shape.ratios);
    io(shape.spacings);
    io(shape.sizes);
    io(shape.offsets);
    io(shape.height);
    io(shape.properties);
    io.skip(2);  // the offset of the shadow
    io(shape.text_color);
    io(shape.underline_color);
    io(shape.shade_color);
    io.skip(4);  // the colour of the shadow
    io.may_end();
    io(shape.border_fill);
    io(shape.strikeout_color);
}

struct TabStop {
    std::int32_t position = 0;
    std::uint8_t kind = 0, leader = 0;
};
// Eight bytes with the two skipped ones, which keep the next stop of the list in step.
void fields(auto& io, TabStop& stop) {
    io(stop.position);
    io(stop.kind);
    io(stop.leader);
    io.skip(2);
}

struct TabDef {
    std::uint32_t properties = 0, count = 0;
    std::vector<TabStop> stops;
};
void fields(auto& io, TabDef& tabs) {
    io(tabs.properties);
    io(tabs.count);
    // The length comes from the record itself, so count has to be read first.
    io.list(tabs.stops, tabs.count);
}

struct Hwp5ParaHead {
    std::uint32_t properties = 0x8;  ///< indents by itself
    std::int16_t width_adjust = 0;
    std::uint16_t text_offset = 50;
    std::uint32_t char_shape = 0xFFFFFFFF;  ///< none of its own
};
void fields(auto& io, Hwp5ParaHead& head) {
    io(head.properties);
    io(head.width_adjust);
    io(head.text_offset);
    io(head.char_shape);
}

struct NumberingLevel {
    Hwp5ParaHead head;
    std::string text;
    std::uint32_t start = 1;  ///< stands behind the levels
};
// start is left out, because the starts of all levels follow together behind the last text;
// Numbering reads them.
void fields(auto& io, NumberingLevel& level) {
    io(level.head);
    io(level.text);
}

struct Numbering {
    std::uint32_t file_version = 0;  ///< no field, but decides which there are
    std::vector<NumberingLevel> levels, deep_levels;
    std::uint16_t start = 0;
};
// file_version must be set before this runs: with 0 it ends after the common start. With
// 0x05000300 the seven starts of the levels are read, but no deep levels. A level whose start is
// not read keeps 1.
void fields(auto& io, Numbering& numbering) {
    io.list(numbering.levels, 7);
    io(numbering.start);
    if (numbering.file_version < 0x05000205) return;
    for (NumberingLevel& level : numbering.levels) io(level.start);
    // The version alone does not promise deep levels, so what is left in the record decides too.
    if (numbering.file_version < 0x05010000 || !io.has_more()) return;
    io.list(numbering.deep_levels, 3);
    for (NumberingLevel& level : numbering.deep_levels) io(level.start);
}

struct Bullet {
    Hwp5ParaHead head;
    char16_t character = u'●', checked_character = 0;
    std::int32_t image = 0;
};
void fields(auto& io, Bullet& bullet) {
    io(bullet.head);
    io(bullet.character);
    io(bullet.image);
    // Without this skip checked_character would be taken from the settings of the image.
    io.skip(5);  // how the image is shown
    io.may_end();
    io(bullet.checked_character);
}

struct ParaShape {
    std::uint32_t properties = 0;
    std::int32_t left = 0, right = 0, indent = 0, before = 0, after = 0, old_line_spacing = 160;
    std::uint16_t tabs = 0, numbering = 0, border_fill = 0;
    Margins border_offsets{};
    std::uint32_t line_properties = 0;
    // Optional, so that a missing value can be told from 0. old_line_spacing stands before may_end
    // and has a plain default instead.
    std::optional<std::int32_t> line_spacing;
    std::optional<std::uint32_t> level;
};
void fields(auto& io, ParaShape& shape) {
    io(shape.properties);
    io(shape.left);
    io(shape.right);
    io(shape.indent);
    io(shape.before);
    io(shape.after);
    io(shape.old_line_spacing);
    io(shape.tabs);
    io(shape.numbering);
    io(shape.border_fill);
    io(shape.border_offsets);
    io.may_end();
    io.skip(4);
    io(shape.line_properties);
    io(shape.line_spacing);
    io(shape.level);
}

struct Style {
    std::string name, english_name;
    std::uint8_t properties = 0, next = 0;
    std::uint16_t language = 1042, para_shape = 0, char_shape = 0, lock_form = 0;
};
// Two texts of varying length come first, so the ten bytes of numbers behind them have no fixed
// place and are reached only by reading both.
void fields(auto& io, Style& style) {
    io(style.name);
    io(style.english_name);
    io(style.properties);
    io(style.next);
    io(style.language);
    io(style.para_shape);
    io(style.char_shape);
    io(style.lock_form);
}

}  // namespace quirebox::hwp5::record
