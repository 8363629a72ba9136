// The rules that a document must keep before anything writes or renders it.
#pragma once

#include "core/document.h"

namespace quirebox {

/// Throws CoreError for the first broken rule. Looks at the runs of body paragraphs only.
void validate_document(const Document& document);

}  // namespace quirebox
