// Reading a package with one large section, against inflating and parsing that section to a tree; and whether long
// documents take longer for each page than short ones.
#include "document.h"
#include "hwpx/reader/decode.h"
#include "hwpx/reader/package.h"
#include "measure.h"

using namespace quirebox;

int main() {
    constexpr std::size_t pages = 1000;
    const std::string package = make_package(make_document(pages));
    const auto parse = [&] { return HwpxPackage(package).read_xml("Contents/section0.xml"); };
    const auto decode = [&] { return decode_hwpx(package); };
    const auto part = static_cast<double>(parse().source().size());
    const auto [tree, model] = measure(parse, decode);
    std::printf("a package with a section of %.0f MB\n", part / 1e6);
    report("package to model", model, "section to tree", tree, 3);
    std::printf("memory: at most %.1f times the section\n", static_cast<double>(peak_memory(decode)) / part);

    // As many pages each time, in documents of 10, 100 and 1000.
    const auto decode_all = [](std::size_t size) {
        return [package = make_package(make_document(size)), count = pages / size] {
            std::vector<HwpxDecoded> documents;
            for (std::size_t i = 0; i < count; ++i) documents.push_back(decode_hwpx(package));
            return documents;
        };
    };
    const auto times = measure(decode_all(10), decode_all(100), decode_all(1000));
    std::printf("a page of 10, 100 and 1000: %.3f, %.3f and %.3f ms\n", times[0], times[1], times[2]);
    const auto [fastest, slowest] = std::ranges::minmax(times);
    report("the slowest of them", slowest, "the fastest", fastest, 1.2);
}
