#include "hwpx/namespaces.h"

namespace quirebox {

std::vector<XmlPrefix> prefixes_at(const XmlNode& place) {
    std::vector<XmlPrefix> prefixes;
    for (const auto& [attribute, uri] : namespace_declarations) {
        const std::string usual(local_name(attribute));
        if (const auto written = place.prefix_of(uri)) prefixes.push_back({usual, std::string(*written)});
        // Bound to another address, the prefix is that of a later edition of the format.
        else if (!place.namespace_of(usual)) prefixes.push_back({usual, usual, std::string(uri)});
    }
    return prefixes;
}

}  // namespace quirebox
