#include "hwpx/writer/part.h"

#include "hwpx/namespaces.h"

namespace quirebox {

void open_part(std::string_view root, XmlWriter& out) {
    out.raw(xml_declaration);
    out.open(root);
    for (const auto& [attribute, uri] : namespace_declarations) out.attribute(attribute, uri);
}

std::string take_part(XmlWriter& out, std::string_view entry, std::vector<HwpxWarning>& warnings) {
    for (const auto& [location, count] : out.dropped())
        warnings.push_back(XmlForbiddenCharsRemoved{std::string(entry), location, count});
    return out.take();
}

}  // namespace quirebox
