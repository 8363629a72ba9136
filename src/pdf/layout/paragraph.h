// The saved lines of one paragraph, each with what stands in it.
#pragma once

#include <string>
#include <vector>

#include "pdf/layout/context.h"

namespace quirebox::pdf {

class Line;

/// A text, a tab or a control of a paragraph.
struct Piece {
    LineStart start;
    CharShapeIndex shape;
    std::string_view text;
    const InlineTabAttr* tab = nullptr;
    const RunContent* content = nullptr;  ///< if it is neither
    std::span<const Run> group = {};      ///< or else the runs that were one group
};

class ParagraphLines {
public:
    /// The paragraph must have saved lines. `note_number` stands before its text. Counts it in its list.
    ParagraphLines(const Paragraph& paragraph, std::string_view note_number, Context& context);

    std::span<const LineSeg> lines() const { return lines_; }
    const HwpxParaShape& shape() const { return shape_; }

    /// Those that stand in no line, in the order of the text. Laying them out is left to the caller.
    std::span<const Piece> floating_objects() const { return floating_; }
    /// Where the text of a line ends.
    LineStart end_of(std::size_t line) const;

    /// The next line, at the place and with the width of `saved`.
    Block set_next(const LineSeg& saved);

private:
    void check_lines() const;
    void add_pieces(const Run& run, LineStart& at);
    double add_head(Line& line);
    void add_piece(const Piece& piece, Line& line, Block& block);

    Context& context_;
    std::span<const LineSeg> lines_;
    const HwpxParaShape& shape_;
    CharShapeIndex first_shape_;
    std::string_view note_number_;
    std::vector<Piece> pieces_, floating_;
    std::size_t next_line_ = 0, next_piece_ = 0;
    double indent_;
};

}  // namespace quirebox::pdf
