// What the XML parts of a written package have in common.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "hwpx/warning.h"
#include "xml/writer.h"

namespace quirebox {

/// Begins a part: the declaration and the root element with all namespaces.
void open_part(std::string_view root, XmlWriter& out);

/// The finished part. Warns of characters that XML cannot hold.
std::string take_part(XmlWriter& out, std::string_view entry, std::vector<HwpxWarning>& warnings);

}  // namespace quirebox
