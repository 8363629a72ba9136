// Which members of wire structures and of the model say the same about an object. Each list serves both directions:
// with FromWire as `copy` it fills the model, with ToWire the structure.
#pragma once

#include <algorithm>
#include <cmath>
#include <concepts>
#include <cstdint>
#include <optional>
#include <string>

#include "core/document.h"
#include "foundation/enumerations.h"
#include "foundation/text.h"
#include "hwpx/mapping/words/object.h"
#include "hwpx/schema/shapes.h"

namespace quirebox {

/// How much larger than it was drawn something shows.
struct ObjectScale {
    double x = 1, y = 1;
};

inline std::int32_t scaled(std::int32_t length, double scale) {
    const double result = std::round(length * scale);
    return std::isnan(result) ? 0 : static_cast<std::int32_t>(std::clamp<double>(result, INT32_MIN, INT32_MAX));
}

/// Any of the wire's points, as the model has them.
ShapePoint scaled_point(const auto& point, const ObjectScale& scale) {
    return {scaled(point.x, scale.x), scaled(point.y, scale.y)};
}

/// A length of the model, or 0 when the wire's is longer than any may be.
inline HwpUnit length_of(std::int64_t length) { return HwpUnit::in_range(length) ? HwpUnit(length) : HwpUnit(); }

/// Leaves the model's value as it is where the wire says nothing that the model knows.
struct FromWire {
    ObjectScale points{};

    template <class Wire, class Value>
    void operator()(const Wire& wire, Value& value) const {
        read(wire, value);
    }
    template <class Wire, class Value>
    void operator()(const Wire& wire, std::optional<Value>& value) const {
        if (Value found{}; read(wire, found)) value = found;
    }

private:
    template <class Value>
    static bool read(const Value& wire, Value& value) {
        value = wire;
        return true;
    }
    static bool read(std::uint32_t wire, bool& flag) {
        flag = wire != 0;
        return true;
    }
    static bool read(std::int32_t wire, std::uint32_t& value) {
        if (wire >= 0) value = static_cast<std::uint32_t>(wire);
        return wire >= 0;
    }
    static bool read(std::int32_t wire, HwpUnit& length) {
        length = length_of(wire);
        return true;
    }
    template <std::integral Number>
    static bool read(const std::string& wire, Number& number) {
        const auto found = read_number<Number>(wire);
        if (found) number = *found;
        return found.has_value();
    }
    static bool read(const std::string& wire, HwpUnit& length) {
        std::int32_t number = 0;
        return read(wire, number) && read(number, length);
    }
    static bool read(const std::string& wire, Color& color) {
        const auto found = read_color(wire);
        if (found) color = *found;
        return found.has_value();
    }
    template <describe::Enumeration Word>
    static bool read(const std::string& wire, Word& word) {
        const auto found = find_spelling<Word>(wire);
        if (found) word = *found;
        return found.has_value();
    }
    template <class Word>
    static bool read(const std::string& wire, OpenText<Word>& word) {
        if (wire.empty()) return false;
        word = open_spelling<Word>(wire);
        return true;
    }
    static bool read(const HxFlip& wire, Flip& flip) {
        flip = static_cast<Flip>((wire.horizontal != 0) | (wire.vertical != 0) << 1);
        return flip != Flip::None;
    }
    template <class Point>
    bool read(const std::optional<Point>& wire, ShapePoint& point) const {
        if (wire) point = scaled_point(*wire, points);
        return wire.has_value();
    }
};

/// Leaves the structure's value as it is where the model has none.
struct ToWire {
    template <class Wire, class Value>
    void operator()(Wire& wire, const Value& value) const {
        write(wire, value);
    }
    template <class Wire, class Value>
    void operator()(Wire& wire, const std::optional<Value>& value) const {
        if (value) write(wire, *value);
    }

private:
    template <class Value>
    static void write(Value& wire, const Value& value) {
        wire = value;
    }
    static void write(std::unsigned_integral auto& wire, bool flag) { wire = flag; }
    static void write(std::int32_t& wire, std::uint32_t value) { wire = static_cast<std::int32_t>(value); }
    static void write(std::int32_t& wire, HwpUnit length) { wire = length.value; }
    static void write(std::string& wire, std::integral auto number) { wire = std::to_string(number); }
    static void write(std::string& wire, HwpUnit length) { write(wire, length.value); }
    static void write(std::string& wire, Color color) { wire = write_color(color); }
    template <describe::Enumeration Word>
    static void write(std::string& wire, Word word) {
        wire = wire_name(word);
    }
    template <class Word>
    static void write(std::string& wire, const OpenText<Word>& word) {
        wire = wire_name(word);
    }
    static void write(HxFlip& wire, Flip flip) {
        wire.horizontal = static_cast<std::uint32_t>(flip) & 1;
        wire.vertical = static_cast<std::uint32_t>(flip) >> 1;
    }
    template <class Point>
    static void write(std::optional<Point>& wire, ShapePoint point) {
        wire.emplace();
        wire->x = point.x;
        wire->y = point.y;
    }
};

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
