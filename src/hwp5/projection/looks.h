// What the codes of lines, effects and colours stand for, wherever a record has one.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <utility>

#include "foundation/enumerations.h"
#include "hwp5/records/bits.h"

namespace quirebox::hwp5 {

/// As packages spell it. Each kind of line in the model knows some of these words.
constexpr std::string_view line_name(std::uint32_t code) {
    constexpr std::string_view names[] = {"NONE",        "SOLID",        "DOT",        "DASH",
                                          "DASH_DOT",    "DASH_DOT_DOT", "LONG_DASH",  "CIRCLE",
                                          "DOUBLE_SLIM", "SLIM_THICK",   "THICK_SLIM", "SLIM_THICK_SLIM"};
    return meaning_of(code, names, 1);
}

constexpr std::string_view line_width(std::uint32_t code) {
    constexpr std::string_view widths[] = {"0.1 mm", "0.12 mm", "0.15 mm", "0.2 mm", "0.25 mm", "0.3 mm",
                                           "0.4 mm", "0.5 mm",  "0.6 mm",  "0.7 mm", "1.0 mm",  "1.5 mm",
                                           "2.0 mm", "3.0 mm",  "4.0 mm",  "5.0 mm"};
    return meaning_of(code, widths, 1);
}

/// The kind of line that the model has for a code; solid when it has none.
template <class Kind>
Kind line_kind(std::uint32_t code) {
    return find_spelling<Kind>(line_name(code)).value_or(Kind::Solid);
}

constexpr GradientType gradient_type(std::uint32_t code) {
    using enum GradientType;
    constexpr GradientType types[] = {Linear, Linear, Radial, Conical, Square};
    return meaning_of(code, types);
}

/// The hatching of a solid fill, or none.
constexpr std::optional<PatternType> pattern_type(std::uint32_t code) {
    if (code > std::to_underlying(PatternType::CrossDiagonal)) return {};
    return static_cast<PatternType>(code);
}

/// How a picture is shown, as packages spell it.
constexpr std::string_view effect_name(std::uint32_t code) {
    constexpr std::string_view names[] = {"REAL_PIC", "GRAY_SCALE", "BLACK_WHITE"};
    return meaning_of(code, names);
}

/// The highest byte is no part of a colour.
constexpr Color color_of(std::uint32_t word) { return {bits(word, 0, 23)}; }

/// For fills and lines, which may have none: then the highest byte is full, whatever the others are.
constexpr Color color_or_none(std::uint32_t word) { return bits(word, 24, 31) == 0xFF ? no_color : color_of(word); }

}  // namespace quirebox::hwp5
