/*
 * Cuts a stream of records into one flat vector and finds the tree in it by the level in each
 * header. Every record stores how many of those behind it stand below it, so children and siblings
 * are reached by pointer steps inside the vector. Those steps hold only while the records stay
 * where they are. read_record_stream builds all this, and the lookups walk it without changing it.
 */
#include "hwp5/records/record.h"

#include <algorithm>
#include <utility>

#include "foundation/little_endian.h"
#include "hwp5/error.h"
#include "hwp5/records/bits.h"

namespace quirebox::hwp5 {
namespace {

constexpr std::size_t max_records = 5'000'000, max_record_size = 64 * 1024 * 1024;

std::uint32_t take_word(std::string_view& bytes, std::string_view name, std::size_t offset) {
    const auto word = read_little_endian<std::uint32_t>(bytes, 0);
    if (!word) throw record_error(offset, filled("failed to read {}: {}", name, ends_too_early));
    bytes.remove_prefix(sizeof *word);
    return *word;
}

/// The largest size that a header has room for says that the real one follows.
std::string_view take_data(std::string_view& bytes, std::size_t size) {
    // A record of exactly 4095 bytes needs the extra word too, since 0xFFF in the header is not
    // taken as a size.
    if (size == 0xFFF) size = take_word(bytes, "extended size", 4);
    if (size > max_record_size)
        throw record_error(0, filled("record size {} exceeds cap of {} bytes", size, max_record_size));
    if (size > bytes.size())
        throw record_error(0, filled("failed to read record data ({} bytes): {}", size, ends_too_early));
    return std::exchange(bytes, bytes.substr(size)).substr(0, size);
}

}  // namespace

bool is_known(RecordKind kind) {
    static constexpr std::pair<int, int> tags[] = {{16, 28}, {30, 32}, {66, 88}, {90, 98}, {115, 115}};
    const int tag = std::to_underlying(kind);
    return std::ranges::any_of(tags, [tag](const auto& range) { return tag >= range.first && tag <= range.second; });
}

const Hwp5Record* Hwp5Record::child(RecordKind wanted) const {
    for (const Hwp5Record& record : children())
        if (record.kind == wanted) return &record;
    return nullptr;
}

// `header` must be a child of `parent`, or the walk could miss the end. Unknown kinds do not end
// the range, so whoever walks it can meet them between the paragraphs.
Siblings paragraphs_behind(const Hwp5Record& header, const Hwp5Record& parent) {
    const Hwp5Record* end = header.behind();
    while (end != parent.behind() && (end->kind == RecordKind::ParaHeader || !is_known(end->kind))) end = end->behind();
    return {header.behind(), end};
}

std::vector<ParagraphList> lists_of(const Hwp5Record& parent) {
    std::vector<ParagraphList> lists;
    for (const Hwp5Record& child : parent.children())
        if (child.kind == RecordKind::ListHeader) lists.push_back({&child, paragraphs_behind(child, parent)});
    return lists;
}

std::vector<Hwp5Record> read_record_stream(std::string_view bytes) {
    struct Parent {
        std::size_t index;
        int level;
    };
    std::vector<Hwp5Record> records(1);
    std::vector<Parent> parents{{0, -1}};
    // Sets the counts of the open records at this level or deeper, once all that stands below them
    // is in the list. For levels 0, 1, 1, 0 the fourth record closes the third with 4 - 3 - 1 = 0
    // and the first with 4 - 1 - 1 = 2.
    const auto close_from = [&](int level) {
        for (; !parents.empty() && parents.back().level >= level; parents.pop_back())
            records[parents.back().index].descendants =
                static_cast<std::uint32_t>(records.size() - parents.back().index - 1);
    };
    for (std::string_view rest = bytes; !rest.empty();) {
        // The root is counted too, so max_records real ones still fit.
        if (records.size() > max_records)
            throw record_error(bytes.size() - rest.size(),
                               filled("record count exceeds cap of {} per stream", max_records));
        const std::uint32_t header = take_word(rest, "record header word", 0);
        const auto level = static_cast<int>(bits(header, 10, 19));
        close_from(level);
        // The index is that of the record pushed next, so this has to come before that push.
        parents.push_back({records.size(), level});
        records.push_back(
            {.kind = static_cast<RecordKind>(bits(header, 0, 9)), .data = take_data(rest, bits(header, 20, 31))});
    }
    // Levels from headers are not negative, so only this call closes the root, which has level -1.
    close_from(-1);
    return records;
}

}  // namespace quirebox::hwp5
