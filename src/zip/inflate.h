// Deflated data: the entries of archives, and streams that do not say how large they are.
#pragma once

#include <cstddef>
#include <cstdint>
#include <expected>
#include <string>
#include <string_view>

namespace quirebox {

enum class DeflateWrapper : std::uint8_t { None, Zlib };
enum class InflateFault : std::uint8_t { Damaged, TooLarge };

/// What the data holds, if that is at most `room` bytes, which are reserved at once. What follows the end of the data
/// is not read.
std::expected<std::string, InflateFault> inflate_into(std::size_t room, std::string_view packed,
                                                      DeflateWrapper wrapper);

/// The same for data of unknown size: takes little more memory than it needs.
std::expected<std::string, InflateFault> inflate_up_to(std::size_t limit, std::string_view packed,
                                                       DeflateWrapper wrapper);

}  // namespace quirebox
