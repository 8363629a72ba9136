// Builds the tree of one part.
#pragma once

#include <string>
#include <string_view>

#include "xml/tree.h"

namespace quirebox {

/// The root element; the tree looks into `source` and lives in `arena`.
const XmlNode* parse_xml(const std::string& source, Arena& arena, std::string_view root_type);

}  // namespace quirebox
