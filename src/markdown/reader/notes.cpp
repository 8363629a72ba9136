/*
 * A note may be referred to before it is defined: the reference is an empty footnote whose run
 * carries the number of the note, and fill puts the text in afterwards. So fill must run when all
 * notes are defined and the document has its sections.
 */
#include "markdown/reader/notes.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "core/walk.h"
#include "markdown/remark.h"

namespace quirebox::md {

std::string Notes::reference_text(std::size_t note) const { return "[^" + std::string(labels_[note]) + "]"; }

Run Notes::reference(std::size_t note, CharShapeIndex shape) {
    return {Box<Control>(control::Footnote()), shape, {static_cast<std::uint32_t>(note)}};
}

void Notes::define(std::size_t note, std::vector<Paragraph> paragraphs, std::uint64_t bytes) {
    std::ranges::move(paragraphs, std::back_inserter(notes_[note].paragraphs));
    notes_[note].bytes += bytes;
}

void Notes::fill(Document& document, Counter& copied_bytes) {
    if (notes_.empty()) return;
    const auto fill_run = [&](Run& run) {
        // The number is taken out of the run, as it only has a meaning until here.
        const std::size_t place = std::exchange(run.source, {}).value;
        Note& note = notes_[place];
        // A note that was never defined turns back into the text of its reference.
        if (note.paragraphs.empty()) return void(run.content = reference_text(place));
        // From the second reference on, each further copy is counted.
        if (std::exchange(note.is_used, true)) copied_bytes.add(note.bytes);
        const auto fill_note = [&]<class Kind>(Kind& kind) {
            if constexpr (IsNote<Kind>) *held_paragraphs(kind) = note.paragraphs;
        };
        std::visit(fill_note, *std::get<Box<Control>>(run.content));
    };
    for_each_paragraph(document, [&](Paragraph& paragraph) {
        for (Run& run : paragraph.runs)
            if (run.source.value != SourceIndex::none) fill_run(run);
    });

    for (std::size_t i = 0; i < notes_.size(); ++i) {
        std::vector<Paragraph>& paragraphs = notes_[i].paragraphs;
        if (notes_[i].is_used || paragraphs.empty()) continue;
        std::vector<Run>& runs = paragraphs[0].runs;
        // A note without a reference goes to the end of the document as text, "[^a]: " before it.
        // Its first paragraph must have a run to take the shape from.
        runs.insert(runs.begin(), {reference_text(i) + ": ", runs[0].char_shape_id});
        std::ranges::move(paragraphs, std::back_inserter(document.sections.back().paragraphs));
    }
}

}  // namespace quirebox::md
