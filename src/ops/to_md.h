// A package as Markdown.
#pragma once

#include <string_view>

#include "ops/operation.h"

namespace quirebox::ops {

TextOutput to_md(Bytes data, std::string_view mode);

}  // namespace quirebox::ops
