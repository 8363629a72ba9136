// Which field of header.xml is which field of the style store. Each pair stands here once; the reader copies it one way
// and the writer the other way.
#pragma once

#include "core/style_store.h"
#include "hwpx/schema/header.h"

namespace quirebox {

enum class CopyTo : bool { store, header };

/// Copies all but the fonts, which header.xml has in groups. Paragraph and tab definitions have their content directly
/// and not in a switch. What one side lacks keeps its initial value on the other, which must be new.
void copy_styles(CopyTo side, HxRefList& header, HwpxStyleStore& store);

}  // namespace quirebox
