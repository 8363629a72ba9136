// What the word processor knows about characters: the language slot that gives each its font.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>

namespace quirebox::pdf {

/// In the order of the style store's slots.
enum class Language : std::uint8_t { Hangul, Latin, Hanja, Japanese, Other, Symbol, User };
inline constexpr std::size_t language_count = 7;

/// None for marks that belong to the character before them.
std::optional<Language> language_of(char32_t character);

/// Whether it fills the em in the fonts that documents are written in.
bool is_full_width(char32_t character);

/// For a sign that only a symbol font or the word processor's own fonts have, one of Unicode that looks like it.
std::optional<char32_t> look_alike(char32_t character);

}  // namespace quirebox::pdf
