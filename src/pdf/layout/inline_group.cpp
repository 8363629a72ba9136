/*
 * Recognizes pictures, the rest of their group and a caption that stand in successive runs, and
 * sets them into a line as one object. `find_inline_group` looks at the leading runs and tells how
 * many belong together; `add_inline_group` lays such runs out into one block by their offsets.
 * Both judge pictures and captions by the same helpers, so a run is placed by the rule that found
 * it.
 */
#include "pdf/layout/inline_group.h"

#include <algorithm>

#include "pdf/layout/flow.h"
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

/// Null for all but the box that readers make of a caption in a line.
const control::TextBox* caption_box(const Run& run) {
    const auto* box = get_control<control::TextBox>(run.content);
    if (!box || !box->placement || box->text_margin != TableMargin{}) return nullptr;
    const ObjectPlacement& own = *box->placement;
    // Holds the defaults apart from the offsets, so a box with any other setting of its own is no
    // caption. Nor is one without an offset.
    const ObjectPlacement plain{.allow_overlap = true, .vert_offset = own.vert_offset, .horz_offset = own.horz_offset};
    return own == plain && offset_of(own) != Point() ? box : nullptr;
}

// Reads the first run at once, so `runs` must not be empty.
LeadingRuns find_members(std::span<const Run> runs) {
    const ObjectPlacement* first = member_placement(runs[0]);
    if (!first) return {runs.first(1)};
    // Pictures that never were a group have each their own z-order.
    const auto end = std::ranges::find_if_not(runs, [&](const Run& run) {
        const ObjectPlacement* own = member_placement(run);
        return own && own->z_order == first->z_order && own->treat_as_char == first->treat_as_char;
    });
    const std::span pictures(runs.begin(), end);
    if (first->treat_as_char) {
        // Pictures with equal offsets just follow each other in the line. Offsets (0, 0) and (500,
        // 0) make a group; a single picture never does.
        const auto lies_apart = [&](const Run& run) { return offset_of(*member_placement(run)) != offset_of(*first); };
        return {pictures, std::ranges::any_of(pictures, lies_apart)};
    }
    // Floating pictures belong together only if they lie behind the text and a group that stands
    // in the line comes right after them. `has_rest` then adds that one run to the count.
    const bool has_rest = first->text_wrap.value == ObjectTextWrap::BehindText && end != runs.end() &&
                          get_control<control::Group>(end->content) && !floats(end->content);
    return {runs.first(pictures.size() + has_rest), has_rest};
}

}  // namespace

LeadingRuns find_inline_group(std::span<const Run> runs) {
    const LeadingRuns members = find_members(runs);
    const Run& last = members.runs.back();
    const std::size_t count = members.runs.size();
    // A caption needs something in the line to belong to: an overlapping picture or a group,
    // directly before it. This also makes a group of a single picture and its caption.
    const bool has_caption = count < runs.size() && caption_box(runs[count]) && !floats(last.content) &&
                             (member_placement(last) || get_control<control::Group>(last.content));
    return has_caption ? LeadingRuns{runs.first(count + 1), true} : members;
}

void add_inline_group(std::span<const Run> runs, Line& line, Context& context) {
    Block group;
    Rect whole;
    for (const Run& run : runs) {
        if (const control::TextBox* caption = caption_box(run)) {
            const PathScope scope(context.faults.path, {Step::TextBox});
            Block text = stack(lay_out_list(caption->paragraphs, caption->width.value, context));
            Point at = offset_of(*caption->placement);
            // Above the pictures, the lower edge is what must hold. A box at -2000 with height
            // 1500 ends at -500; text 1800 high moves to -2300 and still ends there.
            if (at.y < 0) at.y += caption->height.value - text.height;  // the box only guesses its height
            whole = whole.with({at.x, at.y, 1.0 * caption->width.value, text.height});
            group.add(std::move(text), at);
        } else if (const std::unique_ptr<Object> member = Object::lay_out(run.content, context)) {
            const ObjectPlacement* placement = member_placement(run);
            // What is left of the group has no offset here and goes to the origin, from which the
            // pictures count theirs.
            const Point at = placement ? offset_of(*placement) : Point();
            // Measured from the origin, so a picture 1000 wide at 500 makes the group 1500 wide.
            whole = whole.with({0, 0, at.x + member->width(), at.y + member->height()});
            group.add(member->take_all(), at);
        }
    }
    group.height = whole.height;
    // Brings the left edge to 0, also with a caption at a negative offset, and puts the share
    // `ascent` of the height above the baseline.
    group.move({-whole.x, -whole.y - ascent * whole.height});
    line.add_object(std::move(group), whole.width);
}

}  // namespace quirebox::pdf
