// Drawings: from lines to text boxes.
#include <algorithm>

#include "hwpx/reader/shape_parts.h"

namespace quirebox {
namespace {

/// What drawings of all kinds have.
template <class Kind>
Kind decode_shape(const HxShape& wire, const ObjectFrame& frame, unsigned depth, DecodeContext& context) {
    Kind shape;
    shape.width = frame.width;
    shape.height = frame.height;
    // Taken from the frame and not from the wire, so that a member of a group gets the place
    // worked out for it there.
    shape.placement = unless_inline(frame.placement);
    if (wire.caption) shape.caption = decode_caption(*wire.caption, depth, context);
    // The trait matters for shapes without a fill brush: a kind with an inside is then marked as
    // having no colour.
    shape.style = decode_style(wire, has_inside<Kind>, context);
    return shape;
}

// Reads the text inside a drawing whose kind can hold paragraphs. Without any, the shape stays
// untouched; a margin is set only if the file gives one, so that its absence remains visible.
template <class Kind>
void decode_text(const std::optional<HxDrawText>& text, Kind& shape, unsigned depth, DecodeContext& context) {
    if (!text) return;
    const PathScope scope(context.path, {ParagraphPathSegment::Kind::TextBox});
    shape.paragraphs = decode_sublist(text->subList, depth, context);
    FromWire{}(text->subList.vertAlign, shape.text_vertical_align);
    copy_text_layout(FromWire{}, text->subList, shape.text_layout);
    if (text->textMargin) copy_margin(FromWire{}, *text->textMargin, shape.text_margin.emplace());
}

// Keeps the number and the order of the points, which segment types and connector ends are matched
// against.
std::vector<ShapePoint> scaled_points(const auto& points, const ObjectScale& scale) {
    std::vector<ShapePoint> result;
    for (const auto& point : points) result.push_back(scaled_point(point, scale));
    return result;
}

// The step names the place of the paragraphs in the path, since a caption may end up as a caption
// or as a text box.
Caption decode_caption(const HxCaption& wire, ParagraphPathSegment::Kind step, unsigned depth, DecodeContext& context) {
    Caption caption{.side = CaptionSide::Left};
    FromWire{}(wire.side, caption.side);
    // A width has to be above 0 to count, whereas a gap of 0 is a valid value. Values out of range
    // leave the default.
    if (wire.width > 0 && HwpUnit::in_range(wire.width)) caption.width = wire.width;
    if (HwpUnit::in_range(wire.gap)) caption.gap = wire.gap;
    const PathScope scope(context.path, {step});
    caption.paragraphs = decode_sublist(wire.subList, depth, context);
    return caption;
}

}  // namespace

Caption decode_caption(const HxCaption& wire, unsigned depth, DecodeContext& context) {
    return decode_caption(wire, ParagraphPathSegment::Kind::Caption, depth, context);
}

// Puts the caption into a box of its own beside the object, hence the path step of a text box. An
// object without a placement is treated as having the default one. The caption is reported when
// add_caption_box returns true.
void keep_caption(const std::optional<HxCaption>& caption, const ObjectFrame& frame, std::size_t first, unsigned depth,
                  DecodeContext& context, RunContents& contents) {
    if (caption &&
        add_caption_box(decode_caption(*caption, ParagraphPathSegment::Kind::TextBox, depth, context), frame.width,
                        frame.height, frame.placement.value_or(ObjectPlacement{}), first, contents))
        context.leave_out("hp:caption");
}

// For drawings whose own kind takes no text: the paragraphs go into a separate box. The scope ends
// before the report, so that the path is back at the drawing by then.
void add_text_box(const HxSubList& text, const ObjectFrame& frame, unsigned depth, DecodeContext& context,
                  RunContents& contents) {
    std::vector<Paragraph> paragraphs;
    {
        const PathScope scope(context.path, {ParagraphPathSegment::Kind::TextBox});
        paragraphs = decode_sublist(text, depth, context);
    }
    if (add_plain_text_box(std::move(paragraphs), frame.width, frame.height, contents))
        context.leave_out("hp:drawText");
}

void decode_object(const HxRect& wire, unsigned depth, DecodeContext& context, RunContents& contents,
                   const ObjectScale* group) {
    const ObjectFrame frame = decode_frame(wire, group);
    // The element alone decides on the kind: a rectangle with an empty drawText is still a text
    // box.
    if (!wire.drawText) {
        auto rectangle = decode_shape<control::Rect>(wire, frame, depth, context);
        rectangle.roundness = wire.ratio;
        return add_control(contents, std::move(rectangle));
    }
    auto box = decode_shape<control::TextBox>(wire, frame, depth, context);
    box.roundness = wire.ratio;
    decode_text(wire.drawText, box, depth, context);
    add_control(contents, std::move(box));
}

void decode_object(const HxLine& wire, unsigned depth, DecodeContext& context, RunContents& contents,
                   const ObjectScale* group) {
    const ObjectFrame frame = decode_frame(wire, group);
    auto line = decode_shape<control::Line>(wire, frame, depth, context);
    // The ends are stored in the size the line was drawn at. Drawn 1000 wide and shown 500 wide,
    // the scale is 0.5 and an x of 1000 becomes 500.
    copy_ends(FromWire{frame.scale}, wire, line);
    add_control(contents, std::move(line));
}

void decode_object(const HxEllipse& wire, unsigned depth, DecodeContext& context, RunContents& contents,
                   const ObjectScale* group) {
    const ObjectFrame frame = decode_frame(wire, group);
    // An arc is a kind of its own here and has no paragraphs, so its text follows it as a separate
    // box; a full ellipse keeps its text inside.
    if (wire.hasArcPr == 1) {
        auto arc = decode_shape<control::Arc>(wire, frame, depth, context);
        copy_arc(FromWire{frame.scale}, wire, arc);
        add_control(contents, std::move(arc));
        if (wire.drawText) add_text_box(wire.drawText->subList, frame, depth, context, contents);
        return;
    }
    auto ellipse = decode_shape<control::Ellipse>(wire, frame, depth, context);
    copy_axes(FromWire{frame.scale}, wire, ellipse);
    decode_text(wire.drawText, ellipse, depth, context);
    add_control(contents, std::move(ellipse));
}

void decode_object(const HxPolygon& wire, unsigned depth, DecodeContext& context, RunContents& contents,
                   const ObjectScale* group) {
    const ObjectFrame frame = decode_frame(wire, group);
    auto polygon = decode_shape<control::Polygon>(wire, frame, depth, context);
    // Vertices are in drawn units too and need the scale of the frame.
    polygon.vertices = scaled_points(wire.pt, frame.scale);
    decode_text(wire.drawText, polygon, depth, context);
    add_control(contents, std::move(polygon));
}

void decode_object(const HxCurve& wire, unsigned depth, DecodeContext& context, RunContents& contents,
                   const ObjectScale* group) {
    const ObjectFrame frame = decode_frame(wire, group);
    auto curve = decode_shape<control::Curve>(wire, frame, depth, context);
    // The points are either listed or have to be gathered from the segments. A listed set is used
    // as it is, and the segments then give only their types.
    std::vector<HxPoint> points = wire.pt;
    // The start of the first segment and the end of each make one point more than there are
    // segments: (0,0)-(5,5) and (5,5)-(9,0) give (0,0), (5,5), (9,0).
    if (points.empty() && !wire.seg.empty()) points.push_back({wire.seg[0].x1, wire.seg[0].y1});
    for (const HxCurveSegment& segment : wire.seg) {
        if (wire.pt.empty()) points.push_back({segment.x2, segment.y2});
        FromWire{}(segment.type, curve.segment_types.emplace_back(CurveSegmentType::Curve));
    }
    curve.points = scaled_points(points, frame.scale);
    add_control(contents, std::move(curve));
    if (wire.drawText) add_text_box(wire.drawText->subList, frame, depth, context, contents);
}

void decode_object(const HxConnectLine& wire, unsigned depth, DecodeContext& context, RunContents& contents,
                   const ObjectScale* group) {
    const ObjectFrame frame = decode_frame(wire, group);
    auto line = decode_shape<control::ConnectLine>(wire, frame, depth, context);
    copy_ends(FromWire{frame.scale}, wire, line);
    line.connect_type = wire.type;
    // More than two points also guarantees that both removals below have something to remove: 5
    // points leave 3, while 2 are just the ends and leave no control points.
    if (wire.controlPoints && wire.controlPoints->point.size() > 2) {  // the first and the last repeat the ends
        line.control_points = scaled_points(wire.controlPoints->point, frame.scale);
        line.control_points.erase(line.control_points.begin());
        line.control_points.pop_back();
    }
    add_control(contents, std::move(line));
}

}  // namespace quirebox
