// From a document with saved lines to its pages as a PDF.
#pragma once

#include <filesystem>
#include <functional>
#include <vector>

#include "ops/operation.h"

namespace quirebox::ops {

/// Checks the options and reads what it needs of the environment. The work itself is given back: it touches the
/// environment no more, and is to be called once, on this thread, while `data` is still there.
std::function<Output()> to_pdf(Bytes data, const std::vector<std::filesystem::path>& font_dirs,
                               std::string_view discovery, bool degraded, bool partial_cache_reject);

}  // namespace quirebox::ops
