// Fields that begin in one paragraph and end in a later one. Only the file knows them: the model has no lone ends.
#pragma once

#include <cstddef>
#include <span>
#include <vector>

#include "xml/tree.h"

namespace quirebox {

/// The indexes of the paragraphs that hold the two ends.
struct FieldEnds {
    std::size_t begin, end;
};

std::vector<FieldEnds> find_fields_across(std::span<const XmlNode* const> paragraphs);

}  // namespace quirebox
