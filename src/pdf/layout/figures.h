// Lines in the word processor's kinds, and the plainest shapes.
#pragma once

#include <string_view>

#include "pdf/page.h"

namespace quirebox::pdf {

struct LineKind;

/// A line as borders, underlines, leaders and drawings have it.
struct Stroke {
    Stroke() = default;
    /// `kind` is the word of packages: "NONE", "DASH_DOT", "DOUBLE_SLIM".
    Stroke(std::string_view kind, double width, Color color);

    explicit operator bool() const { return kind; }
    /// As a single line; none if it does not show.
    std::optional<Pen> pen() const;

    const LineKind* kind = nullptr;
    double width = 0;
    Color color;
};

/// The word for a kind of line by its number in the word processor's list.
std::string_view line_kind_word(std::size_t number);

void draw_line(Point from, Point to, const Stroke& stroke, Marks& marks);

struct Borders {
    Stroke left, right, top, bottom;
    Stroke slash, back_slash;

    bool show() const { return left || right || top || bottom || slash || back_slash; }
};

void draw_borders(const Rect& box, const Borders& borders, Marks& marks);

Path polygon(std::span<const Point> corners);
Path rectangle(const Rect& box, double corner_radius = 0);
Path ellipse(const Rect& box);

/// Goes on along an ellipse, the unit circle as `shape` maps it. Angles are in degrees, clockwise from the x axis.
void add_arc(Path& path, const Transform& shape, double from, double sweep);

}  // namespace quirebox::pdf
