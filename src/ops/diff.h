// What changed between two versions of a document.
#pragma once

#include "ops/operation.h"

namespace quirebox::ops {

Json diff(Bytes base, Bytes revised);

}  // namespace quirebox::ops
