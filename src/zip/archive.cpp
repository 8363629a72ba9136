#include "zip/archive.h"

#include <libdeflate.h>

#include <memory>
#include <new>

#include "foundation/large_text.h"
#include "zip/directory.h"
#include "zip/error.h"

namespace quirebox {
namespace {

/// Empty when the data is damaged, or not of this size.
std::string inflate(std::string_view packed, std::size_t size) {
    const std::unique_ptr<libdeflate_decompressor, decltype(&libdeflate_free_decompressor)> codec(
        libdeflate_alloc_decompressor(), libdeflate_free_decompressor);
    if (!codec) throw std::bad_alloc();
    std::string content;
    reserve_large(content, size);
    content.resize_and_overwrite(size, [&](char* data, std::size_t) {
        const auto result =
            libdeflate_deflate_decompress(codec.get(), packed.data(), packed.size(), data, size, nullptr);
        return result == LIBDEFLATE_SUCCESS ? size : 0;
    });
    return content;
}

}  // namespace

Archive::Archive(std::string_view bytes, const ZipLimits& limits)
    : bytes_(bytes), limits_(limits), entries_(read_directory(bytes, limits)) {
    for (const ZipEntry& entry : entries_) {
        if (!places_.emplace(entry.name, names_.size()).second)
            throw ZipError(ZipError::UnreadableArchive, {"two entries have the same name"});
        names_.push_back(entry.name);
    }
}

std::string Archive::read(std::string_view name) {
    const auto place = places_.find(name);
    if (place == places_.end()) throw ZipError(ZipError::MissingEntry, {std::string(name)});
    const ZipEntry& entry = entries_[place->second];
    const std::string_view packed = packed_data(bytes_, entry);

    // The sizes stated are tested alone: data of any other size is refused below.
    limits_.check_size(name, entry.size);
    limits_.check_total(total_read_ += entry.size);

    std::string content = entry.method == ZipEntry::deflated ? inflate(packed, entry.size) : std::string(packed);
    if (content.size() != entry.size) throw ZipError(ZipError::UnreadableEntry, {entry.name, "damaged data"});
    if (libdeflate_crc32(0, content.data(), content.size()) != entry.checksum)
        throw ZipError(ZipError::UnreadableEntry, {entry.name, "Invalid checksum"});
    return content;
}

}  // namespace quirebox
