// The budget for what a package holds once and its document many times: a chart part that many objects show, the name
// of a picture, the address of a link over many runs. Without it, a kilobyte could fill the memory.
#pragma once

#include <cstddef>

#include "hwpx/error.h"

namespace quirebox {

/// One for each package.
struct CopyRoom {
    std::size_t bytes = 256 * 1024 * 1024;

    /// Before the copies are made. Throws HwpxError when there is no room for them.
    void spend(std::size_t size) {
        if (size > bytes) throw invalid_structure("charts, pictures, links and columns repeat too much data");
        bytes -= size;
    }
};

}  // namespace quirebox
