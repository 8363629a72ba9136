// Drawings: from lines to text boxes.
#include <algorithm>

#include "hwpx/writer/shape_parts.h"

namespace quirebox {
namespace {

// Begins with a full set of defaults and lays the style over it. The arrows are copied last, and
// an end without an arrow is passed over, so its head or tail values stay as they were.
HxLineShape encode_line_look(const ShapeStyle& style) {
    HxLineShape line{
        .color = "#000000",
        .width = 33,
        .style = "SOLID",
        .endCap = "FLAT",
        .headStyle = "NORMAL",
        .tailStyle = "NORMAL",
        .headfill = 1,
        .tailfill = 1,
        .headSz = "MEDIUM_MEDIUM",
        .tailSz = "MEDIUM_MEDIUM",
        .outlineStyle = "NORMAL",
    };
    copy_line_look(ToWire{}, line, style);
    if (style.head_arrow) copy_head(ToWire{}, line, *style.head_arrow);
    if (style.tail_arrow) copy_tail(ToWire{}, line, *style.tail_arrow);
    return line;
}

HxGradation encode_gradient(const fill::Gradient& gradient) {
    // A linear gradient gets its centre at 0, all other types at 50, in both directions.
    const std::int32_t center = gradient.gradient_type == GradientType::Linear ? 0 : 50;
    HxGradation wire{
        .type = std::string(wire_name(gradient.gradient_type)),
        .angle = gradient.angle,
        .centerX = center,
        .centerY = center,
        .step = 255,
        .colorNum = static_cast<std::int32_t>(gradient.colors.size()),
        .stepCenter = 50,
    };
    for (const auto& [color, position] : gradient.colors) wire.color.push_back({write_color(color)});
    return wire;
}

shape::HxFillBrush encode_fill(const ShapeStyle& style) {
    shape::HxFillBrush brush{.winBrush = shape::HxWinBrush{"#FFFFFF", "#000000"}};
    brush.winBrush->alpha = std::to_string(style.transparency);
    ToWire{}(brush.winBrush->faceColor, style.fill_color);
    if (!style.fill) return brush;
    if (const auto* solid = std::get_if<fill::Solid>(&*style.fill)) {
        brush.winBrush->faceColor = write_color(solid->color);
    } else if (const auto* pattern = std::get_if<fill::Pattern>(&*style.fill)) {
        // The whole brush is replaced, so the alpha set above has to be handed on. It is read
        // while the new brush is being built, before the old one is overwritten.
        brush.winBrush = shape::HxWinBrush{write_color(pattern->bg_color), write_color(pattern->fg_color),
                                           std::string(wire_name(pattern->pattern_type)), brush.winBrush->alpha};
    } else if (const auto* gradient = std::get_if<fill::Gradient>(&*style.fill)) {
        // This assignment also clears winBrush, so a gradient stands alone. The alpha set above
        // goes with it, and the transparency has to be set again on the gradation.
        brush = {.gradation = encode_gradient(*gradient)};
        brush.gradation->alpha = style.transparency;
    }
    return brush;
}

/// What drawings of all kinds have. Whoever encodes a text inside does so first, and what stands there has the
/// smaller ids.
template <class Kind>
void encode_common_shape_parts(HxShape& wire, const Kind& shape, std::string_view comment, unsigned depth,
                               EncodeContext& context) {
    const ShapeStyle style = shape.style.value_or(ShapeStyle{});
    encode_geometry(wire, shape.width, shape.height, style.rotation.value_or(0), style.flip.value_or(Flip::None));
    wire.lineShape = encode_line_look(style);
    // Kinds with an inside get a brush even when the style asks for none, and it is then the
    // default one. Other kinds get it only when a colour or fill is given.
    if (has_inside<Kind> || style.fill_color || style.fill) wire.fillBrush = encode_fill(style);
    if (style.fill && std::holds_alternative<fill::Image>(*style.fill))
        context.leave_out("the picture that fills a shape");
    wire.shadow = shape::HxShadow{"NONE", "#B2B2B2"};
    encode_place(wire, numbering_type_for_placement(shape.placement), shape.width, shape.height,
                 shape.placement.value_or(ObjectPlacement{}));
    // encode_place sets dropcapstyle to None, so the style's value must be written after that call
    // or it would be lost.
    wire.dropcapstyle = wire_name(style.drop_cap_style);
    // No ids are passed, so both are new ones from the context. The caption is encoded afterwards,
    // and objects in it draw theirs later.
    encode_identity(wire, {}, {}, context);
    wire.shapeComment = HxShapeComment{std::string(comment)};
    if (shape.caption) wire.caption = encode_caption(*shape.caption, shape.width, depth, context);
}

HxDrawText encode_text(const auto& shape, unsigned depth, EncodeContext& context) {
    // Besides naming the place for warnings, this step ends the run of group steps at the end of
    // the path, so a drawing inside the text starts again at group level 0.
    const PathScope scope(context.path, {ParagraphPathSegment::Kind::TextBox});
    HxDrawText text{.subList = encode_sub_list(shape.paragraphs, wire_name(shape.text_vertical_align), depth, context)};
    copy_text_layout(ToWire{}, text.subList, shape.text_layout);
    if (shape.text_margin) copy_margin(ToWire{}, text.textMargin.emplace(), *shape.text_margin);
    return text;
}

}  // namespace

// The caption's own width counts only when it is above zero. An empty optional compares as less
// than any value, so a missing width falls back to the object's. For an object 8000 wide, a
// caption width of 3000 gives width 3000 and lastWidth 8000; without one, both are 8000.
HxCaption encode_caption(const Caption& caption, HwpUnit object_width, unsigned depth, EncodeContext& context) {
    const PathScope scope(context.path, {ParagraphPathSegment::Kind::Caption});
    return {
        .side = std::string(wire_name(caption.side)),
        .width = (caption.width > HwpUnit() ? *caption.width : object_width).value,
        .gap = caption.gap.value,
        .lastWidth = static_cast<std::uint32_t>(std::max(object_width.value, 0)),
        .subList = encode_sub_list(caption.paragraphs, "TOP", depth, context),
    };
}

HxLine encode_object(const control::Line& line, unsigned depth, EncodeContext& context) {
    HxLine wire;
    encode_common_shape_parts(wire, line, "선입니다.", depth, context);
    copy_ends(ToWire{}, wire, line);
    return wire;
}

HxRect encode_object(const control::Rect& rectangle, unsigned depth, EncodeContext& context) {
    HxRect wire;
    encode_common_shape_parts(wire, rectangle, "사각형입니다.", depth, context);
    encode_corners(wire, rectangle.width.value, rectangle.height.value);
    wire.ratio = rectangle.roundness;
    return wire;
}

HxRect encode_object(const control::TextBox& box, unsigned depth, EncodeContext& context) {
    HxRect wire;
    wire.drawText = encode_text(box, depth, context);
    wire.drawText->lastWidth = static_cast<std::uint32_t>(std::max(box.width.value, 0));
    // Only a text box gets this margin when it has none of its own; ellipses and polygons with
    // text are left without one.
    if (!wire.drawText->textMargin) wire.drawText->textMargin = HxTableMargin{283, 283, 283, 283};
    encode_common_shape_parts(wire, box, "사각형입니다.", depth, context);
    encode_corners(wire, box.width.value, box.height.value);
    wire.ratio = box.roundness;
    // The shadow is created by encode_common_shape_parts, so its alpha can be set only after that
    // call.
    wire.shadow->alpha = "178";
    return wire;
}

HxEllipse encode_object(const control::Ellipse& ellipse, unsigned depth, EncodeContext& context) {
    HxEllipse wire{.arcType = std::string(wire_name(ArcType::Normal))};
    // An ellipse without paragraphs gets no drawText at all, not an empty one.
    if (!ellipse.paragraphs.empty()) wire.drawText = encode_text(ellipse, depth, context);
    encode_common_shape_parts(wire, ellipse, "타원입니다.", depth, context);
    copy_axes(ToWire{}, wire, ellipse);
    wire.start1 = wire.end1 = wire.start2 = wire.end2 = HxPoint{};
    return wire;
}

HxEllipse encode_object(const control::Arc& arc, unsigned depth, EncodeContext& context) {
    // An arc shares the ellipse's type and is marked as an arc by this flag, which a whole ellipse
    // does not set.
    HxEllipse wire{.hasArcPr = 1};
    encode_common_shape_parts(wire, arc, "호입니다.", depth, context);
    copy_arc(ToWire{}, wire, arc);
    return wire;
}

HxPolygon encode_object(const control::Polygon& polygon, unsigned depth, EncodeContext& context) {
    HxPolygon wire;
    if (!polygon.paragraphs.empty()) wire.drawText = encode_text(polygon, depth, context);
    encode_common_shape_parts(wire, polygon, "다각형입니다.", depth, context);
    // Vertices are written in their given order, and no closing point is added.
    for (const ShapePoint& point : polygon.vertices) wire.pt.push_back({point.x, point.y});
    return wire;
}

HxCurve encode_object(const control::Curve& curve, unsigned depth, EncodeContext& context) {
    HxCurve wire;
    encode_common_shape_parts(wire, curve, "곡선입니다.", depth, context);
    // Each segment joins a point to the one before it, so points A, B, C give A to B and B to C.
    // Starting at 1 means that no points or a single one give no segments.
    for (std::size_t i = 1; i < curve.points.size(); ++i) {
        const ShapePoint from = curve.points[i - 1], to = curve.points[i];
        // Segment i takes type i - 1. When the list of types is too short, the rest are curves:
        // with four points and one type, the first segment has that type and the other two are
        // Curve.
        const auto type = i <= curve.segment_types.size() ? curve.segment_types[i - 1] : CurveSegmentType::Curve;
        wire.seg.push_back({std::string(wire_name(type)), from.x, from.y, to.x, to.y});
    }
    return wire;
}

HxConnectLine encode_object(const control::ConnectLine& line, unsigned depth, EncodeContext& context) {
    HxConnectLine wire;
    encode_common_shape_parts(wire, line, "연결선입니다.", depth, context);
    copy_ends(ToWire{}, wire, line);
    // Both ends are dereferenced here, so copy_ends has to come first and fill them.
    for (auto* end : {&*wire.startPt, &*wire.endPt}) end->subjectIDRef = end->subjectIdx = "0";
    wire.type = line.connect_type;
    // The list repeats the start at its front and the end at its back. Two control points
    // therefore give four entries, marked 3, 2, 2 and 26.
    auto& points = wire.controlPoints.emplace().point;
    points.push_back({line.start.x, line.start.y, "3"});
    for (const ShapePoint& point : line.control_points) points.push_back({point.x, point.y, "2"});
    points.push_back({line.end.x, line.end.y, "26"});
    return wire;
}

}  // namespace quirebox
