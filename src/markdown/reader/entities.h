// Characters that HTML and Markdown write by name or by number: "&copy;", "&#169;", "&#xA9;".
#pragma once

#include <string>
#include <string_view>

namespace quirebox::md {

/// What only looks like an entity stays as it is.
std::string decode_entities(std::string_view text);

}  // namespace quirebox::md
