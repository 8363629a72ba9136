// What a reader, a writer or an operation worked around: collected in order and returned.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "json/exchange.h"

namespace quirebox {

enum class Warning : std::uint8_t {   // with the values that each carries, in the order of its message
    LayoutCacheDropped,               ///< where, why
    UnknownEnumValue,                 ///< the attribute, its value, what it was taken for
    NoteHeadSkipped,                  ///< where, why
    NoteRestartIgnored,               ///< where, why
    XmlForbiddenCharsRemoved,         ///< how many, the element or attribute, the part
    IndexMarkRemoved,                 ///< section, paragraph, how many, "entry" or "entries"
    TableGridUnaddressable,           ///< table, section, why
    PreservationMetadataUnavailable,  ///< why
    TableMergeFlattened,              ///< the number of merged cells
    ImageEmbedSkipped,                ///< the image, why
};

struct WarningRecord {
    RECORD(WarningRecord, "");
    FIELD(std::string, code, required, "");  ///< upper case with underscores
    FIELD(std::string, message, required, "");
    FIELD(std::optional<std::string>, hint, omitted, "");
};

WarningRecord make_warning(Warning warning, const std::vector<std::string>& values);

/// Whether the written document says less than the one that was to be written.
bool loses_meaning(const WarningRecord& warning);

}  // namespace quirebox
