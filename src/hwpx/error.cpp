/*
 * Turns an error kind and its values into a message by way of a table that the kind indexes. The
 * helpers below build the InvalidStructure errors for nesting and for references that go too far.
 */
#include "hwpx/error.h"

#include <string_view>
#include <utility>

namespace quirebox {
namespace {

// The order must be that of HwpxError::Kind. The assertion below compares the number of entries,
// not their order.
constexpr std::string_view messages[] = {
    "ZIP error: {}",
    "Invalid HWPX mimetype: expected 'application/hwp+zip', got '{}'",
    "Missing required file in HWPX archive: '{}'",
    "The package is encrypted ('{}' cannot be read): save the document without a password",
    "XML parse error in '{}': {}",
    "Invalid attribute '{}' on <{}>: '{}'",
    "{} index {} out of bounds (max: {})",
    "Invalid HWPX structure: {}",
    "layout cache dropped at {}: {}",
    "I/O error: {}",
    "Core error: {}",
    "Foundation error: {}",
    "XML serialization error: {}",
};
static_assert(std::size(messages) == HwpxError::XmlSerialization + 1);

}  // namespace

// The base is built before the members, so the message is filled before the values are moved away.
HwpxError::HwpxError(Kind kind, std::vector<std::string> values)
    : Failure(fill_message(messages[kind], values)), kind(kind), values(std::move(values)) {}

HwpxError invalid_structure(std::string_view what, std::initializer_list<std::string> values) {
    // The text is filled first and then becomes the single value of the InvalidStructure message.
    return {HwpxError::InvalidStructure, {fill_message(what, std::vector(values))}};
}

void check_nesting(std::string_view what, unsigned depth) {
    // Depths 0 to 31 pass; 32 is the first to throw.
    if (depth >= max_nesting)
        throw invalid_structure("{} nesting depth {} exceeds limit of {}",
                                {std::string(what), std::to_string(depth), std::to_string(max_nesting)});
}

void check_reference(std::string_view attribute, std::uint64_t index) {
    static constexpr std::uint64_t largest = 100'000;
    // The index 100000 itself still passes.
    if (index > largest)
        throw invalid_structure("{} {} exceeds maximum allowed index {}",
                                {std::string(attribute), std::to_string(index), std::to_string(largest)});
}

}  // namespace quirebox
