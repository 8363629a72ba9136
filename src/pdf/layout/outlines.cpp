/*
 * Turns the shapes of drawing controls into paths, and draws the heads of arrows. The overloads of
 * `outline_of` are chosen by the type of the shape; they either fill the given box or map the
 * shape's own points through it. They only build paths, while `draw_arrow` adds a finished figure
 * to the marks. No state is kept between calls.
 */
#include "pdf/layout/outlines.h"

#include <algorithm>

namespace quirebox::pdf {
namespace {

// Roundness is a percentage of the shorter side, and 50 already makes that side a half circle. A
// box of 4000 by 2000 with a roundness of 20 gets a radius of 400.
Path rounded(const Rect& box, std::uint8_t roundness) {
    return rectangle(box, std::min(box.width, box.height) * std::min<int>(roundness, 50) / 100);
}

/// The angle at which an ellipse, the unit circle as `shape` maps it, looks towards a point.
double angle_towards(Point point, const Transform& shape) {
    const auto cross = [](Point left, Point right) { return left.x * right.y - left.y * right.x; };
    const Point way = (point - shape.origin) * (cross(shape.x, shape.y) < 0 ? -1 : 1);
    return std::atan2(cross(shape.x, way), cross(way, shape.y)) / radians(1);
}

/// Converted lines have a box of at least a point each way, which must not make a rule slant.
Path straight(Point start, Point end) {
    constexpr double least_box = 100, long_line = 20 * least_box;
    const Point way{std::abs(end.x - start.x), std::abs(end.y - start.y)};
    if (way.y <= least_box && way.x > long_line) end.y = start.y = std::min(start.y, end.y);
    if (way.x <= least_box && way.y > long_line) end.x = start.x = std::min(start.x, end.x);
    return {{Path::Step::Move, Path::Step::Line}, {start, end}};
}

}  // namespace

Path outline_of(const control::TextBox& shape, const OutlineBox& in) { return rounded(in.box, shape.roundness); }
Path outline_of(const control::Rect& shape, const OutlineBox& in) { return rounded(in.box, shape.roundness); }
Path outline_of(const control::Ellipse&, const OutlineBox& in) { return ellipse(in.box); }

Path outline_of(const control::Arc& shape, const OutlineBox& in) {
    const Point center = in(shape.center);
    const Transform axes{in(shape.axis1) - center, in(shape.axis2) - center, center};
    // Without ends of its own it is the quarter between its axes.
    double from = 0, sweep = 90;
    if (shape.start1 != shape.end1) {
        from = angle_towards(in(shape.start1), axes);
        // Adding 360 before the remainder keeps the sweep positive across the jump at 180: from
        // 170 to -170 it is 20, not -340.
        sweep = std::fmod(angle_towards(in(shape.end1), axes) - from + 360, 360);
    }
    Path path;
    // Starting at the centre gives the pie its first straight side, and closing the path gives the
    // second.
    if (shape.arc_type == ArcType::Pie) path.line_to(center);
    add_arc(path, axes, from, sweep);
    if (shape.arc_type != ArcType::Normal) path.close();
    return path;
}

Path outline_of(const control::Polygon& shape, const OutlineBox& in) {
    Path path;
    for (const ShapePoint vertex : shape.vertices) path.line_to(in(vertex));
    path.close();
    return path;
}

/// A curve goes through its points, at each in the direction from the one before to the one behind.
Path outline_of(const control::Curve& shape, const OutlineBox& in) {
    const auto count = std::ssize(shape.points);
    const bool is_closed = count > 2 && shape.points.front() == shape.points.back();
    const auto point = [&](std::ptrdiff_t index) {
        // The last point of a closed curve repeats the first, so indices wrap at `count - 1`: of
        // five points, -1 is the fourth and 5 the second. In an open curve the end points stand in
        // for neighbours that are not there.
        return in(shape.points[is_closed ? (index + count - 1) % (count - 1) : std::clamp(index, {}, count - 1)]);
    };
    Path path;
    for (std::ptrdiff_t i = 0; i < count; ++i) {
        // Segment i - 1 leads to point i, and one without a type is a curve. A sixth of the way
        // between the neighbours sets each control point: for open points at x = 0, 600 and 1200,
        // the first segment has its controls at 100 and 400.
        if (i == 0 || (i <= std::ssize(shape.segment_types) && shape.segment_types[i - 1] == CurveSegmentType::Line))
            path.line_to(point(i));
        else
            path.curve_to(point(i - 1) + (point(i) - point(i - 2)) * (1.0 / 6),
                          point(i) - (point(i + 1) - point(i - 1)) * (1.0 / 6), point(i));
    }
    if (is_closed) path.close();
    return path;
}

Path outline_of(const control::Line& shape, const OutlineBox& in) { return straight(in(shape.start), in(shape.end)); }

Path outline_of(const control::ConnectLine& shape, const OutlineBox& in) {
    const std::vector<ShapePoint>& between = shape.control_points;
    if (between.empty()) return straight(in(shape.start), in(shape.end));
    Path path;
    path.line_to(in(shape.start));
    // The first and last control points steer a single curve, and any between them are not used.
    // With just one, it serves as both.
    if (shape.connect_type.starts_with("ARC")) {
        path.curve_to(in(between.front()), in(between.back()), in(shape.end));
        return path;
    }
    for (const ShapePoint point : between) path.line_to(in(point));
    path.line_to(in(shape.end));
    return path;
}

void draw_arrow(Point from, Point tip, const ArrowStyle& arrow, const Stroke& stroke, Marks& marks) {
    // With the tip at the origin and the line coming from the left.
    static constexpr Point triangle[] = {{0, 0}, {-1, 0.5}, {-1, -0.5}},
                           notched[] = {{0, 0}, {-1, 0.5}, {-0.65, 0}, {-1, -0.5}},
                           diamond[] = {{0.5, 0}, {0, 0.5}, {-0.5, 0}, {0, -0.5}},
                           spear[] = {{0, 0}, {-1, 0.5}, {0, 0}, {-1, -0.5}};
    // Without a length there is no direction, and the division below would be by zero.
    if (from == tip) return;
    constexpr Rect around_tip{-0.5, -0.5, 1, 1};
    Path head;
    switch (arrow.arrow_type) {
        case ArrowType::None: return;
        case ArrowType::Normal: head = polygon(triangle); break;
        // The spear comes back to the tip between its barbs, so it encloses no area and shows as
        // two strokes.
        case ArrowType::Arrow: head = polygon(spear); break;
        case ArrowType::Concave: head = polygon(notched); break;
        case ArrowType::Diamond: head = polygon(diamond); break;
        case ArrowType::Oval: head = ellipse(around_tip); break;
        case ArrowType::Open: head = rectangle(around_tip); break;
    }
    // Thin lines count as 100 wide here, so that their heads stay visible, but the pen keeps the
    // real width. A stroke of 200 with a size value of 2 gives 200 * 6 = 1200.
    const double size = std::max(stroke.width, 100.0) * (3 + 1.5 * static_cast<int>(arrow.size));
    const Point way = (tip - from) * (size / (tip - from).length());
    // `way` is as long as the head and becomes its x axis, so a point at x = -1 lands one head
    // length behind the tip.
    std::ranges::transform(head.points, head.points.begin(), Transform{way, way.across(), tip});
    marks.push_back({Figure{std::move(head), arrow.filled ? stroke.color : Color::from_rgb(255, 255, 255),
                            Pen{stroke.color, stroke.width}}});
}

}  // namespace quirebox::pdf
