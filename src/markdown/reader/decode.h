// Markdown as a document in the styles of a template.
#pragma once

#include <string>
#include <string_view>

#include "blueprint/template.h"
#include "core/document.h"
#include "core/style_registry.h"

namespace quirebox {

struct MdDecoded {
    Document document;  ///< its shapes are those of the registry, and its pictures not yet read (markdown/assets.h)
    StyleRegistry registry;
};

/// A link whose address is not admitted is text. Throws MdError.
MdDecoded md_decode(std::string_view text, const Template& styles, bool (*admits_link)(const std::string& address));

}  // namespace quirebox
