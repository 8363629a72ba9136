// Applies a stamp map to a package, all or nothing, and proves that the result holds that change and no other.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/field_list.h"
#include "hwpx/edit/stamp/apply.h"
#include "hwpx/writer/encode.h"

namespace quirebox {

struct StampedPackage {
    HwpxEncoded output;
    HwpxDecodeWarnings read_warnings;
    StampOutcome<StampedText> text;
    StampOutcome<StampedCell> cells;
    std::string reference;  ///< the package without the stamps in cells; empty after a legacy map
};

// Both throw EditError and HwpxError.

/// The output is not to be trusted before it has been verified.
StampedPackage stamp_package(std::string_view package, const StampRequest& map);

/// Returns the click-here fields of the output, each stamped name among them once and fillable.
std::vector<FieldRecord> verify_stamp_output(const StampedPackage& stamped);

}  // namespace quirebox
