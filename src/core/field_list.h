// The click-here fields of a document: the places that people fill in.
#pragma once

#include "core/document.h"

namespace quirebox {

struct FieldRecord {
    RECORD(FieldRecord, "");
    FIELD(std::optional<std::string>, name, nullable, "");
    FIELD(std::optional<std::string>, hint, nullable, "");
    FIELD(std::string, current, required, "");  ///< the text that it shows
    FIELD(std::uint64_t, section, required, "") = 0;
    FIELD(bool, fillable, required, "") = false;  ///< has a name to call it by and a text to replace
};

/// The click-here field that a run holds, or null.
const control::Field* get_click_here(const RunContent& content);

/// Those of the body and of what stands in it, in reading order. Headers and footers are left out.
std::vector<FieldRecord> collect_fields(const Document& document);

}  // namespace quirebox
