// Pictures and drawings, each in its box.
#pragma once

#include <optional>

#include "pdf/layout/context.h"

namespace quirebox::pdf {

/// Its corner is at the origin.
struct Drawing {
    Block block;
    double width = 0;
};

/// None, after a report, for a picture without a size.
std::optional<Drawing> draw_picture(const Image& image, Context& context);

/// None for a control that is no drawing. Fails for those that only typesetting could draw.
std::optional<Drawing> draw_control(const Control& control, Context& context, bool is_in_line = false);

}  // namespace quirebox::pdf
