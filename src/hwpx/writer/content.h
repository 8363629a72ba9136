// Contents/content.hpf: what the document is about, and the list of its parts.
#pragma once

#include <cstddef>
#include <span>
#include <string>
#include <string_view>

#include "core/document.h"

namespace quirebox {

class XmlWriter;

/// A part besides header, sections and settings.
struct ManifestItem {
    std::string id, entry;
    std::string_view media_type;
    std::string_view embedded = {};  ///< "1" for pictures, "0" for OLE objects, nothing for XML parts
    bool in_reading_order = false;
};

void encode_content_hpf(const Metadata& metadata, std::size_t section_count, std::span<const ManifestItem> items,
                        XmlWriter& out);

/// A picture or an OLE object, as the ending of its name says.
ManifestItem binary_item(std::string id, std::string entry);

}  // namespace quirebox
