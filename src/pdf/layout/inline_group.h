// Groups with pictures or a caption that stand in a line.
//
// Groups of the model hold neither. The pictures of a file stand in runs of their own before what is left of their
// group, and the caption in a box behind it, each with its offset. They are put together again here.
#pragma once

#include <span>

#include "pdf/layout/line.h"

namespace quirebox::pdf {

struct LeadingRuns {
    std::span<const Run> runs;  ///< at least one
    bool is_group = false;
};

/// The first runs if they were one such group, else as many as begin none.
LeadingRuns find_inline_group(std::span<const Run> runs);

void add_inline_group(std::span<const Run> runs, Line& line, Context& context);

}  // namespace quirebox::pdf
