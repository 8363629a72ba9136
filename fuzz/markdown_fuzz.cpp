// Markdown, with its front matter, HTML and remarks.
#include "foundation/text.h"
#include "harness.h"
#include "ops/convert_md.h"
#include "ops/to_md.h"

void quirebox::fuzz::try_input(std::string_view input) {
    if (!is_utf8(input)) return;  // Python hands over nothing else
    const std::string package = try_writing([&] { return ops::convert_md(input, "default", {}); });
    accepts([&] { require(is_utf8(ops::to_md(ops::Bytes(package), "lossless").text), "Python can take the text"); });
}
