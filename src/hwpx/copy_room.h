// The budget for what a package holds once and its document many times: a chart part that many objects show, the name
// of a picture, the address of a link over many runs; and for objects, of which ten bytes make five hundred. Without
// it, a kilobyte could fill the memory.
#pragma once

#include <cstddef>

#include "hwpx/error.h"

namespace quirebox {

/// One for each package.
struct CopyRoom {
    std::size_t bytes = 256 * 1024 * 1024;
    std::size_t objects = 0;

    /// Before the copies are made. Throws HwpxError when there is no room for them.
    void spend(std::size_t size) {
        if (size > bytes) throw invalid_structure("charts, pictures, links and columns repeat too much data");
        bytes -= size;
    }
    /// The same for tables, their cells, pictures and controls.
    void count_objects(std::size_t count) {
        if ((objects += count) > 2'000'000) throw invalid_structure("object count exceeds limit of 2000000");
    }
};

}  // namespace quirebox
