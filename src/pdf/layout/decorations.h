// What a character shape draws beside the glyphs. The baseline is at y = 0.
#pragma once

#include "pdf/layout/context.h"

namespace quirebox::pdf {

/// Shade, border, underline and strikeout.
void decorate(const HwpxCharShape& shape, double from, double to, Context& context, Marks& marks);

/// With its outline, shadow or relief.
void draw_text(Text&& text, const HwpxCharShape& shape, Marks& marks);

/// The mark of emphasis for the character whose middle is at `x`.
void draw_emphasis(const HwpxCharShape& shape, double x, Marks& marks);

/// The line that fills a tab.
void draw_leader(const HwpxCharShape& shape, std::uint8_t kind, double from, double to, Marks& marks);

}  // namespace quirebox::pdf
