// Why an archive cannot be read or written.
#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <vector>

namespace quirebox {

class ZipError : public std::runtime_error {
public:
    enum Kind : std::uint8_t {  // with the values that each carries, in the order of its message
        UnreadableArchive,      ///< what is wrong
        TooManyEntries,         ///< their count, the limit
        NameTooLong,            ///< its size, the limit
        InvalidName,
        MissingEntry,       ///< the name
        UnreadableEntry,    ///< the name, what is wrong
        EntryTooLarge,      ///< the name, the bytes seen, the limit
        TotalTooLarge,      ///< the bytes read from the archive so far, the limit
        UnwritableArchive,  ///< what is wrong
    };

    ZipError(Kind kind, std::vector<std::string> values);

    Kind kind;
    std::vector<std::string> values;
};

}  // namespace quirebox
