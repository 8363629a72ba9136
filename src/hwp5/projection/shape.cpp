// Drawings, from lines to text boxes, and groups of them.
#include <algorithm>

#include "hwp5/projection/geometry.h"
#include "hwp5/projection/looks.h"
#include "hwp5/projection/object.h"
#include "hwp5/records/text.h"
#include "hwpx/mapping/object.h"

namespace quirebox::hwp5 {
namespace {

/// A ShapeComponent while it is being projected. Each kind says whether its record made a drawing or a warning.
struct Drawing {
    const Hwp5Record& record;
    const record::ShapeComponent& shape;
    Object& object;
    record::ListHeader list{};
    // add moves it into a kind that has paragraphs; project_shape hands what is left to keep_text.
    std::vector<Paragraph> text{};  ///< until something takes it

    bool has_size() const { return object.width().value > 0 && object.height().value > 0; }

    /// At least `least` in both directions, so that one can click on it.
    std::vector<ShapePoint> points_in_box(const std::vector<record::Point>& points, HwpUnit least) const {
        return rescale_points(points, shape, std::max(object.width(), least), std::max(object.height(), least));
    }
};

/// `end` is 0 for the start of a line and 1 for its end. Of the nine sizes, the model knows three.
std::optional<ArrowStyle> project_arrow(std::uint32_t attribute, unsigned end) {
    // Both ends share one attribute: the type is in bits 10 to 15 for the start and 16 to 21 for
    // the end, the size in 22 to 25 and 26 to 29, the last flag in 30 and 31. Dividing by 3 joins
    // the nine sizes in threes, so 5 becomes 1.
    const ArrowType type = value_up_to(ArrowType::Open, bits(attribute, 10 + 6 * end, 15 + 6 * end));
    if (type == ArrowType::None) return {};
    return ArrowStyle{type, value_up_to(ArrowSize::Large, bits(attribute, 22 + 4 * end, 25 + 4 * end) / 3),
                      bits(attribute, 30 + end, 30 + end) != 0};
}

fill::Gradient project_gradient(const record::GradationFill& record) {
    fill::Gradient gradient{gradient_type(record.type), record.angle};
    for (const std::uint32_t color : record.colors) gradient.colors.emplace_back(color_of(color), 0);
    return gradient;
}

/// None for a plain colour and for no fill.
std::optional<Fill> project_fill(const record::Fill& fill) {
    if (fill.type == record::Fill::Gradation) return Fill{project_gradient(fill.gradation)};
    if (fill.type == record::Fill::Image) return Fill{fill::Image{std::to_string(fill.image.bin_item)}};
    if (fill.type != record::Fill::Solid) return {};
    const auto pattern = pattern_type(fill.solid.pattern);
    // A solid fill without a pattern is no loss here: project_style puts its colour into
    // fill_color.
    if (!pattern) return {};
    return Fill{fill::Pattern{*pattern, color_of(fill.solid.pattern_color), color_or_none(fill.solid.color)}};
}

std::optional<ShapeStyle> project_style(const record::ShapeComponent& shape, bool has_inside) {
    // Without line data there is no style at all, and the fill is not looked at.
    if (!shape.line) return {};
    ShapeStyle style{
        .line_color = color_or_none(shape.line->color),
        .line_width = std::min<std::uint32_t>(shape.line->width, HwpUnit::max),
        .line_style = line_kind<LineStyle>(bits(shape.line->attribute, 0, 5)),
        .head_arrow = project_arrow(shape.line->attribute, 0),
        .tail_arrow = project_arrow(shape.line->attribute, 1),
    };
    // For kinds without an inside, such as lines, the fill members keep their defaults.
    if (!has_inside) return style;
    style.fill_color = shape.fill.type == record::Fill::Solid ? color_or_none(shape.fill.solid.color) : no_color;
    style.fill = project_fill(shape.fill);
    style.transparency = shape.fill.transparency;
    return style;
}

/// Gives a drawing what all kinds have, and its text if it has a place for that.
template <class Kind>
bool add(Kind kind, Drawing& drawing) {
    kind.placement = unless_inline(drawing.object.placement);
    kind.caption = drawing.object.take_caption();
    kind.style = project_style(drawing.shape, has_inside<Kind>);
    // Chosen when compiling: a kind without paragraphs leaves the text in the drawing. The
    // exchange empties it, so that the same text is not kept a second time by project_shape.
    if constexpr (requires { kind.paragraphs; }) {
        kind.paragraphs = std::exchange(drawing.text, {});
        kind.text_vertical_align = value_up_to(VerticalAlign::Bottom, bits(drawing.list.attribute, 5, 6));
        kind.text_layout = project_text_layout(drawing.list.attribute);
        if (drawing.list.margins) kind.text_margin = project_margins(*drawing.list.margins);
    }
    add_control(drawing.object.contents, std::move(kind));
    return true;
}

// ---- The kinds

bool project_rect(const record::ShapeComponentRectangle& record, Drawing& drawing) {
    const HwpUnit width = drawing.object.width(), height = drawing.object.height();
    // Text makes it a text box even when the box has no size, so that the text is not lost.
    // Without text a rectangle needs both a width and a height.
    if (!drawing.text.empty())
        return add(control::TextBox{.width = width, .height = height, .roundness = record.roundness}, drawing);
    return drawing.has_size() &&
           add(control::Rect{.width = width, .height = height, .roundness = record.roundness}, drawing);
}

/// An Ellipse or an Arc that fills its box.
template <class Kind>
Kind oval(HwpUnit width, HwpUnit height) {
    // The centre is halved in whole units, so a width of 101 puts it at 50. The axes end on the
    // far edges of the box, level with the centre and in line with it.
    const ShapePoint center{width.value / 2, height.value / 2};
    return {.center = center,
            .axis1 = {width.value, center.y},
            .axis2 = {center.x, height.value},
            .width = width,
            .height = height};
}

bool project_ellipse(const record::ShapeComponentEllipse& record, Drawing& drawing) {
    if (!drawing.has_size()) return false;
    const HwpUnit width = drawing.object.width(), height = drawing.object.height();
    if (!bit(record.attribute, 1)) return add(oval<control::Ellipse>(width, height), drawing);
    auto arc = oval<control::Arc>(width, height);  // a quarter, whatever the file has
    // In a box of 200 by 100 the centre is (100, 50), and the arc runs from (200, 50) to (100, 0).
    arc.start1 = arc.start2 = arc.axis1;
    arc.end1 = arc.end2 = {arc.center.x, 0};
    return add(std::move(arc), drawing);
}

bool project_line(const record::ShapeComponentLine& record, Drawing& drawing) {
    // Compared only after scaling, since two different ends in the file may fall on one point in
    // the box. Such a line is not made.
    const std::vector<ShapePoint> ends = drawing.points_in_box({record.start, record.end}, 100);
    if (ends[0] == ends[1]) return false;
    if (drawing.shape.id == id_of("$col"))
        return add(std::get<control::ConnectLine>(Control::connect_line(ends[0], ends[1])), drawing);
    return add(std::get<control::Line>(Control::line(ends[0], ends[1])), drawing);
}

bool project_polygon(const record::ShapeComponentPolygon& record, Drawing& drawing) {
    // Fewer corners enclose nothing; the false result makes project_shape count the drawing as
    // unsupported.
    if (record.points.size() < 3) return false;
    auto polygon = std::get<control::Polygon>(Control::polygon(drawing.points_in_box(record.points, 1)));
    polygon.width = std::max<HwpUnit>(polygon.width, 1);  // its corners may lie in a line
    polygon.height = std::max<HwpUnit>(polygon.height, 1);
    return add(std::move(polygon), drawing);
}

bool project_curve(const record::ShapeComponentCurve& record, Drawing& drawing) {
    if (record.points.size() < 2) return false;
    auto curve = std::get<control::Curve>(Control::curve(drawing.points_in_box(record.points, 1)));
    // Control::curve has set the types already. Segments with a 0 in the file become straight
    // lines, the others stay as they were set.
    for (std::size_t i = 0; i < record.segment_types.size(); ++i)
        if (record.segment_types[i] == 0) curve.segment_types[i] = CurveSegmentType::Line;
    return add(std::move(curve), drawing);
}

// The signature of the projection settles which layout is parsed, and for overloaded names also
// which overload is meant. A record that does not parse counts as a drawing that was not made.
template <class Layout>
bool parse_and(bool (*project)(const Layout&, Drawing&), const Hwp5Record& record, Drawing& drawing) {
    const auto parsed = drawing.object.context.parse<Layout>(&record);
    return parsed && project(*parsed, drawing);
}

// These three give warnings of their own for what they drop.
bool project_picture(const record::ShapeComponentPicture& record, Drawing& drawing) {
    // True even if nothing came of it, or project_shape would count the same object as unsupported
    // on top of the warning.
    project_picture(record, drawing.shape, drawing.object);
    return true;
}
bool project_chart(const record::ShapeComponentOle& record, Drawing& drawing) {
    project_chart(record, drawing.object);
    return true;
}
bool project_text_art(const record::ShapeTextArt& record, Drawing& drawing) {
    project_text_art(record, drawing.object);
    return true;
}

/// The record below the ShapeComponent decides what it is.
bool project_kind(Drawing& drawing) {
    // The first child of a known kind decides, and later ones are not looked at. Others, such as
    // the ListHeader of the text, are passed over.
    for (const Hwp5Record& child : drawing.record.children()) {
        switch (child.kind) {
            using enum RecordKind;
            case ShapeComponentLine: return parse_and(project_line, child, drawing);
            case ShapeComponentRectangle: return parse_and(project_rect, child, drawing);
            case ShapeComponentEllipse: return parse_and(project_ellipse, child, drawing);
            case ShapeComponentPolygon: return parse_and(project_polygon, child, drawing);
            case ShapeComponentCurve: return parse_and(project_curve, child, drawing);
            case ShapeComponentOle: return parse_and(project_chart, child, drawing);
            case ShapeComponentPicture: return parse_and(project_picture, child, drawing);
            case ShapeComponentTextArt: return parse_and(project_text_art, child, drawing);
            default: break;
        }
    }
    return false;
}

void project_shape(const Hwp5Record& record, const record::ShapeComponent& shape, Object& object) {
    Drawing drawing{record, shape, object};
    // The text has to be read before the kind is projected, because project_rect chooses between a
    // text box and a rectangle by it. Without a list the text is empty and the attribute of the
    // list is zero.
    if (const Hwp5Record* list = record.child(RecordKind::ListHeader)) {
        drawing.list = parse_leniently<record::ListHeader>(list->data);
        drawing.text = project_paragraph_list(paragraphs_behind(*list, record), object.depth, object.context);
    }
    if (!project_kind(drawing)) ++object.context.unsupported_counts[id_of("gso ")];
    object.keep_text("shape.text", std::move(drawing.text));
}

// ---- Groups

/// The matrices of members count from the outermost group, the model from the nearest: `corner` is where that is.
void project_group(const Hwp5Record& record, ShapePoint corner, Object& group) {
    RunContents members;
    // Members go into a list of their own, which becomes part of the group at the end. One that is
    // too deep or does not parse is left out, and the rest go on.
    for (const Hwp5Record& child : record.children()) {
        if (child.kind != RecordKind::ShapeComponent || drops_for_depth(child, group.depth + 1, group.context))
            continue;
        // The flag is set before parsing, so that the layout is read as that of a member.
        auto shape = group.context.parse(&child, record::ShapeComponent{.is_member = true});
        if (!shape) continue;
        const Bounds box = bounds_of(*shape);
        // Brings the box from the outermost group to this one: with the corner at (1000, 500), a
        // member at (1200, 800) is placed at (200, 300).
        Object member({.y = box.y - corner.y, .x = box.x - corner.x, .width = box.width, .height = box.height}, group,
                      members);
        // A nested group passes on its box as counted from the outermost group, not the difference
        // just taken, because its own members count from there too.
        if (shape->id == id_of("$con")) project_group(child, {box.x, box.y}, member);
        else project_shape(child, *shape, member);
    }
    add_group({.width = group.width(),
               .height = group.height(),
               .placement = unless_inline(group.placement),
               .inst_id = group.id()},
              group.placement, std::move(members), group.contents);
}

}  // namespace

void project_drawing(const Hwp5Control& control, unsigned depth, ProjectionContext& context, RunContents& contents) {
    const Hwp5Record* body = control.record.child(RecordKind::ShapeComponent);
    const auto shape = context.parse<record::ShapeComponent>(body);
    // The body is followed further down only because a shape was parsed from it.
    if (!shape) return context.drop_unsupported(control);
    Object object(control, body, depth, context, contents);
    // The size in the header is replaced by that of the bounds before anything is projected, as
    // the kinds fit their points and boxes to it.
    const Bounds box = bounds_of(*shape, object.header);
    object.header.width = box.width;
    object.header.height = box.height;
    // The outermost group starts with a corner of (0, 0), so its direct members keep their places.
    if (shape->id == id_of("$con")) project_group(*body, {}, object);
    else project_shape(*body, *shape, object);
    // Comes last, for a caption that add has not taken, as with groups and drawings that were not
    // made.
    object.keep_caption();
}

}  // namespace quirebox::hwp5
