// The font that a document is set in, for the most part.
#pragma once

#include <string>

#include "core/document.h"
#include "core/style_store.h"

namespace quirebox {

/// The Hangul face that most characters have. Of several, and without any text, the first of the store's fonts, of
/// which there must be one.
std::string principal_font_face(const Document& document, const HwpxStyleStore& styles);

}  // namespace quirebox
