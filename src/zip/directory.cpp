#include "zip/directory.h"

#include <libdeflate.h>

#include <algorithm>
#include <optional>
#include <utility>

#include "foundation/little_endian.h"
#include "foundation/text.h"
#include "zip/error.h"

namespace quirebox {
namespace {

using std::uint16_t, std::uint32_t, std::uint64_t;

[[noreturn]] void fail(std::string reason = "Zip archive inconsistent") {
    throw ZipError(ZipError::UnreadableArchive, {std::move(reason)});
}

/// Takes the fields of records one after the other, and fails where the bytes end.
struct Fields {
    std::string_view rest;

    std::string_view take(uint64_t size) {
        if (size > rest.size()) fail();
        return std::exchange(rest, rest.substr(size)).substr(0, size);
    }
    template <class Number>
    Number take() {
        return *read_little_endian<Number>(take(sizeof(Number)), 0);
    }
    void expect(std::string_view mark) {
        if (take(mark.size()) != mark) fail();
    }
};

// ---- The end of an archive, which says where the directory is

constexpr std::string_view long_record_mark = "PK\6\6", long_locator_mark = "PK\6\7";
constexpr std::size_t end_record_size = 22, long_locator_size = 20, longest_comment = 0xFFFF;

/// The end record is the last one whose comment fits. Some programs append bytes to what they send or store.
std::size_t find_end_record(std::string_view bytes) {
    const std::size_t start = bytes.size() - std::min(bytes.size(), end_record_size + longest_comment);
    std::string_view tail = bytes.substr(start);
    for (std::size_t place; (place = tail.rfind(end_record_mark)) != tail.npos; tail = tail.substr(0, place)) {
        const std::string_view record = bytes.substr(start + place);
        const auto comment_size = read_little_endian<uint16_t>(record, end_record_size - 2);
        if (comment_size && end_record_size + *comment_size <= record.size()) return start + place;
    }
    fail("Not a zip archive");
}

void expect_first_disk(uint32_t disk) {
    if (disk != 0) fail("Multi-disk zip archives not supported");
}

struct Directory {
    uint64_t count;
    Fields headers;
};

/// The two kinds of end record differ in the width of these fields. `before` is all that stands before the record.
template <class Disk, class Count, class Size>
Directory read_end_record(Fields record, Fields before, const ZipLimits& limits) {
    expect_first_disk(record.take<Disk>());  // of this record
    expect_first_disk(record.take<Disk>());  // of the directory
    const auto count = record.take<Count>();
    if (record.take<Count>() != count) fail();
    limits.check_count(count);
    const auto size = record.take<Size>();
    before.take(record.take<Size>());
    return {count, {before.take(size)}};
}

Directory find_directory(std::string_view bytes, const ZipLimits& limits) {
    const std::size_t end = find_end_record(bytes);
    const std::size_t locator = end - std::min(end, long_locator_size);
    if (!bytes.substr(locator).starts_with(long_locator_mark))
        return read_end_record<uint16_t, uint16_t, uint32_t>({bytes.substr(end + 4)}, {bytes.substr(0, end)}, limits);

    Fields place{bytes.substr(locator + long_locator_mark.size())}, record{bytes.substr(0, locator)};
    expect_first_disk(place.take<uint32_t>());
    const std::string_view before = record.take(place.take<uint64_t>());
    record.expect(long_record_mark);
    record.take(12);  // its size, and versions
    return read_end_record<uint32_t, uint64_t, uint64_t>(record, {before}, limits);
}

// ---- The header of one entry

enum ExtraField : uint16_t { long_numbers = 1, unicode_name = 0x7075 };

std::optional<Fields> find_extra_field(Fields extras, ExtraField wanted) {
    std::optional<Fields> found;
    const std::size_t padding = extras.rest.size() - (extras.rest.find_last_not_of('\0') + 1);  // of some programs
    while (extras.rest.size() > padding) {
        const auto id = extras.take<uint16_t>();
        const Fields field{extras.take(extras.take<uint16_t>())};
        if (id == wanted && !found) found = field;
    }
    return found;
}

std::string utf8_from_code_page_437(std::string_view bytes) {
    static constexpr std::u32string_view upper_half =
        U"ÇüéâäàåçêëèïîìÄÅÉæÆôöòûùÿÖÜ¢£¥₧ƒáíóúñÑªº¿⌐¬½¼¡«»░▒▓│┤╡╢╖╕╣║╗╝╜╛┐"
        U"└┴┬├─┼╞╟╚╔╩╦╠═╬╧╨╤╥╙╘╒╓╫╪┘┌█▄▌▐▀αßΓπΣσµτΦΘΩδ∞φε∩≡±≥≤⌠⌡÷≈°∙·√ⁿ²■\u00A0";
    static_assert(upper_half.size() == 128);
    std::string text;
    for (const unsigned char byte : bytes) append_utf8(byte < 128 ? byte : upper_half[byte - 128], text);
    return text;
}

/// Many programs write UTF-8 without saying so. Some write the code page of their system, and UTF-8 besides.
std::string decode_name(std::string_view name, uint16_t flags, Fields extras) {
    if (auto other = find_extra_field(extras, unicode_name); other && other->rest.size() >= 5) {
        const bool known_version = other->take<std::uint8_t>() == 1;
        if (known_version && other->take<uint32_t>() == libdeflate_crc32(0, name.data(), name.size()))
            return std::string(other->rest);
    }
    return (flags & ZipEntry::utf8_name) || is_utf8(name) ? std::string(name) : utf8_from_code_page_437(name);
}

ZipEntry read_header(Fields& header) {
    ZipEntry entry;
    header.expect(directory_header_mark);
    header.take(4);  // versions
    entry.flags = header.take<uint16_t>();
    entry.method = header.take<uint16_t>();
    header.take(4);  // time and date
    entry.checksum = header.take<uint32_t>();
    entry.packed_size = header.take<uint32_t>();
    entry.size = header.take<uint32_t>();
    const auto name_size = header.take<uint16_t>();
    const auto extras_size = header.take<uint16_t>();
    const auto comment_size = header.take<uint16_t>();
    header.take(8);  // disk and attributes
    entry.place = header.take<uint32_t>();
    const std::string_view name = header.take(name_size);
    const Fields extras{header.take(extras_size)};
    header.take(comment_size);

    entry.name = decode_name(name, entry.flags, extras);
    Fields numbers = find_extra_field(extras, long_numbers).value_or(Fields{});
    for (uint64_t* number : {&entry.size, &entry.packed_size, &entry.place})
        if (*number == see_long_field) *number = numbers.take<uint64_t>();
    return entry;
}

}  // namespace

std::vector<ZipEntry> read_directory(std::string_view archive, const ZipLimits& limits) {
    auto [count, headers] = find_directory(archive, limits);
    std::vector<ZipEntry> entries;
    uint64_t room = archive.size();
    while (entries.size() < count) {
        const ZipEntry& entry = entries.emplace_back(read_header(headers));
        limits.check_name(entry.name);
        // Entries that share their bytes make small archives boundless.
        if (entry.packed_size > room) fail("entries overlap");
        room -= entry.packed_size;
    }
    if (!headers.rest.empty()) fail();  // other programs would see more entries than we do
    return entries;
}

std::string_view packed_data(std::string_view archive, const ZipEntry& entry) {
    const auto unreadable = [&](std::string reason) {
        return ZipError(ZipError::UnreadableEntry, {entry.name, std::move(reason)});
    };
    if (entry.flags & ZipEntry::encrypted) throw unreadable("the entry is encrypted");
    if (entry.method != ZipEntry::stored && entry.method != ZipEntry::deflated)
        throw unreadable("unknown compression method " + std::to_string(entry.method));

    // The fixed part of a local header ends with the sizes of the name and the extra fields that follow it.
    constexpr std::size_t fixed_size = 30;
    const std::string_view local = archive.substr(std::min<uint64_t>(entry.place, archive.size()));
    if (local.size() < fixed_size || !local.starts_with(local_header_mark)) throw unreadable("no local header");
    const std::size_t start = fixed_size + *read_little_endian<uint16_t>(local, fixed_size - 4) +
                              *read_little_endian<uint16_t>(local, fixed_size - 2);
    if (start + entry.packed_size > local.size()) throw unreadable("unexpected end of data");
    return local.substr(start, entry.packed_size);
}

}  // namespace quirebox
