// The records of paragraphs, of the smaller controls in them, and of sections.
#pragma once

#include <optional>
#include <string>

#include "hwp5/records/lines_and_fills.h"

namespace quirebox::hwp5::record {

// ---- Paragraphs. Places in their text count units of UTF-16, and 8 for most control characters.

/// A control character of eight units: itself, six that say more, and itself again.
constexpr bool is_wide(char16_t unit) { return unit < 24 && unit != 0 && unit != u'\n' && unit != u'\r'; }

struct ParaHeader {
    std::uint16_t para_shape = 0;
    std::uint8_t style = 0, breaks = 0;
};
void fields(auto& io, ParaHeader& header) {
    io.skip(8);  // what the text itself tells: its length and its kinds of controls
    io(header.para_shape);
    io(header.style);
    io(header.breaks);
    io.skip(10);
}

/// One of the many in its record.
struct ParaCharShape {
    static constexpr std::size_t size = 8;
    std::uint32_t position = 0, char_shape = 0;
};
void fields(auto& io, ParaCharShape& change) {
    io(change.position);
    io(change.char_shape);
}

/// One of the many in its record.
struct ParaLineSeg {
    static constexpr std::size_t size = 36;
    std::uint32_t textpos = 0;
    std::int32_t vertpos = 0, vertsize = 0, textheight = 0, baseline = 0, spacing = 0, horzpos = 0, horzsize = 0;
    std::uint32_t flags = 0;
};
void fields(auto& io, ParaLineSeg& line) {
    io(line.textpos);
    io(line.vertpos);
    io(line.vertsize);
    io(line.textheight);
    io(line.baseline);
    io(line.spacing);
    io(line.horzpos);
    io(line.horzsize);
    io(line.flags);
}

/// What follows the character of a tab.
struct InlineTab {
    std::uint32_t width = 0;
    std::uint8_t leader = 0, type = 0;
};
void fields(auto& io, InlineTab& tab) {
    io(tab.width);
    io(tab.leader);
    io(tab.type);
}

/// The ListHeader of the text in a drawing.
struct ListHeader {
    std::uint32_t attribute = 0;
    std::optional<Margins> margins;
};
void fields(auto& io, ListHeader& list) {
    io.may_end();
    io.skip(4);  // the number of paragraphs
    io(list.attribute);
    io(list.margins);
}

// ---- Controls: what follows the id in their CtrlHeader

struct FieldHeader {
    std::string command;
};
void fields(auto& io, FieldHeader& field) {
    io.skip(5);
    io.text(field.command, any_units);
    io.skip(4);  // its id; only newer files have more
}

/// The CtrlData of a field or a bookmark: a set of parameters, of which the first is the name.
struct ControlName {
    std::string name;
};
void fields(auto& io, ControlName& data) {
    io.skip(10);
    io.text(data.name, 2048);
}

struct Note {
    std::uint32_t instance_id = 0;
};
void fields(auto& io, Note& note) {
    io.may_end();
    io.skip(12);  // its number, and how that is written
    io(note.instance_id);
}

struct NewNumber {
    std::uint32_t attribute = 0;
    std::uint16_t number = 0;
};
void fields(auto& io, NewNumber& number) {
    io(number.attribute);
    io(number.number);
}

struct AutoNumber : NewNumber {};
void fields(auto& io, AutoNumber& number) {
    io(static_cast<NewNumber&>(number));
    io.skip(6);  // the characters around it
}

struct PageHiding {
    std::uint32_t attribute = 0;
};
void fields(auto& io, PageHiding& hiding) { io(hiding.attribute); }

struct IndexMark {
    std::string primary, secondary;
};
void fields(auto& io, IndexMark& mark) {
    io.text(mark.primary, 1024);
    io.text(mark.secondary, 1024);
    io.skip(4);
}

struct Dutmal {
    std::string main_text, sub_text;
    std::uint32_t position = 0, size_ratio = 0, option = 0, align = 3;
};
void fields(auto& io, Dutmal& dutmal) {
    io.text(dutmal.main_text, 1024);
    io.text(dutmal.sub_text, 1024);
    io.may_end();
    io(dutmal.position);
    io(dutmal.size_ratio);
    io(dutmal.option);
    io.skip(4);
    io(dutmal.align);
}

struct Compose {
    std::uint16_t unit_count = 0;
    std::string_view units;
    std::uint8_t circle_type = 0;
    std::int8_t char_size = 0;
    std::uint8_t compose_type = 0, shape_count = 0;
    std::vector<std::uint32_t> char_shapes;
};
void fields(auto& io, Compose& compose) {
    io(compose.unit_count);
    io.bytes(compose.units, 2 * std::size_t{compose.unit_count});
    io(compose.circle_type);
    io(compose.char_size);
    io(compose.compose_type);
    io(compose.shape_count);
    io.list(compose.char_shapes, compose.shape_count);
}

// ---- Controls that set something for the pages, and their records

struct SectionDef {
    std::uint32_t attribute = 0;
    std::uint16_t outline_numbering = 1;
    std::optional<std::array<std::uint16_t, 4>> first_numbers;  ///< of pages, pictures, tables and equations
};
void fields(auto& io, SectionDef& section) {
    io(section.attribute);
    io.may_end();
    io.skip(10);
    io(section.outline_numbering);
    io(section.first_numbers);
}

struct PageDef {
    std::int32_t width = 0, height = 0, left = 0, right = 0, top = 0, bottom = 0, header = 0, footer = 0, gutter = 0;
    std::uint32_t attribute = 0;
};
void fields(auto& io, PageDef& page) {
    io(page.width);
    io(page.height);
    io(page.left);
    io(page.right);
    io(page.top);
    io(page.bottom);
    io(page.header);
    io(page.footer);
    io(page.gutter);
    io(page.attribute);
}

struct FootnoteShape {
    std::int32_t line_length = 0;
    std::int16_t above_line = 0, below_line = 0, between_notes = 0;
    BorderLine line;
};
void fields(auto& io, FootnoteShape& notes) {
    io.skip(12);  // how they are numbered
    io(notes.line_length);
    io(notes.above_line);
    io(notes.below_line);
    io(notes.between_notes);
    io(notes.line);
}

struct PageBorderFill {
    std::uint32_t attribute = 0;
    std::array<std::uint16_t, 4> offsets{};
    std::uint16_t border_fill = 0;
};
void fields(auto& io, PageBorderFill& border) {
    io(border.attribute);
    io(border.offsets);
    io(border.border_fill);
}

struct Hwp5ColumnDef {
    std::uint16_t attribute = 0, gap = 0;
    std::optional<BorderLine> line;
    std::uint32_t count() const { return bits(attribute, 2, 9); }
};
void fields(auto& io, Hwp5ColumnDef& columns) {
    io(columns.attribute);
    io(columns.gap);
    io.may_end();
    io.skip(2);
    if (!bit(columns.attribute, 12)) io.skip(2 * columns.count());  // their widths
    io(columns.line);
}

/// The ListHeader of a header or footer.
struct RegionHeader {
    std::uint32_t attribute = 0;
    std::int32_t width = 0, height = 0;
};
void fields(auto& io, RegionHeader& list) {
    io.may_end();
    io.skip(4);  // the number of paragraphs
    io(list.attribute);
    io(list.width);
    io(list.height);
}

struct HeaderFooter {
    std::uint32_t attribute = 0;
};
void fields(auto& io, HeaderFooter& region) {
    io.may_end();
    io(region.attribute);
}

struct PageNumber {
    std::uint8_t format = 0, position = 0;
    std::array<char16_t, 4> characters{};  ///< the last one that is set stands around the number
};
void fields(auto& io, PageNumber& number) {
    io(number.format);
    io(number.position);
    io.may_end();
    io.skip(2);
    io(number.characters);
}

}  // namespace quirebox::hwp5::record
