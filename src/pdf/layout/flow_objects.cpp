// Where floating objects go, and how tables run on into further columns.
#include <algorithm>

#include "pdf/layout/flow.h"
#include "pdf/layout/object.h"
#include "pdf/layout/pages.h"
#include "pdf/layout/paragraph.h"

namespace quirebox::pdf {
namespace {

/// By how much an object may seem to pass the end of its column, and by how much if lines stand beside it there.
constexpr double slack = 600, slack_beside_lines = 1800;

/// How far above that the first piece of a table may end.
constexpr double most_left_over = 3000;

/// The part of a box that an object surely takes.
Rect core_of(const Rect& box) { return box.inside({slack, slack, slack, slack}); }

bool counts_from_page(const OpenText<ObjectRelativeTo>& origin) {
    return origin.value == ObjectRelativeTo::Paper || origin.value == ObjectRelativeTo::Page;
}

/// From the start of what the object counts from. The alignment is either ObjectHorzAlign or ObjectVertAlign.
double aligned(auto alignment, HwpUnit offset, double free, bool is_even_page) {
    enum Side { Start, Center, End, Inside, Outside };
    const auto side = static_cast<Side>(alignment);
    if (side == Center) return free / 2 + offset.value;
    return side == End || side == (is_even_page ? Inside : Outside) ? free - offset.value : offset.value;
}

/// The pictures of a group stand apart before the rest of it, with the same z-order, and may be overlapped. In files
/// without z-orders, all objects have 0.
bool is_same_group(const ObjectPlacement& earlier, const ObjectPlacement& later) {
    return earlier.z_order == later.z_order && (earlier.z_order != 0 || earlier.allow_overlap);
}

/// Whether it is more than a frame around the page, into which the word processor lets text run.
bool may_fill_page(const RunContent& content) {
    const auto* table = std::get_if<Box<Table>>(&content);
    return table ? (*table)->rows.size() > 3 : std::holds_alternative<Box<Image>>(content);
}

bool reaches(const Rect& box, const Rect& column) { return box.right() > 0 && box.x < column.width; }

/// Whether an object that wraps text has that only above and below it.
bool is_barrier(const ObjectPlacement& placement, const Rect& box, const Rect& column) {
    return placement.text_wrap.value == ObjectTextWrap::TopAndBottom || box.width > 0.8 * column.width;
}

/// Whether a line in its box proves the box wrong. Text does run into that of an object which it wraps tightly, and a
/// narrow object is known to give way to lines only at the top of a column.
bool keeps_lines_out(const ObjectPlacement& placement, const Rect& box, const Rect& column) {
    const ObjectTextWrap wrap = placement.text_wrap.value;
    return (wrap == ObjectTextWrap::TopAndBottom || wrap == ObjectTextWrap::Square) && reaches(box, column) &&
           (is_barrier(placement, box, column) || box.y <= slack);
}

}  // namespace

void Flow::place(const Piece& piece, const HwpxParaShape& shape, double paragraph_top) {
    const PathScope scope(context_.faults.path, {Step::Run, piece.start.run});
    const std::unique_ptr<Object> object = Object::lay_out(*piece.content, context_);
    if (!object) return;
    const ObjectPlacement& placement = *placement_of(*piece.content);
    Rect box = saved_box(*object, placement, shape, paragraph_top);
    const bool is_on_page = counts_from_page(placement.vert_rel_to);
    if (is_on_page && put_on_other_page(*object, *piece.content, box)) return;
    const std::size_t ahead = !is_on_page && wraps_text(placement) ? find_room(*object, placement, box) : 0;
    if (must_split(*object, placement, box, ahead)) split(*object, placement, box, ahead);
    else put_object(object->take_all(), placement, box, ahead);
}

/// Where its offsets and alignments put the object in the column at hand.
Rect Flow::saved_box(const Object& object, const ObjectPlacement& placement, const HwpxParaShape& shape,
                     double paragraph_top) const {
    const Rect area = columns_.area(0);
    const auto page_box = [&](const OpenText<ObjectRelativeTo>& origin) {
        const Rect& box = origin.value == ObjectRelativeTo::Paper ? context_.paper : context_.body;
        return Rect{box.x - area.x, box.y - area.y, box.width, box.height};
    };
    Rect across{0, 0, area.width};
    if (counts_from_page(placement.horz_rel_to)) across = page_box(placement.horz_rel_to);
    else if (placement.horz_rel_to.value == ObjectRelativeTo::Para)
        across = across.inside({shape.margin_left.value / 2.0, shape.margin_right.value / 2.0});
    const bool is_even_page = context_.counters.page % 2 == 0;
    Rect box{
        across.x + aligned(placement.horz_align, placement.horz_offset, across.width - object.width(), is_even_page),
        paragraph_top + placement.vert_offset.value, object.width(), object.height()};
    if (counts_from_page(placement.vert_rel_to)) {
        const Rect down = page_box(placement.vert_rel_to);
        box.y = down.y + aligned(placement.vert_align, placement.vert_offset, down.height - box.height, false);
    } else if (placement.flow_with_text && wraps_text(placement)) {
        box.y = std::max(box.y, paragraph_top);  // the text above its paragraph does not give way
    }
    return box;
}

/// Moves the box below what is in its way, and to the top of a later column where not even the least piece of it fits.
/// Says how many columns further that is.
std::size_t Flow::find_room(const Object& object, const ObjectPlacement& placement, Rect& box) {
    const bool stays_in_body = placement.flow_with_text || object.can_be_split();
    const double least = object.least_piece();
    for (std::size_t ahead = 0;; ++ahead, box.y = 0) {
        give_way_to_objects(placement, box, ahead);
        if (ahead == 0 && !give_way_to_lines(object, placement, box)) continue;
        const double excess = box.y + least - column_height(ahead);
        const bool may_stand_beside = ahead == 0 && placement.text_wrap.value == ObjectTextWrap::Square;
        const bool fits = box.y <= slack || excess <= slack ||
                          (may_stand_beside && excess <= slack_beside_lines && witness_.has_line_beside(box));
        if (box.y < endless && (fits || !stays_in_body)) return ahead;
    }
}

/// An earlier object that seems to lie on a line ends above it, so it is not in the way of what begins there.
void Flow::forget_obstacles_at(const LineSeg& line) {
    const Rect box{1.0 * line.horzpos, line.vertpos + line.vertsize / 2.0, line.horzsize ? line.horzsize : endless};
    context_.budget.spend(price::step * column().obstacles.size());
    std::erase_if(column().obstacles, [&](const Obstacle& other) { return core_of(other.box).overlaps(box); });
}

void Flow::give_way_to_objects(const ObjectPlacement& placement, Rect& box, std::size_t ahead) {
    const std::vector<Obstacle>& obstacles = column(ahead).obstacles;
    context_.budget.spend(price::step * (obstacles.size() + 1));
    if (placement.allow_overlap && ahead == 0) return;
    for (const Obstacle& other : obstacles) {
        if (!is_same_group(*other.placement, placement) && core_of(other.box).overlaps(box)) box.y = other.box.bottom();
    }
}

/// Moves the box below text that it would hide. False if the lines tell that it is not in this column at all: where an
/// object begins that passes the end of its column, they have made room for it, also the empty ones.
bool Flow::give_way_to_lines(const Object& object, const ObjectPlacement& placement, Rect& box) {
    if (!keeps_lines_out(placement, box, columns_.area(0))) return true;
    const auto lines = witness_.passage(box, column_end(), false);
    if (!lines) return true;
    if (box.y > slack && box.bottom() > column_end()) {
        // A table may keep an empty line of its own, if its first piece ends where the column does.
        const double left_over = column_end() - box.y - object.first_piece().value_or(endless);
        return !lines->hides_text && !lines->has_followers && -slack <= left_over && left_over <= most_left_over;
    }
    if (!lines->hides_text) return true;
    box.y = lines->end;
    give_way_to_objects(placement, box, 0);
    return !lines->has_followers || box.bottom() <= column_end() + slack;
}

/// An object that counts from the page can push its own paragraph onto the next one, or go there without it. If it
/// would hide text here, it is on a neighbouring page that has room for it, or else fills one of its own.
bool Flow::put_on_other_page(Object& object, const RunContent& content, const Rect& box) {
    using enum Witness::Side;
    const ObjectPlacement& placement = *placement_of(content);
    const Rect area = columns_.area(0);
    const bool is_whole_page = area.corner() == columns_.area(1).corner();
    if (!keeps_lines_out(placement, box, area) || !is_whole_page || object.was_saved_in_pieces()) return false;
    const auto lines = witness_.passage(box, column_end(), true);
    if (!lines || !lines->hides_text || area.y + box.bottom() > context_.paper.height + slack) return false;

    const auto has_room = [&](Witness::Side side) {
        const std::vector<Obstacle>& others = side == Before ? behind_ : column(1).obstacles;
        context_.budget.spend(price::step * others.size());
        const auto is_in_the_way = [&](const Obstacle& other) { return core_of(other.box).overlaps(box); };
        return witness_.leaves_room(box, side) && std::ranges::none_of(others, is_in_the_way);
    };
    const bool is_near_top = witness_.has_column_before() && (!last_line_ || last_line_->vertpos < area.height / 2);
    const Witness::Side nearer = is_near_top ? Before : After, other = is_near_top ? After : Before;
    const Witness::Side side = !has_room(nearer) && has_room(other) ? other : nearer;
    const bool needs_page = !has_room(side);
    if (needs_page && (box.height < area.height / 2 || !may_fill_page(content))) return false;

    if (side == After) {
        const std::size_t ahead = needs_page && column(1).block.height > 0 ? ahead_.size() : 1;
        put_object(object.take_all(), placement, box, ahead);
        if (needs_page) column(ahead).barrier = Rect{0, 0, area.width, endless};
        return true;
    }
    Block page;
    page.add(object.take_all(), box.corner());
    if (needs_page) {
        columns_.turn(std::move(page));
    } else {
        put({.footnotes = std::move(page.footnotes)});
        page.move(area.corner());
        columns_.add_to_last_page(std::move(page).flatten());
    }
    return true;
}

/// Where the first piece of a table must end. One that counts from the paper may reach down to the foot of that.
double Flow::foot_for(const ObjectPlacement& placement, std::size_t ahead) {
    const Rect area = columns_.area(ahead);
    const bool is_on_paper = placement.vert_rel_to.value == ObjectRelativeTo::Paper && area.height < endless;
    return is_on_paper ? context_.paper.height - area.y : column_end(ahead);
}

bool Flow::must_split(const Object& object, const ObjectPlacement& placement, const Rect& box, std::size_t ahead) {
    if (!object.can_be_split()) return false;
    const double height = columns_.area(ahead).height, excess = box.bottom() - foot_for(placement, ahead);
    // Where a cell stands on its page is not known yet, and a table on a master page may cover the paper.
    if (height == endless) return object.was_saved_in_pieces() || box.height > context_.paper.height + slack;
    // Footnotes can have cut a table that seems to fit. Its cells tell.
    if (object.has_split_cells()) return excess > -height / 4;
    return excess > (object.was_saved_in_pieces() ? 0 : slack);
}

/// The saved height of a split table is mostly that of its first piece. It can also be that of all rows, or one that
/// the table had at some earlier time, so it counts only where it ends near the foot of the column, or in a cell.
void Flow::split(Object& table, const ObjectPlacement& placement, Rect box, std::size_t ahead) {
    double room = foot_for(placement, ahead) - box.y;
    const double left_over = room - table.saved_height();
    const double height = columns_.area(ahead).height;
    if (left_over > -slack && (height < endless ? left_over < height / 4 : table.was_saved_in_pieces()))
        room = table.saved_height();
    for (;; box.y = 0, room = column_end(++ahead)) {
        check_page_count(ahead, context_.faults);
        Block piece = table.take(room);
        box.height = table.is_taken() ? piece.height : endless;
        put_object(std::move(piece), placement, box, ahead);
        if (table.is_taken()) return;
    }
}

void Flow::put_object(Block&& piece, const ObjectPlacement& placement, const Rect& box, std::size_t ahead) {
    const bool is_in_body = columns_.area(0).height < endless;
    const bool has_fixed_x = !is_in_body && counts_from_page(placement.horz_rel_to);
    const bool has_fixed_y = !is_in_body && counts_from_page(placement.vert_rel_to);
    const bool takes_room =
        ahead > 0 || (wraps_text(placement) && (!counts_from_page(placement.vert_rel_to) || box.height == endless));
    Block block{.height = takes_room ? box.y + piece.height : 0};
    if (placement.flow_with_text && !has_fixed_y) block.reach = box.y + piece.height;
    block.add(std::move(piece), box.corner());
    block.floats.push_back({std::exchange(block.marks, {}), placement.z_order,
                            placement.text_wrap.value == ObjectTextWrap::BehindText, has_fixed_x, has_fixed_y});
    put(std::move(block), ahead);

    Column& target = column(ahead);
    const Rect area = columns_.area(ahead);
    if (!takes_room || !reaches(box, area)) return;
    if (!wraps_text(placement)) {
        target.is_covered = true;
        return;
    }
    target.is_reached |= ahead > 0;
    context_.budget.spend(price::step * target.obstacles.size());
    const auto top_of = [](const Obstacle& other) { return other.box.y; };
    target.obstacles.insert(std::ranges::upper_bound(target.obstacles, box.y, {}, top_of), {box, &placement});
    const bool is_lowest = !target.barrier || box.bottom() > target.barrier->bottom();
    if (is_lowest && is_barrier(placement, box, area)) target.barrier = box;
}

}  // namespace quirebox::pdf
