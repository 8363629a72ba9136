#include "pdf/layout/inline_group.h"

#include <algorithm>

#include "pdf/layout/object.h"

namespace quirebox::pdf {
namespace {

/// Null for all but pictures that may overlap.
const ObjectPlacement* member_placement(const Run& run) {
    const ObjectPlacement* placement =
        std::holds_alternative<Box<Image>>(run.content) ? placement_of(run.content) : nullptr;
    return placement && placement->allow_overlap ? placement : nullptr;
}

Point offset_of(const ObjectPlacement& placement) {
    return {1.0 * placement.horz_offset.value, 1.0 * placement.vert_offset.value};
}

}  // namespace

LeadingRuns find_inline_group(std::span<const Run> runs) {
    const ObjectPlacement* first = member_placement(runs[0]);
    if (!first) return {runs.first(1)};
    // Pictures that never were a group have each their own z-order.
    const auto end = std::ranges::find_if_not(runs, [&](const Run& run) {
        const ObjectPlacement* own = member_placement(run);
        return own && own->z_order == first->z_order && own->treat_as_char == first->treat_as_char;
    });
    const std::span pictures(runs.begin(), end);
    if (first->treat_as_char) {
        const auto lies_apart = [&](const Run& run) { return offset_of(*member_placement(run)) != offset_of(*first); };
        return {pictures, std::ranges::any_of(pictures, lies_apart)};
    }
    const bool has_rest = first->text_wrap.value == ObjectTextWrap::BehindText && end != runs.end() &&
                          get_control<control::Group>(end->content) && !floats(end->content);
    return {runs.first(pictures.size() + has_rest), has_rest};
}

void add_inline_group(std::span<const Run> runs, Line& line, Context& context) {
    Block group;
    double width = 0;
    for (const Run& run : runs) {
        const std::unique_ptr<Object> member = Object::lay_out(run.content, context);
        if (!member) continue;
        const ObjectPlacement* placement = member_placement(run);
        const Point at = placement ? offset_of(*placement) : Point();
        width = std::max(width, at.x + member->width());
        group.height = std::max(group.height, at.y + member->height());
        group.add(member->take_all(), at);
    }
    group.move({0, -ascent * group.height});
    line.add_object(std::move(group), width);
}

}  // namespace quirebox::pdf
