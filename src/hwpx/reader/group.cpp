// Groups of drawings.
#include "hwpx/reader/shape_parts.h"
#include "xml/tree.h"

namespace quirebox {
namespace {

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
        if (name != "parameterset" && name != "metaTag") context.leave_out(element.name);
    }
};

/// The offset on the page of something that stands `offset` behind the start of a group. `side` is the one from which
/// the offsets on the page count: as the first three values of ObjectVertAlign and ObjectHorzAlign.
HwpUnit page_offset(HwpUnit group_offset, HwpUnit group_size, std::size_t side, HwpUnit offset, HwpUnit size) {
    const std::int64_t before = offset.value;
    const std::int64_t behind = std::int64_t{group_size.value} - offset.value - size.value;
    const std::int64_t shifts[] = {before, (before - behind) / 2, behind, before, behind};
    return length_of(group_offset.value + shifts[side]);
}

/// Puts a picture or chart, which groups of the model cannot hold, on the page where the group had it.
struct MoveOntoPage {
    const ObjectFrame& group;
    bool others_remain;

    void operator()(Box<Image>& image) const { move(*image); }
    void operator()(Box<Control>& control) const { move(std::get<control::Chart>(*control)); }
    void operator()(auto&) const {}

    void move(auto& object) const {
        const ObjectPlacement inside = object.placement.value_or(ObjectPlacement{});
        ObjectPlacement place = group.placement.value_or(ObjectPlacement{});
        place.vert_offset = page_offset(place.vert_offset, group.height, static_cast<std::size_t>(place.vert_align),
                                        inside.vert_offset, object.height);
        place.horz_offset = page_offset(place.horz_offset, group.width, static_cast<std::size_t>(place.horz_align),
                                        inside.horz_offset, object.width);
        place.allow_overlap = true;
        if (place.treat_as_char && others_remain) {  // they keep the room in the line
            place.treat_as_char = false;
            place.text_wrap = ObjectTextWrap::BehindText;
        }
        object.placement = place;
    }
};

/// Null for pictures and charts.
Control* drawing_in(RunContent& content) {
    auto* control = std::get_if<Box<Control>>(&content);
    return control && !std::holds_alternative<control::Chart>(**control) ? &**control : nullptr;
}

}  // namespace

void decode_object(const HxContainer& wire, unsigned depth, DecodeContext& context, RunContents& contents,
                   const ObjectScale* outer) {
    check_nesting("group", depth);
    const ObjectFrame frame = decode_frame(wire, outer);
    control::Group group{.width = frame.width, .height = frame.height, .inst_id = decode_id(wire.instid)};
    group.placement = unless_inline(frame.placement);
    group.children.reserve(wire.members.size());
    RunContents others;
    for (const HxGroupMember& member : wire.members) {
        const PathScope scope(context.path,
                              {ParagraphPathSegment::Kind::GroupChild, group.children.size() + others.size()});
        RunContents decoded;
        std::visit(MemberDecoder{depth + 1, context, decoded, frame.scale}, member);
        for (RunContent& content : decoded) {
            if (Control* drawing = drawing_in(content)) group.children.push_back(std::move(*drawing));
            else others.push_back(std::move(content));
        }
    }
    for (RunContent& other : others) {
        std::visit(MoveOntoPage{frame, !group.children.empty()}, other);
        contents.push_back(std::move(other));
    }
    if (!group.children.empty()) add_control(contents, std::move(group));
    if (wire.caption) add_text_box("hp:caption", wire.caption->subList, frame, depth, context, contents);
}

}  // namespace quirebox
