// Questions about a large document, against reading it alone: what an answer does not need is not built.
#include "document.h"
#include "hwpx/reader/decode.h"
#include "measure.h"
#include "ops/fields.h"
#include "ops/outline.h"
#include "ops/read.h"

using namespace quirebox;

int main() {
    const std::string package = make_package(make_document(1000));
    const ops::Bytes data(package);
    const auto count_sections = [&] { return decode_hwpx(package).document.sections.size(); };
    const auto [decode, paragraphs, fields, outline] = measure(
        count_sections, [&] { return ops::read(data, 0, "5000..5010", {}, {}); }, [&] { return ops::fields(data); },
        [&] { return ops::outline(data); });
    report("read", paragraphs, "the decode", decode, 1.2);
    report("fields", fields, "the decode", decode, 1.2);
    report("outline", outline, "the decode", decode, 1.2);
}
