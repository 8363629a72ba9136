// The style store of a document that is made from a style template or a preset.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

#include "core/style_registry.h"
#include "core/style_store.h"
#include "hwpx/error.h"

namespace quirebox {

struct BuiltStyleStore {
    HwpxStyleStore store;
    std::vector<CharShapeIndex> char_shapes;  ///< where each shape of the registry stands in the store
    std::vector<ParaShapeIndex> para_shapes;
};

/// The word processor's own styles, followed by those of the registry. Throws HwpxError for references to
/// definitions that the registry does not have, or has of another kind.
BuiltStyleStore style_store_from_registry(const StyleRegistry& registry);

/// What a registry has at `index`. Throws HwpxError when it has less; `name` says what is missing.
template <class T>
const T& checked_at(const std::vector<T>& list, std::size_t index, std::string_view name) {
    if (index < list.size()) return list[index];
    throw HwpxError(HwpxError::IndexOutOfBounds,
                    {std::string(name), std::to_string(index), std::to_string(list.size())});
}

void replace_font_face(HwpxStyleStore& store, std::string_view old_name, std::string_view new_name);

}  // namespace quirebox
