// What the words of records hold: flags, small numbers, codes and the four letters of ids.
#pragma once

#include <cstddef>
#include <cstdint>
#include <iterator>
#include <string_view>

namespace quirebox::hwp5 {

/// The number in the bits from `first` to `last`, both included. The lowest bit is 0.
constexpr std::uint32_t bits(std::uint32_t word, unsigned first, unsigned last) {
    return word >> first & ((2U << (last - first)) - 1);
}
constexpr bool bit(std::uint32_t word, unsigned place) { return bits(word, place, place) != 0; }

/// What a code stands for in a list of meanings from code 0 on; for a code beyond it, the meaning of `otherwise`.
constexpr auto meaning_of(std::uint32_t code, const auto& meanings, std::size_t otherwise = 0) {
    return meanings[code < std::size(meanings) ? code : otherwise];
}

/// The same where an enumeration has its values up to `last` in the order of their codes; beyond, its first.
template <class Enum>
constexpr Enum value_up_to(Enum last, std::uint32_t code) {
    return code <= static_cast<std::uint32_t>(last) ? static_cast<Enum>(code) : Enum{};
}

/// The number that names a kind of control or drawing, such as "tbl ". The first letter is its highest byte.
constexpr std::uint32_t id_of(std::string_view letters) {
    std::uint32_t id = 0;
    for (const char letter : letters) id = id << 8 | static_cast<unsigned char>(letter);
    return id;
}

}  // namespace quirebox::hwp5
