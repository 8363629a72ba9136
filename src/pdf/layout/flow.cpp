// Lines into columns. The objects beside them are in flow_objects.cpp.
#include "pdf/layout/flow.h"

#include <algorithm>

#include "pdf/layout/object.h"
#include "pdf/layout/paragraph.h"

namespace quirebox::pdf {
namespace {

/// By how much our idea of an object's edge may be off: about a line.
constexpr double slack = 1000;

double bottom_of(const LineSeg& line) { return 1.0 * line.vertpos + line.vertsize; }

/// Whether it leaves no room for the first line of its paragraph.
bool covers(const Piece& object, const LineSeg& line, const HwpxParaShape& shape) {
    const ObjectPlacement& placement = *placement_of(*object.content);
    return wraps_text(placement) && placement.vert_rel_to.value == ObjectRelativeTo::Para &&
           placement.vert_offset.value < 1.0 * line.vertsize + space_before(shape);
}

/// Some programs save the lines of columns with the width of the body.
LineSeg fitted(LineSeg line, const Rect& column) {
    if (column.height < endless && line.horzsize > 1.25 * column.width && column.width - line.horzpos > slack)
        line.horzsize = static_cast<std::int32_t>(std::min<double>(column.width - line.horzpos, line.horzsize));
    return line;
}

/// Cells and boxes can have columns, of which the model knows only that all lines are narrow.
Parts side_by_side(Parts&& parts, const std::vector<Paragraph>& paragraphs, double width) {
    double column_width = 0;
    for (const Paragraph& paragraph : paragraphs)
        if (paragraph.layout_cache)
            for (const LineSeg& line : paragraph.layout_cache->lines)
                column_width = std::max(column_width, 1.0 * line.horzpos + line.horzsize);
    if (column_width < slack || 2 * column_width > width) return std::move(parts);
    const auto count = static_cast<std::size_t>(width / column_width);
    Parts rows((parts.size() + count - 1) / count);
    for (std::size_t i = 0; i < parts.size(); ++i) {
        Block& row = rows[i / count];
        row.height = std::max(row.height, parts[i].height);
        row.merge(std::move(parts[i]), {(width - column_width) * (i % count) / (count - 1), 0});
    }
    return rows;
}

class ListColumns final : public Columns {
public:
    explicit ListColumns(double width) : width_(width) {}

    Rect area(std::size_t) const override { return {0, 0, width_, endless}; }
    bool turn(Block&& column) override {
        parts.push_back(std::move(column));
        return true;
    }

    Parts parts;

private:
    double width_;
};

}  // namespace

bool has_saved_lines(const Paragraph& paragraph) {
    return paragraph.layout_cache && !paragraph.layout_cache->lines.empty();
}

Break forced_break(const Paragraph& paragraph, const HwpxParaShape& shape) {
    if (paragraph.page_break || shape.break_type == BreakType::Page) return Break::Page;
    return paragraph.column_break ? Break::Column : Break::None;
}

void refuse_vertical_text(TextDirection direction, const std::vector<Paragraph>& paragraphs, const Context& context) {
    if (direction == TextDirection::Horizontal) return;
    for (const Paragraph& paragraph : paragraphs)
        if (look_at_text(paragraph, context.budget).find_first_not_of("\n ") != std::string::npos)
            context.faults.fail(RenderFault::UNSUPPORTED_CONTENT, "vertical_text");
}

Parts lay_out_list(const std::vector<Paragraph>& paragraphs, double width, Context& context,
                   std::string_view note_number) {
    ListColumns columns(width);
    Flow flow(columns, context);
    for (std::size_t index = 0; index < paragraphs.size(); ++index) {
        const PathScope scope(context.faults.path, {Step::NestedParagraph, index});
        flow.add(paragraphs[index], index == 0 ? note_number : "");
    }
    columns.turn(flow.finish());
    if (columns.parts.size() == 1 || !note_number.empty()) return std::move(columns.parts);
    return side_by_side(std::move(columns.parts), paragraphs, width);
}

// ---- Columns

Flow::Column& Flow::column(std::size_t ahead) {
    if (ahead >= ahead_.size()) ahead_.resize(ahead + 1);
    return ahead_[ahead];
}

/// No piece of a cell is higher than the body.
double Flow::column_height(std::size_t ahead) const {
    return std::min(columns_.area(ahead).height, context_.body.height);
}

/// Where its footnotes begin.
double Flow::column_end(std::size_t ahead) { return column_height(ahead) - column(ahead).notes; }

void Flow::put(Block&& block, std::size_t ahead) {
    Column& target = column(ahead);
    for (const Parts& note : block.footnotes) target.notes += note.front().height;
    target.block.height = std::max(target.block.height, block.height);
    target.block.reach = std::max(target.block.reach, block.reach);
    target.block.merge(std::move(block));
}

bool Flow::turn(bool follows) {
    context_.budget.spend(4 * price::thing);
    close_frame();
    witness_.begin_column(follows);
    behind_ = std::move(column().obstacles);
    Block full = std::move(column().block);
    ahead_.pop_front();
    last_line_.reset();
    return columns_.turn(std::move(full));
}

Block Flow::finish() {
    while (ahead_.size() > 1) turn();
    close_frame();
    witness_.begin_column(false);
    last_line_.reset();
    return std::exchange(column(), {}).block;
}

void Flow::append(Block&& block, double gap) {
    while (ahead_.size() > 1) turn();
    if (column().block.height > 0 &&
        column().block.height + gap + block.height > columns_.area(0).height - column().notes)
        turn();
    const double top = column().block.height > 0 ? column().block.height + gap : 0;
    block.move({0, top});
    block.height += top;
    put(std::move(block));
}

/// Whether an object takes the line's place in this column, so that the line must be in a later one.
bool Flow::is_in_the_way(const LineSeg& line) {
    const Column& here = column();
    if (!here.barrier) return false;
    const double bottom = here.barrier->bottom();
    if (line.vertpos + line.vertsize / 2.0 <= here.barrier->y) return false;
    // The rest of a table is at the top. A line that follows it is near its end, one that does not is at the top too.
    if (here.is_reached && !last_line_) return line.vertpos < std::min(bottom / 2, bottom - slack);
    return line.vertpos < bottom - slack && bottom + line.vertsize + slack >= columns_.area(0).height - here.notes;
}

/// Goes on to the column that a line is in. No forced break leads onto the rest of a table.
void Flow::advance_to(const LineSeg& line, Break breaks) {
    if (breaks == Break::None && !is_in_the_way(line)) return;
    const bool is_forced = breaks > Break::Natural;
    for (bool starts_page = turn(!is_forced);
         (breaks == Break::Page && !starts_page) || (is_forced && column().is_covered) || is_in_the_way(line);)
        starts_page = turn(!is_forced);
}

bool Flow::is_filled_by_split_table() { return column().barrier && column().barrier->height == endless; }

void Flow::leave_split_table() {
    while (is_filled_by_split_table()) turn();
}

// ---- Paragraphs

/// What the paragraph itself asks for. At the top of a column it has that already.
Break Flow::break_before(const Paragraph& paragraph, const HwpxParaShape& shape) const {
    return last_line_ && columns_.area(0).height < endless ? forced_break(paragraph, shape) : Break::None;
}

/// A paragraph is in the next column when it stands no lower than the line before it, or just as far from the top as
/// it stays from any text above.
bool Flow::starts_column(const LineSeg& first, const HwpxParaShape& shape) {
    if (!last_line_ || witness_.is_hidden(column_end())) return false;
    const bool is_at_top = first.vertpos == space_before(shape);
    return first.vertpos <= last_line_->vertpos || (is_at_top && bottom_of(*last_line_) + last_line_->spacing > 0);
}

double Flow::below_text() const {
    return last_line_ ? bottom_of(*last_line_) + last_line_->spacing + last_spacing_ : 0;
}

/// Where the next paragraph begins, with the space before it, unless something of its own pushes it down. That space
/// does not keep it from an object above.
double Flow::next_top(const HwpxParaShape& shape) {
    const std::optional<Rect>& barrier = column().barrier;
    const bool is_below = barrier && barrier->y <= below_text() + slack && barrier->height < endless;
    return std::max(below_text(), is_below ? barrier->bottom() - space_before(shape) : 0);
}

/// Whether the first line has gone below one of its own objects: it has one in its way, and nothing else explains
/// where it stands.
bool Flow::is_pushed_down(const ParagraphLines& paragraph, const LineSeg& first, Break forced) {
    const HwpxParaShape& shape = paragraph.shape();
    const auto is_covering = [&](const Piece& object) { return covers(object, first, shape); };
    if (first.horzsize == 0 || std::ranges::none_of(paragraph.floating_objects(), is_covering)) return false;
    const double top = 1.0 * first.vertpos - space_before(shape);
    const auto is_at = [&](double y) { return std::abs(top - y) <= slack / 2; };
    if (top <= 0 || (forced == Break::None && (is_at(below_text()) || is_at(next_top(shape))))) return false;
    context_.budget.spend(price::step * ahead_.size());
    return std::none_of(ahead_.begin() + 1, ahead_.end(), [&](const Column& later) {
        return later.barrier && is_at(later.barrier->bottom() - space_before(shape));
    });
}

/// Whether the first line is at the top of the next column because its tables fill this one: they fit here, and there
/// the second line would lie in them.
bool Flow::is_pushed_on(const ParagraphLines& paragraph, const LineSeg& first) {
    const HwpxParaShape& shape = paragraph.shape();
    const bool is_at_top = first.vertpos <= space_before(shape) && starts_column(first, shape);
    if (!is_at_top || first.horzsize == 0 || is_filled_by_split_table()) return false;
    const double top = next_top(shape);
    double bottom = top;
    for (const Piece& object : paragraph.floating_objects()) {
        if (!covers(object, first, shape)) continue;
        const ObjectPlacement& placement = *placement_of(*object.content);
        const auto* table = std::get_if<Box<Table>>(object.content);
        if (!table || placement.text_wrap.value != ObjectTextWrap::TopAndBottom) return false;
        const double height = saved_height(**table);
        bottom += height;
        if (bottom + placement.vert_offset.value > column_end() || !witness_.has_successor_above(height)) return false;
    }
    return bottom > top;
}

void Flow::add(const Paragraph& paragraph, std::string_view note_number) {
    if (!has_saved_lines(paragraph)) {
        context_.budget.spend(price::thing + price::point * context_.faults.path.size());
        context_.faults.report(RenderFault::MISSING_LAYOUT_CACHE, {}, "it is left out");
        const Break forced = break_before(paragraph, context_.styles.para_shape(paragraph.para_shape_id));
        if (forced != Break::None) advance_to({}, forced);
        return;
    }
    ParagraphLines lines(paragraph, note_number, context_);
    const LineSeg first = witness_.settle(lines.lines().front(), column_end());
    const HwpxParaShape& shape = lines.shape();
    const Break forced = break_before(paragraph, shape);
    std::span<const Piece> objects = lines.floating_objects();
    if (forced == Break::None && is_pushed_on(lines, first)) {  // its lines say nothing of this column
        const double top = next_top(shape);
        for (const Piece& object : std::exchange(objects, {})) place(object, shape, top);
    }
    witness_.begin_paragraph();
    if (!objects.empty() && is_pushed_down(lines, first, forced)) {
        add_objects_first(lines, first, forced);
        add_lines(lines, {});
    } else {
        advance_to(first, std::max(forced, starts_column(first, shape) ? Break::Natural : Break::None));
        columns_.begin_paragraph();
        if (!objects.empty()) forget_obstacles_at(first);
        add_lines(lines, objects);
    }
    last_spacing_ = space_after(shape);
}

/// Places the objects where the paragraph would begin, and goes on to the column in which they end.
void Flow::add_objects_first(const ParagraphLines& paragraph, const LineSeg& first, Break forced) {
    if (forced != Break::None) advance_to({}, forced);
    else leave_split_table();
    if (last_line_ && next_top(paragraph.shape()) + first.vertsize > columns_.area(0).height) {
        turn();
        leave_split_table();
    }
    columns_.begin_paragraph();
    const double top = next_top(paragraph.shape());
    for (const Piece& object : paragraph.floating_objects()) place(object, paragraph.shape(), top);
    leave_split_table();
    advance_to(first, last_line_ && first.vertpos <= last_line_->vertpos ? Break::Natural : Break::None);
}

void Flow::add_lines(ParagraphLines& paragraph, std::span<const Piece> objects) {
    const std::span<const LineSeg> lines = paragraph.lines();
    double top = 0;  // objects count from where the paragraph begins in the column at hand, above the space before it
    for (std::size_t index = 0; index < lines.size(); ++index) {
        LineSeg line = witness_.settle(lines[index], column_end());
        if (index == 0) {
            top = std::max(1.0 * line.vertpos - space_before(paragraph.shape()), 0.0);
        } else if (line.vertpos != last_line_->vertpos || line.horzpos <= last_line_->horzpos) {
            // Else it is a further piece of a line that an object has cut.
            advance_to(line, line.vertpos <= last_line_->vertpos ? Break::Natural : Break::None);
            if (!last_line_) top = line.vertpos;
        }
        const double gap_top = last_line_ ? bottom_of(*last_line_) + last_line_->spacing : line.vertpos;
        const bool is_behind_gap = index > 0 && line.vertpos - gap_top > slack;
        last_line_ = line = fitted(line, columns_.area(0));
        witness_.pass_line();
        extend_frame(line, paragraph.shape());
        Block block = paragraph.set_next(line);
        block.height = bottom_of(line);
        put(std::move(block));
        for (; !objects.empty() && objects.front().start < paragraph.end_of(index); objects = objects.subspan(1)) {
            // What would lie on the first line has made the gap instead.
            const bool is_in_gap = is_behind_gap && covers(objects.front(), lines.front(), paragraph.shape());
            place(objects.front(), paragraph.shape(), is_in_gap ? gap_top : top);
        }
    }
    // Paragraphs with the same box or shade share it; a rule above or below is each one's own.
    if (frame_ && frame_->border->borders.show() && !frame_->border->borders.left) close_frame();
}

void Flow::extend_frame(const LineSeg& line, const HwpxParaShape& shape) {
    const BorderFill* border = context_.styles.border_fill(shape.border_fill_id);
    if (frame_ && frame_->border != border) close_frame();
    if (!border || !border->shows() || line.horzsize == 0) return;
    const Rect box = Rect{1.0 * line.horzpos, 1.0 * line.vertpos, 1.0 * line.horzsize, 1.0 * line.vertsize}.inside(
        -Margins::of(shape.border_offsets));
    frame_ = Frame{border, frame_ ? frame_->box.with(box) : box};
}

void Flow::close_frame() {
    if (frame_) context_.styles.draw_box(frame_->box, *frame_->border, column().block.grounds);
    frame_.reset();
}

}  // namespace quirebox::pdf
