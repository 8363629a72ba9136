/*
 * Writes archives in memory, either from new entries or by copying an existing archive with some
 * contents replaced. Local headers with their data gather in one string and the directory in
 * another, which is appended at the end, followed by the end record. Entries that are not replaced
 * are copied in packed form, without inflating them.
 */
#include "zip/write.h"

#include <libdeflate.h>

#include <algorithm>
#include <limits>
#include <memory>
#include <new>
#include <set>
#include <utility>

#include "foundation/large_text.h"
#include "foundation/little_endian.h"
#include "zip/directory.h"
#include "zip/error.h"

namespace quirebox {
namespace {

using std::uint16_t, std::uint32_t;

[[noreturn]] void fail(std::string reason) { throw ZipError(ZipError::UnwritableArchive, {std::move(reason)}); }

/// Appends a field. The longer ones of the format are not written: the limits leave no use for them.
template <class Number>
void put(std::uint64_t value, std::string& bytes) {
    // The largest value is refused as well: in 32 bits it would tell a reader to look in a long
    // field, and none is written. So 65534 is the most that a field of 16 bits takes.
    if (value >= std::numeric_limits<Number>::max()) fail("the archive is too large");
    write_little_endian(static_cast<Number>(value), bytes);
}

std::string deflate(std::string_view data) {
    constexpr int level = 6;
    const std::unique_ptr<libdeflate_compressor, decltype(&libdeflate_free_compressor)> codec(
        libdeflate_alloc_compressor(level), libdeflate_free_compressor);
    if (!codec) throw std::bad_alloc();
    // The bound covers the worst case for this size, so the compressor does not run out of room
    // and return 0.
    const std::size_t room = libdeflate_deflate_compress_bound(codec.get(), data.size());
    std::string packed;
    reserve_large(packed, room);
    packed.resize_and_overwrite(room, [&](char* bytes, std::size_t) {
        return libdeflate_deflate_compress(codec.get(), data.data(), data.size(), bytes, room);
    });
    return packed;
}

/// What the local header and the one in the directory have in common.
std::string shared_fields(const ZipEntry& entry) {
    // The date holds the day in its low five bits, the month above them and the years since 1980
    // on top: 1 << 5 | 1 is month 1, day 1, year 0.
    constexpr uint16_t midnight = 0, first_of_january_1980 = 1 << 5 | 1;
    const bool is_ascii = std::ranges::all_of(entry.name, [](unsigned char c) { return c < 128; });
    std::string fields;
    put<uint16_t>(entry.method == ZipEntry::deflated ? 20 : 10, fields);  // the version that reads it
    // Flags are made anew, not taken from the entry: a name copied from another archive has been
    // converted to UTF-8 by now, whatever its old flags said.
    put<uint16_t>(is_ascii ? 0 : ZipEntry::utf8_name, fields);
    put<uint16_t>(entry.method, fields);
    put<uint16_t>(midnight, fields);
    put<uint16_t>(first_of_january_1980, fields);
    // Written without put, because a checksum may be any number of 32 bits, the largest included.
    write_little_endian(entry.checksum, fields);
    put<uint32_t>(entry.packed_size, fields);
    put<uint32_t>(entry.size, fields);
    put<uint16_t>(entry.name.size(), fields);
    put<uint16_t>(0, fields);  // no extra fields
    return fields;
}

class Writer {
public:
    void add(const std::string& name, std::string_view data, bool deflated) {
        const std::string packed = deflated ? deflate(data) : std::string();
        // Only a view, so the packed string has to live until add_packed has copied it.
        const std::string_view kept = deflated ? packed : data;
        add_packed({.name = name,
                    .method = deflated ? ZipEntry::deflated : ZipEntry::stored,
                    .checksum = libdeflate_crc32(0, data.data(), data.size()),
                    .size = data.size(),
                    .packed_size = kept.size()},
                   kept);
    }

    void add_packed(const ZipEntry& entry, std::string_view packed) {
        constexpr uint16_t made_on_unix = 3 << 8 | 20;
        // The upper half holds the Unix mode: a regular file that its owner may write and others
        // may read.
        constexpr uint32_t regular_file = 0100644u << 16;
        const std::string fields = shared_fields(entry);
        directory_ += directory_header_mark;
        put<uint16_t>(made_on_unix, directory_);
        directory_.append(fields).append(6, '\0');  // no comment, the first disk, not marked as text
        put<uint32_t>(regular_file, directory_);
        // Taken before the local header is appended below, so it is the place where that header
        // will begin.
        put<uint32_t>(bytes_.size(), directory_);
        directory_ += entry.name;
        bytes_.append(local_header_mark).append(fields).append(entry.name).append(packed);
        ++count_;
    }

    std::string finish() && {
        // Must be read before the directory is appended, as the end record points to its first
        // byte.
        const std::size_t directory_place = bytes_.size();
        bytes_.append(directory_).append(end_record_mark).append(4, '\0');  // all on the first disk
        // The count stands twice, for this disk and for the whole archive, and the reader refuses
        // an archive where they differ.
        put<uint16_t>(count_, bytes_);
        put<uint16_t>(count_, bytes_);
        put<uint32_t>(directory_.size(), bytes_);
        put<uint32_t>(directory_place, bytes_);
        put<uint16_t>(0, bytes_);  // no comment
        return std::move(bytes_);
    }

private:
    std::string bytes_, directory_;
    std::size_t count_ = 0;
};

void check_entries(std::span<const NewEntry> entries, const ZipLimits& limits) {
    limits.check_count(entries.size());
    // Holds views of the names in the span, which stays unchanged meanwhile.
    std::set<std::string_view> names;
    std::uint64_t total = 0;
    for (const NewEntry& entry : entries) {
        limits.check_name(entry.name);
        if (!names.insert(entry.name).second) fail("two entries are named '" + entry.name + "'");
        limits.check_size(entry.name, entry.data.size());
        limits.check_total(total += entry.data.size());
    }
}

}  // namespace

// All entries are checked before the first is compressed, so a refused list costs no packing.
std::string write_archive(std::span<const NewEntry> entries, const ZipLimits& limits) {
    check_entries(entries, limits);
    Writer writer;
    for (const NewEntry& entry : entries) writer.add(entry.name, entry.data, entry.deflated);
    return std::move(writer).finish();
}

std::string replace_entries(const Archive& archive, const std::map<std::string, std::string>& contents) {
    // Replaces but never adds: a name that the archive lacks throws before anything is written.
    for (const auto& [name, content] : contents) {
        if (!archive.holds(name)) throw ZipError(ZipError::MissingEntry, {name});
        archive.limits_.check_size(name, content.size());
    }
    Writer writer;
    for (const ZipEntry& entry : archive.entries_) {
        const auto content = contents.find(entry.name);
        // The copy keeps the stated checksum without testing it. An encrypted entry, or one with
        // an unknown method, makes the call throw unless it is replaced; a replacement is stored
        // if the old entry was, and deflated otherwise.
        if (content == contents.end()) writer.add_packed(entry, packed_data(archive.bytes_, entry));
        else writer.add(entry.name, content->second, entry.method != ZipEntry::stored);
    }
    return std::move(writer).finish();
}

}  // namespace quirebox
