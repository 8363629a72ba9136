// Puts saved lines, and the objects that float beside them, into one column after the other.
//
// Files do not say where a column ends. It is told from the lines: from how high each stands, and from the objects in
// its way. The other way round, the lines tell where an object cannot be (witness.h).
#pragma once

#include <deque>
#include <limits>
#include <optional>

#include "pdf/layout/witness.h"

namespace quirebox::pdf {

class Object;
class ParagraphLines;
struct Piece;

inline constexpr double endless = std::numeric_limits<double>::infinity();

/// Why a line is not in the column at hand: its place says so, or its paragraph asks for a new column or page.
enum class Break : std::uint8_t { None, Natural, Column, Page };

Break forced_break(const Paragraph& paragraph, const HwpxParaShape& shape);

/// What a flow fills: the columns of pages, or a cell, a note, a box.
class Columns {
public:
    virtual ~Columns() = default;

    /// The column at hand or a later one. Off the body it is endless, and its place on the page is not known.
    virtual Rect area(std::size_t ahead) const = 0;
    /// Takes the column at hand and goes on to the next. Says whether that is the first of a page.
    virtual bool turn(Block&& column) = 0;
    /// The column at hand is the one in which a paragraph begins.
    virtual void begin_paragraph() {}
    /// Adds to the page before the one at hand. Places count from the corner of the paper.
    virtual void add_to_last_page(Marks&&) {}
};

class Flow {
public:
    /// The flow of a body is given the paragraphs that will be added.
    Flow(Columns& columns, Context& context, std::span<const Paragraph> body = {})
        : columns_(columns), context_(context), witness_(body, context) {}

    void add(const Paragraph& paragraph, std::string_view note_number = {});
    /// Puts a block below all that is there, or into the next column if it does not fit.
    void append(Block&& block, double gap);
    void next_column() { turn(); }

    /// Goes on to the last column that has something, and gives that. What is added afterwards starts anew.
    Block finish();

private:
    /// An object that wraps text.
    struct Obstacle {
        Rect box;
        const ObjectPlacement* placement;
    };
    struct Column {
        Block block;
        std::vector<Obstacle> obstacles;  ///< by their tops
        /// The lowest of them that has text only above and below it; endless if it goes on in the next column.
        std::optional<Rect> barrier;
        double notes = 0;         ///< the height of its footnotes
        bool is_reached = false;  ///< by an object, before the text
        bool is_covered = false;  ///< by the rest of a table that text may run over
    };
    /// The border around the lines of one paragraph, or of several that have the same.
    struct Frame {
        const BorderFill* border;
        Rect box;
    };

    // flow.cpp
    Column& column(std::size_t ahead = 0);
    double column_height(std::size_t ahead) const;
    double column_end(std::size_t ahead = 0);
    void put(Block&& block, std::size_t ahead = 0);
    bool turn(bool follows = true);
    bool is_in_the_way(const LineSeg& line);
    void advance_to(const LineSeg& line, Break breaks);
    bool is_filled_by_split_table();
    void leave_split_table();

    Break break_before(const Paragraph& paragraph, const HwpxParaShape& shape) const;
    bool starts_column(const LineSeg& first, const HwpxParaShape& shape);
    double below_text() const;
    double next_top(const HwpxParaShape& shape);
    bool is_pushed_down(const ParagraphLines& paragraph, const LineSeg& first, Break forced);
    bool is_pushed_on(const ParagraphLines& paragraph, const LineSeg& first);
    void add_objects_first(const ParagraphLines& paragraph, const LineSeg& first, Break forced);
    void add_lines(ParagraphLines& paragraph, std::span<const Piece> objects);
    void extend_frame(const LineSeg& line, const HwpxParaShape& shape);
    void close_frame();

    // flow_objects.cpp
    void place(const Piece& piece, const HwpxParaShape& shape, double paragraph_top);
    Rect saved_box(const Object& object, const ObjectPlacement& placement, const HwpxParaShape& shape,
                   double paragraph_top) const;
    std::size_t find_room(const Object& object, const ObjectPlacement& placement, Rect& box);
    void forget_obstacles_at(const LineSeg& line);
    void give_way_to_objects(const ObjectPlacement& placement, Rect& box, std::size_t ahead);
    bool give_way_to_lines(const Object& object, const ObjectPlacement& placement, Rect& box);
    bool put_on_other_page(Object& object, const RunContent& content, const Rect& box);
    double foot_for(const ObjectPlacement& placement, std::size_t ahead);
    bool must_split(const Object& object, const ObjectPlacement& placement, const Rect& box, std::size_t ahead);
    void split(Object& table, const ObjectPlacement& placement, Rect box, std::size_t ahead);
    void put_object(Block&& piece, const ObjectPlacement& placement, const Rect& box, std::size_t ahead);

    Columns& columns_;
    Context& context_;
    Witness witness_;
    std::deque<Column> ahead_{1};
    std::vector<Obstacle> behind_;      ///< those of the column before
    std::optional<LineSeg> last_line_;  ///< of the column at hand
    double last_spacing_ = 0;           ///< below the last paragraph
    std::optional<Frame> frame_;
};

/// Lays out the paragraphs of a cell, a note, a box or a header.
Parts lay_out_list(const std::vector<Paragraph>& paragraphs, double width, Context& context,
                   std::string_view note_number = {});

/// Fails for paragraphs with text that does not run from left to right.
void refuse_vertical_text(TextDirection direction, const std::vector<Paragraph>& paragraphs, const Context& context);

bool has_saved_lines(const Paragraph& paragraph);

}  // namespace quirebox::pdf
