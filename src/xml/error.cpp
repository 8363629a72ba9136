#include "xml/error.h"

#include <string_view>
#include <utility>

#include "foundation/message.h"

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
static_assert(std::size(messages) == XmlError::IntegerTooLarge + 1);

/// In double quotes; what cannot be seen is written as an escape.
std::string quote(std::string_view text) {
    std::string quoted = "\"";
    for (const char c : text) {
        const auto code = static_cast<unsigned char>(c);
        if (c == '"' || c == '\\') quoted += {'\\', c};
        else if (c == '\t') quoted += "\\t";
        else if (c == '\n') quoted += "\\n";
        else if (c == '\r') quoted += "\\r";
        else if (c == '\0') quoted += "\\0";
        else if (code < 0x20 || code == 0x7F) {
            constexpr std::string_view digits = "0123456789abcdef";
            quoted += "\\u{";
            if (code >= 0x10) quoted += digits[code >> 4];
            quoted += {digits[code & 0xF], '}'};
        } else quoted += c;
    }
    return quoted += '"';
}

}  // namespace

XmlError::XmlError(Kind kind, std::vector<std::string> values)
    : runtime_error(fill_message(messages[kind], values)), kind(kind), values(std::move(values)) {}

XmlError invalid_type(std::string_view text, std::string_view expected) {
    return {XmlError::InvalidType, {"string " + quote(text), std::string(expected)}};
}

}  // namespace quirebox
