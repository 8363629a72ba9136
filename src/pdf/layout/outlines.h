// The path of each kind of drawing, and the heads of arrows.
#pragma once

#include "core/control.h"
#include "pdf/layout/figures.h"

namespace quirebox::pdf {

/// Where a drawing lies before it is turned.
struct OutlineBox {
    Rect box;
    Point scale;  ///< of its points

    Point operator()(ShapePoint point) const { return {point.x * scale.x, point.y * scale.y}; }
};

// A closed path has an inside to fill.
Path outline_of(const control::TextBox& shape, const OutlineBox& in);
Path outline_of(const control::Rect& shape, const OutlineBox& in);
Path outline_of(const control::Ellipse& shape, const OutlineBox& in);
Path outline_of(const control::Arc& shape, const OutlineBox& in);
Path outline_of(const control::Polygon& shape, const OutlineBox& in);
Path outline_of(const control::Curve& shape, const OutlineBox& in);
Path outline_of(const control::Line& shape, const OutlineBox& in);
Path outline_of(const control::ConnectLine& shape, const OutlineBox& in);

/// At the tip of a line that comes from `from`.
void draw_arrow(Point from, Point tip, const ArrowStyle& arrow, const Stroke& stroke, Marks& marks);

}  // namespace quirebox::pdf
