// The click-here fields of a document.
#pragma once

#include "ops/operation.h"

namespace quirebox::ops {

Json fields(Bytes data);

}  // namespace quirebox::ops
