// What a reader, a writer or an operation worked around: collected in order and returned.
#pragma once

#include <optional>
#include <string>

namespace quirebox {

struct WarningRecord {
    std::string code;  ///< upper case with underscores
    std::string message;
    std::optional<std::string> hint;
    bool operator==(const WarningRecord&) const = default;
};

}  // namespace quirebox
