// Why a HWPX package could not be read, written or edited.
#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <vector>

namespace quirebox {

class HwpxError : public std::runtime_error {
public:
    enum Kind : std::uint8_t {  // with the values that each carries, in the order of its message
        Zip,                    ///< what went wrong
        InvalidMimetype,        ///< the type found
        MissingFile,            ///< the entry's name
        XmlParse,               ///< the part, what is wrong in it
        InvalidAttribute,       ///< attribute, element, value
        IndexOutOfBounds,       ///< what is indexed, the index, the largest one
        InvalidStructure,       ///< what is wrong
        LayoutCacheDropped,     ///< where, why
        Io,                     ///< the system's message
        Core,                   ///< the message of the document model's error
        Foundation,             ///< the message of the value type's error
        XmlSerialization,       ///< what went wrong
    };

    HwpxError(Kind kind, std::vector<std::string> values);

    Kind kind;
    std::vector<std::string> values;
};

}  // namespace quirebox
