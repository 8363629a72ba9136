// Walks over an XML tree, however deep it is.
#pragma once

#include "xml/tree.h"

namespace quirebox {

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
