// Windows bitmaps that are not compressed.
#include <algorithm>
#include <array>
#include <bit>

#include "foundation/little_endian.h"
#include "pdf/pictures/picture.h"

namespace quirebox::pdf {
namespace {

constexpr std::size_t file_header_size = 14;
constexpr std::uint32_t oldest_header_size = 12;  // with sizes of 16 bits and colours of 3 bytes
enum Compression : std::uint32_t { None = 0, BitFields = 3 };

// Gives 0 where the file ends before the number. A header cut short thus shows a width or depth of
// 0, which read_bmp and read_format refuse.
template <class Number>
Number number_at(std::string_view file, std::size_t offset) {
    return read_little_endian<Number>(file, offset).value_or(0);
}

/// How the bits of one pixel become its colour. The word processor shows no alpha of bitmaps.
struct PixelFormat {
    unsigned bits = 0;
    // With 256 entries, every index of up to 8 bits is within the table.
    std::array<std::uint32_t, 256> palette{};
    std::array<std::uint32_t, 3> masks{0xFF0000, 0xFF00, 0xFF};

    std::uint32_t color(std::string_view row, std::size_t column) const {
        const auto byte = [&](std::size_t index) -> std::uint32_t { return static_cast<std::uint8_t>(row[index]); };
        const std::size_t at = column * bits / 8;
        // The leftmost pixel sits in the highest bits of its byte. With 4 bits, column 3 falls in
        // byte 1, and the shift is 8 - 4 - 12 % 8 = 0, so the low half is taken.
        if (bits <= 8) return palette[byte(at) >> (8 - bits - column * bits % 8) & ((1 << bits) - 1)];
        if (bits == 24) return pixel(byte(at + 2), byte(at + 1), byte(at));
        const std::uint32_t value = bits == 16 ? number_at<std::uint16_t>(row, at) : number_at<std::uint32_t>(row, at);
        const auto part = [&](std::uint32_t mask) {
            // Dividing by the mask scales a part of any width to 0 to 255 without a shift: 0x4000
            // under 0x7C00 gives 131. The product needs 64 bits, since a high mask times 255 goes
            // beyond 32. An empty mask gives 0 instead of a division by zero.
            return mask ? static_cast<std::uint32_t>(std::uint64_t{value & mask} * 255 / mask) : 0;
        };
        return pixel(part(masks[0]), part(masks[1]), part(masks[2]));
    }
};

std::optional<PixelFormat> read_format(std::string_view file, std::uint32_t header_size) {
    static constexpr unsigned depths[] = {1, 2, 4, 8, 16, 24, 32};
    const bool is_oldest = header_size == oldest_header_size;
    const std::uint32_t compression = is_oldest ? None : number_at<std::uint32_t>(file, 30);
    PixelFormat format{.bits = number_at<std::uint16_t>(file, is_oldest ? 24 : 28)};
    if (!std::ranges::count(depths, format.bits) || (compression != None && compression != BitFields)) return {};

    if (format.bits == 16) format.masks = {0x7C00, 0x3E0, 0x1F};
    if (compression == BitFields)
        for (std::size_t i = 0; i < 3; ++i) format.masks[i] = number_at<std::uint32_t>(file, 54 + 4 * i);
    // An entry of 3 bytes is read as 4, so its top byte comes from the next one; the OR with
    // pixel(0, 0, 0) goes over it. The test of the depth comes first to keep the shift small.
    for (std::size_t i = 0; format.bits <= 8 && i < 1u << format.bits; ++i)
        format.palette[i] =
            number_at<std::uint32_t>(file, file_header_size + header_size + i * (is_oldest ? 3 : 4)) | pixel(0, 0, 0);
    return format;
}

}  // namespace

std::optional<Picture> read_bmp(std::string_view file, Budget& budget) {
    const auto start = number_at<std::uint32_t>(file, 10), header_size = number_at<std::uint32_t>(file, 14);
    const bool is_oldest = header_size == oldest_header_size;
    const std::int64_t width = is_oldest ? number_at<std::uint16_t>(file, 18) : number_at<std::int32_t>(file, 18);
    const std::int64_t height = is_oldest ? number_at<std::uint16_t>(file, 20) : number_at<std::int32_t>(file, 22);
    const auto format = read_format(file, header_size);
    // This comes before the sizes are worked out, so that a negative width never reaches the
    // unsigned numbers. In 64 bits, even the lowest 32-bit height has an absolute value.
    if (!format || !Picture::may_have(width, std::abs(height))) return {};
    // Rows are filled up to a multiple of 4 bytes: 3 pixels of 24 bits take (72 + 31) / 32 * 4 =
    // 12.
    const std::size_t rows = std::abs(height), row_size = (width * format->bits + 31) / 32 * 4;
    if (start + rows * row_size > file.size()) return {};

    auto picture = Picture::blank(width, std::abs(height), false, budget);
    if (!picture) return {};
    for (std::size_t row = 0; row < rows; ++row) {
        const std::string_view bytes = file.substr(start + row * row_size, row_size);
        std::size_t column = 0;
        // The lowest row comes first, unless the height is negative.
        for (std::uint32_t& value : picture->row(height < 0 ? row : rows - 1 - row))
            value = format->color(bytes, column++);
    }
    return picture;
}

}  // namespace quirebox::pdf
