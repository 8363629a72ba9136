// The HTML in Markdown. Tags that Markdown has a likeness for are understood; of the others the text is kept.
#pragma once

#include <string_view>

#include "markdown/reader/builder.h"

namespace quirebox::md {

/// Elements may stay open for what follows. Throws MdError.
void read_html(std::string_view html, Builder& builder);

}  // namespace quirebox::md
