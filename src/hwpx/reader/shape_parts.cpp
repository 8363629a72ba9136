/*
 * Works out what all drawings share: the size they show at, the scale from their stored
 * coordinates to that size, their placement and their style. A member of a group with several
 * scale matrices gets its frame by combining them. Everything else takes the best size on offer
 * and a placement from its position or offset. Callers need the frame first, since its scale has
 * to be applied to their points and ends.
 */
#include "hwpx/reader/shape_parts.h"

#include <charconv>

#include "foundation/text.h"
#include "xml/tree.h"

namespace quirebox {
namespace {

// from_chars writes its result only on success, so the default passed in comes back for empty or
// unreadable text. Characters after the number are ignored: "1.5x" gives 1.5.
double number_of(const std::string& text, double otherwise) {
    std::from_chars(text.data(), text.data() + text.size(), otherwise);
    return otherwise;
}

/// Adds what a matrix does before all that `scale` has so far.
void apply(const HxMatrix& matrix, ObjectScale& scale) {
    // The shifts must be added before the scale changes, as they are measured in the units that
    // hold so far. With left 10 and x 2, a matrix with e3 = 5 and e1 = 3 gives left 20 and x 6.
    scale.left += scale.x * number_of(matrix.e3, 0);
    scale.top += scale.y * number_of(matrix.e6, 0);
    scale.x *= number_of(matrix.e1, 1);
    scale.y *= number_of(matrix.e5, 1);
}

/// The word processor gives a member a scale for each group around it and one of its own. Only all of them together
/// tell its size and place: offset and curSz lack the last. None unless there are several.
std::optional<ObjectScale> member_scale(const HxGeometry& geometry) {
    // orgSz must be there whenever a scale is returned: the end of this function and decode_frame
    // both read it unchecked.
    if (!geometry.orgSz || !geometry.renderingInfo || !geometry.renderingInfo->source.node) return {};
    ObjectScale scale;
    apply(geometry.renderingInfo->transMatrix, scale);
    std::size_t count = 0;
    // Goes through the nodes themselves, in file order, because the decoded scaMatrix is a single
    // value and cannot show how many there are.
    for (const XmlNode* child = geometry.renderingInfo->source.node->first_child; child; child = child->next)
        if (child->local_name() == "scaMatrix") apply(read_element<HxMatrix>(*child), scale), ++count;
    if (count < 2) return {};
    // A negative scale mirrors the member, so its size takes the absolute value and its edge moves
    // back by the mirrored width: left 800, x -0.5 and a width of 1000 give 300.
    return ObjectScale{std::abs(scale.x), std::abs(scale.y),
                       scale.left + std::min(scale.x, 0.0) * geometry.orgSz->width,
                       scale.top + std::min(scale.y, 0.0) * geometry.orgSz->height};
}

ObjectFrame member_frame(const HxObject& object, const HxSizeAttr& drawn, const ObjectScale& scale,
                         const ObjectScale& group) {
    ObjectFrame frame{.width = length_of(scaled(drawn.width, scale.x)),
                      .height = length_of(scaled(drawn.height, scale.y)),
                      .scale = scale};
    // The member and its group are measured from the same origin, while a placement counts from
    // the group: 500 for the member and 300 for the group give 200.
    const HxTablePos pos{.treatAsChar = 1,
                         .vertOffset = scaled(1, scale.top - group.top),
                         .horzOffset = scaled(1, scale.left - group.left)};
    copy_placement(FromWire{}, object, pos, frame.placement.emplace());
    return frame;
}

// A matrix entry that cannot be read counts as 1, and without rendering information the original
// size stands.
HxSizeAttr scaled_size(const HxGeometry& geometry) {
    if (!geometry.orgSz) return {};
    if (!geometry.renderingInfo) return *geometry.orgSz;
    const HxMatrix& scale = geometry.renderingInfo->scaMatrix;
    return {scaled(geometry.orgSz->width, number_of(scale.e1, 1)),
            scaled(geometry.orgSz->height, number_of(scale.e5, 1))};
}

/// Members of a group have no sz, and 0 in curSz for each side that was not resized on its own.
HxSizeAttr shown_size(const HxGeometry& geometry, const HxObjectPlace& place, bool may_be_flat) {
    const HxSizeAttr placed = place.sz ? HxSizeAttr{place.sz->width, place.sz->height} : HxSizeAttr{};
    // A level line has a height of 0, so where that is allowed a placed size of 500 by 0 is final.
    // For other shapes the search goes on for a size with two sides.
    if (may_be_flat && placed != HxSizeAttr{}) return placed;
    const HxSizeAttr sizes[] = {placed, geometry.curSz.value_or(HxSizeAttr{}), scaled_size(geometry)};
    for (const HxSizeAttr& size : sizes)
        if (size.width > 0 && size.height > 0) return size;
    // No source has both sides, so the first with any side at all has to do.
    for (const HxSizeAttr& size : sizes)
        if (size != HxSizeAttr{}) return size;
    return {};
}

// A gradient takes precedence over a hatch, and its alpha replaces the one of winBrush. The plain
// fill colour is kept beside either.
void decode_fill(const shape::HxFillBrush& brush, ShapeStyle& style) {
    const FromWire copy;
    if (brush.winBrush) {
        copy(brush.winBrush->faceColor, style.fill_color);
        style.transparency = read_number<std::uint8_t>(brush.winBrush->alpha).value_or(0);
    }
    if (brush.gradation) {
        // The clamp comes before the cast, which would otherwise wrap: 300 becomes 255 and not 44.
        style.transparency = static_cast<std::uint8_t>(std::clamp(brush.gradation->alpha, 0, 255));
        fill::Gradient gradient{.angle = brush.gradation->angle};
        copy(brush.gradation->type, gradient.gradient_type);
        for (const HxGradColor& color : brush.gradation->color) copy(color.value, gradient.colors.emplace_back().first);
        style.fill = std::move(gradient);
    } else if (brush.winBrush && !brush.winBrush->hatchStyle.value_or("").empty()) {
        fill::Pattern pattern{.bg_color = Color::from_rgb(255, 255, 255)};
        copy(*brush.winBrush->hatchStyle, pattern.pattern_type);
        copy(brush.winBrush->hatchColor, pattern.fg_color);
        copy(brush.winBrush->faceColor, pattern.bg_color);
        style.fill = pattern;
    }
}

/// A line end that is drawn as a head.
std::optional<ArrowStyle> arrow_of(std::string_view type, auto copy_end) {
    // The end is copied only once it is known that there is a head; an empty type and the word for
    // none both give no arrow.
    if (type.empty() || type == wire_name(ArrowType::None)) return {};
    ArrowStyle arrow{.size = ArrowSize::Medium};
    copy_end(arrow);
    return arrow;
}

}  // namespace

// Handles both single objects and members of a group; `group` is null for the former. Sizes and
// offsets of a member are multiplied by the scale of the group.
ObjectFrame decode_frame(const HxObject& object, const HxGeometry& geometry, const HxObjectPlace& place,
                         const ObjectScale* group, bool may_be_flat) {
    if (const auto scale = group ? member_scale(geometry) : std::nullopt)
        return member_frame(object, *geometry.orgSz, *scale, *group);
    const ObjectScale outer = group ? *group : ObjectScale{};
    const HxSizeAttr size = shown_size(geometry, place, may_be_flat);
    const HxSizeAttr drawn = geometry.orgSz.value_or(size);
    // A side drawn with length 0 has nothing to scale, and the 1 avoids a division by zero.
    const auto ratio = [](double shown, std::int32_t drawn) { return drawn == 0 ? 1 : shown / drawn; };

    // The scale joins the group's with the shape's own: drawn 300 wide, resized to 600, in a group
    // scaled by 0.5, it shows at 300 with a scale of 1.
    ObjectFrame frame{
        .width = length_of(scaled(size.width, outer.x)),
        .height = length_of(scaled(size.height, outer.y)),
        .scale = {outer.x * ratio(size.width, drawn.width), outer.y * ratio(size.height, drawn.height)},
    };
    // An object without a position and outside a group gets no placement at all, which callers can
    // tell from a default one.
    if (!place.pos && !group) return frame;

    HxTablePos pos{.treatAsChar = 1};
    // The offset only fills in: a position, where there is one, replaces all of it on the next
    // line.
    if (geometry.offset) pos.horzOffset = geometry.offset->x, pos.vertOffset = geometry.offset->y;
    if (place.pos) pos = *place.pos;
    pos.horzOffset = scaled(pos.horzOffset, outer.x);
    pos.vertOffset = scaled(pos.vertOffset, outer.y);
    copy_placement(FromWire{}, object, pos, frame.placement.emplace());
    return frame;
}

// An id of 0 means none, just like text that is not a number.
std::optional<ObjectId> decode_id(std::string_view text) {
    const auto number = read_number<std::uint64_t>(text);
    if (!number || *number == 0) return {};
    return ObjectId{*number};
}

SavedId decode_saved_id(std::string_view text) { return {decode_id(text).value_or(ObjectId()).value}; }

std::optional<ShapeStyle> decode_style(const HxShape& shape, bool has_inside, DecodeContext& context) {
    const FromWire copy;
    ShapeStyle style;
    if (const auto& line = shape.lineShape) {
        copy_line_look(copy, *line, style);
        style.head_arrow = arrow_of(line->headStyle, [&](ArrowStyle& arrow) { copy_head(copy, *line, arrow); });
        style.tail_arrow = arrow_of(line->tailStyle, [&](ArrowStyle& arrow) { copy_tail(copy, *line, arrow); });
    }
    // With a line but no brush, a shape that has an inside is explicitly unfilled, which differs
    // from saying nothing about the fill.
    if (shape.fillBrush) decode_fill(*shape.fillBrush, style);
    else if (has_inside && shape.lineShape) style.fill_color = no_color;
    if (shape.fillBrush && shape.fillBrush->imgBrush) context.leave_out("hc:imgBrush");
    if (shape.rotationInfo && shape.rotationInfo->angle != 0) style.rotation = shape.rotationInfo->angle;
    if (shape.flip) copy(*shape.flip, style.flip);
    copy(shape.dropcapstyle, style.drop_cap_style);
    // A style that says nothing beyond the defaults is returned as none.
    if (style == ShapeStyle{}) return {};
    return style;
}

}  // namespace quirebox
