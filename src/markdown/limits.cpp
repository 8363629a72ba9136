#include "markdown/limits.h"

#include <string>

#include "markdown/error.h"

namespace quirebox::md {

void check_text_size(std::size_t size) {
    constexpr std::size_t limit = 50 * 1024 * 1024;
    if (size > limit) throw MdError(MdError::FileTooLarge, {std::to_string(size), std::to_string(limit)});
}

void Counter::add(std::uint64_t amount) {
    count_ += amount;
    if (count_ > limit_) throw MdError(MdError::LimitExceeded, {std::to_string(limit_), std::string(what_)});
}

}  // namespace quirebox::md
