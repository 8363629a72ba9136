// The way from the shapes of a style template to those of the written package.
#pragma once

#include "core/document.h"
#include "hwpx/writer/style_store_builder.h"

namespace quirebox {

/// Makes a document whose paragraphs and runs refer to shapes of a registry refer to the same shapes in the store that
/// was built from it. Throws HwpxError for a shape that the registry does not have.
void remap_document_style_ids(Document& document, const BuiltStyleStore& styles);

}  // namespace quirebox
