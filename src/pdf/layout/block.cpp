/*
 * Moves, combines and flattens blocks of marks. Both `add` and `stack` end in `merge`, which
 * shifts the other block to its place and then empties its layers into this one. Order within a
 * layer is drawing order: what is appended later lies on top.
 */
#include "pdf/layout/block.h"

#include <algorithm>
#include <iterator>

namespace quirebox::pdf {
namespace {

void shift(Marks& marks, Point by) {
    for (Mark& mark : marks) mark.place.origin = mark.place.origin + by;
}

template <class T>
void take(std::vector<T>& into, std::vector<T>& from) {
    into.insert(into.end(), std::move_iterator(from.begin()), std::move_iterator(from.end()));
    from.clear();
}

}  // namespace

void Block::move(Point by) {
    shift(grounds, by);
    shift(marks, by);
    // Moved by {10, 20}, an object with a fixed x goes down by 20 but not to the right.
    for (Float& object : floats) shift(object.marks, {object.has_fixed_x ? 0 : by.x, object.has_fixed_y ? 0 : by.y});
}

void Block::merge(Block&& other, Point at) {
    other.move(at);
    take(grounds, other.grounds);
    take(marks, other.marks);
    take(floats, other.floats);
    take(footnotes, other.footnotes);
    take(hidings, other.hidings);
}

void Block::add(Block&& other, Point at) {
    Block flat{std::exchange(other.grounds, {}), std::exchange(other.marks, {})};
    for (Float& object : std::exchange(other.floats, {}))
        (object.has_fixed_x || object.has_fixed_y ? other : flat).floats.push_back(std::move(object));
    // Only floats with a fixed side are left in `other`; the rest becomes one list, so its fills
    // can't slip below the marks of this block.
    other.marks = std::move(flat).flatten();
    merge(std::move(other), at);
}

Marks Block::flatten() && {
    if (floats.empty() && grounds.empty()) return std::move(marks);
    std::ranges::stable_sort(floats, {}, &Float::z_order);
    Marks all;
    for (Float& object : floats)
        if (object.is_behind) take(all, object.marks);
    take(all, grounds);
    take(all, marks);
    // The objects behind the text were emptied by the first loop and add nothing here.
    for (Float& object : floats) take(all, object.marks);
    return all;
}

void Block::pay_for_copy(Budget& budget) const {
    budget.hold_copy(grounds);
    budget.hold_copy(marks);
    budget.spend(price::thing * floats.size());
    for (const Float& object : floats) budget.hold_copy(object.marks);
}

Block stack(Parts&& parts) {
    if (parts.size() == 1) return std::move(parts[0]);
    Block all;
    for (Block& part : parts) {
        // The height so far is the top of this part: heights 10 and 20 put the second at 10 and
        // give 30.
        const double top = std::exchange(all.height, all.height + part.height);
        all.merge(std::move(part), {0, top});
    }
    return all;
}

}  // namespace quirebox::pdf
