// Puts values into the click-here fields of a package.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "hwpx/edit/in_place/part_edit.h"

namespace quirebox {

struct FilledField {
    RECORD(FilledField, "");
    FIELD(std::string, name, required, "");
    FIELD(std::uint64_t, section, required, "") = 0;
    FIELD(std::string, previous, required, "");
};

struct FillOutcome {
    EditedPackage package;
    std::vector<FilledField> filled;  ///< in reading order; without those that had their value already
};

/// `values` are texts by the names of fields. The paragraphs of the filled fields lose their saved lines.
/// Throws EditError and HwpxError.
FillOutcome fill_fields(std::string_view package, const std::map<std::string, std::string>& values);

}  // namespace quirebox
