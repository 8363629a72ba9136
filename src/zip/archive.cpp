/*
 * Indexes the directory of an archive by name when opened, and unpacks an entry only when it is
 * asked for. A read finds the entry, takes its packed bytes, tests the limits, and then checks
 * size and checksum before it returns anything.
 */
#include "zip/archive.h"

#include <libdeflate.h>

#include <utility>

#include "zip/directory.h"
#include "zip/error.h"
#include "zip/inflate.h"

namespace quirebox {

Archive::Archive(std::string_view bytes, const ZipLimits& limits)
    : bytes_(bytes), limits_(limits), entries_(read_directory(bytes, limits)) {
    for (const ZipEntry& entry : entries_) {
        // The same index serves names_ and entries_, so both must keep the directory's order.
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
    // The sum grows before the test, so a read that fails here or later still counts.
    limits_.check_total(total_read_ += entry.size);

    auto content = entry.method == ZipEntry::deflated ? inflate_into(entry.size, packed, DeflateWrapper::None)
                                                      : std::string(packed);
    // Data that inflates to more than the stated size finds no room and gives no content; less
    // shows in the comparison.
    if (!content || content->size() != entry.size)
        throw ZipError(ZipError::UnreadableEntry, {entry.name, "damaged data"});
    if (libdeflate_crc32(0, content->data(), content->size()) != entry.checksum)
        throw ZipError(ZipError::UnreadableEntry, {entry.name, "Invalid checksum"});
    return std::move(*content);
}

}  // namespace quirebox
