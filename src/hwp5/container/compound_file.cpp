/*
 * Opens a compound file held in memory and gives out its streams by path. The constructor reads
 * the header, the sector table, the directory and then the small sectors, and each of these steps
 * follows chains or offsets that the one before has supplied. Both kinds of sector go through
 * Sectors, which marks what it hands out, so a chain that loops or runs into another ends in an
 * error. After that the map of entries no longer changes, and the pointers from find and
 * streams_in stay valid as long as the object.
 */
#include "hwp5/container/compound_file.h"

#include <algorithm>

#include "foundation/little_endian.h"
#include "foundation/text.h"
#include "hwp5/error.h"

namespace quirebox::hwp5 {
namespace {

constexpr std::size_t header_size = 512, entry_size = 128, small_sector_size = 64;
constexpr std::size_t large_stream_size = 4096;  // smaller ones lie in the small sectors
constexpr std::uint32_t root = 0;

/// Places in the header and in an entry of the directory.
namespace header_at {
constexpr std::size_t version = 26, sector_shift = 30, table_sectors = 44, directory = 48, small_table = 60,
                      more_table_list = 68, table_list = 76;
}
namespace entry_at {
constexpr std::size_t name_size = 64, type = 66, left = 68, right = 72, child = 76, first_sector = 116, size = 120;
}
enum EntryType : std::uint8_t { Storage = 1, Stream = 2 };

/// The largest numbers mark the end of a chain, a missing neighbour and so on.
bool is_mark(std::uint32_t number) { return number >= 0xFFFFFFFA; }

template <class Number = std::uint32_t>
Number number_at(std::string_view bytes, std::size_t offset) {
    if (const auto number = read_little_endian<Number>(bytes, offset)) return *number;
    throw CompoundFileError("the file ends within its tables");
}

}  // namespace

// Rounded up, so that a partly filled last sector counts: 1000 bytes in sectors of 512 make two,
// the second with 488 bytes.
CompoundFile::Sectors::Sectors(std::string_view bytes, std::size_t size)
    : bytes(bytes), size(size), taken((bytes.size() + size - 1) / size) {}

/// Some programs do not fill up the last sector.
std::string_view CompoundFile::Sectors::take(std::uint32_t sector) {
    if (sector >= taken.size()) throw CompoundFileError(filled("sector {} lies behind the end of the file", sector));
    if (taken[sector]) throw CompoundFileError(filled("sector {} is used twice", sector));
    taken[sector] = true;
    return bytes.substr(sector * size, size);
}

std::string CompoundFile::Sectors::take_chain(std::uint32_t sector, std::optional<std::uint64_t> length) {
    std::string content;
    // The length comes from the file and may be absurd, so no more is reserved than the bytes
    // there are.
    content.reserve(std::min<std::uint64_t>(length.value_or(0), bytes.size()));
    const std::uint64_t wanted = length.value_or(UINT64_MAX);
    // This ends even for a table that runs in circles, since take refuses a sector it has given
    // before. A length of 0 touches no sector.
    while (content.size() < wanted && !is_mark(sector)) {
        // Cuts the last sector to what is still wanted: 700 bytes are 512 from the first sector
        // and 188 from the second.
        content += take(sector).substr(0, wanted - content.size());
        sector = number_at(table, sector * sizeof sector);
    }
    // The chain came to its mark before the length was reached.
    if (length && content.size() < wanted)
        throw CompoundFileError(filled("the stream ends after {} of {} bytes", content.size(), wanted));
    return content;
}

CompoundFile::CompoundFile(std::string_view bytes) {
    if (!bytes.starts_with(signature)) throw CompoundFileError("input does not begin like a compound file");
    if (bytes.size() < header_size) throw CompoundFileError("the file ends within its header");
    const auto shift = number_at<std::uint16_t>(bytes, header_at::sector_shift);
    if (shift != 9 && shift != 12) throw CompoundFileError(filled("unknown sector shift {}", shift));
    const std::size_t sector_size = std::size_t{1} << shift;

    // The header takes up a whole sector, 4096 bytes of it when the shift is 12, and sector 0
    // begins behind it. The minimum keeps substr from throwing on a file shorter than that.
    large_ = {bytes.substr(std::min(sector_size, bytes.size())), sector_size};
    read_sector_table(bytes.substr(0, header_size));
    const std::string directory = large_.take_chain(number_at(bytes, header_at::directory));
    read_directory(directory, number_at<std::uint16_t>(bytes, header_at::version) > 3);

    // The root is the first entry, so the offsets within an entry hold for the directory as a
    // whole.
    small_bytes_ = large_.take_chain(number_at(directory, entry_at::first_sector));  // the root's
    // A view into small_bytes_, which must stay as it is from here on. The table is set afterwards
    // because this assignment replaces the whole object.
    small_ = {small_bytes_, small_sector_size};
    small_.table = large_.take_chain(number_at(bytes, header_at::small_table));
}

/// The header lists the first sectors of the table. The list goes on in sectors that each end with the next one.
void CompoundFile::read_sector_table(std::string_view header) {
    // From offset 76 to the end of the header there are 436 bytes, room for 109 sector numbers.
    std::string_view list = header.substr(header_at::table_list);
    std::uint32_t more = number_at(header, header_at::more_table_list);
    for (auto left = number_at(header, header_at::table_sectors); left > 0; --left) {
        if (list.empty()) {
            list = large_.take(more);
            // The last four bytes are the link and not a table sector: a list sector of 512 bytes
            // holds 127 numbers. One cut short by the end of the file fails here.
            more = number_at(list, large_.size - sizeof more);
            list.remove_suffix(sizeof more);
        }
        const std::uint32_t sector = number_at(list, 0);
        // A mark ends the table even if the header has announced more sectors.
        if (is_mark(sector)) return;
        large_.table += large_.take(sector);
        list.remove_prefix(sizeof sector);
    }
}

/// The entries of each storage form a binary tree. Programs differ in how they sort it, so all of it is visited.
void CompoundFile::read_directory(std::string_view directory, bool has_long_sizes) {
    struct Link {
        std::uint32_t storage, index;
    };
    std::vector<Link> links{{root, number_at(directory, entry_at::child)}};
    // At least one, for the root: a directory of 80 to 127 bytes has passed the read above but
    // holds no whole entry.
    std::vector<bool> visited(std::max<std::size_t>(directory.size() / entry_size, 1));
    visited[root] = true;
    // The stack of links replaces recursion, so a tree as deep as a list does no harm to the call
    // stack. No entry is visited twice, which bounds the loop.
    while (!links.empty()) {
        const auto [storage, index] = links.back();
        links.pop_back();
        if (is_mark(index)) continue;
        if (index >= visited.size()) throw CompoundFileError(filled("directory entry {} does not exist", index));
        if (visited[index]) throw CompoundFileError(filled("directory entry {} is used twice", index));
        visited[index] = true;

        const std::string_view bytes = directory.substr(index * entry_size, entry_size);
        const auto type = number_at<std::uint8_t>(bytes, entry_at::type);
        links.push_back({storage, number_at(bytes, entry_at::left)});
        links.push_back({storage, number_at(bytes, entry_at::right)});
        // Neighbours belong to the same storage, children to this one. Entries of other types get
        // no place in the map, but their neighbours are still followed.
        if (type == Storage) links.push_back({index, number_at(bytes, entry_at::child)});
        else if (type != Stream) continue;

        std::string name = utf8_from_utf16le(bytes.substr(0, entry_at::name_size));
        // What follows the first zero is not part of the name; without a zero the whole field
        // counts.
        name.resize(std::min(name.find('\0'), name.size()));
        // Where sizes have 32 bits, some programs leave rubbish behind them.
        const auto size =
            has_long_sizes ? number_at<std::uint64_t>(bytes, entry_at::size) : number_at(bytes, entry_at::size);
        const Entry entry{name, type == Stream, index, number_at(bytes, entry_at::first_sector), size};
        // Names must differ by more than case within one storage, but may recur in another.
        if (!entries_.try_emplace({storage, upper_case(name)}, entry).second)
            throw CompoundFileError(filled("two entries are named '{}'", name));
    }
}

const CompoundFile::Entry* CompoundFile::find(std::string_view path) const {
    const Entry* entry = nullptr;
    // The first call drops the empty text before the leading slash; the loop then goes down one
    // storage for each name.
    for (take_until('/', path); !path.empty();) {
        const auto found = entries_.find({entry ? entry->index : root, upper_case(take_until('/', path))});
        if (found == entries_.end()) return nullptr;
        entry = &found->second;
    }
    return entry;
}

std::vector<const CompoundFile::Entry*> CompoundFile::streams_in(std::string_view storage) const {
    std::vector<const Entry*> streams;
    const Entry* parent = find(storage);
    if (!parent) return streams;
    // Keys sort by storage first, so the entries of storage 3 lie from {3, ""} up to, but without,
    // {4, ""}.
    const auto end = entries_.lower_bound({parent->index + 1, {}});
    for (auto child = entries_.lower_bound({parent->index, {}}); child != end; ++child)
        if (child->second.is_stream) streams.push_back(&child->second);
    return streams;
}

std::string CompoundFile::read(const Entry& stream) {
    // A stream of 4095 bytes is looked up in the small sectors, one of 4096 in the large ones.
    return (stream.size < large_stream_size ? small_ : large_).take_chain(stream.first_sector, stream.size);
}

}  // namespace quirebox::hwp5
