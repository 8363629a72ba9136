// Where the parser takes quadratic time, it does so before it tells anything. So its steps are counted beforehand.
#pragma once

#include <string_view>

namespace quirebox::md {

/// Throws MdError for a text that might take the parser more than seconds.
void check_effort(std::string_view text);

}  // namespace quirebox::md
