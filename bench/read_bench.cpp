// Reading a package with one large section, against inflating and parsing that section to a tree; and whether long
// documents take longer for each page than short ones.
#include "document.h"
#include "hwpx/reader/decode.h"
#include "hwpx/reader/package.h"
#include "measure.h"

using namespace quirebox;

int main() {
    const std::string package = make_package(make_document(1000));
    const std::string shorter = make_package(make_document(100)), shortest = make_package(make_document(10));

    const auto parse = [&] { return HwpxPackage(package).read_xml("Contents/section0.xml"); };
    const auto decode = [](const std::string& package) { return [&package] { return decode_hwpx(package); }; };
    const auto part = static_cast<double>(parse().source().size());
    const auto [tree, thousand, hundred, ten] = measure(parse, decode(package), decode(shorter), decode(shortest));

    std::printf("a package with a section of %.0f MB\n", part / 1e6);
    report("package to model", thousand, "section to tree", tree, 3);
    std::printf("memory: at most %.1f times the section\n", static_cast<double>(peak_memory(decode(package))) / part);
    const auto [fast, slow] = std::minmax({ten / 10, hundred / 100, thousand / 1000});
    std::printf("a page of 10, 100 and 1000: %.3f, %.3f, %.3f ms\n", ten * 1e2, hundred * 1e1, thousand);
    report("the slowest of these pages", slow, "the fastest", fast, 1.2);
}
