// Numbers as binary formats store them: archives, compound files, records, bitmaps.
#pragma once

#include <bit>
#include <cstring>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>

namespace quirebox {

static_assert(std::endian::native == std::endian::little);

/// The number at `offset`; none when the bytes end before it does.
template <class Number>
    requires std::is_arithmetic_v<Number>
std::optional<Number> read_little_endian(std::string_view bytes, std::size_t offset) {
    if (offset > bytes.size() || bytes.size() - offset < sizeof(Number)) return {};
    Number number;
    std::memcpy(&number, bytes.data() + offset, sizeof number);
    return number;
}

template <class Number>
    requires std::is_arithmetic_v<Number>
void write_little_endian(Number number, std::string& bytes) {
    bytes.append(reinterpret_cast<const char*>(&number), sizeof number);
}

}  // namespace quirebox
