// Messages with places for values: "missing field `{}`".
#pragma once

#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>

namespace quirebox {

/// The message with each "{}" replaced by the next value.
std::string fill_message(std::string_view message, std::span<const std::string> values);

/// An error whose message may quote any text: what() ends where the text has a NUL.
struct Failure : std::runtime_error {
    explicit Failure(std::string text) : runtime_error(text), message(std::move(text)) {}
    std::string message;
};

}  // namespace quirebox
