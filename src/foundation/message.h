// Messages with places for values: "missing field `{}`".
#pragma once

#include <span>
#include <string>
#include <string_view>

namespace quirebox {

/// The message with each "{}" replaced by the next value.
std::string fill_message(std::string_view message, std::span<const std::string> values);

}  // namespace quirebox
