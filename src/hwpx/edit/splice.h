// Changes some bytes of a package's parts and keeps all others.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "xml/tree.h"

namespace quirebox {

/// New bytes in place of a span. An empty span inserts them, no bytes remove the span.
struct Splice {
    XmlSpan span;
    std::string bytes = {};
};

/// The part with all splices made. They may come in any order, but must not overlap; what several of them insert at
/// one place stands in the order given.
std::string apply_splices(std::string_view part, std::vector<Splice> splices);

/// The hp:linesegarray of a paragraph itself, not of one that stands in it. Null when it has none.
inline const XmlNode* saved_lines_of(const XmlNode& paragraph) { return paragraph.child("linesegarray"); }

/// The package with new contents for the parts named; without any, the very same bytes. Throws HwpxError.
std::string replace_parts(std::string_view package, const std::map<std::string, std::string>& parts);

}  // namespace quirebox
