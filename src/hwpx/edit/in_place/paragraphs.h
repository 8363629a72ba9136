// Inserts and deletes paragraphs in the body of a section. Both edits prove that the result is the document they meant.
// All paragraphs of that body get their indexes as ids, and those that move lose their saved lines.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "hwpx/edit/in_place/part_edit.h"

namespace quirebox {

/// A paragraph for each text, in the looks of the anchor and next to it. Throws EditError and HwpxError.
EditedPackage insert_paragraphs(std::string_view package, std::size_t section, std::size_t anchor, bool after,
                                const std::vector<std::string>& texts);

struct IndexMarkLoss {
    std::size_t paragraph, count;
};

struct Deletion {
    EditedPackage package;
    std::vector<IndexMarkLoss> index_marks;  ///< in the order of the targets
};

/// `targets` are indexes in the input, at least one. Throws EditError and HwpxError.
Deletion delete_paragraphs(std::string_view package, std::size_t section, const std::vector<std::uint64_t>& targets);

}  // namespace quirebox
