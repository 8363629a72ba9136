/*
 * Sets the saved lines of a paragraph one after the other, with line breaks taken from the saved
 * starts and not from measuring. The constructor checks the lines and cuts the runs into pieces,
 * with floating objects kept apart for the caller. Each call of set_next then uses up the pieces
 * that start before the next line does, so it must be called once for each line, in order.
 */
#include "pdf/layout/paragraph.h"

#include "pdf/layout/controls.h"
#include "pdf/layout/inline_group.h"
#include "pdf/layout/line.h"
#include "pdf/layout/numbers.h"
#include "pdf/layout/object.h"

namespace quirebox::pdf {
namespace {

constexpr std::uint32_t indent_applies = 1 << 20;

/// A paragraph can align its characters by their tops, middles or bottoms. What is saved as baseline is then that line.
double baseline_of(const LineSeg& line) {
    const double height = line.textheight;
    // With a textheight of 1000 a baseline of 850 is used as saved. One of 0, 500 or 1000 marks an
    // edge or the middle, so the baseline is worked out from ascent instead.
    const bool is_other = line.baseline == 0 || line.baseline == height || std::abs(2.0 * line.baseline - height) <= 1;
    return line.vertpos + (is_other ? ascent * height : line.baseline);
}

}  // namespace

// Keeps views of the paragraph and of note_number, which must outlive the object.
ParagraphLines::ParagraphLines(const Paragraph& paragraph, std::string_view note_number, Context& context)
    : context_(context),
      lines_(paragraph.layout_cache->lines),
      shape_(context.styles.para_shape(paragraph.para_shape_id)),
      first_shape_(paragraph.runs.empty() ? CharShapeIndex{} : paragraph.runs[0].char_shape_id),
      note_number_(note_number),
      indent_(std::abs(shape_.indent.value) / 2.0) {  // the store has twice the unit of the lines
    check_lines();
    pieces_.reserve(paragraph.runs.size());
    for (std::span<const Run> rest = paragraph.runs; !rest.empty();) {
        LineStart at{static_cast<std::uint32_t>(paragraph.runs.size() - rest.size())};
        const auto [runs, is_group] = find_inline_group(rest);

        if (is_group) pieces_.push_back({.start = at, .shape = runs[0].char_shape_id, .group = runs});
        // A group is already one piece, so its runs are skipped here. For other runs the offset
        // starts again at 0 in each.
        for (const Run& run : is_group ? runs.first(0) : runs) {
            add_pieces(run, at);
            at = {at.run + 1};
        }
        rest = rest.subspan(runs.size());
    }
    context.budget.spend(price::thing * (lines_.size() + pieces_.size() + floating_.size()));
}

void ParagraphLines::check_lines() const {
    for (std::uint32_t before = 0; const LineSeg& line : lines_) {
        // Equal positions are allowed: 0, 20, 20 passes and 0, 20, 10 fails.
        if (line.textpos < std::exchange(before, line.textpos))
            context_.faults.fail(RenderFault::INVALID_CACHE, "a line starts before the one above it");
        if (line.vertsize < 0 || line.horzsize < 0)
            context_.faults.fail(RenderFault::INVALID_CACHE, "a line has a negative size");
    }
}

void ParagraphLines::add_pieces(const Run& run, LineStart& at) {
    context_.budget.spend(price::step);
    const auto add_text = [&](std::string_view text) {
        pieces_.push_back({at, run.char_shape_id, text});
        // Offsets count bytes, and a tab stands in as one. For "ab", a tab and "cd" the pieces
        // start at 0, 2 and 3.
        at.offset += static_cast<std::uint32_t>(text.size());
    };
    if (const auto* text = std::get_if<std::string>(&run.content)) {
        add_text(*text);
    } else if (const auto* mixed = std::get_if<InlineText>(&run.content)) {
        for (const InlineSegment& segment : mixed->segments) {
            const auto* tab = std::get_if<InlineTabAttr>(&segment);
            add_text(tab ? std::string_view("\t") : std::get<std::string>(segment));
            pieces_.back().tab = tab;
        }
    } else if (const auto* memo = get_control<control::Memo>(run.content)) {
        // The anchors share one position, so their texts count on like those of a single run.
        for (const Run& anchor : memo->anchor_runs) add_pieces(anchor, at);
    } else if (const auto shown = shown_text(run.content)) {
        add_text(*shown);
    } else {
        (floats(run.content) ? floating_ : pieces_).push_back({at, run.char_shape_id, {}, nullptr, &run.content});
    }
}

LineStart ParagraphLines::end_of(std::size_t line) const {
    constexpr LineStart behind_all{UINT32_MAX};
    // The last line, and one whose follower has no start, takes all that is left.
    return line + 1 < lines_.size() ? lines_[line + 1].start.value_or(behind_all) : behind_all;
}

/// Gives the width that the further lines stay clear of, if they do.
double ParagraphLines::add_head(Line& line) {
    const std::optional<Head> head = next_head(shape_, context_);
    if (!head || head->text.empty()) return indent_;
    const std::optional own = head->look.char_pr_id_ref;
    const CharShapeIndex shape = own && context_.styles.has(CharShapeIndex{*own}) ? CharShapeIndex{*own} : first_shape_;
    line.add_text(head->text, shape);
    // text_offset is a percentage of the character height: 50 at a height of 1000 adds 500.
    line.end_head(head->look.width_adjust +
                  context_.styles.char_shape(shape).height.value / 100.0 * head->look.text_offset);
    return head->look.auto_indent ? line.width() : indent_;
}

void ParagraphLines::add_piece(const Piece& piece, Line& line, Block& block) {
    const PathScope scope(context_.faults.path, {Step::Run, piece.start.run});
    // Called for its check alone, which fails with the run in the path even if the piece has no
    // text.
    context_.styles.char_shape(piece.shape);
    if (piece.tab) line.add_tab(*piece.tab, piece.shape);
    else if (!piece.group.empty()) add_inline_group(piece.group, line, context_);
    else if (piece.content) add_content(*piece.content, piece.shape, line, block, context_);
    else line.add_text(piece.text, piece.shape);
}

Block ParagraphLines::set_next(const LineSeg& saved) {
    const std::size_t index = next_line_++;
    // Read before add_head replaces indent_, so the width of a head moves only the further lines.
    const double indent = saved.flags & indent_applies ? indent_ : 0;
    Line line(context_);
    Block block;
    if (index == 0) {
        indent_ = add_head(line);
        line.add_text(note_number_, first_shape_);
    }
    const LineStart end = end_of(index);
    for (; next_piece_ < pieces_.size() && pieces_[next_piece_].start < end; ++next_piece_) {
        Piece& piece = pieces_[next_piece_];
        // With "abcdef" at offset 3 and a line that ends at offset 5 of the same run, "ab" is set
        // here. "cdef" stays in pieces_ and starts at the end of this line, where the next call
        // finds it.
        const std::size_t in_line = piece.start.run == end.run ? end.offset - piece.start.offset : piece.text.size();
        Piece first = piece;
        first.text = piece.text.substr(0, in_line);
        add_piece(first, line, block);
        if (in_line >= piece.text.size()) continue;
        piece.text.remove_prefix(in_line);
        piece.start = end;
        break;
    }
    block.merge(std::move(line).set(saved.horzsize - indent, shape_.alignment, next_line_ == lines_.size()),
                {saved.horzpos + indent, baseline_of(saved)});
    return block;
}

}  // namespace quirebox::pdf
