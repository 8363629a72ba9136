// Markdown as a package.
#pragma once

#include <filesystem>
#include <optional>
#include <string_view>

#include "ops/operation.h"

namespace quirebox::ops {

Output convert_md(std::string_view text, std::string_view preset, const std::optional<std::filesystem::path>& base_dir);

}  // namespace quirebox::ops
