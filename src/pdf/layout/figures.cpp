/*
 * Turns the words for line kinds into dashes, side-by-side strands and waves, and builds plain
 * shapes as paths. A Stroke looks its word up once and keeps a pointer into a constant table; a
 * null pointer means that nothing shows. Borders go through draw_line, which adds one figure for
 * each strand. Ellipses and rounded rectangles go through add_arc, which lengthens a path that its
 * caller closes.
 */
#include "pdf/layout/figures.h"

#include <algorithm>
#include <array>

namespace quirebox::pdf {

struct LineKind {
    /// One of the lines that run side by side, in parts of the whole width.
    struct Strand {
        // The offset is that of the strand's middle from the middle of the line: {0.375, 0.25}
        // covers 0.25 to 0.5, so it ends at the line's edge.
        double offset = 0, width = 1;
    };

    std::string_view word;
    std::span<const double> dashes = {};
    std::span<const Strand> strands = single;
    bool is_wavy = false;

    static const Strand single[1];
};
constexpr LineKind::Strand LineKind::single[1] = {{0, 1}};

namespace {

constexpr double dash[] = {5, 3}, dot[] = {1.2, 1.8}, dash_dot[] = {8, 3, 1.5, 3},
                 dash_dot_dot[] = {8, 3, 1.5, 3, 1.5, 3}, long_dash[] = {14, 5}, circle[] = {1, 1};
constexpr LineKind::Strand double_slim[] = {{-0.375, 0.25}, {0.375, 0.25}}, slim_thick[] = {{-0.4, 0.2}, {0.25, 0.5}},
                           thick_slim[] = {{-0.25, 0.5}, {0.4, 0.2}},
                           triple[] = {{-0.43, 0.14}, {0, 0.4}, {0.43, 0.14}};

/// Behind "NONE", in the order of the word processor's list. Its dashed and its dotted line have each other's name.
constexpr LineKind kinds[] = {
    {"SOLID"},
    {"DOT", dash},
    {"DASH", dot},
    {"DASH_DOT", dash_dot},
    {"DASH_DOT_DOT", dash_dot_dot},
    {"LONG_DASH", long_dash},
    {"CIRCLE", circle},
    {"DOUBLE_SLIM", {}, double_slim},
    {"SLIM_THICK", {}, slim_thick},
    {"THICK_SLIM", {}, thick_slim},
    {"SLIM_THICK_SLIM", {}, triple},
    {"THICK_SLIM_THICK", {}, triple},
    {"WAVE", {}, LineKind::single, true},
    {"DOUBLE_WAVE", {}, double_slim, true},
};

constexpr double thinnest_line = 12, thinnest_double_line = 110;

}  // namespace

// A word that the table lacks gives a solid line; "NONE", an empty word or no color leaves `kind`
// null.
Stroke::Stroke(std::string_view word, double width, Color color) : width(std::max(width, thinnest_line)), color(color) {
    if (word == "NONE" || word.empty() || color == no_color) return;
    const LineKind* found = std::ranges::find(kinds, word, &LineKind::word);
    kind = found == std::end(kinds) ? kinds : found;
}

std::optional<Pen> Stroke::pen() const {
    if (!kind) return {};
    return Pen{color, width, kind->dashes};
}

std::string_view line_kind_word(std::size_t number) {
    // Number 2 gives the entry at 1, "DOT"; there are 14 entries, so 15 and above fall back to
    // "SOLID".
    return number == 0 ? "NONE" : kinds[number <= std::size(kinds) ? number - 1 : 0].word;
}

void draw_line(Point from, Point to, const Stroke& stroke, Marks& marks) {
    // Points that coincide have no direction, and the length divides below.
    if (!stroke || from == to) return;
    const LineKind& kind = *stroke.kind;
    // The minimum is for all strands together: at 110, a strand of a quarter is 27.5 wide.
    const double width = kind.strands.size() > 1 ? std::max(stroke.width, thinnest_double_line) : stroke.width;
    const Point across = (to - from).across() * (width / (to - from).length());
    for (const LineKind::Strand& strand : kind.strands) {
        const Point start = from + across * strand.offset, end = to + across * strand.offset;
        // The wave is taken from the whole width, so both strands of a double one get the same
        // value, at least 440.
        const Pen pen{stroke.color, width * strand.width, kind.dashes, kind.is_wavy ? std::max(4 * width, 150.0) : 0};
        marks.push_back({Figure{{{Path::Step::Move, Path::Step::Line}, {start, end}}, {}, pen}});
    }
}

void draw_borders(const Rect& box, const Borders& borders, Marks& marks) {
    // These bind by position, so they must keep the order of the members of Borders.
    const auto& [left, right, top, bottom, slash, back_slash] = borders;
    // The lines across reach over those that go down, to close the corners.
    const double from = box.x - (left ? left.width / 2 : 0), to = box.right() + (right ? right.width / 2 : 0);
    draw_line({box.x, box.y}, {box.x, box.bottom()}, left, marks);
    draw_line({box.right(), box.y}, {box.right(), box.bottom()}, right, marks);
    draw_line({from, box.y}, {to, box.y}, top, marks);
    draw_line({from, box.bottom()}, {to, box.bottom()}, bottom, marks);
    draw_line({box.x, box.bottom()}, {box.right(), box.y}, slash, marks);
    draw_line({box.x, box.y}, {box.right(), box.bottom()}, back_slash, marks);
}

Path polygon(std::span<const Point> corners) {
    Path path;
    for (const Point corner : corners) path.line_to(corner);
    path.close();
    return path;
}

Path rectangle(const Rect& box, double radius) {
    const Rect inner = box.inside({radius, radius, radius, radius});
    const std::array corners{inner.corner(), Point{inner.right(), inner.y}, Point{inner.right(), inner.bottom()},
                             Point{inner.x, inner.bottom()}};
    if (radius <= 0) return polygon(corners);
    Path path;
    // The angle grows before each arc, to 180, 270, 360 and 450, for the corners clockwise from
    // the top left. The straight sides come from the line with which add_arc begins.
    for (double angle = 90; const Point center : corners)
        add_arc(path, {{radius, 0}, {0, radius}, center}, angle += 90, 90);
    path.close();
    return path;
}

Path ellipse(const Rect& box) {
    Path path;
    add_arc(path, {{box.width / 2, 0}, {0, box.height / 2}, box.center()}, 0, 360);
    path.close();
    return path;
}

void add_arc(Path& path, const Transform& shape, double from, double sweep) {
    // No curve spans more than 90 degrees, to stay close to the ellipse: a sweep of 100 gives two
    // of 50.
    const int curves = std::max(1, static_cast<int>(std::ceil(std::abs(sweep) / 90)));
    // For a step of 90 degrees the handle is about 0.552 of the radius. A negative sweep turns its
    // sign, so that the curves run backwards.
    const double step = sweep / curves, handle = 4.0 / 3 * std::tan(radians(step) / 4);
    Point start = Transform::turn(from).x;
    path.line_to(shape(start));
    for (int curve = 1; curve <= curves; ++curve) {
        const Point end = Transform::turn(from + step * curve).x;
        path.curve_to(shape(start + start.across() * handle), shape(end - end.across() * handle), shape(end));
        start = end;
    }
}

}  // namespace quirebox::pdf
