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

/// Visits an element and all elements in it, in the order of their start tags and without recursion.
void for_each_element(const XmlNode& root, const auto& visit) {
    for (const XmlNode* node = &root;;) {
        if (!node->is_text()) visit(*node);
        if (node->first_child) {
            node = node->first_child;
            continue;
        }
        while (node != &root && !node->next) node = node->parent;
        if (node == &root) return;
        node = node->next;
    }
}

}  // namespace quirebox
