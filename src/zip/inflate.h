// Deflated data that does not say how large it is.
#pragma once

#include <cstddef>
#include <cstdint>
#include <expected>
#include <string>
#include <string_view>

namespace quirebox {

enum class DeflateWrapper : std::uint8_t { None, Zlib };
enum class InflateFault : std::uint8_t { Damaged, TooLarge };

/// What the data holds, if that is at most `limit` bytes. What follows the end of the data is not read.
std::expected<std::string, InflateFault> inflate_up_to(std::size_t limit, std::string_view packed,
                                                       DeflateWrapper wrapper);

}  // namespace quirebox
