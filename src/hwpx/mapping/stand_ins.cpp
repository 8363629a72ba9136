#include "hwpx/mapping/stand_ins.h"

#include <algorithm>

#include "hwpx/mapping/copy.h"

namespace quirebox {
namespace {

/// The offset on the page of something that stands `offset` behind the start of a group. `side` is the one from which
/// the offsets on the page count: as the first three values of ObjectVertAlign and ObjectHorzAlign.
HwpUnit page_offset(HwpUnit group_offset, HwpUnit group_size, std::size_t side, HwpUnit offset, HwpUnit size) {
    const std::int64_t before = offset.value;
    const std::int64_t behind = std::int64_t{group_size.value} - offset.value - size.value;
    const std::int64_t shifts[] = {before, (before - behind) / 2, behind, before, behind};
    return length_of(group_offset.value + shifts[side]);
}

/// Puts a picture or chart on the page where its group had it.
struct MoveOntoPage {
    const control::Group& group;
    const ObjectPlacement& group_place;

    void operator()(Box<Image>& image) const { move(*image); }
    void operator()(Box<Control>& control) const { std::visit(*this, *control); }
    void operator()(control::Chart& chart) const { move(chart); }
    void operator()(control::EmbeddedChart& chart) const { move(chart); }
    void operator()(auto&) const {}

    void move(auto& object) const {
        const ObjectPlacement inside = object.placement.value_or(ObjectPlacement{});
        ObjectPlacement place = group_place;
        place.vert_offset = page_offset(place.vert_offset, group.height, static_cast<std::size_t>(place.vert_align),
                                        inside.vert_offset, object.height);
        place.horz_offset = page_offset(place.horz_offset, group.width, static_cast<std::size_t>(place.horz_align),
                                        inside.horz_offset, object.width);
        place.allow_overlap = true;
        if (place.treat_as_char && !group.children.empty()) {  // they keep the room in the line
            place.treat_as_char = false;
            place.text_wrap = ObjectTextWrap::BehindText;
        }
        object.placement = place;
    }
};

/// Null for pictures and charts.
Control* drawing_in(RunContent& content) {
    auto* control = std::get_if<Box<Control>>(&content);
    const bool is_chart = get_control<control::Chart>(content) || get_control<control::EmbeddedChart>(content);
    return control && !is_chart ? &**control : nullptr;
}

}  // namespace

bool add_plain_text_box(std::vector<Paragraph> text, HwpUnit width, HwpUnit height, RunContents& contents) {
    const auto is_empty = [](const Paragraph& paragraph) { return as_text(paragraph.runs[0].content) == ""; };
    if (std::ranges::all_of(text, is_empty)) return false;
    add_control(contents, control::TextBox{.paragraphs = std::move(text),
                                           .width = width,
                                           .height = height,
                                           .style = ShapeStyle{.fill_color = no_color, .line_style = LineStyle::None}});
    return true;
}

void add_group(control::Group group, const ObjectPlacement& place, RunContents members, RunContents& contents) {
    RunContents others;
    group.children.reserve(members.size());
    for (RunContent& member : members) {
        if (Control* drawing = drawing_in(member)) group.children.push_back(std::move(*drawing));
        else others.push_back(std::move(member));
    }
    for (RunContent& other : others) {
        std::visit(MoveOntoPage{group, place}, other);
        contents.push_back(std::move(other));
    }
    if (!group.children.empty()) add_control(contents, std::move(group));
}

}  // namespace quirebox
