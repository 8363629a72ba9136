// The one walk over a document, which finds what its Markdown is to say.
#pragma once

#include <map>

#include "core/document.h"
#include "markdown/writer/blocks.h"
#include "markdown/writer/mode.h"

namespace quirebox::md {

/// Refers to the document and to what its styles are looked up in.
struct Gathered {
    Blocks body;
    std::vector<Blocks> notes;                              ///< from number 1
    std::map<std::string_view, std::string_view> pictures;  ///< their bytes by their keys
    std::optional<CharShapeIndex> most_used_shape;
};

/// Throws MdError when the remarks alone are too large to be read back, and for megabytes of equations.
Gathered gather_blocks(const Document& document, const StyleLookup& styles, const ModeRules& rules);

}  // namespace quirebox::md
