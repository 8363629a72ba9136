// Tables, pictures and drawings with their captions and outer margins.
#pragma once

#include <memory>
#include <optional>

#include "pdf/layout/context.h"
#include "pdf/layout/table.h"

namespace quirebox::pdf {

/// Whether it is a table, a picture or a drawing.
bool is_object(const RunContent& content);

/// Null for what has none.
const ObjectPlacement* placement_of(const RunContent& content);

/// Whether it is an object that stands in no line.
inline bool floats(const RunContent& content) {
    const ObjectPlacement* placement = placement_of(content);
    return placement && !placement->treat_as_char;
}

inline bool wraps_text(const ObjectPlacement& placement) {
    return placement.text_wrap.value != ObjectTextWrap::BehindText &&
           placement.text_wrap.value != ObjectTextWrap::InFrontOfText;
}

/// Sizes are those with margins and caption, and each piece has its corner at the origin.
class Object {
public:
    /// Null for what is no object, and for a picture that is left out.
    static std::unique_ptr<Object> lay_out(const RunContent& content, Context& context);

    double width() const { return around_.width() + width_; }
    double height() const { return around_.height() + (table_ ? table_->height() : body_.height); }

    bool can_be_split() const { return table_ && table_->can_be_split(); }
    /// Whether the saved lines say that it was.
    bool has_split_cells() const { return table_ && table_->has_split_cells(); }
    bool was_saved_in_pieces() const { return table_ && table_->was_saved_in_pieces(); }
    /// Of a table.
    double saved_height() const { return around_.height() + table_->saved_height(); }
    /// How high the file says that the first piece of a table is; none if it does not.
    std::optional<double> first_piece() const;
    /// The height of what must stay together at its top.
    double least_piece() const { return can_be_split() ? around_.height() + table_->least_piece() : height(); }

    Block take_all();
    /// As much of a table that can be split as fits into `room`.
    Block take(double room);
    bool is_taken() const { return table_->is_taken(); }

private:
    void surround(const std::optional<TableMargin>& margin, const std::optional<Caption>& caption, Context& context);
    Block frame(Block&& piece, bool is_first, bool is_last);

    std::optional<TableLayout> table_;
    Block body_;  ///< of all others
    double width_ = 0;
    Margins margin_, around_;  ///< the second with the caption
    Block caption_;
    CaptionSide caption_side_ = CaptionSide::Bottom;
    double caption_gap_ = 0;
    bool has_begun_ = false;
};

}  // namespace quirebox::pdf
