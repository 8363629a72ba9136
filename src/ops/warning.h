// What an operation worked around, in the words that the caller sees. Reports list warnings in the order
// in which they were collected.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "hwpx/warning.h"
#include "json/exchange.h"

namespace quirebox::ops {

struct WarningRecord {
    RECORD(WarningRecord, "");
    FIELD(std::string, code, required, "");  ///< upper case with underscores
    FIELD(std::string, message, required, "");
    FIELD(std::optional<std::string>, hint, omitted, "");
};

/// Those that operations find themselves, with the values that each carries, in the order of its message.
enum class Warning : std::uint8_t {
    IndexMarkRemoved,        ///< section, paragraph, how many, "entry" or "entries"
    TableGridUnaddressable,  ///< table, section, why
    TableMergeFlattened,     ///< the number of merged cells
    ImageEmbedSkipped,       ///< the image, why
};

WarningRecord render_warning(Warning warning, const std::vector<std::string>& values);
WarningRecord render_warning(const HwpxDecodeWarning& warning);
WarningRecord render_warning(const HwpxWarning& warning);

/// One list after the other.
template <class... Warning>
std::vector<WarningRecord> render_warnings(const std::vector<Warning>&... lists) {
    std::vector<WarningRecord> records;
    records.reserve((lists.size() + ...));
    const auto render = [&](const auto& warnings) {
        for (const auto& warning : warnings) records.push_back(render_warning(warning));
    };
    (render(lists), ...);
    return records;
}

}  // namespace quirebox::ops
