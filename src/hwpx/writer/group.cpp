// Groups of drawings.
#include <concepts>

#include "hwpx/writer/shape_parts.h"

namespace quirebox {
namespace {

/// Members of a group say their place in the offset and the translation, and have no size but the drawn one.
template <std::derived_from<HxGeometry> Drawing>
void put_into_group(Drawing& drawing) {
    // Needs `pos` and `renderingInfo` already set by the member's own encoder, and must read `pos`
    // before it is reset below. A member 300 across and 200 down gets the offset 300, 200 and the
    // same two numbers in e3 and e6.
    const HxOffset offset{drawing.pos->horzOffset, drawing.pos->vertOffset};
    drawing.offset = offset;
    drawing.renderingInfo->transMatrix.e3 = std::to_string(offset.x);
    drawing.renderingInfo->transMatrix.e6 = std::to_string(offset.y);
    drawing.curSz = HxSizeAttr{};
    drawing.sz.reset();
    drawing.pos.reset();
}
// Chosen for types that do not derive from HxGeometry; the constrained overload above wins for the
// others.
void put_into_group(const auto&) {}  // equations and charts keep size and place

struct MemberEncoder {
    unsigned depth;
    EncodeContext& context;

    // A kind can be a member exactly when it has an `encode_object`; the others end the encoding
    // with an error instead of a warning.
    HxGroupMember operator()(const auto& child) const {
        if constexpr (requires { encode_object(child, depth, context); }) {
            auto member = encode_object(child, depth, context);
            put_into_group(member);
            return Box(std::move(member));
        } else {
            throw invalid_structure("a group cannot hold a {}", {std::string(child.heading.name)});
        }
    }
};

}  // namespace

HxContainer encode_object(const control::Group& group, unsigned depth, EncodeContext& context) {
    // Checked before the members, because a group inside a group comes back here one level deeper.
    check_nesting("group", depth);
    HxContainer wire;
    for (const Control& child : group.children) {
        // The number of finished members is the index of this child, as a child either adds one
        // member or throws.
        const PathScope scope(context.path, {ParagraphPathSegment::Kind::GroupChild, wire.members.size()});
        wire.members.push_back(std::visit(MemberEncoder{depth + 1, context}, child));
    }
    encode_geometry(wire, group.width, group.height);
    encode_place(wire, numbering_type_for_placement(group.placement), group.width, group.height,
                 group.placement.value_or(ObjectPlacement{}));
    encode_identity(wire, {}, group.inst_id, context);
    wire.shapeComment = HxShapeComment{"묶음 개체입니다."};
    return wire;
}

}  // namespace quirebox
