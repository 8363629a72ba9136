// Things at places that move together: a line, a cell, a column.
#pragma once

#include <vector>

#include "core/control.h"
#include "pdf/budget.h"
#include "pdf/page.h"

namespace quirebox::pdf {

/// An object that lies behind or before the text.
struct Float {
    Marks marks;
    std::int32_t z_order = 0;
    bool is_behind = false;
    bool has_fixed_x = false, has_fixed_y = false;  ///< it counts from the paper, wherever its block goes
};

struct Block;
/// A list of paragraphs, cut where the word processor went on in the next column or on the next page.
using Parts = std::vector<Block>;

struct Block {
    Marks grounds;  ///< fills and borders of paragraphs
    Marks marks;
    std::vector<Float> floats;
    double height = 0;
    double reach = 0;  ///< the lowest edge of the objects that go with its text, also if they take no room

    // What the page learns from the text that lands on it.
    std::vector<Parts> footnotes;
    std::vector<const control::PageHiding*> hidings;

    void move(Point by);
    /// Takes over each layer of the other. The height stays, here and in `add`.
    void merge(Block&& other, Point at = {});
    /// Takes over the other as one thing, on top of all marks. Only what counts from the paper still floats.
    void add(Block&& other, Point at = {});
    /// All that it shows, from the lowest to the topmost.
    Marks flatten() &&;

    /// For one more of all that it shows.
    void pay_for_copy(Budget& budget) const;
};

/// One below the other.
Block stack(Parts&& parts);

/// How far something goes down to stand at the top, in the middle or at the bottom of the room that is free.
double alignment_offset(auto alignment, double free) { return std::max(free, 0.0) * static_cast<int>(alignment) / 2; }

}  // namespace quirebox::pdf
