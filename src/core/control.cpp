/*
 * Builds drawing controls from bare points and turns cross-reference targets into file text. The
 * factories reject unusable points through fail, work out the box around the rest and set little
 * but geometry, so placement, caption and style stay empty. Lines and connectors share one
 * template, which shifts their points to the box corner and gives an oversized side a small
 * extent. Curves and polygons keep their points as given and throw for such a side.
 */
#include "core/control.h"

#include <algorithm>

#include "core/error.h"

namespace quirebox {
namespace {

[[noreturn]] void fail(std::string_view maker, std::string reason) {
    throw CoreError(CoreError::InvalidStructure, {std::string(maker), std::move(reason)});
}

// Subtracts in 64 bits, because two far apart 32-bit coordinates would overflow, and caps the
// result at INT32_MAX. Callers pass the smaller coordinate first, so the result is not negative.
std::int32_t distance(std::int32_t from, std::int32_t to) {
    return static_cast<std::int32_t>(std::min<std::int64_t>(std::int64_t{to} - from, INT32_MAX));
}

/// A line gets a box that one can click on, and a small one when its extent is more than a length can be.
HwpUnit line_extent(std::int32_t size) {
    constexpr std::int32_t least = 100;
    return size > HwpUnit::max ? least : std::max(size, least);
}

/// A Line or a ConnectLine.
template <class Kind>
Kind between(std::string_view maker, ShapePoint start, ShapePoint end) {
    if (start == end) fail(maker, "start and end points are identical (degenerate line)");
    const auto [left, right] = std::minmax({start.x, end.x});
    const auto [top, bottom] = std::minmax({start.y, end.y});
    Kind line;
    // For start (500, 300) and end (200, 700) the corner is (200, 300), giving start (300, 0), end
    // (0, 400), width 300 and height 400.
    line.start = {distance(left, start.x), distance(top, start.y)};
    line.end = {distance(left, end.x), distance(top, end.y)};
    line.width = line_extent(distance(left, right));
    line.height = line_extent(distance(top, bottom));
    return line;
}

HwpUnit extent(std::string_view maker, std::string_view side, const std::vector<ShapePoint>& points,
               std::int32_t ShapePoint::*axis, std::int32_t least) {
    const auto [first, last] = std::ranges::minmax(points, {}, axis);
    const std::int32_t size = std::max(distance(first.*axis, last.*axis), least);
    if (size > HwpUnit::max)
        fail(maker, "bounding box " + std::string(side) + " " + std::to_string(size) + " exceeds HwpUnit range");
    return size;
}

}  // namespace

Control Control::line(ShapePoint start, ShapePoint end) { return between<control::Line>("Control::line", start, end); }

Control Control::connect_line(ShapePoint start, ShapePoint end) {
    auto line = between<control::ConnectLine>("Control::connect_line", start, end);
    line.connect_type = "STRAIGHT";
    return line;
}

Control Control::curve(std::vector<ShapePoint> points) {
    static constexpr std::string_view maker = "Control::curve";
    if (points.size() < 2) fail(maker, "curve requires at least 2 points, got " + std::to_string(points.size()));
    control::Curve curve;
    curve.width = extent(maker, "width", points, &ShapePoint::x, 1);
    // The least extent of 1 gives a perfectly flat curve a box that is not empty; polygon passes
    // 0.
    curve.height = extent(maker, "height", points, &ShapePoint::y, 1);
    curve.segment_types.assign(points.size() - 1, CurveSegmentType::Curve);
    // The move comes last because both extents and the segment count read the points.
    curve.points = std::move(points);
    return curve;
}

Control Control::polygon(std::vector<ShapePoint> vertices) {
    static constexpr std::string_view maker = "Control::polygon";
    if (vertices.size() < 3)
        fail(maker, "polygon requires at least 3 vertices, got " + std::to_string(vertices.size()));
    control::Polygon polygon;
    polygon.width = extent(maker, "width", vertices, &ShapePoint::x, 0);
    polygon.height = extent(maker, "height", vertices, &ShapePoint::y, 0);
    polygon.vertices = std::move(vertices);
    return polygon;
}

std::string wire_text(const RefTarget& target) {
    if (const auto* object = std::get_if<RefTarget::Object>(&target)) return "#" + std::to_string(object->value);
    // Name and Raw are both strings, so the index has to tell them apart.
    return target.index() == RefTarget::Name ? std::get<RefTarget::Name>(target) : std::get<RefTarget::Raw>(target);
}

}  // namespace quirebox
