// How much of everything a document holds.
#pragma once

#include "ops/operation.h"

namespace quirebox::ops {

/// `styles` adds what the document's fonts, character and paragraph shapes are.
Json inspect(Bytes data, bool styles);

}  // namespace quirebox::ops
