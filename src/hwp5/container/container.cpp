/*
 * Opens the compound file and copies the streams of a HWP 5.0 document into a Hwp5Container. The
 * file header has to be read first, as it tells whether DocInfo and the sections must be inflated
 * and whether the text is locked away. StreamReader carries the compound file and the container's
 * budget through these steps and turns container errors into Hwp5Error. Text streams that are not
 * read are listed in unread_text, while binary data is kept as stored.
 */
#include "hwp5/container/container.h"

#include <algorithm>

#include "foundation/little_endian.h"
#include "hwp5/container/compound_file.h"
#include "hwp5/error.h"
#include "hwp5/records/bits.h"
#include "zip/inflate.h"

namespace quirebox::hwp5 {
namespace {

constexpr std::uint64_t max_stream_size = 500 * 1024 * 1024;
constexpr std::size_t max_ratio = 100;  // of record streams; real ones reach 12, but bitmaps more than this
constexpr std::size_t max_sections = 256, max_bin_data = 10'000;

template <class... Values>
[[noreturn]] void fail(std::string_view what, const Values&... values) {
    throw Hwp5Error(Hwp5Error::Cfb, {filled(what, values...)});
}

// ---- Files of other formats that end in .hwp

constexpr std::string_view is_zip =
    "input has a ZIP signature (PK..), not an HWP5 OLE2/CFB container; it looks like an HWPX file saved with a .hwp "
    "extension — open it through the HWPX path instead";

// None of these begins like a compound file, so they would be refused anyway, but without a word
// on what they are. The messages go through filled, where a "{}" would count as a placeholder.
constexpr struct {
    std::string_view begin, message;
} look_alikes[] = {
    {"PK\3\4", is_zip},
    {"PK\5\6", is_zip},
    {"SCDS",
     "input has a Hancom secured-document signature (SCDS..), not a plain HWP5 OLE2/CFB container; remove the document "
     "protection in 한글 and re-save as HWP before converting"},
    {"HWP Document File V", "open: input is HWP 3.0 or older, not an HWP5 OLE2/CFB container; re-save it as HWP 5.0"},
};

// CompoundFile can be neither copied nor moved, so it is built directly in the caller's variable.
// An Hwp5Error from fail is no CompoundFileError and passes the handler unchanged.
CompoundFile open_compound_file(std::string_view bytes) try {
    for (const auto& [begin, message] : look_alikes)
        if (bytes.starts_with(begin)) fail(message);
    return CompoundFile(bytes);
} catch (const CompoundFileError& error) {
    fail("open: {}", error.message);
}

// ---- Streams

Hwp5FileHeader parse_file_header(std::string_view bytes) {
    constexpr std::size_t size = 256;
    // The two reads below dereference without a check and rely on this one.
    if (bytes.size() < size)
        throw Hwp5Error(Hwp5Error::NotValid,
                        {filled("FileHeader stream too short: {} bytes (expected {})", bytes.size(), size)});
    if (!bytes.starts_with("HWP Document File"))
        throw Hwp5Error(Hwp5Error::NotValid, {"missing or invalid HWP5 signature"});
    const auto version = *read_little_endian<std::uint32_t>(bytes, 32);
    const auto flags = *read_little_endian<std::uint32_t>(bytes, 36);
    // One byte for each part, the highest first: 0x05000205 gives 5, 0, 2 and 5.
    const auto part = [version](unsigned first) { return std::to_string(bits(version, first, first + 7)); };
    if (version < 0x05000000) throw Hwp5Error(Hwp5Error::UnsupportedVersion, {part(24), part(16), part(8), part(0)});
    if (bit(flags, 1)) throw Hwp5Error(Hwp5Error::PasswordProtected, {});
    return {version, bit(flags, 0), bit(flags, 2)};
}

std::string inflate_with_ratio_guard(std::string_view stored, std::string_view path) {
    std::optional<std::string> content = inflate_hwp5_stream(stored);
    if (!content) throw record_error(0, filled("decompression failed: {}", damaged_deflate));
    // Whole numbers are compared, so 1,000 stored bytes may become 100,999 but not 101,000. An
    // empty stream counts as 0, which avoids a division by zero.
    if (const std::size_t ratio = stored.empty() ? 0 : content->size() / stored.size(); ratio > max_ratio)
        fail("stream '{}' decompression ratio {} exceeds limit {}", path, ratio, max_ratio);
    return std::move(*content);
}

struct StreamReader {
    CompoundFile& file;
    Budget& budget;

    bool has(std::string_view path) const {
        const CompoundFile::Entry* entry = file.find(path);
        return entry && entry->is_stream;
    }

    // Stored bytes are returned as they are and cost no budget here; only what inflating adds is
    // charged.
    std::string read(std::string_view path, bool is_compressed = false) const try {
        // Also refuses a storage of that name, and makes sure that find below does not return
        // null.
        if (!has(path)) throw Hwp5Error(Hwp5Error::MissingStream, {std::string(path)});
        std::string content = file.read(*file.find(path));
        if (content.size() > max_stream_size) fail("stream '{}' exceeds {} bytes", path, max_stream_size);
        if (!is_compressed) return content;
        std::string inflated = inflate_with_ratio_guard(content, path);
        budget.charge_growth(path, content, inflated, 1);
        return inflated;
    } catch (const CompoundFileError& error) {
        fail("read '{}': {}", path, error.message);
    }
};

void read_sections(const StreamReader& streams, Hwp5Container& container) {
    std::vector<const CompoundFile::Entry*> unread = streams.file.streams_in("/BodyText");
    // Sections count up from 0 without a gap. With Section0, Section1 and Section3, the first two
    // are read and the third is reported as unread, as are those beyond the limit.
    while (container.sections.size() < max_sections) {
        const std::string path = section_path(container.sections.size());
        if (!streams.has(path)) break;
        container.sections.push_back(streams.read(path, container.file_header.is_compressed));
        // Works by address: find and streams_in both point to the same entry in the map.
        std::erase(unread, streams.file.find(path));
    }
    for (const auto* stream : unread) container.unread_text.push_back("/BodyText/" + stream->name);
    if (!container.file_header.is_for_distribution) return;  // other files may have a ViewText, too: a mere copy
    for (const auto* stream : streams.file.streams_in("/ViewText"))
        container.unread_text.push_back("/ViewText/" + stream->name);
}

void read_bin_data(const StreamReader& streams, Hwp5Container& container) {
    const auto entries = streams.file.streams_in("/BinData");
    // Checked before the first of them is read.
    if (entries.size() > max_bin_data) fail("BinData entry count {} exceeds limit {}", entries.size(), max_bin_data);
    for (const auto* entry : entries) container.bin_data[entry->name] = streams.read("/BinData/" + entry->name);
}

}  // namespace

std::string section_path(std::size_t index) { return filled("/BodyText/Section{}", index); }

// Tries the data without a wrapper first, then with that of zlib. Only when both fail does it
// return none, which callers must tell apart from the empty string for an empty stream.
std::optional<std::string> inflate_hwp5_stream(std::string_view stored) {
    if (stored.empty()) return std::string();
    for (const DeflateWrapper wrapper : {DeflateWrapper::None, DeflateWrapper::Zlib}) {
        auto content = inflate_up_to(max_stream_size, stored, wrapper);
        if (content) return std::move(*content);
        // Too much output ends the attempt at once, as this is a limit and not a sign of the wrong
        // wrapper.
        if (content.error() == InflateFault::TooLarge) fail("decompressed stream exceeds {} bytes", max_stream_size);
    }
    return {};
}

Hwp5Container open_hwp5_container(std::string_view bytes) {
    CompoundFile file = open_compound_file(bytes);
    Hwp5Container container{.budget = Budget(bytes.size())};
    // Refers to the budget inside the container, so what reading costs is already deducted when
    // the container is returned.
    const StreamReader streams{file, container.budget};
    container.file_header = parse_file_header(streams.read("/FileHeader"));
    container.doc_info = streams.read(doc_info_path, container.file_header.is_compressed);
    read_sections(streams, container);
    read_bin_data(streams, container);
    constexpr std::string_view summary = "/\5HwpSummaryInformation";
    // The summary may be missing, whereas read throws if the file header or DocInfo is. It is
    // never inflated.
    if (streams.has(summary)) container.summary_information = streams.read(summary);
    return container;
}

}  // namespace quirebox::hwp5
