// The properties of a document as YAML between two lines "---" before its Markdown.
#pragma once

#include <string>
#include <string_view>

#include "core/document.h"

namespace quirebox {

struct FrontMatter {
    Metadata metadata;
    std::string_view body;  ///< the rest of the text, without a byte order mark
};

/// Keys are named like the fields of Metadata; all others go to `extras` as text. Without a closing line "---" or
/// "..." there is no front matter, and all is body. Throws MdError.
FrontMatter read_front_matter(std::string_view text);

/// Ends with the line break of the closing line; empty when nothing is set. Reads back as the same Metadata.
std::string write_front_matter(const Metadata& metadata);

/// What the styled mode tells: title, author, subject, keywords and dates, and `further` keys such as "font".
Metadata styled_metadata(const Metadata& metadata, Properties further);

}  // namespace quirebox
