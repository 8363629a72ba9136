// Why Markdown cannot be read or written.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/message.h"

namespace quirebox {

class MdError : public Failure {
public:
    enum Kind : std::uint8_t {  // with the values that each carries, in the order of its message
        FileTooLarge,           ///< the size, the limit
        InvalidFrontMatter,     ///< what is wrong, and in which line
        InvalidRemark,          ///< the JSON reader's message
        InvalidTemplate,        ///< the message of the template's error
        LimitExceeded,          ///< the limit, of what
        AssetPlanMismatch,      ///< the place, what differs
        AssetIdentityConflict,  ///< the place, the picture's reference
        AssetCountMismatch,     ///< the number of entries and of outcomes
    };

    MdError(Kind kind, const std::vector<std::string>& values);

    Kind kind;
};

}  // namespace quirebox
