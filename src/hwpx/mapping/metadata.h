// The document properties that packages name in elements of their own, in the order of writing.
#pragma once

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

}  // namespace quirebox
