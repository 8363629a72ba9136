// Writing a document with one large section, against deflating the text of that section.
#include "document.h"
#include "hwpx/reader/decode.h"
#include "measure.h"
#include "zip/archive.h"

using namespace quirebox;

// Times encoding a large document against deflating its section alone, which any writer of the
// package has to do.
int main() {
    const std::string package = make_package(make_document(1000));
    const std::string part = Archive(package).read("Contents/section0.xml");
    // Decoding first gives the encoder a model, styles and pictures that all come from one
    // package.
    const HwpxDecoded read = decode_hwpx(package, {.images = true});
    const auto write = [&] {
        return encode_hwpx_package(read.document, read.style_store, read.images, {.saved_lines = true});
    };
    const auto [deflated, written] = measure([&] { return deflate(part); }, write);

    std::printf("a document with a section of %.0f MB\n", static_cast<double>(part.size()) / 1e6);
    report("model to package", written, "deflating the section", deflated, 1.5);
}
