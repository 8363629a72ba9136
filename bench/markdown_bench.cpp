// Markdown both ways, against what each cannot do without: decoding the package, and writing it.
#include "document.h"
#include "hwpx/reader/decode.h"
#include "measure.h"
#include "ops/convert_md.h"
#include "ops/to_md.h"

using namespace quirebox;

// Times Markdown in both directions: first the three modes of to_md against decoding the same
// package, then convert_md against writing the package that it produced. The styled output of the
// first half is the input of the second.
int main() {
    const Document document = make_document(1000);
    HwpxStyleStore styles = *preset_style_store("default");
    // write_text draws character shapes 0 to 6, so many runs use these two and the styled mode has
    // emphasis to write.
    styles.char_shapes[1].bold = styles.char_shapes[2].italic = true;
    const std::string package = encode_hwpx_package(document, styles, {}, {.saved_lines = true}).bytes;
    const auto to_md = [&](std::string_view mode) { return ops::to_md(ops::Bytes(package), mode).text; };
    const auto [decode, styled, lossy, lossless] =
        measure([&] { return decode_hwpx(package).document.sections.size(); }, [&] { return to_md("styled"); },
                [&] { return to_md("lossy"); }, [&] { return to_md("lossless"); });
    report("to_md, styled", styled, "the decode", decode, 1.5);
    report("to_md, lossy", lossy, "the decode", decode, 1.5);
    report("to_md, lossless", lossless, "the decode", decode, 1.5);

    const std::string markdown = to_md("styled");
    const auto convert = [](std::string_view text) { return ops::convert_md(text, "default", {}).file; };
    const HwpxDecoded made = decode_hwpx(convert(markdown));
    const auto [write, converted, one_line] =
        measure([&] { return encode_hwpx_package(made.document, made.style_store, {}); },
                [&] { return convert(markdown); }, [&] { return convert("# One line"); });
    report("convert_md", converted, "writing the package", write, 2.5);
    // A fixed yardstick of 0.001 seconds makes the ratio the time in milliseconds.
    report("convert_md of one line", one_line, "a millisecond", 0.001, 1);
}
