// Builds the tree of one part.
#pragma once

#include <string>
#include <string_view>

#include "xml/tree.h"

namespace quirebox {

struct XmlTree {
    const XmlNode* root;
    std::uint32_t node_count;
};

/// The tree looks into `source` and lives in `arena`.
XmlTree parse_xml(const std::string& source, Arena& arena, std::string_view root_type);

}  // namespace quirebox
