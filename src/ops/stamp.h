// Turns the blanks of a form into click-here fields, in two steps: a plan, and the map that a caller makes of it.
#pragma once

#include "ops/operation.h"

namespace quirebox::ops {

/// The JSON text of data that a caller gave as objects.
struct JsonText : std::string {};

/// The spans in its manifest are pairs, where the tree can only have arrays.
struct StampOutput : Output {};

Json stamp_plan(Bytes data);
StampOutput stamp(Bytes data, const JsonText& request, bool manifest);

}  // namespace quirebox::ops
