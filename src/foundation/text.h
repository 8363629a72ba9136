// Unicode text: helpers that the file formats and the error texts share. Text is UTF-8 unless a name says otherwise.
#pragma once

#include <charconv>
#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

namespace quirebox {

void append_utf8(char32_t code, std::string& text);

/// Whether a byte is the first of a character.
constexpr bool starts_character(char byte) { return (byte & 0xC0) != 0x80; }

/// The size in bytes of the character that `text` starts with; 0 when it is none.
std::size_t character_size(std::string_view text);

bool is_utf8(std::string_view text);

/// As much of a text as a message should show: a file can have megabytes where a word belongs.
std::string excerpt(std::string_view text);

/// Without the white space at both ends: blanks of any width, tabs and line breaks.
std::string_view trimmed(std::string_view text);

/// Takes what stands before the first `end`, and that with it, off the text. Takes all of a text without one.
std::string_view take_until(char end, std::string_view& text);

// Words of the file formats have no letters but those of ASCII, and programs differ in their case.
std::string lower_case(std::string_view word);
std::string upper_case(std::string_view word);
bool equal_but_for_case(std::string_view left, std::string_view right);

/// The text in double quotes, with escapes for what is not printable: "a\t\u{ad}".
std::string quoted(std::string_view text);

/// The number that the whole text is, perhaps with a "+" before it.
template <class Number>
std::optional<Number> read_number(std::string_view text) {
    if (text.starts_with('+')) text.remove_prefix(1);
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc{} || end != text.data() + text.size()) return {};
    return number;
}

/// Saved positions in a paragraph count UTF-16 code units.
std::size_t utf16_length(std::string_view text);

/// U+FFFD stands for each surrogate without its other half, and for half a unit at the end.
std::string utf8_from_utf16le(std::string_view bytes);

}  // namespace quirebox
