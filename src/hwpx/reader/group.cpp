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

    void operator()(const auto& member) const { decode_object(*member, depth, context, contents, &scale); }
    void operator()(const UnknownElement& element) const {
        const std::string_view name = local_name(element.name);
        if (name != "parameterset" && name != "metaTag") context.passed_over.push_back({element.name, context.path});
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
void take_out(auto& object, const ObjectFrame& group, bool others_remain) {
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

}  // namespace

void decode_object(const HxContainer& wire, unsigned depth, DecodeContext& context, RunContents& contents,
                   const ObjectScale* outer) {
    check_nesting("group", depth);
    const ObjectFrame frame = decode_frame(wire, outer);
    RunContents members;
    for (const HxGroupMember& member : wire.members) {
        const PathScope scope(context.path, {PathStep::Kind::GroupChild, members.size()});
        std::visit(MemberDecoder{depth + 1, context, members, frame.scale}, member);
    }

    control::Group group{.width = frame.width, .height = frame.height, .inst_id = decode_id(wire.instid)};
    if (frame.placement != ObjectPlacement{}) group.placement = frame.placement;
    const auto chart_in = [](RunContent& content) {
        auto* control = std::get_if<Box<Control>>(&content);
        return control ? std::get_if<control::Chart>(&**control) : nullptr;
    };
    const auto may_stay = [&](RunContent& content) {
        return std::holds_alternative<Box<Control>>(content) && !chart_in(content);
    };
    const auto first_apart = std::ranges::stable_partition(members, may_stay).begin();
    for (auto member = members.begin(); member != first_apart; ++member)
        group.children.push_back(std::move(*std::get<Box<Control>>(*member)));
    for (auto member = first_apart; member != members.end(); ++member) {
        if (auto* chart = chart_in(*member)) take_out(*chart, frame, !group.children.empty());
        else take_out(*std::get<Box<Image>>(*member), frame, !group.children.empty());
        contents.push_back(std::move(*member));
    }
    if (!group.children.empty()) add_control(contents, std::move(group));
}

}  // namespace quirebox
