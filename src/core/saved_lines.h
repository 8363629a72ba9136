// Finds the lines that the word processor saved with a document.
#pragma once

#include <optional>

#include "core/paragraph_path.h"
#include "core/section.h"

namespace quirebox {

/// The path of the first paragraph with saved lines, or that of the section alone when it is in a master page.
/// `index` is the section's.
std::optional<ParagraphPath> find_saved_lines(const Section& section, std::size_t index);

}  // namespace quirebox
