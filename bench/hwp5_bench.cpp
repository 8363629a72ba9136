// Reading a HWP 5.0 file, against reading the package that it converts to; and whether long documents take longer for
// each page than short ones. With QUIREBOX_SAMPLES also the documents in that folder.
#include <random>

#include "../tests/hwp5_files.h"
#include "../tests/samples.h"
#include "convert/hwp5_to_hwpx.h"
#include "hwp5/decode.h"
#include "hwpx/reader/decode.h"
#include "measure.h"

using namespace quirebox;
using namespace quirebox::hwp5;

namespace {

/// On each page ten paragraphs of three lines and a table of twenty cells.
std::string make_file(std::size_t pages) {
    std::mt19937 random;
    const auto words = [&](std::size_t size) {
        std::u16string text;
        while (text.size() < size)
            text += random() % 4 == 0 ? u' ' : static_cast<char16_t>(u'가' + random() % 200 * 28);
        return text;
    };
    std::string section;
    for (std::size_t page = 0; page < pages; ++page) {
        for (int i = 0; i < 10; ++i) section += paragraph(words(100), lines_from({0, 40, 80})).stream();
        Records cells;
        for (std::uint16_t row = 0; row < 5; ++row)
            for (std::uint16_t col = 0; col < 4; ++col)
                cells = std::move(cells) + cell({.col = col, .row = row}, paragraph(words(10), lines_from({0})));
        section += paragraph(anchor, table(cells)).stream();
    }
    return hwp5_file({}, {}, {{"FileHeader", file_header(1)}, {"BodyText/Section0", deflated(section)}});
}

void compare(const std::string& name, const std::string& file) {
    const std::string package = convert_hwp5_to_hwpx(file, true).bytes;
    const auto [binary, xml] =
        measure([&] { return decode_hwp5_document(file); }, [&] { return decode_hwpx(package, {.images = true}); });
    report(name.c_str(), binary, "its package", xml, 1);
}

}  // namespace

int main() {
    constexpr std::size_t pages = 1000;
    compare("1000 pages to model", make_file(pages));
    for (const Sample& sample : samples(".hwp"))
        if (sample.bytes.starts_with(CompoundFile::signature)) compare(sample.name, sample.bytes);

    // As many pages each time, in documents of 10, 100 and 1000.
    const auto decode_all = [](std::size_t size) {
        return [file = make_file(size), count = pages / size] {
            std::vector<Hwp5Decoded> documents;
            for (std::size_t i = 0; i < count; ++i) documents.push_back(decode_hwp5_document(file));
            return documents;
        };
    };
    const auto times = measure(decode_all(10), decode_all(100), decode_all(1000));
    std::printf("a page of 10, 100 and 1000: %.3f, %.3f and %.3f ms\n", times[0], times[1], times[2]);
    const auto [fastest, slowest] = std::ranges::minmax(times);
    report("the slowest of them", slowest, "the fastest", fastest, 1.2);
}
