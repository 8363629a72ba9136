// Sections of the document as parts of a package.
#pragma once

#include <string>

#include "hwpx/writer/context.h"

namespace quirebox {

/// The part's text. Its master pages are added to the context.
std::string encode_section_xml(const Section& section, std::size_t index, EncodeContext& context);

}  // namespace quirebox
