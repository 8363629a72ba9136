/*
 * Turns the text of a template value into a length, a colour or a percentage. Each parser trims
 * its text first and quotes the trimmed text in the error. For lengths, length_of answers each
 * failure with an empty result, and parse_dimension alone turns that into the error.
 */
#include "blueprint/values.h"

#include <cmath>

#include "blueprint/error.h"
#include "foundation/text.h"

namespace quirebox {
namespace {

template <class Number>
std::optional<Number> signed_number(std::string_view text) {
    text = trimmed(text);
    return text.starts_with("+-") ? std::nullopt : read_number<Number>(text);
}

std::optional<HwpUnit> length_of(std::string_view text) try {
    static constexpr std::pair<std::string_view, HwpUnit (*)(double)> units[] = {
        {"pt", HwpUnit::from_pt}, {"mm", HwpUnit::from_mm}, {"in", HwpUnit::from_inch}};
    for (const auto& [unit, convert] : units) {
        // Lower case serves the comparison only, so "16PT" is read like "16pt".
        if (!lower_case(text).ends_with(unit)) continue;
        const auto number = signed_number<double>(text.substr(0, text.size() - unit.size()));
        // A double can be infinite or not a number, which no length can be.
        if (!number || !std::isfinite(*number)) return {};
        return convert(*number);
    }
    if (const auto number = signed_number<std::int32_t>(text)) return HwpUnit(*number);
    return {};
} catch (const FoundationError&) {
    return {};  // out of range
}

}  // namespace

HwpUnit parse_dimension(std::string_view text) {
    text = trimmed(text);
    if (const auto length = length_of(text)) return *length;
    throw BlueprintError(BlueprintError::InvalidDimension, {std::string(text)});
}

Color parse_color(std::string_view text) {
    text = trimmed(text);
    std::uint32_t digits = 0;
    // The size is tested first, so the indexing is valid. Parsing stops at the first character
    // that is no hex digit, so "#12G456" fails to reach the end.
    if (text.size() != 7 || text[0] != '#' || std::from_chars(&text[1], text.end(), digits, 16).ptr != text.end())
        throw BlueprintError(BlueprintError::InvalidColor, {std::string(text)});
    // "#FF8000" gives 255, 128 and 0.
    return Color::from_rgb(digits >> 16, digits >> 8 & 0xFF, digits & 0xFF);
}

double parse_percentage(std::string_view text) {
    text = trimmed(text);
    // The sign is required: "160" is refused.
    const auto number = text.ends_with('%') ? signed_number<double>(text.substr(0, text.size() - 1)) : std::nullopt;
    if (!number || *number < 0) throw BlueprintError(BlueprintError::InvalidPercentage, {std::string(text)});
    return *number;
}

}  // namespace quirebox
