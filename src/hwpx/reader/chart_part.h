// Reads chart parts.
#pragma once

#include <cstddef>
#include <string>

#include "core/control.h"

namespace quirebox {

/// The chart, without size and place. `room` is how many bytes charts may still take; a small section could refer to
/// one large part without end. Throws HwpxError.
control::Chart decode_chart_part(const std::string& xml, std::size_t& room);

}  // namespace quirebox
