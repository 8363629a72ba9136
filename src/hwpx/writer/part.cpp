/*
 * Starts, measures and finishes the XML parts of a package. open_part hooks check_part_size into
 * the writer, encode_text counts marks before they are made, and take_part checks the whole part
 * once more, adds it to the package totals in the context and hands out its text.
 */
#include "hwpx/writer/part.h"

#include "hwpx/namespaces.h"
#include "hwpx/reader/package.h"
#include "xml/parser.h"
#include "zip/limits.h"

namespace quirebox {
namespace {

void check_size(std::string_view what, std::uint64_t size, std::uint64_t limit, std::string_view unit) {
    if (size > limit)
        throw invalid_structure("{} would exceed limit of {} {}",
                                {std::string(what), std::to_string(limit), std::string(unit)});
}

}  // namespace

void open_part(std::string_view root, XmlWriter& out) {
    out.check_size = check_part_size;
    out.raw(xml_declaration);
    out.open(root);
    for (const auto& [attribute, uri] : namespace_declarations) out.attribute(attribute, uri);
}

void check_part_size(const XmlWriter& out) {
    check_size("a part", out.output().size(), ZipLimits().entry_bytes, "bytes");
    check_size("a part", out.node_count(), max_part_nodes, "elements and texts");
}

HxText encode_text(std::string_view text, EncodeContext& context) {
    // The sum is stored before it is compared, so the marks of several texts add up until the
    // count is set back.
    check_size("a part", context.unwritten_marks += count_marks(text), max_part_nodes, "elements and texts");
    return marked_text(text);
}

std::string take_part(XmlWriter& out, std::string_view entry, EncodeContext& context) {
    check_part_size(out);
    // Both totals run on from part to part, so one that fits by itself can still be refused here.
    check_size("the package", context.bytes_written += out.output().size(), ZipLimits().total_bytes, "bytes");
    check_size("the package", context.nodes_written += out.node_count(), max_package_nodes, "elements and texts");
    for (const auto& [location, count] : out.dropped())
        context.warnings.push_back(XmlForbiddenCharsRemoved{std::string(entry), location, count});
    return out.take();
}

}  // namespace quirebox
