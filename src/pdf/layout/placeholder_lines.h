// Lines that other programs save without having laid them out.
#pragma once

#include "core/document.h"
#include "core/style_store.h"

namespace quirebox::pdf {

/// Puts the lines of cells where their text can be read, if they are mere placeholders.
void mend_placeholder_lines(Document& document, const HwpxStyleStore& store);

}  // namespace quirebox::pdf
