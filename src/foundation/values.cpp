/*
 * Rounds lengths, prints colours and turns rejected values into a FoundationError, whose kind
 * selects the message that its values fill in order.
 */
#include "foundation/values.h"

#include <cmath>
#include <limits>

#include "foundation/text.h"

namespace quirebox {

namespace {

constexpr std::string_view messages[] = {
    "invalid HwpUnit value {}: must be in [{}, {}]",
    "invalid color {}: value {}",
    "index out of bounds: {}[{}] but max is {}",
    "{} must not be empty",
    "invalid field '{}': {}",
    "cannot parse '{}' as {}; valid values: {}",
};
// Kinds are positions in the array, so both must keep the same order; this compares only the
// counts.
static_assert(std::size(messages) == FoundationError::ParseError + 1);

}  // namespace

// The base is initialised first, so the message is filled before the values are moved away.
FoundationError::FoundationError(Kind kind, std::vector<std::string> values)
    : Failure(fill_message(messages[kind], values)), kind(kind), values(std::move(values)) {}

HwpUnit HwpUnit::rounded(double units) {
    using Limits = std::numeric_limits<std::int64_t>;
    const double whole = std::round(units);
    if (std::isnan(whole)) return {};
    // 2^63 is one more than the largest 64-bit number, and casting it would be undefined. The
    // limit returned instead is out of range for HwpUnit, whose constructor throws.
    if (whole >= 0x1p63) return Limits::max();
    if (whole < -0x1p63) return Limits::min();
    return static_cast<std::int64_t>(whole);
}

void HwpUnit::fail(std::int64_t number) {
    throw FoundationError(FoundationError::InvalidHwpUnit,
                          {std::to_string(number), std::to_string(min), std::to_string(max)});
}

std::string Color::fmt_hex() const {
    std::string text = "#";
    // The top byte is left out, so no_color prints as #FFFFFF.
    for (const std::uint8_t part : {red(), green(), blue()})
        text += {"0123456789ABCDEF"[part >> 4], "0123456789ABCDEF"[part & 15]};
    return text;
}

std::string Color::lower_hex() const { return lower_case(fmt_hex()); }

}  // namespace quirebox
