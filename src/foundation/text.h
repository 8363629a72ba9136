// Unicode text: helpers that the file formats and the error texts share. Text is UTF-8 unless a name says otherwise.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace quirebox {

void append_utf8(char32_t code, std::string& text);

/// The size in bytes of the character that `text` starts with; 0 when it is none.
std::size_t character_size(std::string_view text);

/// What no one sees: controls, format characters, combining marks, unassigned and private characters, and all blanks
/// but the ordinary one.
bool is_printable(char32_t code);

/// The text in double quotes, with escapes for what is not printable: "a\t\u{ad}".
std::string quoted(std::string_view text);

/// Saved positions in a paragraph count UTF-16 code units.
std::size_t utf16_length(std::string_view text);

/// U+FFFD stands for each surrogate without its other half, and for half a unit at the end.
std::string utf8_from_utf16le(std::string_view bytes);

}  // namespace quirebox
