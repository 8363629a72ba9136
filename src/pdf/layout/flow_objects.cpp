// Where floating objects go, and how tables run on into further columns.
#include <algorithm>

#include "pdf/layout/flow.h"
#include "pdf/layout/object.h"
#include "pdf/layout/pages.h"
#include "pdf/layout/paragraph.h"

namespace quirebox::pdf {
namespace {

/// By how much an object may seem to pass the end of its column.
constexpr double slack = 600;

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

}  // namespace

void Flow::place(const Piece& piece, const HwpxParaShape& shape, double paragraph_top) {
    const PathScope scope(context_.faults.path, {Step::Run, piece.start.run});
    const std::unique_ptr<Object> object = Object::lay_out(*piece.content, context_);
    if (!object) return;
    const ObjectPlacement& placement = *placement_of(*piece.content);
    Rect box = saved_box(*object, placement, shape, paragraph_top);
    const bool flows = !counts_from_page(placement.vert_rel_to) && wraps_text(placement);
    const std::size_t ahead = flows ? find_room(*object, placement, box) : 0;
    if (must_split(*object, box, ahead)) split(*object, placement, box, ahead);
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

/// Moves the box below an object that is in its way, and to the top of a later column where not even the least piece
/// of it fits. Says how many columns further that is.
std::size_t Flow::find_room(const Object& object, const ObjectPlacement& placement, Rect& box) {
    const bool stays_in_body = placement.flow_with_text || object.can_be_split();
    const double least = object.least_piece();
    for (std::size_t ahead = 0;; ++ahead, box.y = 0) {
        context_.budget.spend(price::step);
        const std::optional<Rect>& obstacle = column(ahead).obstacle;
        // The pictures of a group stand apart from the rest of it, with the same z-order.
        const bool is_same_group = placement.z_order != 0 && placement.z_order == column(ahead).obstacle_z_order;
        const bool avoids = !is_same_group && (!placement.allow_overlap || ahead > 0);
        if (obstacle && avoids && obstacle->inside({slack, slack, slack, slack}).overlaps(box))
            box.y = obstacle->bottom();
        const bool fits =
            box.y <= slack || box.y + least <= std::min(columns_.area(ahead).height, context_.body.height) + slack;
        if (box.y < endless && (fits || !stays_in_body)) return ahead;
    }
}

/// No piece of a cell is higher than the body.
double Flow::room_below(double top, std::size_t ahead) {
    return std::min(columns_.area(ahead).height, context_.body.height) - column(ahead).notes - top;
}

bool Flow::must_split(const Object& object, const Rect& box, std::size_t ahead) {
    if (!object.can_be_split()) return false;
    const double height = columns_.area(ahead).height, excess = box.height - room_below(box.y, ahead);
    // Where a cell stands on its page is not known yet, and a table on a master page may cover the paper.
    if (height == endless) return object.was_saved_in_pieces() || box.height > context_.paper.height + slack;
    // Footnotes can have cut a table that seems to fit. Its cells tell.
    if (object.has_split_cells()) return excess > -height / 4;
    return excess > (object.was_saved_in_pieces() ? 0 : slack);
}

/// The saved height of a split table is mostly that of its first piece. It can also be that of all rows, or one that
/// the table had at some earlier time, so it counts only where it ends near the foot of the column, or in a cell.
void Flow::split(Object& table, const ObjectPlacement& placement, Rect box, std::size_t ahead) {
    double room = room_below(box.y, ahead);
    const double left_over = room - table.saved_height();
    const double height = columns_.area(ahead).height;
    if (left_over > -slack && (height < endless ? left_over < height / 4 : table.was_saved_in_pieces()))
        room = table.saved_height();
    for (;; box.y = 0, room = room_below(0, ++ahead)) {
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
    // No page break leads onto the rest of a table, even if text may run over it.
    const bool takes_room =
        ahead > 0 || (wraps_text(placement) && (!counts_from_page(placement.vert_rel_to) || box.height == endless));
    Block block{.height = takes_room ? box.y + piece.height : 0};
    if (placement.flow_with_text && !has_fixed_y) block.reach = box.y + piece.height;
    block.add(std::move(piece), box.corner());
    block.floats.push_back({std::exchange(block.marks, {}), placement.z_order,
                            placement.text_wrap.value == ObjectTextWrap::BehindText, has_fixed_x, has_fixed_y});
    put(std::move(block), ahead);

    Column& target = column(ahead);
    target.is_reached |= ahead > 0;
    const bool is_obstacle =
        placement.text_wrap.value == ObjectTextWrap::TopAndBottom || box.width > 0.8 * columns_.area(ahead).width;
    if (!takes_room || !is_obstacle || (target.obstacle && box.bottom() <= target.obstacle->bottom())) return;
    target.obstacle = box;
    target.obstacle_z_order = placement.z_order;
}

}  // namespace quirebox::pdf
