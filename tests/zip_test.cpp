// Archives: what is written is read again, damaged and hostile ones end in an error.
#include <gtest/gtest.h>

#include <cstring>
#include <functional>
#include <random>

#include "zip/error.h"
#include "zip/write.h"

namespace quirebox {
namespace {

const std::string type = "application/hwp+zip";
const std::string text = [] {
    std::string lines;
    for (int i = 0; i < 200; ++i) lines += "line " + std::to_string(i * i) + "\n";
    return lines;
}();
// Must stand below type and text, since constants like these are initialised in the order of their
// definition. false stores an entry unpacked.
const std::string package = write_archive(
    std::vector<NewEntry>{{"mimetype", type, false}, {"Contents/section0.xml", text}, {"그림.png", "\x89PNG", false}});

enum Header : std::size_t { local, central };

/// The place of an entry's header: "PK" and two more bytes, its fields, its name.
std::size_t header_of(const std::string& archive, const std::string& name, Header header) {
    // The mark can turn up by chance in packed data, so the name after the fixed part decides.
    // Only name.size() bytes are compared: an entry whose name merely begins with this one would
    // match too.
    const std::size_t size = header == local ? 30 : 46;
    const std::string mark = header == local ? "PK\3\4" : "PK\1\2";
    for (std::size_t at = archive.find(mark); at != archive.npos; at = archive.find(mark, at + 1))
        if (archive.compare(at + size, name.size(), name) == 0) return at;
    throw std::logic_error("no header of " + name);
}

template <class Number>
void put(std::string& archive, std::size_t place, Number value) {
    // Copies the bytes as the machine holds them, which fits zip's little-endian fields only on a
    // little-endian machine. The type of value sets the width of the field, so it must be named
    // where a plain int is passed.
    std::memcpy(archive.data() + place, &value, sizeof value);
}

/// Writes a field of the section's entry into both of its headers. The directory's has two bytes more before it.
template <class Number>
void put_in_headers(std::string& archive, std::size_t local_place, Number value) {
    put(archive, header_of(archive, "Contents/section0.xml", local) + local_place, value);
    put(archive, header_of(archive, "Contents/section0.xml", central) + local_place + 2, value);
}
// Offsets in the local header; in the directory each lies two further, so size is at 22 and at 24.
enum Field : std::size_t { flags = 6, method = 8, checksum = 14, packed_size = 18, size = 22 };

std::size_t end_record_of(const std::string& archive) { return archive.rfind("PK\5\6"); }

/// An archive within an archive's stored entry, listed in the outer directory as well: both claim the same bytes.
std::string overlapping() {
    // Storing inner unpacked keeps its local header readable within outer, where a directory entry
    // can point to it.
    const std::string inner = write_archive(std::vector<NewEntry>{{"inner", text, false}});
    std::string outer = write_archive(std::vector<NewEntry>{{"outer", inner, false}});
    std::string listed = inner.substr(header_of(inner, "inner", central), 46 + 5);
    // Field 42 holds the place of the local header, which counted from the start of inner and must
    // now count from the start of outer.
    put<std::uint32_t>(listed, 42, header_of(outer, "inner", local));
    const std::size_t end = end_record_of(outer);
    outer.insert(end, listed);
    // The end record has moved back by the inserted entry. Both its counts and the directory's
    // size, 2 * 51 = 102 bytes, are brought in line with two entries; the directory still begins
    // at the same place.
    put<std::uint16_t>(outer, end + listed.size() + 8, 2);
    put<std::uint16_t>(outer, end + listed.size() + 10, 2);
    put<std::uint32_t>(outer, end + listed.size() + 12, 2 * (46 + 5));
    return outer;
}

/// Adds the 64-bit end record that large archives have, with this number of entries.
void add_long_end_record(std::string& archive, std::uint64_t count, std::int64_t misplaced = 0) {
    const std::size_t end = end_record_of(archive);
    // The 64-bit record takes 56 bytes and its locator 20 more, so places from 56 on belong to the
    // locator.
    std::string record = "PK\6\6" + std::string(52, '\0') + "PK\6\7" + std::string(16, '\0');
    std::uint32_t directory[2];  // size and place
    std::memcpy(directory, archive.data() + end + 12, sizeof directory);
    // The record's stated size leaves out its mark and this field: 56 - 12 = 44.
    put<std::uint64_t>(record, 4, 44);
    put<std::uint32_t>(record, 12, 45 << 16 | 45);
    put<std::uint64_t>(record, 24, count);
    put<std::uint64_t>(record, 32, count);
    put<std::uint64_t>(record, 40, directory[0]);
    put<std::uint64_t>(record, 48, directory[1]);
    // The record goes in where the end record stood, so its place is end; misplaced makes the
    // locator point elsewhere.
    put<std::uint64_t>(record, 56 + 8, end + misplaced);
    put<std::uint32_t>(record, 56 + 16, 1);
    // Sets both counts, the size and the place to all ones, the sign that the 64-bit record holds
    // them. Size and place must have been copied out before this.
    std::memset(archive.data() + end + 8, 0xFF, 12);
    archive.insert(end, record);
}

/// Reads every entry, and returns the first error's message.
std::string first_error(const std::string& bytes, const ZipLimits& limits = {}) {
    try {
        Archive archive(bytes, limits);
        for (const std::string& name : archive.names()) archive.read(name);
    } catch (const ZipError& error) {
        return error.what();
    }
    return "";
}

TEST(Zip, WritesWhatTheWordProcessorExpects) {
    // Programs know a package by its first bytes: the entry's name and content follow the header at once.
    EXPECT_EQ(package.substr(30, 8 + type.size()), "mimetype" + type);
    EXPECT_EQ(package.substr(0, 4), "PK\3\4");
    Archive archive(package);
    EXPECT_EQ(archive.names(), (std::vector<std::string>{"mimetype", "Contents/section0.xml", "그림.png"}));
    EXPECT_EQ(archive.read("Contents/section0.xml"), text);
    EXPECT_LT(package.size(), text.size());
    EXPECT_THROW(write_archive(std::vector<NewEntry>{{"a", "1"}, {"a", "2"}}), ZipError);
    EXPECT_EQ(first_error(write_archive({})), "");
}

TEST(Zip, ReplacesEntriesAndCopiesTheOthersAsTheyAreStored) {
    // Data that no longer inflates would not survive being read and packed anew.
    std::string damaged = package;
    damaged[header_of(package, "Contents/section0.xml", local) + 60] ^= 1;
    Archive archive(damaged);
    // Opening does not unpack the entries, so the damage goes unnoticed and the result is equal
    // byte for byte.
    EXPECT_EQ(replace_entries(archive, {}), damaged);

    const std::string changed = replace_entries(archive, {{"그림.png", "new"}, {"Contents/section0.xml", "<x/>"}});
    // Replaced entries keep their position and whether they are packed, whatever the order of the
    // replacements.
    EXPECT_EQ(changed, write_archive(std::vector<NewEntry>{
                           {"mimetype", type, false}, {"Contents/section0.xml", "<x/>"}, {"그림.png", "new", false}}));
    EXPECT_THROW(replace_entries(archive, {{"absent", ""}}), ZipError);
}

TEST(Zip, NamesWhatIsWrong) {
    struct Fault {
        std::string name;
        std::function<void(std::string&)> make;
        std::string message;
    };
    const std::string section = "read 'Contents/section0.xml': ";
    // Cutting 23 bytes removes the 22-byte end record and one more. 2 << 16 | 2 sets both 16-bit
    // counts to 2 in one write, while three entries are listed. UINT32_MAX as a size refers to a
    // 64-bit field that the entry lacks.
    const Fault faults[] = {
        {"sound", [](auto&) {}, ""},
        {"bytes appended", [](auto& zip) { zip += std::string(1000, '\0'); }, ""},
        {"empty", [](auto& zip) { zip.clear(); }, "Not a zip archive"},
        {"truncated", [](auto& zip) { zip.resize(zip.size() - 23); }, "Not a zip archive"},
        {"start cut off", [](auto& zip) { zip.erase(0, 100); }, "Zip archive inconsistent"},
        {"wrong checksum", [](auto& zip) { put_in_headers<std::uint32_t>(zip, checksum, 7); },
         section + "Invalid checksum"},
        {"larger than stated", [](auto& zip) { put_in_headers<std::uint32_t>(zip, size, text.size() - 1); },
         section + "damaged data"},
        {"stated to be empty",
         [](auto& zip) {
             // The checksum of no bytes is 0, so these two fit each other, and only the packed
             // data left over gives the fault away.
             for (const Field field : {checksum, size}) put_in_headers<std::uint32_t>(zip, field, 0);
         },
         section + "damaged data"},
        {"smaller than stated", [](auto& zip) { put_in_headers<std::uint32_t>(zip, size, 50'000'000); },
         section + "damaged data"},
        {"packed size beyond the end", [](auto& zip) { put_in_headers<std::uint32_t>(zip, packed_size, 1 << 30); },
         "entries overlap"},
        {"sizes differ between headers",
         [](auto& zip) { put<std::uint32_t>(zip, header_of(zip, "mimetype", central) + size + 2, 5); },
         "read 'mimetype': damaged data"},
        // Programs that write to a pipe do not know yet how large an entry will be.
        {"local header for 64-bit sizes",
         [](auto& zip) { put<std::uint16_t>(zip, header_of(zip, "mimetype", local) + 4, 45); }, ""},
        {"encrypted", [](auto& zip) { put_in_headers<std::uint16_t>(zip, flags, 1); },
         section + "the entry is encrypted"},
        {"unknown method", [](auto& zip) { put_in_headers<std::uint16_t>(zip, method, 97); },
         section + "unknown compression method 97"},
        {"duplicate names",
         [](auto& zip) {
             // write_archive refuses equal names, so b is renamed afterwards, in both headers.
             zip = write_archive(std::vector<NewEntry>{{"a", "1"}, {"b", "2"}});
             for (Header header : {local, central})
                 zip[header_of(zip, "b", header) + (header == local ? 30 : 46)] = 'a';
         },
         "two entries have the same name"},
        {"half a surrogate pair in a name",
         [](auto& zip) { zip.replace(header_of(zip, "그림.png", central) + 46, 3, "\xED\xA0\x80"); },
         "an entry name is not UTF-8 text"},
        {"zero byte in a name", [](auto& zip) { zip[header_of(zip, "mimetype", central) + 46 + 4] = '\0'; },
         "an entry name is not UTF-8 text"},
        {"more entries than stated", [](auto& zip) { put<std::uint32_t>(zip, end_record_of(zip) + 8, 2 << 16 | 2); },
         "Zip archive inconsistent"},
        {"second disk", [](auto& zip) { put<std::uint16_t>(zip, end_record_of(zip) + 4, 1); },
         "Multi-disk zip archives not supported"},
        {"64-bit size that is not there", [](auto& zip) { put_in_headers<std::uint32_t>(zip, size, UINT32_MAX); },
         "Zip archive inconsistent"},
        {"local header elsewhere",
         [](auto& zip) { put<std::uint32_t>(zip, header_of(zip, "mimetype", central) + 42, 1 << 30); },
         "read 'mimetype': no local header"},
        {"overlapping entries", [](auto& zip) { zip = overlapping(); }, "entries overlap"},
        {"64-bit end record", [](auto& zip) { add_long_end_record(zip, 3); }, ""},
        {"64-bit end record elsewhere", [](auto& zip) { add_long_end_record(zip, 3, 4); }, "Zip archive inconsistent"},
        {"64-bit end record beyond the end", [](auto& zip) { add_long_end_record(zip, 3, INT64_MAX - 9999); },
         "Zip archive inconsistent"},
        {"64-bit number of entries", [](auto& zip) { add_long_end_record(zip, 1ull << 60); },
         "archive has 1152921504606846976 entries, exceeds limit of 10000"},
    };
    for (const Fault& fault : faults) {
        std::string archive = package;
        fault.make(archive);
        EXPECT_EQ(first_error(archive), fault.message) << fault.name;
    }
}

TEST(Zip, StopsAtItsLimits) {
    // 50 MiB and one byte: a is one byte over the default limit for an entry, b exactly at it.
    const std::string bomb(52'428'801, '\0');
    const std::vector<NewEntry> entries{{"a", bomb}, {"b", {bomb.data(), bomb.size() - 1}}};
    // The writer keeps to the limits as well, so it needs a higher one to make this archive.
    const std::string armed = write_archive(entries, {.entry_bytes = bomb.size()});
    EXPECT_EQ(first_error(armed), "entry 'a' decompressed to 52428801 bytes, exceeds limit of 52428800");
    EXPECT_EQ(Archive(armed).read("b").size(), 52'428'800);

    // Each read counts towards the total, even of the same entry: two reads use it up and the
    // third fails.
    Archive archive(package, {.total_bytes = 2 * text.size()});
    archive.read("Contents/section0.xml");
    archive.read("Contents/section0.xml");
    EXPECT_THROW(archive.read("Contents/section0.xml"), ZipError);
    EXPECT_EQ(first_error(package, {.entries = 2}), "archive has 3 entries, exceeds limit of 2");
    EXPECT_EQ(first_error(package, {.entries = 3}), "");
}

TEST(Zip, WritesNothingThatItWouldNotRead) {
    const std::vector<NewEntry> entries{{"a", "12"}, {"bc", "345"}};
    // Each limit is met exactly: two entries, two letters in bc, three bytes in 345, and 2 + 3 = 5
    // in all. The loop below lowers one of them by one and leaves the others at their defaults.
    const ZipLimits just_enough{.entries = 2, .name_bytes = 2, .entry_bytes = 3, .total_bytes = 5};
    const std::string written = write_archive(entries, just_enough);
    EXPECT_EQ(first_error(written, just_enough), "");
    for (const ZipLimits& limits :
         {ZipLimits{.entries = 1}, {.name_bytes = 1}, {.entry_bytes = 2}, {.total_bytes = 4}}) {
        EXPECT_NE(first_error(written, limits), "");
        EXPECT_THROW(write_archive(entries, limits), ZipError);
    }
    // The limits given to the Archive hold for the new archive too: 1234 has four bytes where
    // three are allowed.
    EXPECT_THROW(replace_entries(Archive(written, just_enough), {{"a", "1234"}}), ZipError);
    EXPECT_THROW(write_archive(std::vector<NewEntry>{{"\xED\xA0\x80", ""}}), ZipError);
}

TEST(Zip, IsNotKeptBusyByManyEndRecords) {
    std::vector<NewEntry> entries;
    for (int i = 0; i < 5000; ++i) entries.push_back({std::to_string(i), ""});
    std::string archive = write_archive(entries);
    const std::string record = archive.substr(end_record_of(archive));
    // 2900 records of 22 bytes make 63,800 bytes, within the 65,535 that a comment after the end
    // record may take, so a backward search can meet them all.
    for (int i = 0; i < 2900; ++i) archive.insert(end_record_of(archive), record);
    EXPECT_EQ(first_error(archive), "");  // takes minutes when the directory is read for each of them
}

TEST(Zip, DamagedCopiesGiveAnErrorOrTheSameContent) {
    std::mt19937 random(1);
    // Its entries are read again for one damaged copy after another, and each read counts towards
    // the total, so the limit is lifted.
    Archive sound(package, {.total_bytes = UINT64_MAX});
    int read = 0, refused = 0;
    for (int i = 0; i < 5000; ++i) {
        std::string damaged = package;
        for (unsigned hits = 1 + random() % 3; hits > 0; --hits) {
            // Half of the hits go to the directory, where the decisions are.
            const std::size_t from = random() % 2 ? 0 : header_of(package, "mimetype", central);
            damaged[from + random() % (damaged.size() - from)] = static_cast<char>(random());
        }
        // About one copy in eight is also cut, to a length from 0 to one byte less than before.
        if (random() % 8 == 0) damaged.resize(random() % damaged.size());
        try {
            Archive archive(damaged);
            // Damage may change a name, so a missing entry is passed over; what can be read must
            // be unchanged.
            for (const std::string& name : sound.names())
                if (archive.holds(name)) {
                    EXPECT_EQ(archive.read(name), sound.read(name));
                    ++read;
                }
            EXPECT_EQ(Archive(replace_entries(archive, {})).names(), archive.names());
        } catch (const ZipError&) {
            ++refused;
        }
    }
    // Shows that both outcomes were met often; otherwise an Archive that refused each copy would
    // pass as well.
    EXPECT_GT(read, 100);
    EXPECT_GT(refused, 100);
}

}  // namespace
}  // namespace quirebox
