// A HWPX package or a HWP 5.0 file as a PDF.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "convert/warning.h"
#include "pdf/renderer.h"

namespace quirebox {

struct ConvertedToPdf {
    std::string bytes;
    std::uint64_t pages = 0;
    std::vector<PipelineWarning> warnings;  ///< of the conversion, the reader and the renderer
};

/// Tells the format by the content. The renderer has the options. Throws PipelineError.
ConvertedToPdf convert_to_pdf(std::string_view bytes, pdf::Renderer&& renderer);

}  // namespace quirebox
