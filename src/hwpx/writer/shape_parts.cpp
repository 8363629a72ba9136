/*
 * Works out the ids, group level and geometry that pictures and drawings share. encode_geometry
 * goes from whole degrees and flip to the matrices, which depend on both. encode_identity reads
 * the path and takes ids from the context, so the order in which objects are encoded matters.
 */
#include "hwpx/writer/shape_parts.h"

#include <charconv>
#include <cmath>
#include <numbers>

namespace quirebox {
namespace {

/// Whole degrees from 0 to 359.
std::int32_t whole_degrees(float rotation) {
    // NaN and infinity count as no turn, since they have no remainder to round.
    if (!std::isfinite(rotation)) return 0;
    const float turn = std::fmod(rotation, 360.0F);
    // The last remainder is needed after rounding: 359.7 rounds to 360 and becomes 0. A turn of
    // -90 becomes 270.
    return static_cast<std::int32_t>(std::lround(turn < 0 ? turn + 360 : turn) % 360);
}

/// About the centre of the box. A flipped drawing is mirrored only; its angle stands in rotationInfo.
HxMatrix rotation_matrix(const HxSizeAttr& size, std::int32_t angle, const HxFlip& flip) {
    HxMatrix matrix = HxMatrix::identity();
    // Mirroring sends x to width - x, and the shift keeps the drawing in its box: at width 100, 30
    // goes to 70.
    if (flip.horizontal) matrix.e1 = "-1", matrix.e3 = std::to_string(size.width);
    if (flip.vertical) matrix.e5 = "-1", matrix.e6 = std::to_string(size.height);
    if (flip.horizontal || flip.vertical || angle == 0) return matrix;

    const double radians = angle * (std::numbers::pi / 180), cosine = std::cos(radians), sine = std::sin(radians);
    const double x = size.width * 0.5, y = size.height * 0.5;
    // The shifts hold the centre still. For 200 by 100 at 90 degrees they are 150 and -50, and
    // (100, 50) maps to itself.
    return {
        decimal_text(cosine), decimal_text(-sine),  decimal_text(y * sine + x * (1 - cosine)),
        decimal_text(sine),   decimal_text(cosine), decimal_text(y * (1 - cosine) - x * sine),
    };
}

/// In how many groups, one in the other, the object stands that is being encoded.
std::uint32_t group_level(const EncodeContext& context) {
    std::uint32_t level = 0;
    // Counts back from the end of the path to the first step that is not a group child.
    for (auto step = context.path.rbegin(); step != context.path.rend(); ++step, ++level)
        if (step->kind != ParagraphPathSegment::Kind::GroupChild) break;
    return level;
}

}  // namespace

std::string decimal_text(double number) {
    char digits[32];
    return {digits, std::to_chars(digits, std::end(digits), number, std::chars_format::fixed, 6).ptr};
}

std::string inst_id_or_next_shape_id(const std::optional<ObjectId>& own, EncodeContext& context) {
    // An id of 0 counts as none.
    return std::to_string(own && own->value != 0 ? context.ids.claim(own->value) : context.ids.next());
}

void encode_identity(HxShapeHead& head, const std::optional<ObjectId>& id, const std::optional<ObjectId>& instance,
                     EncodeContext& context) {
    head.groupLevel = group_level(context);
    head.id = inst_id_or_next_shape_id(id, context);
    head.instid = inst_id_or_next_shape_id(instance, context);
}

std::string_view numbering_type_for_placement(const std::optional<ObjectPlacement>& placement) {
    return placement && !placement->treat_as_char ? "PICTURE" : "NONE";
}

void encode_geometry(HxGeometry& geometry, HwpUnit width, HwpUnit height, float rotation, Flip flip) {
    const HxSizeAttr size{width.value, height.value};
    const std::int32_t angle = whole_degrees(rotation);
    geometry.offset = HxOffset{};
    geometry.orgSz = geometry.curSz = size;
    // rotation_matrix reads the flip below, so it must be filled in first.
    ToWire{}(geometry.flip.emplace(), flip);
    // These halves are whole numbers: a width of 101 gives 50, while the matrix turns about 50.5.
    geometry.rotationInfo = {angle, size.width / 2, size.height / 2, 1};
    geometry.renderingInfo = {HxMatrix::identity(), HxMatrix::identity(), rotation_matrix(size, angle, *geometry.flip)};
}

HxLineShape encode_no_line() {
    return {.color = "#000000",
            .style = "NONE",
            .endCap = "ROUND",
            .headStyle = "NORMAL",
            .tailStyle = "NORMAL",
            .headSz = "SMALL_SMALL",
            .tailSz = "SMALL_SMALL",
            .outlineStyle = "NORMAL"};
}

}  // namespace quirebox
