// The tables of a HWP 5.0 file as a style store.
#pragma once

#include "core/style_store.h"
#include "hwp5/decode.h"

namespace quirebox {

/// Everything keeps the id by which the text knows it. Adds to the warnings of `decoded`.
HwpxStyleStore carry_styles(Hwp5Decoded& decoded);

}  // namespace quirebox
