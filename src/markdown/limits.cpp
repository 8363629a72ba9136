/*
 * Turns a size or count above its limit into an MdError that carries the numbers as text; one
 * equal to its limit still passes.
 */
#include "markdown/limits.h"

#include <string>

#include "markdown/error.h"

namespace quirebox::md {

void check_text_size(std::size_t size) {
    constexpr std::size_t limit = 50 * 1024 * 1024;
    if (size > limit) throw MdError(MdError::FileTooLarge, {std::to_string(size), std::to_string(limit)});
}

void check_limit(std::uint64_t count, std::uint64_t limit, std::string_view what) {
    if (count > limit) throw MdError(MdError::LimitExceeded, {std::to_string(limit), std::string(what)});
}

}  // namespace quirebox::md
