// Lengths, colours and percentages as templates write them. White space around them does not count.
#pragma once

#include <string_view>

#include "foundation/values.h"

namespace quirebox {

// All throw BlueprintError.

/// "16pt", "20mm", "1.5in", or a whole number of HwpUnit.
HwpUnit parse_dimension(std::string_view text);

/// "#RRGGBB"
Color parse_color(std::string_view text);

/// "160%" is 160.
double parse_percentage(std::string_view text);

}  // namespace quirebox
