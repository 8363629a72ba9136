// The document properties that packages name in elements of their own, in the order of writing.
#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "core/document.h"

namespace quirebox {

inline constexpr std::pair<std::string_view, std::optional<std::string> Metadata::*> metadata_properties[] = {
    {"creator", &Metadata::author},          {"subject", &Metadata::subject},
    {"description", &Metadata::description}, {"lastsaveby", &Metadata::last_saved_by},
    {"CreatedDate", &Metadata::created},     {"ModifiedDate", &Metadata::modified},
};

/// Whether the name is that of a field of Metadata, so that none of its extras can be written under it.
constexpr bool is_own_property(std::string_view name) {
    return name == "keyword" ||
           std::ranges::any_of(metadata_properties, [name](const auto& known) { return known.first == name; });
}

/// A package with more properties, or a longer one, is read as if it had none.
inline constexpr std::size_t max_properties = 256, max_property_bytes = 65'536;

}  // namespace quirebox
