#include "hwpx/mapping/stand_ins.h"

#include <algorithm>

#include "hwpx/mapping/copy.h"

namespace quirebox {
namespace {

/// The offset on the page of something that stands `offset` behind the start of a group. `side` is the one from which
/// the offsets on the page count: as the first three values of ObjectVertAlign and ObjectHorzAlign.
HwpUnit page_offset(HwpUnit group_offset, HwpUnit group_size, auto side, HwpUnit offset, HwpUnit size) {
    const std::int64_t before = offset.value;
    const std::int64_t behind = std::int64_t{group_size.value} - offset.value - size.value;
    const std::int64_t shifts[] = {before, (before - behind) / 2, behind, before, behind};
    return length_of(group_offset.value + shifts[static_cast<std::size_t>(side)]);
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
        place.vert_offset =
            page_offset(place.vert_offset, group.height, place.vert_align, inside.vert_offset, object.height);
        place.horz_offset =
            page_offset(place.horz_offset, group.width, place.horz_align, inside.horz_offset, object.width);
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

/// Null for what has none.
ObjectPlacement* placement_in(RunContent& content) {
    const auto find = [](auto& object) -> ObjectPlacement* {
        if constexpr (requires { object.placement; }) return object.placement ? &*object.placement : nullptr;
        else return nullptr;
    };
    if (auto* image = std::get_if<Box<Image>>(&content)) return find(**image);
    return std::visit(find, *std::get<Box<Control>>(content));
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

bool add_caption_box(Caption caption, HwpUnit width, HwpUnit height, const ObjectPlacement& place, std::size_t first,
                     RunContents& contents) {
    using enum CaptionSide;
    const std::size_t end = contents.size();
    if (!add_plain_text_box(std::move(caption.paragraphs), width, height, contents)) return false;
    if (first == end && place.treat_as_char) return true;  // it keeps the room of an object that was dropped

    auto& box = std::get<control::TextBox>(*std::get<Box<Control>>(contents.back()));
    if (caption.side == Left || caption.side == Right) box.width = caption.width.value_or(width);
    // A usual line for each paragraph. The saved lines would tell better, but edits that drop them change nothing else.
    box.height = length_of(1600 * std::ssize(box.paragraphs) - 600);
    box.text_margin = TableMargin{};
    const auto start = [&](CaptionSide before, CaptionSide behind, HwpUnit object, HwpUnit own) {
        const std::int64_t gap = caption.gap.value;
        return caption.side == before ? -gap - own.value : caption.side == behind ? object.value + gap : 0;
    };
    const std::int64_t x = start(Left, Right, width, box.width), y = start(Top, Bottom, height, box.height);
    if (place.treat_as_char) {
        box.placement = {.allow_overlap = true, .vert_offset = length_of(y), .horz_offset = length_of(x)};
        return true;
    }
    // The place in the file is that of both together.
    const std::int64_t left = std::min<std::int64_t>(x, 0), top = std::min<std::int64_t>(y, 0);
    const HwpUnit whole_width = length_of(std::max<std::int64_t>(width.value, x + box.width.value) - left),
                  whole_height = length_of(std::max<std::int64_t>(height.value, y + box.height.value) - top);
    const auto move = [&](ObjectPlacement& part, std::int64_t x, std::int64_t y, HwpUnit width, HwpUnit height) {
        part.horz_offset = page_offset(part.horz_offset, whole_width, place.horz_align, length_of(x - left), width);
        part.vert_offset = page_offset(part.vert_offset, whole_height, place.vert_align, length_of(y - top), height);
    };
    for (std::size_t i = first; i < end; ++i)
        if (ObjectPlacement* part = placement_in(contents[i])) move(*part, 0, 0, width, height);
    move(box.placement.emplace(place), x, y, box.width, box.height);
    box.placement->z_order = 0;  // or it would pass for a member of the group, and not give way to it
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
