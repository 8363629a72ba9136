// The error that ends an operation, as the caller sees it.
#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

#include "json/value.h"

namespace quirebox::ops {

struct Error : std::runtime_error {
    Error(std::string_view code, const std::string& message, std::string_view hint = {})
        : std::runtime_error(message), code(code), hint(hint) {}

    std::string_view code;  ///< for programs: stable, upper case
    std::string_view hint;  ///< what the caller can do about it; may be empty
    Json details;           ///< where a rendering failed, else null
    Json diagnostics;       ///< the warnings that made the operation give up, else null
};

}  // namespace quirebox::ops
