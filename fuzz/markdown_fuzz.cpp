// Markdown, with its front matter, HTML and remarks.
#include "foundation/text.h"
#include "harness.h"
#include "ops/convert_md.h"
#include "ops/to_md.h"

void quirebox::fuzz::try_input(std::string_view input) {
    if (!is_utf8(input)) return;  // Python hands over nothing else
    ops::Output written;
    if (!accepts([&] { written = ops::convert_md(input, "default", {}); })) return;
    require(is_utf8(json_text(written.report)), "Python can take the report");
    accepts(
        [&] { require(is_utf8(ops::to_md(ops::Bytes(written.file), "lossless").text), "Python can take the text"); });
}
