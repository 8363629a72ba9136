// Whether two packages hold the same document: how an edit proves that it changed nothing else.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "hwpx/reader/decode.h"

namespace quirebox {

struct PackageDifference {
    std::string_view part;  ///< "document", "style_store" or "image_store"
    std::string path;       ///< in the part's JSON tree
};

/// The first difference, if there is any. Saved lines may differ. Both packages must be decoded with their images.
std::optional<PackageDifference> compare_document_projections(const HwpxDecoded& left, const HwpxDecoded& right);

/// The same for a package and what it reads as once it was written anew. What no written package can do without, such
/// as the default numbering, makes no difference where the original lacks it; `rewritten` loses these additions.
std::optional<PackageDifference> compare_with_rewrite(const HwpxDecoded& original, HwpxDecoded& rewritten);

}  // namespace quirebox
