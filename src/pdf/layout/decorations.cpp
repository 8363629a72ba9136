/*
 * Draws what a character shape adds to its glyphs as marks around a baseline at y = 0, with y
 * growing downwards. Sizes are parts of the characters' height, so the decorations scale with the
 * text. Marks are appended in drawing order, which puts shade and borders below the rules, and a
 * shadow below its text. Only `decorate` charges the budget, and only for its rules; the other
 * functions have no access to it.
 */
#include "pdf/layout/decorations.h"

#include "pdf/layout/line.h"

namespace quirebox::pdf {
namespace {

// In parts of the characters' height, downwards from the baseline.
constexpr double top = -ascent, middle = 0.5 - ascent, bottom = 1 - ascent;

constexpr Color white = Color::from_rgb(255, 255, 255), grey = Color::from_rgb(178, 178, 178);

}  // namespace

void decorate(const HwpxCharShape& shape, double from, double to, Context& context, Marks& marks) {
    const double height = shape.height.value;
    const Rect box{from, top * height, to - from, height};
    Styles& styles = context.styles;
    // White is what programs write for no shade.
    if (shape.shade_color && shape.shade_color != white) styles.draw_fill(box, {.paint = *shape.shade_color}, marks);
    if (const BorderFill* border = styles.border_fill(shape.border_fill_id)) styles.draw_box(box, *border, marks);
    // Counted from here, so the sum at the end leaves out the marks of the fill and the box.
    const std::size_t held = marks.size();

    const auto rule = [&](double level, std::string_view kind, std::optional<Color> color) {
        draw_line({from, level * height}, {to, level * height}, {kind, height / 25, color.value_or(Color())}, marks);
    };
    // The number of the underline type picks the level, so this table must follow the order of
    // that enum: 1 is the bottom, 2 the middle, 3 the top.
    constexpr double levels[] = {0, bottom, middle, top};
    if (shape.underline_type != UnderlineType::None)
        rule(levels[static_cast<int>(shape.underline_type)], wire_name(shape.underline_shape), shape.underline_color);
    if (shape.strikeout_shape != StrikeoutShape::None)
        rule(middle, wire_name(shape.strikeout_shape), shape.strikeout_color);
    context.budget.hold(marks.size() - held);
}

void draw_text(Text&& text, const HwpxCharShape& shape, Marks& marks) {
    // The first effect that is set wins: shadow, then emboss, then engrave. A positive offset puts
    // the copy to the lower right, a negative one to the upper left; at an em of 1000, a shadow
    // lies 100 away on both axes.
    const double offset = shape.shadow_type != ShadowType::None     ? 0.1
                          : shape.emboss_type != EmbossType::None   ? 0.04
                          : shape.engrave_type != EngraveType::None ? -0.04
                                                                    : 0;
    if (offset != 0) {
        Text shadow = text;
        shadow.ink = Text::Ink::Shadow;
        shadow.color = grey;
        marks.push_back({std::move(shadow), {.origin = Point{offset, offset} * text.em.y}});
    }
    // Set after the copy was made, so the shadow keeps its own ink.
    if (shape.outline_type != OutlineType::None) text.ink = Text::Ink::Hollow;
    marks.push_back({std::move(text)});
}

void draw_emphasis(const HwpxCharShape& shape, double x, Marks& marks) {
    if (shape.emphasis == EmphasisType::None) return;
    const double height = shape.height.value;
    const Pen pen{shape.text_color, height / 25};
    // `above` floats a tenth of the height over the top edge; `beside` lies 0.55 of the height to
    // the left of the character's middle.
    const Point above{x, (top - 0.1) * height}, beside{x - 0.55 * height, middle * height};
    const auto dot = [&](Point at, Paint paint) {
        const double radius = height / 16;
        marks.push_back({Figure{ellipse({at.x - radius, at.y - radius, 2 * radius, 2 * radius}), paint, pen}});
    };
    // Points count in fourteenths of the height from `above`, with y downwards. At a height of
    // 1400, Caron runs from (-200, -100) through (0, 100) to (200, -100), which is a V.
    const auto accent = [&](std::initializer_list<Point> points) {
        Path path;
        for (const Point point : points) path.line_to(above + point * (height / 14));
        marks.push_back({Figure{std::move(path), {}, pen}});
    };
    switch (shape.emphasis) {
        using enum EmphasisType;
        // The empty paint leaves a ring, as only the pen draws.
        case RingAbove: return dot(above, {});
        case Tilde: return accent({{-2, 1}, {-1, -1}, {1, 1}, {2, -1}});
        case Caron: return accent({{-2, -1}, {0, 1}, {2, -1}});
        case Side: return dot(beside, pen.color);
        case Colon: return dot(beside - Point{0, height / 6}, pen.color), dot(beside + Point{0, height / 6}, pen.color);
        case GraveAccent: return accent({{-1, -1}, {1, 1}});
        case AcuteAccent: return accent({{-1, 1}, {1, -1}});
        case Circumflex: return accent({{-2, 1}, {0, -1}, {2, 1}});
        case Macron: return accent({{-2, 0}, {2, 0}});
        case HookAbove: return accent({{-1, -1}, {1, -1}, {0, 1}});
        case DotBelow: return dot({x, (bottom + 0.1) * height}, pen.color);
        default: return dot(above, pen.color);
    }
}

void draw_leader(const HwpxCharShape& shape, std::uint8_t kind, double from, double to, Marks& marks) {
    const double height = shape.height.value, gap = height / 4;
    constexpr std::string_view dotted = "DASH";
    const std::string_view word = line_kind_word(kind);
    // A quarter of the height stays free at both ends, so short tabs get no line: at a height of
    // 1000, a tab of 500 stays empty, and one of 600 gets a line from 250 to 350.
    if (to - from > 2 * gap)
        draw_line({from + gap, middle * height}, {to - gap, middle * height},
                  {word, height / (word == dotted ? 14 : 25), shape.text_color}, marks);
}

}  // namespace quirebox::pdf
