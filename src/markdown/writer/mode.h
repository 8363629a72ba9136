// The three kinds of Markdown that a document can become, and what each does.
#pragma once

#include "foundation/describe.h"

namespace quirebox {

ENUMERATION_AS(MarkdownMode, (Styled, Lossy, Lossless), (styled, lossy, lossless));

namespace md {

enum class FrontMatterKind : std::uint8_t { None, WithStyle, AllMetadata };

struct ModeRules {
    FrontMatterKind front_matter;
    bool uses_html;       ///< for underlines, super- and subscripts, and tables that are no plain grid
    bool gives_pictures;  ///< and names them by their keys, not by their paths in the package
    bool writes_remarks;  ///< and with them headers, footers and master pages
};

constexpr ModeRules rules_of(MarkdownMode mode) {
    constexpr ModeRules rules[] = {
        {FrontMatterKind::WithStyle, true, true, false},
        {FrontMatterKind::None, false, false, false},
        {FrontMatterKind::AllMetadata, true, false, true},
    };
    return rules[static_cast<std::size_t>(mode)];
}

}  // namespace md
}  // namespace quirebox
