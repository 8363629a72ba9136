// The kinds of signs that Markdown and HTML tell apart.
#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <string_view>

namespace quirebox::md {

inline constexpr std::string_view blank_signs = " \t\r\n";

constexpr bool is_blank_sign(char sign) { return sign == ' ' || sign == '\t' || sign == '\r' || sign == '\n'; }
constexpr bool is_digit(char sign) { return sign >= '0' && sign <= '9'; }
constexpr bool is_letter(char sign) { return (sign | 32) >= 'a' && (sign | 32) <= 'z'; }
constexpr bool is_letter_or_digit(char sign) { return is_letter(sign) || is_digit(sign); }
constexpr bool is_punctuation(char sign) { return sign > ' ' && sign < '\x7F' && !is_letter_or_digit(sign); }

/// The sign at a place; NUL outside the text, also at the place before the first.
constexpr char sign_at(std::string_view text, std::size_t place) { return place < text.size() ? text[place] : '\0'; }

/// How many of these signs the text begins with.
constexpr std::size_t count_leading(std::string_view text, std::string_view signs) {
    return std::min(text.find_first_not_of(signs), text.size());
}
constexpr std::size_t count_leading(std::string_view text, bool (*is_wanted)(char)) {
    return static_cast<std::size_t>(std::ranges::find_if_not(text, is_wanted) - text.begin());
}

/// How a character beside a delimiter counts. Symbols are punctuation to some readers and letters to others.
enum class Neighbour : std::uint8_t { Blank, Punctuation, Symbol, Letter };
Neighbour first_character(std::string_view text);  ///< Blank for none
Neighbour last_character(std::string_view text);

/// The end of a text, from where its last character begins.
std::string_view from_last_character(std::string_view text);

/// `rest` follows a "<". Not all readers ask that a scheme begin with a letter.
bool is_like_scheme(std::string_view rest);

}  // namespace quirebox::md
