// Takes the edited texts of an exported section back into its package.
#pragma once

#include <string_view>

#include "core/exchange.h"
#include "hwpx/edit/in_place/part_edit.h"

namespace quirebox {

/// Throws HwpxError when `edited` was not exported from this package, or differs from it in more than texts that can
/// be changed where they stand. Saved lines stay.
EditedPackage apply_preserving_patch(std::string_view package, ExportedSection edited);

}  // namespace quirebox
