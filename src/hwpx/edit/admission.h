// The check of the input that comes first in an edit which must prove that it loses nothing.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "hwpx/edit/error.h"
#include "hwpx/edit/package_difference.h"

namespace quirebox {

/// They check the same, but each refuses in words of its own.
enum class CheckedEdit : std::uint8_t { Paragraphs, Cells, Stamps };

/// Both with their images and sources.
struct AdmittedPackage {
    HwpxDecoded input;
    HwpxDecoded rewritten;  ///< the input, written anew without a change and without saved lines
};

/// Throws EditError unless writing the package anew keeps its document, styles and pictures and all of its entries,
/// and HwpxError when it cannot be read.
AdmittedPackage check_round_trip_safe(std::string_view package, CheckedEdit edit);

/// The refusal of a package that reads otherwise once it was written anew.
EditError round_trip_refusal(const PackageDifference& difference, CheckedEdit edit);

/// A package that is good for being read again and compared: not deflated, without saved lines. Throws EditError.
std::string validate_and_encode(const HwpxDecoded& decoded, CheckedEdit edit);

}  // namespace quirebox
