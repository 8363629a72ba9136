/*
 * Flattens the saved lines of the body's paragraphs into one list, in reading order, and answers
 * from it how text once stood around an object or at a column's end. The constructor fills the
 * list through `add`; after that the questions read it from the cursors `column_before_`,
 * `column_`, `paragraph_` and `next_`. `begin_column` moves the column cursors up to `next_`, so
 * it has to run before anything is asked about the new column. `settle` alone changes a stored
 * line later on, and the other methods then see its new place.
 */
#include "pdf/layout/witness.h"

#include <algorithm>

#include "foundation/text.h"
#include "pdf/layout/controls.h"
#include "pdf/layout/flow.h"
#include "pdf/layout/object.h"

namespace quirebox::pdf {
namespace {

/// Saved places add up to the unit.
constexpr double rounding = 10;

/// By how much an object may seem to reach into a line from the side.
constexpr double slack = 600;

/// More than a column has.
constexpr std::size_t most_lines_ahead = 300;

// Blank text leaves no ink, and neither does a floating object; an object that stands in the line
// does.
bool shows(const RunContent& content) {
    if (const auto* text = std::get_if<std::string>(&content)) return !trimmed(*text).empty();
    if (const auto* text = std::get_if<InlineText>(&content)) return !trimmed(plain_text(*text)).empty();
    if (const auto text = shown_text(content)) return !trimmed(*text).empty();
    return is_object(content) && !floats(content);
}

}  // namespace

Witness::Witness(std::span<const Paragraph> body, Context& context) : budget_(context.budget) {
    static const HwpxParaShape plain;  // the flow will tell of the missing one, with its place
    // Each line keeps a pointer to its paragraph, so the body must outlive the witness.
    for (const Paragraph& paragraph : body) {
        const ParaShapeIndex shape = paragraph.para_shape_id;
        // Paragraphs without saved lines add nothing, so neighbours in the list may have other
        // paragraphs between them; `runs_on` then sees a gap if their places do not add up.
        if (has_saved_lines(paragraph))
            add(paragraph, context.styles.has(shape) ? context.styles.para_shape(shape) : plain);
    }
}

// Needs at least one saved line, as the first and the last are adjusted at the end. Ink is judged
// for the whole paragraph: one word makes all its lines count as showing.
void Witness::add(const Paragraph& paragraph, const HwpxParaShape& shape) {
    bool has_ink = false, has_floats = false;
    for_each_content(paragraph.runs, [&](const RunContent& content) {
        has_ink = has_ink || shows(content);
        has_floats |= floats(content);
    });
    const std::size_t first = lines_.size();
    for (const LineSeg& line : paragraph.layout_cache->lines) {
        // Such a line stands for the object that has taken its width.
        const double width = line.horzsize == 0 && has_floats ? endless : line.horzsize;
        lines_.push_back({.box = {1.0 * line.horzpos, 1.0 * line.vertpos, width, 1.0 * line.vertsize},
                          .below = 1.0 * line.spacing,
                          .shows = has_ink,
                          .is_empty = !has_ink && !has_floats,
                          .paragraph = &paragraph});
    }
    // The paragraph's outer spaces belong to its first and last line only, so that the sums in
    // `runs_on` also hold from one paragraph to the next.
    lines_[first].above = space_before(shape);
    lines_[first].is_behind_break = forced_break(paragraph, shape) != Break::None;
    lines_.back().below += space_after(shape);
}

void Witness::begin_column(bool follows) {
    // Must come before `column_` moves. If the new column does not follow the old one, both
    // cursors end up equal and the column before is empty.
    column_before_ = follows ? column_ : next_;
    column_ = next_;
}

bool Witness::Line::lies_in(const Rect& object) const {
    return object.y < middle() && middle() < object.bottom() &&
           std::min(box.right(), object.right()) - std::max(box.x, object.x) > slack;
}

/// Whether nothing has come between a line and the one before it.
bool Witness::runs_on(std::size_t index) const {
    if (index == 0 || lines_[index].is_behind_break) return false;
    const Line &before = lines_[index - 1], &line = lines_[index];
    // A line at 1000 that is 1000 high with 600 below it puts the next at 2600, plus that line's
    // own space above; up to 10 either way still counts.
    return std::abs(before.box.bottom() + before.below + line.above - line.box.y) <= rounding;
}

LineSeg Witness::settle(LineSeg next, double column_end) {
    if (next_ + 1 >= lines_.size()) return next;
    Line &line = lines_[next_], &successor = lines_[next_ + 1];
    const double top = successor.box.y - successor.above - line.below - line.box.height;
    // The line was saved below the column's end, but its successor already stands higher, in the
    // next column. Its place is then reckoned back from there: a successor at 1600, less 600 below
    // and 1000 of height, gives 0. It is taken only if it is about the top of a column.
    if (line.box.bottom() > column_end && successor.box.y < line.box.y && !successor.is_behind_break &&
        top > -rounding && top < line.above + rounding)
        line.box.y = top;
    next.vertpos = static_cast<std::int32_t>(line.box.y);
    return next;
}

bool Witness::is_hidden(double column_end) const {
    // A column's first line is never hidden, and past this test there is a line before to compare
    // with.
    if (next_ == column_ || next_ >= lines_.size()) return false;
    const Line& line = lines_[next_];
    return line.is_empty && line.box.y == lines_[next_ - 1].box.y && line.box.bottom() > column_end;
}

// Follows the saved lines that begin within the box for as long as they run on, even past its
// bottom. With a box from 0 to 3000 and lines at 0, 1600 and 3200, each 1000 high with 600 below,
// the end is 4800. Nothing is returned if no line lies in the box.
std::optional<Witness::Passage> Witness::passage(const Rect& box, double column_end, bool from_top) const {
    if (paragraph_ >= lines_.size()) return {};
    std::optional<Passage> found;
    const std::size_t end = std::min(lines_.size(), next_ + most_lines_ahead);
    for (std::size_t index = from_top ? column_ : std::max(column_, paragraph_); index < end; ++index) {
        budget_.spend(price::step);
        const Line& line = lines_[index];
        const bool is_own = line.paragraph == lines_[paragraph_].paragraph;
        // An own line of endless width stands for an object, not for text, so the search ends
        // there.
        if (line.box.bottom() > column_end || (is_own && line.box.width == endless)) break;
        const bool is_placed = index < next_, is_above = line.middle() <= box.y;
        if (is_placed && is_above) continue;
        // Behind a gap, a line has given way, unless it stands where the object would begin.
        const bool is_at_top = is_placed ? line.box.y < std::max(box.y, 0.0) + line.above + rounding
                                         : is_own && std::abs(line.box.y - box.y) < line.above + rounding;
        // Has to precede the next test: a gap among lines above the box ends the search too.
        if (!runs_on(index) && (found || !is_at_top)) break;
        if (is_above) continue;
        if (!line.lies_in(found ? Rect{box.x, box.y, box.width, endless} : box)) break;
        if (!found) found.emplace();
        found->end = line.box.bottom() + line.below;
        found->hides_text |= line.shows && line.middle() < box.bottom();
        found->has_followers |= !is_own;
    }
    return found;
}

bool Witness::has_line_beside(const Rect& box) const {
    const std::size_t first = std::max(column_, paragraph_), end = std::min(lines_.size(), next_ + most_lines_ahead);
    for (std::size_t index = first; index < end; ++index) {
        budget_.spend(price::step);
        const Line& line = lines_[index];
        const bool is_in_column = index == first || line.box.y >= lines_[index - 1].box.y;
        if (!is_in_column || (line.paragraph != lines_[paragraph_].paragraph && !runs_on(index))) break;
        const bool has_width = line.box.width > 0 && line.box.width < endless;
        // The line may begin near the object's right edge or end near its left: for a box from 0
        // to 10000, a line that starts at 10300 has a gap of 300 and counts.
        const double gap = std::min(std::abs(line.box.x - box.right()), std::abs(line.box.right() - box.x));
        if (has_width && line.middle() > box.y && gap <= slack) return true;
    }
    return false;
}

bool Witness::has_successor_above(double y) const {
    if (next_ + 1 >= lines_.size()) return false;
    const Line &line = lines_[next_], &successor = lines_[next_ + 1];
    // A successor that is not lower than the line belongs to another column and does not count.
    return !successor.is_behind_break && successor.box.y > line.box.y && successor.middle() < y;
}

/// Those to come are told apart by breaks, and by lines that stand higher than the line before.
std::span<const Witness::Line> Witness::column_on(Side side) const {
    const std::span<const Line> all = lines_;
    if (side == Side::Before) return all.first(column_).subspan(column_before_);
    const auto from_next_top = [](std::span<const Line> lines) {
        lines = lines.first(std::min(lines.size(), 2 * most_lines_ahead));
        const auto last = std::ranges::adjacent_find(
            lines, [](const Line& line, const Line& next) { return next.is_behind_break || next.box.y < line.box.y; });
        // Without a further top, `last` is the end and the minimum keeps the result empty instead
        // of running over.
        return lines.subspan(std::min<std::size_t>(last - lines.begin() + 1, lines.size()));
    };
    const std::span<const Line> later = from_next_top(all.subspan(std::max(column_, paragraph_)));
    // The first cut drops the rest of the current column, the second whatever follows the next
    // one. Tops at 0, 1600, 0, 1600, 0 leave the third and fourth line.
    return later.first(later.size() - from_next_top(later).size());
}

bool Witness::leaves_room(const Rect& box, Side side) const {
    const std::span<const Line> column = column_on(side);
    budget_.spend(price::step * (column.size() + most_lines_ahead));
    // An empty column proves nothing, so the answer is no.
    return !column.empty() && std::ranges::none_of(column, [&](const Line& line) { return line.lies_in(box); });
}

}  // namespace quirebox::pdf
