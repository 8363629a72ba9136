// Puts values into click-here fields, and keeps every byte that it need not change.
#pragma once

#include <map>
#include <string>

#include "ops/operation.h"

namespace quirebox::ops {

/// The report: {"filled", "warnings"}
Output fill(Bytes data, const std::map<std::string, std::string>& values);

}  // namespace quirebox::ops
