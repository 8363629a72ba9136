// A stamp map: what a caller decided about each candidate of a plan.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "hwpx/edit/stamp/candidates.h"

namespace quirebox {

struct TextField {
    ALTERNATIVE(TextField, "");
    FIELD(std::string, name, required, "");
    FIELD(std::optional<std::string>, hint, nullable, "");  ///< none stands for the marker
};

struct CellField {
    ALTERNATIVE(CellField, "");
    FIELD(std::string, name, required, "");
    FIELD(std::string, hint, required, "");  ///< which the field also shows
};

/// {"field": {...}}, or "ignore".
template <class Field>
struct StampAction {
    static const describe::Operations& exchange();
    std::optional<Field> field;
    bool operator==(const StampAction&) const = default;
};

struct StampSpec {
    RECORD(StampSpec, "");
    FIELD(std::uint64_t, section, required, "") = 0;
    FIELD(std::string, path, required, "");
    FIELD(TextSpan, span, required, "");
    FIELD(std::string, marker, required, "");
    FIELD(StampAction<TextField>, action, required, "");
};

/// The label that the author of a map saw next to a cell.
struct CellLabelClaim {
    RECORD(CellLabelClaim, "");
    FIELD(GridCoord, at, required, "");
    FIELD(std::string, text, required, "");
};

struct CellStampSpec {
    RECORD(CellStampSpec, "");
    FIELD(std::uint64_t, table, required, "") = 0;
    FIELD(GridCoord, at, required, "");
    FIELD(std::optional<CellLabelClaim>, label, omitted, "");
    FIELD(StampAction<CellField>, action, required, "");
};

/// A map of version 1 is the list of text specs alone: it is bound to no package, and cells play no part in it.
struct StampRequest {
    RECORD(StampRequest, "");
    static constexpr std::uint32_t legacy_version = 1, current_version = 2;
    FIELD(std::uint32_t, schema_version, required, "") = legacy_version;
    FIELD(std::string, source_sha256, required, "");
    FIELD(std::vector<StampSpec>, text, defaulted, "");
    FIELD(std::vector<CellStampSpec>, cells, defaulted, "");

    bool is_legacy() const { return schema_version == legacy_version; }
};

/// Checks the form of a JSON text, and nothing that takes the document. Throws EditError.
StampRequest parse_stamp_map(std::string_view text);

}  // namespace quirebox
