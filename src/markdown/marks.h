// The looks of text that Markdown, or the HTML in it, has signs for.
#pragma once

#include <cstdint>
#include <string_view>

namespace quirebox::md {

enum Mark : std::uint8_t {
    Linked = 1,
    Bold = 2,
    Italic = 4,
    Struck = 8,
    Underlined = 16,
    Superscript = 32,
    Subscript = 64,
    Code = 128,
};

/// Any of them together.
using Marks = unsigned;

}  // namespace quirebox::md
