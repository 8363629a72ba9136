// header.xml as the style store of the document.
#pragma once

#include "core/style_store.h"
#include "hwpx/schema/header.h"

namespace quirebox {

/// Takes whatever stands there: what is not understood gets its usual value.
HwpxStyleStore decode_header_xml(HxHead head);

}  // namespace quirebox
