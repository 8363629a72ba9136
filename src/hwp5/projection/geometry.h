// Where the points of a drawing are: files keep them as they were drawn, with matrices for all that was done since.
#pragma once

#include <vector>

#include "core/image.h"
#include "core/shape.h"
#include "hwp5/records/objects.h"

namespace quirebox::hwp5 {

/// The upright box around a drawing as it is turned.
struct Bounds {
    std::int32_t x = 0, y = 0, width = 0, height = 0;
};
/// Of a member of a group, counted from the corner of the outermost group.
Bounds bounds_of(const record::ShapeComponent& shape);
/// Of a drawing in the text, without its place.
Bounds bounds_of(const record::ShapeComponent& shape, const record::ObjectHeader& header);

/// A drawing is mirrored first, then turned clockwise.
struct Turn {
    std::int32_t degrees = 0;
    Flip flip = Flip::None;
};
Turn turn_of(const record::ShapeComponent& shape);
OwnSize own_size_of(const record::ShapeComponent& shape);

/// The points under the matrices of their drawing, stretched so that they reach the sides of a box of this size.
/// Matrices that would squeeze the drawing to nothing are passed over.
std::vector<ShapePoint> rescale_points(const std::vector<record::Point>& points, const record::ShapeComponent& shape,
                                       HwpUnit width, HwpUnit height);

}  // namespace quirebox::hwp5
