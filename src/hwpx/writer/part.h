// What the XML parts of a written package have in common.
#pragma once

#include <string>
#include <string_view>

#include "hwpx/writer/context.h"
#include "xml/writer.h"

namespace quirebox {

/// Begins a part: the declaration and the root element with all namespaces. From then on its size is checked.
void open_part(std::string_view root, XmlWriter& out);

/// Throws HwpxError when a part has grown beyond what is read of one.
void check_part_size(const XmlWriter& out);

/// As marked_text. A mark is forty times its character, so more than a part can hold are refused before they are made.
HxText encode_text(std::string_view text, EncodeContext& context);

/// The finished part. Warns of characters that XML cannot hold. Throws HwpxError when it, or all parts so far, are more
/// than is read.
std::string take_part(XmlWriter& out, std::string_view entry, EncodeContext& context);

}  // namespace quirebox
