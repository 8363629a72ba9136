// Documents as JSON trees and back.
#pragma once

#include <optional>

#include "ops/operation.h"

namespace quirebox::ops {

/// {"document": an exported document, "warnings"}
Json to_json(Bytes data, bool styles);

/// {"section": an exported section, which `patch` takes back, "warnings"}
Json export_section(Bytes data, std::uint64_t section, bool styles);

/// Of `base`, only the pictures are taken.
Output from_json(std::string_view text, std::optional<Bytes> base);

/// `text` is an exported section with edited texts. The report: {"section", "warnings"}
Output patch(Bytes data, std::uint64_t section, std::string_view text);

}  // namespace quirebox::ops
