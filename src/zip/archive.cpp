#include "zip/archive.h"

#include <libdeflate.h>
#include <zip.h>

#include <algorithm>
#include <bit>
#include <cstring>
#include <utility>

#include "foundation/large_text.h"
#include "zip/error.h"

namespace quirebox {
namespace {

constexpr std::string_view end_record_mark = "PK\5\6", long_record_mark = "PK\6\6", long_locator_mark = "PK\6\7";
constexpr std::size_t end_record_size = 22, long_locator_size = 20, longest_comment = 0xFFFF;

constexpr const char* same_name = "two entries have the same name";

[[noreturn]] void fail_archive(std::string reason) { throw ZipError(ZipError::UnreadableArchive, {std::move(reason)}); }
[[noreturn]] void fail_entry(std::string_view name, std::string reason) {
    throw ZipError(ZipError::UnreadableEntry, {std::string(name), std::move(reason)});
}

template <class Number>
Number number_at(std::string_view bytes, std::uint64_t place) {
    static_assert(std::endian::native == std::endian::little);
    Number number = 0;
    if (place <= bytes.size() && bytes.size() - place >= sizeof number)
        std::memcpy(&number, bytes.data() + place, sizeof number);
    return number;
}

/// The end record is the last one whose comment fits. Some programs append bytes to what they send or store.
std::size_t find_end_record(std::string_view bytes) {
    const std::size_t start = bytes.size() - std::min(bytes.size(), end_record_size + longest_comment);
    std::string_view tail = bytes.substr(start);
    for (std::size_t place; (place = tail.rfind(end_record_mark)) != tail.npos; tail = tail.substr(0, place)) {
        const std::size_t record = start + place;
        if (record + end_record_size + number_at<std::uint16_t>(bytes, record + 20) <= bytes.size()) return record;
    }
    fail_archive("Not a zip archive");
}

std::uint64_t count_entries(std::string_view bytes, std::size_t end_record) {
    const std::size_t locator = end_record - std::min(end_record, long_locator_size);
    if (!bytes.substr(locator).starts_with(long_locator_mark)) return number_at<std::uint16_t>(bytes, end_record + 10);
    const auto long_record = number_at<std::uint64_t>(bytes, locator + 8);
    const bool found = long_record < bytes.size() && bytes.substr(long_record).starts_with(long_record_mark);
    return found ? number_at<std::uint64_t>(bytes, long_record + 32) : 0;  // libzip refuses an archive without it
}

/// libzip looks for end records all over the last 64 KB and reads the whole directory again for each: a megabyte can
/// keep it busy for minutes. So it is shown the one record that counts, with a blank comment that fills its view.
zip_t* open_archive(std::string_view bytes, std::size_t end_record) {
    static const std::string comment = "\xFF\xFF" + std::string(longest_comment, '\0');
    const auto fragment = [](const char* data, std::size_t size) {
        return zip_buffer_fragment_t{reinterpret_cast<zip_uint8_t*>(const_cast<char*>(data)), size};
    };
    const zip_buffer_fragment_t fragments[] = {fragment(bytes.data(), end_record + 20),
                                               fragment(comment.data(), comment.size())};
    zip_error_t error;
    zip_error_init(&error);
    zip_source_t* source = zip_source_buffer_fragment_create(fragments, std::size(fragments), 0, &error);
    // ZIP_CHECKCONS would refuse what "zip - files | ..." writes. Reading tests sizes and checksums.
    zip_t* archive = source ? zip_open_from_source(source, ZIP_RDONLY, &error) : nullptr;
    if (archive) return archive;
    zip_source_free(source);
    std::string reason = zip_error_code_zip(&error) == ZIP_ER_EXISTS ? same_name : zip_error_strerror(&error);
    zip_error_fini(&error);
    fail_archive(std::move(reason));
}

/// A text of this size, made by a function that fills its bytes and says whether it could.
template <class Fill>
bool fill_text(std::string& text, std::size_t size, Fill fill) {
    bool filled = false;
    reserve_large(text, size);
    text.resize_and_overwrite(size, [&](char* data, std::size_t) { return filled = fill(data), size; });
    return filled;
}

std::string read_packed(zip_t* archive, const zip_stat_t& entry) {
    const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> file(
        zip_fopen_index(archive, entry.index, ZIP_FL_COMPRESSED), zip_fclose);
    if (!file) fail_entry(entry.name, zip_strerror(archive));
    std::string packed;
    const bool whole = fill_text(packed, entry.comp_size, [&](char* data) {
        return zip_fread(file.get(), data, entry.comp_size) == static_cast<zip_int64_t>(entry.comp_size);
    });
    if (!whole) fail_entry(entry.name, "unexpected end of data");
    return packed;
}

std::string inflate(std::string_view packed, const zip_stat_t& entry) {
    const std::unique_ptr<libdeflate_decompressor, decltype(&libdeflate_free_decompressor)> codec(
        libdeflate_alloc_decompressor(), libdeflate_free_decompressor);
    std::string content;
    const bool whole = codec && fill_text(content, entry.size, [&](char* data) {
                           return libdeflate_deflate_decompress(codec.get(), packed.data(), packed.size(), data,
                                                                entry.size, nullptr) == LIBDEFLATE_SUCCESS;
                       });
    if (!whole) fail_entry(entry.name, "damaged data");
    return content;
}

}  // namespace

Archive::Archive(std::string_view bytes, const ZipLimits& limits) : limits_(limits), handle_(nullptr, zip_discard) {
    const std::size_t end_record = find_end_record(bytes);
    const std::uint64_t count = count_entries(bytes, end_record);
    if (count > limits.entries)
        throw ZipError(ZipError::TooManyEntries, {std::to_string(count), std::to_string(limits.entries)});
    handle_.reset(open_archive(bytes, end_record));

    std::uint64_t packed_bytes = 0;
    for (std::uint64_t i = 0; i < count; ++i) {
        zip_stat_t entry;
        if (zip_stat_index(handle_.get(), i, 0, &entry) != 0) fail_archive(zip_strerror(handle_.get()));
        names_.push_back(entry.name);
        if (!places_.emplace(entry.name, i).second) fail_archive(same_name);
        // Entries that share their bytes make small archives boundless.
        if (entry.comp_size > bytes.size() || (packed_bytes += entry.comp_size) > bytes.size())
            fail_archive("entries overlap");
    }
}

std::string Archive::read(std::string_view name) {
    const auto place = places_.find(name);
    if (place == places_.end()) throw ZipError(ZipError::MissingEntry, {std::string(name)});
    zip_stat_t entry;
    if (zip_stat_index(handle_.get(), place->second, 0, &entry) != 0) fail_entry(name, zip_strerror(handle_.get()));
    if (entry.encryption_method != ZIP_EM_NONE) fail_entry(name, "the entry is encrypted");
    if (entry.comp_method != ZIP_CM_STORE && entry.comp_method != ZIP_CM_DEFLATE)
        fail_entry(name, "unknown compression method " + std::to_string(entry.comp_method));

    // The sizes stated are tested alone: data of any other size is refused below.
    if (entry.size > limits_.entry_bytes)
        throw ZipError(ZipError::EntryTooLarge, {std::string(name), std::to_string(limits_.entry_bytes + 1),
                                                 std::to_string(limits_.entry_bytes)});
    total_read_ += entry.size;
    if (total_read_ > limits_.total_bytes)
        throw ZipError(ZipError::TotalTooLarge, {std::to_string(total_read_), std::to_string(limits_.total_bytes)});

    std::string content = read_packed(handle_.get(), entry);
    if (entry.comp_method == ZIP_CM_DEFLATE) content = inflate(content, entry);
    if (content.size() != entry.size) fail_entry(name, "damaged data");
    if (libdeflate_crc32(0, content.data(), content.size()) != entry.crc) fail_entry(name, "Invalid checksum");
    return content;
}

}  // namespace quirebox
