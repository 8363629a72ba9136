// What the text of a form shows where something is to be filled in: "□", "(   )", "년   월   일", " @ ", "(인)".
#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include "foundation/describe.h"

namespace quirebox {

ENUMERATION_AS(MarkerPattern, (Checkbox, ParenBlank, DateBlank, EmailAt, SealSign),
               (checkbox, paren_blank, date_blank, email_at, seal_sign));

struct MarkerMatch {
    MarkerPattern pattern;
    std::size_t start, end;  ///< in bytes
};

/// Visits them in their order; they never overlap.
void detect_markers(std::string_view text, const std::function<void(const MarkerMatch&)>& visit);

/// Whether a text tells how to fill the form in, or gives an example, rather than being part of it.
bool is_instruction_text(std::string_view text);

}  // namespace quirebox
