// Whether a document keeps the rules that everything which writes or renders it relies on.
#pragma once

#include "ops/operation.h"

namespace quirebox::ops {

Json validate(Bytes data);

}  // namespace quirebox::ops
