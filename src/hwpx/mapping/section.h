// Which members of wire structures and of the model say the same about a section.
#pragma once

#include "hwpx/mapping/object.h"

namespace quirebox {

// `copy` gets the wire member first and the model's second, here and below, and alone decides
// which of them is written. Swapping the two in one line would turn that member's direction
// around.
void copy_page_margins(auto copy, auto& margin, auto& page) {
    copy(margin.header, page.header_margin);
    copy(margin.footer, page.footer_margin);
    copy(margin.gutter, page.gutter);
    copy(margin.left, page.margin_left);
    copy(margin.right, page.margin_right);
    copy(margin.top, page.margin_top);
    copy(margin.bottom, page.margin_bottom);
}

void copy_visibility(auto copy, auto& wire, auto& visibility) {
    copy(wire.hideFirstHeader, visibility.hide_first_header);
    copy(wire.hideFirstFooter, visibility.hide_first_footer);
    copy(wire.hideFirstMasterPage, visibility.hide_first_master_page);
    copy(wire.hideFirstPageNum, visibility.hide_first_page_num);
    copy(wire.hideFirstEmptyLine, visibility.hide_first_empty_line);
    copy(wire.showLineNumber, visibility.show_line_number);
    copy(wire.border, visibility.border);
    copy(wire.fill, visibility.fill);
}

void copy_line_numbers(auto copy, auto& wire, auto& shape) {
    copy(wire.countBy, shape.count_by);
    copy(wire.distance, shape.distance);
    copy(wire.startNumber, shape.start_number);
}

// The four offsets are not copied here but by copy_border_offset, so an entry needs both calls to
// be complete.
void copy_border_fill(auto copy, auto& wire, auto& entry) {
    copy(wire.type, entry.apply_type);
    copy(wire.borderFillIDRef, entry.border_fill_id);
    copy(wire.headerInside, entry.header_inside);
    copy(wire.footerInside, entry.footer_inside);
}
// The model has the sides by index, in the order left, right, top, bottom: the wire's `top` is
// offset[2], not offset[0]. Both directions rely on these indices.
void copy_border_offset(auto copy, auto& wire, auto& offset) {
    copy(wire.left, offset[0]);
    copy(wire.right, offset[1]);
    copy(wire.top, offset[2]);
    copy(wire.bottom, offset[3]);
}

void copy_first_numbers(auto copy, auto& wire, auto& numbers) {
    copy(wire.page, numbers.page);
    copy(wire.pic, numbers.pic);
    copy(wire.tbl, numbers.tbl);
    copy(wire.equation, numbers.equation);
}

// Touches only the line's own members of the layout. The gaps around it come from another wire
// structure through copy_note_gaps, and as the two share no member, neither call overwrites what
// the other copied.
void copy_note_line(auto copy, auto& wire, auto& layout) {
    copy(wire.length, layout.line_length);
    copy(wire.type, layout.line_type);
    copy(wire.color, layout.line_color);
}
void copy_note_gaps(auto copy, auto& wire, auto& layout) {
    copy(wire.betweenNotes, layout.between_notes);
    copy(wire.belowLine, layout.below_line);
    copy(wire.aboveLine, layout.above_line);
}

// Only the type and the layout mode; whatever else describes columns is left to the caller.
void copy_columns(auto copy, auto& wire, auto& columns) {
    copy(wire.type, columns.column_type);
    copy(wire.layout, columns.layout_mode);
}

}  // namespace quirebox
