// Which members of wire structures and of the model say the same about an object.
#pragma once

#include <concepts>

#include "core/document.h"
#include "hwpx/mapping/copy.h"
#include "hwpx/schema/shapes.h"

namespace quirebox {

// ---- What objects have in common

/// Where tables and charts stand unless they say otherwise: on lines of their own.
inline ObjectPlacement block_placement() {
    return {.treat_as_char = false, .flow_with_text = true, .horz_rel_to = ObjectRelativeTo::Column};
}

/// The same for text art and embedded charts, which have text beside them.
inline ObjectPlacement beside_text_placement() {
    ObjectPlacement placement = block_placement();
    placement.text_wrap = ObjectTextWrap::Square;
    return placement;
}

void copy_placement(auto copy, auto& object, auto& pos, auto& placement) {
    copy(object.zOrder, placement.z_order);
    copy(object.textWrap, placement.text_wrap);
    copy(object.textFlow, placement.text_flow);
    copy(pos.treatAsChar, placement.treat_as_char);
    copy(pos.flowWithText, placement.flow_with_text);
    copy(pos.allowOverlap, placement.allow_overlap);
    copy(pos.vertRelTo, placement.vert_rel_to);
    copy(pos.horzRelTo, placement.horz_rel_to);
    copy(pos.vertAlign, placement.vert_align);
    copy(pos.horzAlign, placement.horz_align);
    copy(pos.vertOffset, placement.vert_offset);
    copy(pos.horzOffset, placement.horz_offset);
}

void copy_margin(auto copy, auto& wire, auto& margin) {
    copy(wire.left, margin.left);
    copy(wire.right, margin.right);
    copy(wire.top, margin.top);
    copy(wire.bottom, margin.bottom);
}

/// What is written for an image that shows whole.
inline ImageCrop uncropped(HwpUnit width, HwpUnit height) {
    return {.right = width.value, .bottom = height.value, .image_width = width.value, .image_height = height.value};
}

void copy_crop(auto copy, auto& clip, auto& whole, auto& crop) {
    copy(clip.left, crop.left);
    copy(clip.right, crop.right);
    copy(clip.top, crop.top);
    copy(clip.bottom, crop.bottom);
    copy(whole.dimwidth, crop.image_width);
    copy(whole.dimheight, crop.image_height);
}

void copy_image_look(auto copy, auto& image, auto& look) {
    copy(image.bright, look.brightness);
    copy(image.contrast, look.contrast);
    copy(image.effect, look.effect);
    copy(image.alpha, look.alpha);
}

void copy_text_layout(auto copy, auto& list, auto& layout) {
    copy(list.textDirection, layout.direction);
    copy(list.lineWrap, layout.wrap);
}

// ---- Drawings

/// Whether a drawing of this kind can be filled.
template <class Kind>
constexpr bool has_inside = !std::same_as<Kind, control::Line> && !std::same_as<Kind, control::ConnectLine>;

void copy_line_look(auto copy, auto& line, auto& style) {
    copy(line.color, style.line_color);
    copy(line.width, style.line_width);
    copy(line.style, style.line_style);
}
void copy_head(auto copy, auto& line, auto& arrow) {
    copy(line.headStyle, arrow.arrow_type);
    copy(line.headSz, arrow.size);
    copy(line.headfill, arrow.filled);
}
void copy_tail(auto copy, auto& line, auto& arrow) {
    copy(line.tailStyle, arrow.arrow_type);
    copy(line.tailSz, arrow.size);
    copy(line.tailfill, arrow.filled);
}

/// Lines and connectors.
void copy_ends(auto copy, auto& wire, auto& line) {
    copy(wire.startPt, line.start);
    copy(wire.endPt, line.end);
}
/// Ellipses and arcs.
void copy_axes(auto copy, auto& wire, auto& ellipse) {
    copy(wire.center, ellipse.center);
    copy(wire.ax1, ellipse.axis1);
    copy(wire.ax2, ellipse.axis2);
}
void copy_arc(auto copy, auto& wire, auto& arc) {
    copy_axes(copy, wire, arc);
    copy(wire.arcType, arc.arc_type);
    copy(wire.start1, arc.start1);
    copy(wire.end1, arc.end1);
    copy(wire.start2, arc.start2);
    copy(wire.end2, arc.end2);
}

void copy_text_art(auto copy, auto& wire, auto& art) {
    copy(wire.textShape, art.shape);
    copy(wire.fontName, art.font_name);
    copy(wire.fontStyle, art.font_style);
    copy(wire.align, art.align);
    copy(wire.lineSpacing, art.line_spacing);
    copy(wire.charSpacing, art.char_spacing);
}

}  // namespace quirebox
