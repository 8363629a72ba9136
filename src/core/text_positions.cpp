#include "core/text_positions.h"

#include <algorithm>
#include <initializer_list>
#include <utility>

#include "foundation/message.h"

namespace quirebox {
namespace {

/// Places after which a long text goes on as a piece of its own, so that no search walks through all of it.
constexpr std::uint32_t piece_width = 1000;

/// The first characters of a text: their size in bytes, in the file's places and in the model's.
struct Extent {
    std::uint32_t bytes = 0, width = 0, length = 0;
};

/// As many characters as it takes to fill `width` places of the file.
Extent measure(std::string_view text, std::uint32_t width = UINT32_MAX) {
    Extent extent;
    for (const char c : text) {
        const auto byte = static_cast<unsigned char>(c);
        const bool begins_character = (byte & 0xC0) != 0x80;
        if (begins_character && extent.width >= width) break;
        const std::uint32_t units = begins_character + (byte >= 0xF0);
        extent.width += c == '\t' ? TextPositions::control_width : units;
        extent.length += units;
        ++extent.bytes;
    }
    return extent;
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
    if (!pieces_.empty() && pieces_.back().start.run == start.run)
        start.offset = pieces_.back().start.offset + static_cast<std::uint32_t>(pieces_.back().text.size());
    pieces_.push_back({end_, text_end_, start, text});
    end_ += width;
    if (run != no_run) next_run_ = run + 1;
}

void TextPositions::add_text(std::uint32_t run, std::string_view text) {
    while (!text.empty()) {
        const Extent extent = measure(text, piece_width);
        add(run, text.substr(0, run == no_run ? 0 : extent.bytes), extent.width);
        if (is_counted(run)) text_end_ += extent.length;
        text.remove_prefix(extent.bytes);
    }
}

void TextPositions::add_control(std::uint32_t run) { add(run, {}, control_width); }

std::optional<std::string> TextPositions::place(LineSeg& line) const {
    const std::uint32_t position = line.textpos;
    if (position > end_ + 1)  // the paragraph's end takes a place, too
        return no_place("lineseg textpos {}: coordinate {} outside [0, {}]", {position, position, end_});
    if (position >= end_) {
        line.textpos = text_end_;
        line.start = {position == 0 ? 0 : static_cast<std::uint32_t>(runs_.size()), 0};
        return {};
    }
    const Piece& piece = *std::prev(std::ranges::upper_bound(pieces_, position, {}, &Piece::begin));
    const Extent before = measure(piece.text, position - piece.begin);
    if (before.width != position - piece.begin)
        return no_place("lineseg textpos {}: wire {} inside a non-1:1 span interior", {position, position});
    line.textpos = piece.text_before + (is_counted(piece.start.run) ? before.length : 0);
    line.start = {piece.start.run, piece.start.offset + before.bytes};
    return {};
}

std::uint32_t TextPositions::find(const LineStart& start) const {
    const auto ends_before = [&](const Piece& piece) {
        const auto size = static_cast<std::uint32_t>(piece.text.size());
        return LineStart{piece.start.run, piece.start.offset + size} < start;
    };
    const auto piece = std::ranges::partition_point(pieces_, ends_before);
    if (piece == pieces_.end()) return end_;
    if (piece->start.run > start.run) return piece->begin;
    return piece->begin + measure(piece->text.substr(0, start.offset - piece->start.offset)).width;
}

}  // namespace quirebox
