// Groups of drawings.
#include "hwpx/reader/shape_parts.h"
#include "xml/tree.h"

namespace quirebox {
namespace {

// Decodes one member of a group into the group's own list, with the scale that the group's frame
// hands down.
struct MemberDecoder {
    unsigned depth;
    DecodeContext& context;
    RunContents& contents;
    const ObjectScale& scale;

    template <class Object>
    void operator()(Later<Object> member) const {
        decode_object(*member, depth, context, contents, &scale);
    }
    void operator()(const UnknownElement& element) const {
        const std::string_view name = local_name(element.name);
        // These two are passed over without a warning; other unknown elements are reported.
        if (name != "parameterset" && name != "metaTag") context.leave_out(element.name);
    }
};

}  // namespace

void decode_object(const HxContainer& wire, unsigned depth, DecodeContext& context, RunContents& contents,
                   const ObjectScale* outer) {
    // Checked before the members, since a group within a group comes back here with depth + 1.
    check_nesting("group", depth);
    const ObjectFrame frame = decode_frame(wire, outer);
    control::Group group{.width = frame.width, .height = frame.height, .inst_id = decode_id(wire.instid)};
    group.placement = unless_inline(frame.placement);
    context.parts.copy_room.count_objects(wire.members.size());
    RunContents members;
    for (const HxGroupMember& member : wire.members) {
        // The index is the number of contents decoded so far, so an element that was left out does
        // not use up a number.
        const PathScope scope(context.path, {ParagraphPathSegment::Kind::GroupChild, members.size()});
        std::visit(MemberDecoder{depth + 1, context, members, frame.scale}, member);
    }
    // Noted before add_group appends to the contents, because the caption belongs to what will
    // stand at this place.
    const std::size_t first = contents.size();
    add_group(std::move(group), frame.placement.value_or(ObjectPlacement{}), std::move(members), contents);
    keep_caption(wire.caption, frame, first, depth, context, contents);
}

}  // namespace quirebox
