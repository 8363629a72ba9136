// Where the parser takes quadratic time, it does so before it tells anything. So its steps are counted beforehand.
#pragma once

#include <string>
#include <string_view>

namespace quirebox::md {

/// Throws MdError for a text that might take the parser more than seconds.
void check_effort(std::string_view text);

/// A text of the same size, with the same code and HTML. If it might take more than seconds, it lacks the links in what
/// looks like a table: until that is mended, its rows may be one paragraph.
std::string with_less_effort(std::string text);

}  // namespace quirebox::md
