/*
 * Builds the message of an XmlError by filling the template that stands at its kind's position in
 * a table.
 */
#include "xml/error.h"

#include <string_view>
#include <utility>

#include "foundation/message.h"
#include "foundation/text.h"

namespace quirebox {
namespace {

constexpr std::string_view messages[] = {
    "{} at byte {}",
    "start tag not closed: `</{}>` not found before end of input",
    "expected `</{}>`, but `</{}>` was found",
    "unexpected `Event::Eof`",
    "XML is too deeply nested, recursion limit of {} exceeded",
    "more than {} namespace bindings in scope; Quirebox does not read documents that declare more",
    "more than {} elements and texts",
    "duplicate field `{}`",
    "missing field `{}`",
    "invalid type: {}, expected {}",
    "cannot parse integer from empty string",
    "invalid digit found in string",
    "number too large to fit in target type",
};
// This compares the number of messages only, not their order: a new kind needs its message at the
// same position.
static_assert(std::size(messages) == XmlError::IntegerTooLarge + 1);

}  // namespace

// The base class is initialised before the members, so the message is filled from the values
// before they are moved away.
XmlError::XmlError(Kind kind, std::vector<std::string> values)
    : runtime_error(fill_message(messages[kind], values)), kind(kind), values(std::move(values)) {}

XmlError invalid_type(std::string_view text, std::string_view expected) {
    return {XmlError::InvalidType, {"string " + quoted(excerpt(text)), std::string(expected)}};
}

}  // namespace quirebox
