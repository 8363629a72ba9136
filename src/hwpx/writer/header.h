// The style store as header.xml.
#pragma once

#include <cstdint>
#include <optional>

#include "core/section.h"
#include "core/style_store.h"

namespace quirebox {

class XmlWriter;

/// Completes the styles before they are written. `first_numbers` are those of the first section. Throws HwpxError for a
/// tab stop left of the text.
void encode_header_xml(HwpxStyleStore styles, std::uint32_t section_count, const std::optional<BeginNum>& first_numbers,
                       XmlWriter& out);

}  // namespace quirebox
