// Rewrites what people write and the parser does not know into what it knows. Code and HTML stay as they are.
//
// - Notes: "[^label]" becomes an entity, and "[^label]: text" a list item that begins with one.
// - Tables get a column for each cell, three dashes for each column, a blank in each cell, and empty lines around them.
// - Korean prose means what it says: ranges, dates, labels in brackets, bold text before a particle.
// - LaTeX between dollar signs is escaped, so that it stays as it is written.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace quirebox::md {

struct Source {
    std::optional<std::string> text;       ///< none when nothing had to change
    std::vector<std::string_view> labels;  ///< of the notes, in the order of their definitions
};

/// Throws MdError.
Source mend_source(std::string_view text);

/// A text that the parser found in the source, without the letters that were put there for its sake.
std::string without_stand_ins(std::string_view text);

struct NoteSign {
    std::size_t note;  ///< the place of its label
    bool is_definition;
};

/// None for an ordinary entity.
std::optional<NoteSign> read_note_sign(std::string_view entity, const Source& source);

}  // namespace quirebox::md
