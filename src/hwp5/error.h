// Why a HWP 5.0 file could not be read.
#pragma once

#include <array>
#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/message.h"

namespace quirebox {

class Hwp5Error : public Failure {
public:
    enum Kind : std::uint8_t {  // with the values that each carries, in the order of its message
        NotValid,               ///< what is wrong
        Cfb,                    ///< what is wrong with the container, or the limit that it exceeds
        MissingStream,          ///< its path
        RecordParse,            ///< the offset, what is wrong there
        UnsupportedVersion,     ///< its four numbers
        PasswordProtected,
        Io,  ///< what could not be read
    };

    Hwp5Error(Kind kind, const std::vector<std::string>& values);

    Kind kind;
};

namespace hwp5 {

inline std::string value_text(std::string_view text) { return std::string(text); }
std::string value_text(std::integral auto number) { return std::to_string(number); }

/// The message with each "{}" replaced by the next value, a text or a number.
template <class... Values>
std::string filled(std::string_view message, const Values&... values) {
    return fill_message(message, std::array<std::string, sizeof...(Values)>{value_text(values)...});
}

/// "0x" and at least this many digits in lower case.
std::string hex_text(std::uint32_t number, int digits = 1);

inline constexpr std::string_view ends_too_early = "failed to fill whole buffer";

Hwp5Error record_error(std::size_t offset, std::string what);

}  // namespace hwp5
}  // namespace quirebox
