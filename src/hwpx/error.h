// Why a HWPX package could not be read, written or edited.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/message.h"

namespace quirebox {

class HwpxError : public Failure {
public:
    enum Kind : std::uint8_t {  // with the values that each carries, in the order of its message
        Zip,                    ///< what went wrong
        InvalidMimetype,        ///< the type found
        MissingFile,            ///< the entry's name
        Encrypted,              ///< the entry's name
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

/// The error of a package that is not built as it must be. Each "{}" of `what` stands for the next value.
HwpxError invalid_structure(std::string_view what, std::initializer_list<std::string> values = {});

/// How deep cells, captions, notes, boxes and groups may stand in one another.
inline constexpr unsigned max_nesting = 32;

/// Throws when nothing may stand at this depth. `what` is what would: "table", "group", "sublist".
void check_nesting(std::string_view what, unsigned depth);

/// Throws when no style store has this many entries. `attribute` is the one with the index.
void check_reference(std::string_view attribute, std::uint64_t index);

}  // namespace quirebox
