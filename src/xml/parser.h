// Builds the tree of one part.
#pragma once

#include <string>
#include <string_view>

#include "xml/tree.h"

namespace quirebox {

/// Elements and texts: the 4 bytes of <a/> become a node of 80.
inline constexpr std::uint32_t max_part_nodes = 4'000'000;

struct XmlTree {
    const XmlNode* root;
    std::uint32_t node_count;
};

/// The tree looks into `source` and lives in `arena`.
XmlTree parse_xml(const std::string& source, Arena& arena, std::string_view root_type);

}  // namespace quirebox
