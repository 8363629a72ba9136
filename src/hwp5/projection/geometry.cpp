#include "hwp5/projection/geometry.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "hwpx/mapping/copy.h"

namespace quirebox::hwp5 {
namespace {

using record::Matrix;

constexpr double degree = std::numbers::pi / 180;

/// What `inner` does, and then `outer`.
Matrix product(const Matrix& outer, const Matrix& inner) {
    return {
        outer.a * inner.a + outer.b * inner.c,
        outer.a * inner.b + outer.b * inner.d,
        outer.a * inner.shift_x + outer.b * inner.shift_y + outer.shift_x,
        outer.c * inner.a + outer.d * inner.c,
        outer.c * inner.b + outer.d * inner.d,
        outer.c * inner.shift_x + outer.d * inner.shift_y + outer.shift_y,
    };
}

/// All matrices as one. The innermost level applies first, of each the scale before the turn; the shift comes last.
Matrix matrix_of(const record::ShapeComponent& shape) {
    const std::vector<Matrix>& matrices = shape.matrices;
    Matrix all = matrices.empty() ? Matrix{} : matrices[0];
    for (std::size_t turn = 2; turn < matrices.size(); turn += 2)
        all = product(all, product(matrices[turn], matrices[turn - 1]));
    return all;
}

/// A length of the model, whatever the matrices have made of it.
std::int32_t rounded(double length) { return std::clamp(scaled(1, length), HwpUnit::min, HwpUnit::max); }

std::vector<ShapePoint> transformed(const std::vector<record::Point>& points, const Matrix& all) {
    std::vector<ShapePoint> result;
    result.reserve(points.size());
    for (const auto [x, y] : points)
        result.push_back({rounded(all.a * x + all.b * y + all.shift_x), rounded(all.c * x + all.d * y + all.shift_y)});
    return result;
}

Bounds box_around(const std::vector<ShapePoint>& points) {
    if (points.empty()) return {};
    const auto [left, right] = std::ranges::minmax(points, {}, &ShapePoint::x);
    const auto [top, bottom] = std::ranges::minmax(points, {}, &ShapePoint::y);
    return {left.x, top.y, right.x - left.x, bottom.y - top.y};
}

/// Whether too little is left to draw: no length of a line, no area of anything else.
bool is_collapsed(const std::vector<ShapePoint>& points) {
    const Bounds box = box_around(points);
    return points.size() == 2 ? box.width == 0 && box.height == 0 : box.width == 0 || box.height == 0;
}

std::int32_t stretched(std::int64_t offset, std::int64_t extent, HwpUnit size) {
    return extent == 0 ? 0 : static_cast<std::int32_t>((offset * size.value + extent / 2) / extent);
}

}  // namespace

Bounds bounds_of(const record::ShapeComponent& shape) {
    const std::int32_t width = shape.original_width, height = shape.original_height;
    return box_around(transformed({{0, 0}, {width, 0}, {0, height}, {width, height}}, matrix_of(shape)));
}

/// Where the header has a part of the paper, page, column or paragraph, the component has the length that this came to.
Bounds bounds_of(const record::ShapeComponent& shape, const record::ObjectHeader& header) {
    const bool width_is_part = bits(header.attribute, 15, 17) < 4, height_is_part = bits(header.attribute, 18, 19) < 2;
    const double cos = std::abs(std::cos(shape.angle * degree)), sin = std::abs(std::sin(shape.angle * degree));
    const double width = std::abs(1.0 * shape.shown_width), height = std::abs(1.0 * shape.shown_height);
    return {.width = width_is_part && width > 0 ? rounded(width * cos + height * sin) : header.width,
            .height = height_is_part && height > 0 ? rounded(width * sin + height * cos) : header.height};
}

/// A member turns with its groups, and only its matrices tell of that.
Turn turn_of(const record::ShapeComponent& shape) {
    if (!shape.is_member) return {shape.angle, static_cast<Flip>(bits(shape.flip, 0, 1))};
    const Matrix all = matrix_of(shape);
    const std::int32_t degrees = rounded(std::atan2(-all.b, all.d) / degree);
    return {(degrees + 360) % 360, all.a * all.d < all.b * all.c ? Flip::Horizontal : Flip::None};
}

OwnSize own_size_of(const record::ShapeComponent& shape) {
    const Matrix all = matrix_of(shape);
    return {rounded(shape.original_width * std::hypot(all.a, all.c)),
            rounded(shape.original_height * std::hypot(all.b, all.d))};
}

std::vector<ShapePoint> rescale_points(const std::vector<record::Point>& points, const record::ShapeComponent& shape,
                                       HwpUnit width, HwpUnit height) {
    std::vector<ShapePoint> result = transformed(points, matrix_of(shape));
    if (is_collapsed(result)) result = transformed(points, {});
    const Bounds box = box_around(result);
    for (auto& [x, y] : result)
        x = stretched(x - box.x, box.width, width), y = stretched(y - box.y, box.height, height);
    return result;
}

}  // namespace quirebox::hwp5
