// What the saved lines of a section's body tell about its objects, also the lines that are still to come.
//
// The word processor has moved the lines out of the way of every object that wraps text. Where our guess puts such an
// object on a line, the guess is wrong. A coming line is known to be in the column at hand as long as each stands just
// where the one before it leads; behind a gap it may be anywhere.
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "pdf/layout/context.h"

namespace quirebox::pdf {

// The store has twice the unit of the lines.
inline int space_before(const HwpxParaShape& shape) { return shape.spacing_before.value / 2; }
inline int space_after(const HwpxParaShape& shape) { return shape.spacing_after.value / 2; }

class Witness {
public:
    /// Lines that have not given way to an object.
    struct Passage {
        double end;          ///< where a further line would stand
        bool hides_text;     ///< the object would
        bool has_followers;  ///< not all of them are of the object's own paragraph
    };
    enum class Side : std::uint8_t { Before, After };

    /// Without paragraphs it knows nothing. Otherwise it must be told of each of their lines in turn.
    Witness(std::span<const Paragraph> body, Context& context);

    void begin_paragraph() { paragraph_ = next_; }
    void pass_line() { ++next_; }
    /// `follows` is false if text could not have run on from the old column into the new.
    void begin_column(bool follows);

    /// The next line, at the top of the next column if it has only kept the place where it passed `column_end`.
    LineSeg settle(LineSeg next, double column_end);
    /// Whether the next line is an empty one that stays below the foot with the one before it.
    bool is_hidden(double column_end) const;

    /// The lines of the column at hand that run into the box from above and on to the next gap. Those before the
    /// paragraph at hand count only if `from_top`.
    std::optional<Passage> passage(const Rect& box, double column_end, bool from_top) const;
    /// Whether a line keeps clear of the box at its side: one of the paragraph at hand, or that runs on from it.
    bool has_line_beside(const Rect& box) const;
    /// Whether the line behind the next stands below that, with its middle above `y`.
    bool has_successor_above(double y) const;
    bool has_column_before() const { return column_before_ < column_; }
    /// Whether the column on that side has lines, and none of them lies in the box.
    bool leaves_room(const Rect& box, Side side) const;

private:
    struct Line {
        Rect box;
        double above, below;  ///< the space that it keeps from the lines around it
        bool is_behind_break;
        bool shows, is_empty;  ///< of its paragraph, which is neither if it has only floating objects
        const Paragraph* paragraph;

        double middle() const { return box.center().y; }
        bool lies_in(const Rect& object) const;
    };

    void add(const Paragraph& paragraph, const HwpxParaShape& shape);
    bool runs_on(std::size_t index) const;
    std::span<const Line> column_on(Side side) const;

    Budget& budget_;
    std::vector<Line> lines_;
    std::size_t column_before_ = 0, column_ = 0, paragraph_ = 0, next_ = 0;  ///< the first line of each
};

}  // namespace quirebox::pdf
