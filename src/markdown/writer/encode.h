// A document as Markdown.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "core/document.h"
#include "core/style_lookup.h"
#include "markdown/writer/mode.h"

namespace quirebox {

struct MdEncoded {
    std::string text;
    std::map<std::string, std::string> images;  ///< by the keys that the text names
    std::vector<std::uint64_t> flattened;       ///< for each table that lost its spans, the number of its merged cells
};

/// Throws MdError for megabytes of equations, and when the comments of the lossless mode are too large to be read back.
MdEncoded md_encode(const Document& document, const StyleLookup& styles, MarkdownMode mode);

}  // namespace quirebox
