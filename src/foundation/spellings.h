// How enumerations get their spellings; included where these are listed:
//
//     template <>
//     constexpr Spellings spellings<Alignment>{"LEFT, CENTER, RIGHT, JUSTIFY", {"LEFT", "CENTER", "RIGHT", "JUSTIFY BOTH"}};
//     SPELLED(Alignment);
#pragma once

#include <algorithm>
#include <array>
#include <initializer_list>
#include <string_view>

#include "foundation/enumerations.h"

namespace quirebox {

struct Spelling {
    std::string_view text;
    std::size_t value = 0;
};

/// The accepted spellings of an enumeration. `rows` has one text for each value, in their order,
/// with the spelling of packages first. `valid` is the list that error texts show, if any do.
struct Spellings {
    std::string_view valid;
    std::array<Spelling, 36> list{};
    std::size_t count = 0;

    consteval Spellings(std::string_view valid, std::initializer_list<std::string_view> rows) : valid(valid) {
        for (std::size_t value = 0; std::string_view row : rows) {
            while (!row.empty()) {
                const auto end = std::min(row.find(' '), row.size());
                list[count++] = {row.substr(0, end), value};
                row.remove_prefix(std::min(end + 1, row.size()));
            }
            ++value;
        }
    }
};

template <class Enum>
constexpr std::nullptr_t spellings = nullptr;

template <class Enum>
std::optional<Enum> find_spelling(std::string_view text) {
    const auto& list = spellings<Enum>.list;
    const auto end = list.begin() + spellings<Enum>.count;
    const auto found = std::find_if(list.begin(), end, [text](const Spelling& entry) { return entry.text == text; });
    if (found == end) return {};
    return static_cast<Enum>(found->value);
}

template <class Enum>
Enum parse_spelling(std::string_view text) {
    if (const auto value = find_spelling<Enum>(text)) return *value;
    throw FoundationError(FoundationError::ParseError, {std::string(text), std::string(describe::names<Enum>.type.name),
                                                        std::string(spellings<Enum>.valid)});
}

template <class Enum>
std::string_view wire_name(Enum value) {
    for (const auto& entry : spellings<Enum>.list)
        if (entry.value == static_cast<std::size_t>(value)) return entry.text;
    return {};  // the value that stands for all unnamed ones
}

#define SPELLED(Enum)                                                   \
    template std::optional<Enum> find_spelling<Enum>(std::string_view); \
    template Enum parse_spelling<Enum>(std::string_view);               \
    template std::string_view wire_name<Enum>(Enum)

}  // namespace quirebox
