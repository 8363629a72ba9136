#include "zip/inflate.h"

#include <libdeflate.h>

#include <algorithm>
#include <memory>
#include <new>

#include "foundation/large_text.h"

namespace quirebox {

std::expected<std::string, InflateFault> inflate_into(std::size_t room, std::string_view packed,
                                                      DeflateWrapper wrapper) {
    const std::unique_ptr<libdeflate_decompressor, decltype(&libdeflate_free_decompressor)> codec(
        libdeflate_alloc_decompressor(), libdeflate_free_decompressor);
    if (!codec) throw std::bad_alloc();
    const auto inflate = wrapper == DeflateWrapper::Zlib ? libdeflate_zlib_decompress : libdeflate_deflate_decompress;

    std::string content;
    libdeflate_result result{};
    reserve_large(content, room);
    content.resize_and_overwrite(room, [&](char* data, std::size_t) {
        std::size_t size = 0;
        result = inflate(codec.get(), packed.data(), packed.size(), data, room, &size);
        return size;
    });
    if (result == LIBDEFLATE_SUCCESS) return content;
    return std::unexpected(result == LIBDEFLATE_INSUFFICIENT_SPACE ? InflateFault::TooLarge : InflateFault::Damaged);
}

std::expected<std::string, InflateFault> inflate_up_to(std::size_t limit, std::string_view packed,
                                                       DeflateWrapper wrapper) {
    // libdeflate cannot go on where it ran out of room. The first guess is enough for nearly all real data, and all
    // attempts in vain together take less time than the one after them.
    for (std::size_t guess = 12 * packed.size() + 4096;; guess *= 4) {
        const std::size_t room = std::min(guess, limit);
        auto content = inflate_into(room, packed, wrapper);
        if (content && content->size() < room / 2) content->shrink_to_fit();
        if (content || content.error() == InflateFault::Damaged || room == limit) return content;
    }
}

}  // namespace quirebox
