// What cross-references refer to.
#pragma once

#include "core/document.h"

namespace quirebox {

/// Gives objects that a cross-reference names the id that they have in their file. Others go without: an id says
/// nothing more, and a new file gives them new ones.
void name_reference_targets(Document& document);

}  // namespace quirebox
