// Why an XML part cannot be read.
#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace quirebox {

class XmlError : public std::runtime_error {
public:
    enum Kind : std::uint8_t {  // with the values that each carries, in the order of its message
        // The text is not XML.
        Malformed,         ///< what is wrong, at which byte
        MissingEndTag,     ///< the element's name
        MismatchedEndTag,  ///< the name expected, the name found
        NoRoot,
        // It is more than we read.
        TooDeep,            ///< the limit
        TooManyNamespaces,  ///< the limit
        TooManyNodes,       ///< the limit
        // Its elements do not hold what they must.
        DuplicateField,  ///< the field's key: "@name", "name" or "$text"
        MissingField,    ///< the field's key
        InvalidType,     ///< what was found, what was expected
        EmptyInteger,
        InvalidDigit,
        IntegerTooLarge,
    };

    XmlError(Kind kind, std::vector<std::string> values = {});

    Kind kind;
    std::vector<std::string> values;
};

/// The error of a text, shown in quotes, that stands where something else was expected.
XmlError invalid_type(std::string_view text, std::string_view expected);

}  // namespace quirebox
