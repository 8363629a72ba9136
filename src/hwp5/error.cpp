/*
 * Makes the texts of Hwp5Error from a table of messages indexed by kind.
 */
#include "hwp5/error.h"

#include <cstdio>

namespace quirebox {
namespace {

// Must keep the order of Kind. The assertion below notices a missing message, but not two that are
// swapped.
constexpr std::string_view messages[] = {
    "Not a valid HWP5 file: {}",
    "OLE2/CFB error: {}",
    "Missing required HWP5 stream: '{}'",
    "Record parse error at offset {}: {}",
    "Unsupported HWP5 version: {}.{}.{}.{}",
    "HWP5 document is password-protected",
    "I/O error: {}",
};
static_assert(std::size(messages) == Hwp5Error::Io + 1);

}  // namespace

Hwp5Error::Hwp5Error(Kind kind, const std::vector<std::string>& values)
    : Failure(fill_message(messages[kind], values)), kind(kind) {}

std::string hwp5::hex_text(std::uint32_t number, int digits) {
    // Eight digits, the prefix and the closing zero need 11 characters; up to 13 digits would fit.
    char text[16];
    std::snprintf(text, sizeof text, "0x%0*x", digits, number);
    return text;
}

Hwp5Error hwp5::record_error(std::size_t offset, std::string what) {
    return {Hwp5Error::RecordParse, {std::to_string(offset), std::move(what)}};
}

}  // namespace quirebox
