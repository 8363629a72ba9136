// What a large section part costs: its tree against inflating the part, its wire structures against the tree.
#include "document.h"
#include "hwpx/schema/controls.h"
#include "hwpx/schema/section.h"
#include "hwpx/schema/section_properties.h"
#include "hwpx/schema/shapes.h"
#include "hwpx/schema/table.h"
#include "measure.h"
#include "xml/tree.h"
#include "zip/archive.h"

using namespace quirebox;

namespace {

/// Tables and drawings are read when somebody looks at them.
HxSection read_all(const XmlNode& root) {
    auto section = read_element<HxSection>(root);
    const auto look_at = [](const auto& content) {
        if constexpr (requires { *content; }) static_cast<void>(*content);
    };
    for (const HxParagraph& paragraph : section.p)
        for (const HxRun& run : paragraph.run)
            for (const HxRunContent& content : run.content) std::visit(look_at, content);
    return section;
}

}  // namespace

int main() {
    const std::string package = make_package(make_document(1000));
    const std::string part = Archive(package).read("Contents/section0.xml");
    const std::string packed = deflate(part);
    const XmlDocument tree(part);

    // Each tree takes over the text that was inflated for it.
    const auto parse = [&] { return XmlDocument(inflate(packed, part.size())); };
    const auto read = [&] { return read_all(tree.root()); };
    const auto [inflated, parsed, structured] = measure([&] { return inflate(packed, part.size()); }, parse, read);

    std::printf("a section of %.0f MB\n", static_cast<double>(part.size()) / 1e6);
    const auto times_part = [&](std::size_t memory) { return static_cast<double>(memory) / part.size(); };
    report("text to tree", parsed - inflated, "inflating the text", inflated, 2.5);
    report("tree to structures", structured, "text to tree", parsed - inflated, 2);
    std::printf("memory: tree %.1f times the section, structures %.1f times\n", times_part(peak_memory(parse)),
                times_part(peak_memory(read)));
}
