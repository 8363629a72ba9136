/*
 * Translates between the places that a file counts in a paragraph and the runs and byte offsets of
 * the model. The add methods have to be called in the order of the text; each appends pieces that
 * record where they begin in the file, how much model text precedes them and which run they belong
 * to. place and find then search these pieces by halves, in opposite directions. The runs are held
 * by reference and the texts as views, so both must stay alive and unchanged meanwhile.
 */
#include "core/text_positions.h"

#include <algorithm>
#include <initializer_list>

#include "foundation/message.h"
#include "foundation/text.h"

namespace quirebox {
namespace {

/// Bytes after which a text goes on as a piece of its own, so that no search walks far.
constexpr std::size_t piece_size = 100;

/// The size of a text in the places of the model and of the file.
struct Extent {
    std::uint32_t length, width;
};

Extent measure(std::string_view text, std::uint32_t tab_width) {
    const auto length = static_cast<std::uint32_t>(utf16_length(text));
    const auto tabs = static_cast<std::uint32_t>(std::ranges::count(text, '\t'));
    // With a tab width of 8, "a\tb" has length 3 and width 10; with 1, both are 3.
    return {length, length + tabs * (tab_width - 1)};
}

std::size_t end_of_character(std::string_view text, std::size_t place) {
    while (place < text.size() && !starts_character(text[place])) ++place;
    // The place may lie past the end: a text of 40 bytes asked for 100 gives 40.
    return std::min(place, text.size());
}

/// As many characters as it takes to fill `width` places of the file.
std::string_view first_characters(std::string_view text, std::uint32_t tab_width, std::uint32_t width) {
    std::size_t size = 0;
    for (std::uint32_t filled = 0; filled < width && size < text.size();) {
        const std::size_t end = end_of_character(text, size + 1);
        // The last character may overshoot: asked for 3 places, a leading tab of width 8 is taken
        // whole. place() notices this by measuring the result again.
        filled += measure(text.substr(size, end - size), tab_width).width;
        size = end;
    }
    return text.substr(0, size);
}

std::string no_place(std::string_view reason, std::initializer_list<std::uint32_t> values) {
    std::vector<std::string> texts;
    for (const std::uint32_t value : values) texts.push_back(std::to_string(value));
    return fill_message(reason, texts);
}

}  // namespace

/// Whether the run adds to the paragraph's text. Controls that show some do not.
bool TextPositions::is_counted(std::uint32_t run) const { return run < runs_.size() && is_text(runs_[run].content); }

void TextPositions::add(std::uint32_t run, std::string_view text, std::uint32_t width) {
    LineStart start{run == no_run ? next_run_ : run, 0};
    // A further piece of the same run goes on where the last one ended, in bytes, so the second
    // piece of a long text has offset 100 or slightly more.
    if (!pieces_.empty() && pieces_.back().start.run == start.run)
        start.offset = pieces_.back().start.offset + static_cast<std::uint32_t>(pieces_.back().text.size());
    pieces_.push_back({end_, text_end_, start, text});
    end_ += width;
    if (run != no_run) next_run_ = run + 1;
}

void TextPositions::add_text(std::uint32_t run, std::string_view text, std::uint32_t tab_width) {
    // Text that the model lacks becomes one piece with a width but no characters, so a line can
    // start at its begin but not inside it.
    if (run == no_run && !text.empty()) return add(run, {}, measure(text, tab_width).width);
    while (!text.empty()) {
        // The cut moves on to the end of a character: one of 3 bytes that starts at byte 99 makes
        // the piece 102 bytes long.
        const std::string_view piece = text.substr(0, end_of_character(text, piece_size));
        const Extent extent = measure(piece, tab_width);
        add(run, piece, extent.width);
        pieces_.back().tab_width = tab_width;
        if (is_counted(run)) text_end_ += extent.length;
        text.remove_prefix(piece.size());
    }
}

void TextPositions::add_control(std::uint32_t run) {
    add_mark(run);
    // An automatic number is a control in files and text in the model.
    if (is_counted(run)) text_end_ += static_cast<std::uint32_t>(utf16_length(*as_text(runs_[run].content)));
}

std::optional<std::string> TextPositions::place(LineSeg& line) const {
    const std::uint32_t position = line.textpos;
    // With an end of 10, positions 10 and 11 both mean the end of the paragraph, and 12 is
    // refused.
    if (position > end_ + 1)  // the paragraph's end takes a place, too
        return no_place("lineseg textpos {}: coordinate {} outside [0, {}]", {position, position, end_});
    if (position >= end_) {
        line.textpos = text_end_;
        // Position 0 gets here only if the paragraph takes no places, and its line starts with run
        // 0. Otherwise the index past the last run marks the end.
        line.start = {position == 0 ? 0 : static_cast<std::uint32_t>(runs_.size()), 0};
        return {};
    }
    // The first piece begins at 0 and the position lies before the end, so there is a piece to
    // step back to. With begins 0, 8 and 18, position 10 picks the one at 8.
    const Piece& piece = *std::prev(std::ranges::upper_bound(pieces_, position, {}, &Piece::begin));
    const std::string_view text_before = first_characters(piece.text, piece.tab_width, position - piece.begin);
    const Extent before = measure(text_before, piece.tab_width);
    // A control that begins at 4 has no characters, so position 4 passes and 6 fails with width 0
    // against 2.
    if (before.width != position - piece.begin)
        return no_place("lineseg textpos {}: wire {} inside a non-1:1 span interior", {position, position});
    line.textpos = piece.text_before + (is_counted(piece.start.run) ? before.length : 0);
    line.start = {piece.start.run, piece.start.offset + static_cast<std::uint32_t>(text_before.size())};
    return {};
}

std::uint32_t TextPositions::find(const LineStart& start) const {
    // A start right at the end of a piece still belongs to that piece, and measuring it whole
    // gives the same place as the begin of the next.
    const auto ends_before = [&](const Piece& piece) {
        const auto size = static_cast<std::uint32_t>(piece.text.size());
        return LineStart{piece.start.run, piece.start.offset + size} < start;
    };
    const auto piece = std::ranges::partition_point(pieces_, ends_before);
    if (piece == pieces_.end()) return end_;
    // The run has no piece of its own at or after this start, so the line begins with the next
    // piece there is.
    if (piece->start.run > start.run) return piece->begin;
    return piece->begin + measure(piece->text.substr(0, start.offset - piece->start.offset), piece->tab_width).width;
}

}  // namespace quirebox
