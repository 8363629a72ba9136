// Numbers that the text does not hold: those of lists, notes and pages.
#pragma once

#include <optional>
#include <string>

#include "pdf/layout/context.h"

namespace quirebox::pdf {

/// In digits, where the format has no sign for it.
std::string number_text(std::uint32_t number, NumberFormatType format);

/// The number or bullet before a paragraph.
struct Head {
    std::string text;
    const ParaHead& look;
};

/// Counts the paragraph in its list. None for one without a head.
std::optional<Head> next_head(const HwpxParaShape& shape, Context& context);

}  // namespace quirebox::pdf
