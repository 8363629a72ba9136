// A HWP 5.0 file as a HWPX package.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "convert/warning.h"

namespace quirebox {

struct Converted {
    std::string bytes;
    std::vector<PipelineWarning> warnings;  ///< of the reader, the styles and the writer
};

/// With `carry_layout_cache` the package has the lines that the word processor saved. Throws PipelineError.
Converted convert_hwp5_to_hwpx(std::string_view bytes, bool carry_layout_cache);

}  // namespace quirebox
