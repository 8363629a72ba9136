// A section part as a section of the document.
#pragma once

#include "hwpx/reader/context.h"
#include "hwpx/schema/header.h"

namespace quirebox {

struct DecodedSection {
    Section section;
    std::size_t master_page_count = 0;  ///< how many of the package's master pages are its own
};

/// `first_numbers` are those of the whole document, for its first section.
DecodedSection decode_hx_section(const XmlNode& root, const std::optional<HxBeginNum>& first_numbers,
                                 DecodeContext& context);

MasterPage decode_master_page(const XmlNode& root, DecodeContext& context);

}  // namespace quirebox
