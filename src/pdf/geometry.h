// Places on a page, in 1/100 point from its upper left corner.
#pragma once

#include <algorithm>
#include <cmath>
#include <numbers>

namespace quirebox::pdf {

struct Point {
    double x = 0, y = 0;

    Point operator+(Point other) const { return {x + other.x, y + other.y}; }
    Point operator-(Point other) const { return {x - other.x, y - other.y}; }
    Point operator*(double factor) const { return {x * factor, y * factor}; }
    double length() const { return std::hypot(x, y); }
    Point across() const { return {-y, x}; }  ///< turned clockwise by a right angle
    bool operator==(const Point&) const = default;
};

/// Cairo's numbers wrap around at some point, and no paper is that large.
inline constexpr double farthest = 3'000'000;
inline bool is_near(Point point) { return std::abs(point.x) < farthest && std::abs(point.y) < farthest; }

struct Margins {
    double left = 0, right = 0, top = 0, bottom = 0;

    /// From any of the model's sets of four lengths.
    static Margins of(const auto& sides) {
        return {1.0 * sides.left.value, 1.0 * sides.right.value, 1.0 * sides.top.value, 1.0 * sides.bottom.value};
    }
    double width() const { return left + right; }
    double height() const { return top + bottom; }
    Margins operator-() const { return {-left, -right, -top, -bottom}; }
};

struct Rect {
    double x = 0, y = 0, width = 0, height = 0;

    double right() const { return x + width; }
    double bottom() const { return y + height; }
    Point corner() const { return {x, y}; }
    Point center() const { return {x + width / 2, y + height / 2}; }
    Rect inside(const Margins& margins) const {
        return {x + margins.left, y + margins.top, width - margins.width(), height - margins.height()};
    }
    /// The smallest around both.
    Rect with(const Rect& other) const {
        const Point corner{std::min(x, other.x), std::min(y, other.y)};
        return {corner.x, corner.y, std::max(right(), other.right()) - corner.x,
                std::max(bottom(), other.bottom()) - corner.y};
    }
    bool overlaps(const Rect& other) const {
        return x < other.right() && other.x < right() && y < other.bottom() && other.y < bottom();
    }
};

inline double radians(double degrees) { return degrees * std::numbers::pi / 180; }

/// Where the unit steps along x and y lead, and where the origin lands.
struct Transform {
    Point x{1, 0}, y{0, 1}, origin;

    static Transform turn(double degrees) {
        const Point x{std::cos(radians(degrees)), std::sin(radians(degrees))};
        return {x, x.across()};
    }
    Point operator()(Point point) const { return x * point.x + y * point.y + origin; }
    Transform then(const Transform& next) const { return {next(x) - next.origin, next(y) - next.origin, next(origin)}; }
};

}  // namespace quirebox::pdf
