// A page as things at places: what the layout makes and the canvas draws.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <variant>
#include <vector>

#include "foundation/enumerations.h"
#include "pdf/geometry.h"

namespace quirebox::pdf {

class Face;
class Picture;

/// Glyphs of one face, size and colour on one baseline.
struct Text {
    struct Glyph {
        std::uint32_t id;
        Point at;
    };
    /// How many of the bytes go with how many of the glyphs.
    struct Cluster {
        int bytes, glyphs;
    };
    enum class Ink : std::uint8_t {
        Solid,
        Hollow,
        Shadow,  ///< behind the text proper, so no search may find it
    };

    const Face* face = nullptr;
    Point em;  ///< width and height
    Color color;
    Ink ink = Ink::Solid;
    std::string characters;
    std::vector<Glyph> glyphs;
    std::vector<Cluster> clusters;
};

struct Path {
    /// A curve takes three points, a close none.
    enum class Step : std::uint8_t { Move, Line, Curve, Close };

    std::vector<Step> steps;
    std::vector<Point> points;

    /// Begins a new path there.
    void line_to(Point point) {
        steps.push_back(steps.empty() ? Step::Move : Step::Line);
        points.push_back(point);
    }
    void curve_to(Point first, Point second, Point end) {
        steps.push_back(Step::Curve);
        points.insert(points.end(), {first, second, end});
    }
    void close() { steps.push_back(Step::Close); }
};

struct Pen {
    Color color;
    double width = 0;
    std::span<const double> dashes;  ///< and the gaps between them, in widths
    double bend = 0;                 ///< its length, if a straight path is to be drawn as a wave
};

// Paints are laid over the box around the path that they fill.

struct Gradient {
    GradientType type = GradientType::Linear;
    double angle = 0;  ///< in degrees; with 0 it runs downwards
    Point center;      ///< in parts of the box
    std::vector<Color> colors;
};

struct Hatching {
    static constexpr double step = 500;  ///< from line to line

    PatternType lines;
    Color color;
    std::optional<Color> ground;
};

struct PicturePaint {
    std::shared_ptr<const Picture> picture;
    Rect place{0, 0, 1, 1};  ///< of the whole picture, in parts of the box
    bool is_tiled = false;
};

using Paint = std::variant<std::monostate, Color, Gradient, Hatching, PicturePaint>;

struct Figure {
    Path path;
    Paint paint;
    std::optional<Pen> pen;
    std::uint8_t transparency = 0;  ///< of the paint; with 255 nothing of it shows
};

struct Mark {
    std::variant<Text, Figure> content;
    Transform place;
};

using Marks = std::vector<Mark>;

struct Page {
    Point size;
    Marks marks;  ///< from the lowest to the topmost
};

}  // namespace quirebox::pdf
