// What a pipeline worked around: the warnings of all its stages, in their order.
#pragma once

#include <variant>

#include "hwp5/warning.h"
#include "hwpx/warning.h"
#include "pdf/faults.h"

namespace quirebox {

/// Each alternative needs a render_warning in src/ops.
using PipelineWarning = std::variant<Hwp5Warning, HwpxWarning, HwpxDecodeWarning, pdf::RenderWarning>;

}  // namespace quirebox
