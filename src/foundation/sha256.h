// Tells whether bytes are still the same.
#pragma once

#include <string>
#include <string_view>

namespace quirebox {

/// The SHA-256 digest as 64 lower-case hexadecimal digits.
std::string sha256_hex(std::string_view bytes);

}  // namespace quirebox
