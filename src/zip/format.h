// What reader and writer both know of the ZIP format (APPNOTE 4.3).
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace quirebox {

/// An entry as the directory describes it.
struct ZipEntry {
    enum Flag : std::uint16_t { encrypted = 1, utf8_name = 1 << 11 };
    enum Method : std::uint16_t { stored = 0, deflated = 8 };

    std::string name;  ///< in UTF-8, whatever the archive has
    std::uint16_t flags = 0, method = stored;
    std::uint32_t checksum = 0;
    std::uint64_t size = 0, packed_size = 0;
    std::uint64_t place = 0;  ///< of the local header, which the data follows
};

inline constexpr std::string_view local_header_mark = "PK\3\4", directory_header_mark = "PK\1\2",
                                  end_record_mark = "PK\5\6";

/// Stands in a field of 32 bits for a number that is found in a field of 64.
inline constexpr std::uint32_t see_long_field = 0xFFFF'FFFF;

}  // namespace quirebox
