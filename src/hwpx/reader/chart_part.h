// Reads chart parts.
#pragma once

#include <string>

#include "core/control.h"
#include "hwpx/copy_room.h"

namespace quirebox {

/// The chart, without size and place. The room pays for a copy of the part, too. Throws HwpxError.
control::Chart decode_chart_part(const std::string& xml, CopyRoom& room);

}  // namespace quirebox
