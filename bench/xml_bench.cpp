// What a large section part costs: its tree against inflating the part, its wire structures against the tree.
#include "document.h"
#include "hwpx/schema/section.h"
#include "measure.h"
#include "xml/tree.h"
#include "zip/archive.h"

using namespace quirebox;

int main() {
    const std::string package = make_package(make_document(1000));
    const std::string part = Archive(package).read("Contents/section0.xml");
    const std::string packed = deflate(part);
    const XmlDocument tree(part);

    // Each tree takes over the text that was inflated for it.
    const auto parse = [&] { return XmlDocument(inflate(packed, part.size())); };
    const auto read = [&] { return read_element<HxSection>(tree.root()); };
    const auto [inflated, parsed, structured] = measure([&] { return inflate(packed, part.size()); }, parse, read);

    std::printf("a section of %.0f MB\n", static_cast<double>(part.size()) / 1e6);
    const auto times_part = [&](std::size_t memory) { return static_cast<double>(memory) / part.size(); };
    report("text to tree", parsed - inflated, "inflating the text", inflated, 2.5);
    report("tree to structures", structured, "text to tree", parsed - inflated, 2);
    std::printf("memory: tree %.1f times the section, structures %.1f times\n", times_part(peak_memory(parse)),
                times_part(peak_memory(read)));
}
