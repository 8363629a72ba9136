// The notes of a text. A reference may stand before its definition, so it is filled when all has been read.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "core/document.h"
#include "markdown/limits.h"

namespace quirebox::md {

class Notes {
public:
    explicit Notes(std::span<const std::string_view> labels) : labels_(labels), notes_(labels.size()) {}

    /// "[^label]"
    std::string reference_text(std::size_t note) const;

    /// A footnote without text, whose `source` says which.
    static Run reference(std::size_t note, CharShapeIndex shape);

    /// `bytes` is what a copy of it costs.
    void define(std::size_t note, std::vector<Paragraph> paragraphs, std::uint64_t bytes);

    /// Gives each reference its text. A note that nothing refers to ends the document, with its label before it.
    /// Throws MdError.
    void fill(Document& document, Counter& copied_bytes);

private:
    struct Note {
        std::vector<Paragraph> paragraphs;
        std::uint64_t bytes = 0;
        bool is_used = false;
    };

    std::span<const std::string_view> labels_;
    std::vector<Note> notes_;
};

}  // namespace quirebox::md
