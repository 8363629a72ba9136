// Objects in which everything is set, as far as packages can say it: each comes back as it was.
#pragma once

#include <algorithm>

#include "hwpx/mapping/table.h"
#include "numbered_values.h"

namespace quirebox {

// Both arrows and the fill are dereferenced unchecked, so they must be set before the call.
inline void settle(ShapeStyle& style) {
    if (style.flip == Flip::None) style.flip = Flip::Both;
    for (auto* arrow : {&*style.head_arrow, &*style.tail_arrow})
        if (arrow->arrow_type == ArrowType::None) arrow->arrow_type = ArrowType::Oval;
    if (auto* gradient = std::get_if<fill::Gradient>(&*style.fill)) {
        for (auto& [color, position] : gradient->colors) position = 0;
        // A gradient leaves no plain fill color, a pattern repeats its background as that color,
        // and for other fills only the color stays.
        style.fill_color.reset();
    } else if (auto* pattern = std::get_if<fill::Pattern>(&*style.fill)) {
        style.fill_color = pattern->bg_color;
    } else {
        style.fill.reset();
    }
}

// Overload resolution prefers the plain functions below for their own types. This template takes
// the rest and leaves a type without a style as it is.
inline void settle(auto& shape) {
    if constexpr (requires { shape.style; }) settle(*shape.style);
}
inline void settle(control::Curve& curve) {
    // The template is not called for a curve, so its style has to be settled here.
    settle(*curve.style);
    curve.segment_types.resize(1);
}
inline void settle(control::Compose& compose) { compose.char_pr_ids.resize(10, 1); }
inline void settle(control::Field& field) { field.field_type = FieldType::ClickHere; }
inline void settle(control::Equation& equation) { equation.inst_id.reset(); }
inline void settle(control::TextArt& art) { art.text += "\r\n줄"; }
inline void settle(Image& image) {
    image.path = "BinData/file.png";
    image.format = ImageFormat::Png;
    image.inst_id.reset();
}
inline void settle(Table& table) {
    table.inst_id.reset();
    table.layout_cache->default_flow_pos = false;
    mark_header_rows(table.rows);
    for (TableRow& row : table.rows) {
        for (TableCell& cell : row.cells) cell.background.reset();
        // Each row needs at least two cells. With heights of 5 and 8 the row gets 8.
        row.height = std::max(row.cells[0].height, row.cells[1].height);
    }
}

template <class Object>
Object settled(unsigned first) {
    auto object = NumberedValues(first).make<Object>();
    settle(object);
    return object;
}

}  // namespace quirebox
