/*
 * Turns the property set of the summary stream into Metadata. The header is checked and its one
 * section cut out, then the table of properties is listed, and last each value is decoded by its
 * type and filed by its id. Later steps lean on the bounds that earlier ones have checked, so
 * their order matters. A fault throws and discards the properties read so far; the error gives
 * offset 0 wherever the fault lies.
 */
#include "hwp5/container/summary.h"

#include <algorithm>

#include "foundation/iso_time.h"
#include "foundation/little_endian.h"
#include "foundation/text.h"
#include "hwp5/error.h"

namespace quirebox::hwp5 {
namespace {

constexpr std::size_t header_size = 48, max_properties = 256, max_text_bytes = 65'536;
enum ValueType : std::uint32_t { Bytes = 30, Units = 31, Time = 64 };

template <class... Values>
void require(bool holds, std::string_view otherwise, const Values&... values) {
    if (!holds) throw record_error(0, filled(otherwise, values...));
}

/// Whoever asks has made sure that it is there.
std::uint32_t word_at(std::string_view bytes, std::size_t offset) {
    // If it is not there, value() throws std::bad_optional_access, which is no Hwp5Error and which
    // read_metadata does not catch.
    return read_little_endian<std::uint32_t>(bytes, offset).value();
}

// ---- Values: their type, then a length and a text, or a time

std::string without_zeros_behind(std::string text) { return text.erase(text.find_last_not_of('\0') + 1); }

// The caller has checked the eight bytes of type and length; the text begins behind them.
std::string read_bytes(std::string_view value) {
    const std::size_t size = word_at(value, 4);
    require(size <= max_text_bytes, "VT_LPSTR: length {} exceeds cap {} (DoS guard)", size, max_text_bytes);
    require(size + 8 <= value.size(), "VT_LPSTR: length {} overruns property body", size);
    std::string text;
    for (std::string_view rest = value.substr(8, size); !rest.empty();) {
        const std::size_t character = character_size(rest);
        text += character == 0 ? "\uFFFD" : rest.substr(0, character);
        // Where character_size gives 0, a single byte is replaced and skipped. Without the minimum
        // of 1 the loop would never end.
        rest.remove_prefix(std::max<std::size_t>(character, 1));
    }
    return without_zeros_behind(std::move(text));
}

std::string read_units(std::string_view value) {
    // The length counts units of two bytes, so the cap of 65,536 bytes allows 32,768 of them.
    const std::size_t units = word_at(value, 4), size = 2 * units;
    require(size <= max_text_bytes, "VT_LPWSTR: byte length {} exceeds cap {} (DoS guard)", size, max_text_bytes);
    require(size + 8 <= value.size(), "VT_LPWSTR: length {} ({} bytes) overruns body", units, size);
    std::string_view text = value.substr(8, size);
    // A byte order mark would otherwise end up in the text.
    if (text.starts_with("\xFF\xFE")) text.remove_prefix(2);
    return without_zeros_behind(utf8_from_utf16le(text));
}

/// Empty for times that nobody means.
std::string read_time(std::uint32_t id, std::string_view value) {
    using namespace std::chrono;
    const auto ticks = read_little_endian<std::uint64_t>(value, 4);
    // A time needs twelve bytes, four for the type and eight for the ticks, but the caller has
    // made sure of only eight.
    require(ticks.has_value(), "HwpSummaryInformation: pid={} FILETIME body too short", id);
    const sys_seconds time = from_file_time(*ticks);
    // Keeps times from 1970 up to the end of the year 9999. Zero ticks mean 1601 and so give an
    // empty text, which apply_time drops.
    return time >= sys_seconds() && time < sys_days(year(10'000) / 1 / 1) ? iso_time(time) : std::string();
}

// ---- Where they go

std::vector<std::string> split_keywords(std::string_view text) {
    std::vector<std::string> words;
    // Empty pieces are dropped: "a;;b;" gives "a" and "b".
    while (!text.empty())
        if (const std::string_view word = trimmed(take_until(';', text)); !word.empty()) words.emplace_back(word);
    return words;
}

void apply_summary_property(std::uint32_t id, std::string text, Metadata& metadata) {
    // An empty text leaves the field as it is. Otherwise a later property with the same id
    // replaces an earlier one.
    if (text.empty()) return;
    switch (id) {
        case 2: metadata.title = std::move(text); break;
        case 3: metadata.subject = std::move(text); break;
        case 4: metadata.author = std::move(text); break;
        case 5: metadata.keywords = split_keywords(text); break;
        case 6: metadata.description = std::move(text); break;
        case 8: metadata.last_saved_by = std::move(text); break;
        case 20: metadata.extras["date"] = std::move(text); break;
        case 21: metadata.extras["appname"] = std::move(text); break;
        // Unknown ids are kept under their number: 14 becomes "pid_0xe".
        default: metadata.extras["pid_" + hex_text(id)] = std::move(text);
    }
}

void apply_time(std::uint32_t id, std::string time, Metadata& metadata) {
    if (time.empty()) return;
    // The suffix below keeps a time apart from a text with the same id.
    if (id == 12) metadata.created = std::move(time);
    else if (id == 13) metadata.modified = std::move(time);
    else metadata.extras["pid_" + hex_text(id) + "_time"] = std::move(time);
}

// ---- The property set

/// Its size, the number of properties, the id and the offset of each, and their values.
std::string_view find_section(std::string_view bytes) {
    // The caller has made sure of 48 bytes, enough for the fixed offsets read here, up to the four
    // bytes at 44.
    const auto mark = *read_little_endian<std::uint16_t>(bytes, 0);
    require(mark == 0xFFFE, "HwpSummaryInformation: bad BOM {}, expected 0xfffe", hex_text(mark, 4));
    const std::uint32_t sections = word_at(bytes, 24), start = word_at(bytes, 44);
    require(sections == 1, "HwpSummaryInformation: unsupported section count {}", sections);
    // Leaves room for the size and the count that are read next. The subtraction cannot wrap,
    // given those 48 bytes.
    require(start <= bytes.size() - 8, "HwpSummaryInformation: section start {} past stream end {}", hex_text(start),
            bytes.size());
    bytes.remove_prefix(start);
    const std::size_t size = word_at(bytes, 0), count = word_at(bytes, 4);
    require(size <= bytes.size(), "HwpSummaryInformation: section_len {} > slice {}", size, bytes.size());
    require(count <= max_properties, "HwpSummaryInformation: property_count {} exceeds cap {}", count, max_properties);
    // Eight bytes for size and count and eight for each property: three properties need 32.
    require(8 * count + 8 <= size, "HwpSummaryInformation: property table overruns section");
    return bytes.substr(0, size);
}

struct Property {
    std::uint32_t id, offset;
};

std::vector<Property> list_properties(std::string_view section) {
    std::vector<Property> properties;
    // Starts at 1 because size and count fill the first eight bytes; the first pair is at 8, the
    // second at 16.
    for (std::size_t i = 1; i <= word_at(section, 4); ++i) {
        const std::uint32_t id = word_at(section, 8 * i), offset = word_at(section, 8 * i + 4);
        require(offset < section.size(), "HwpSummaryInformation: property pid={} offset {} past section_len {}", id,
                hex_text(offset), section.size());
        // The guard is needed because the arguments, back() among them, are evaluated even when
        // the condition holds. Equal offsets are refused, too.
        if (!properties.empty())
            require(
                offset > properties.back().offset,
                "HwpSummaryInformation: property table not monotonic (pid={} offset={} <= prev={}) — cycle/DoS guard",
                id, hex_text(offset), hex_text(properties.back().offset));
        properties.push_back({id, offset});
    }
    return properties;
}

}  // namespace

Metadata parse_summary_information(std::string_view bytes) {
    Metadata metadata;
    // Also the way out for a document without a summary, for which the caller passes an empty
    // text.
    if (bytes.size() < header_size) return metadata;
    const std::string_view section = find_section(bytes);
    for (const auto [id, offset] : list_properties(section)) {
        // Reaches to the end of the section, not to the next property, so lengths are checked
        // against that end.
        const std::string_view value = section.substr(offset);
        require(value.size() >= 8, "HwpSummaryInformation: pid={} body too short", id);
        // Values of other types are passed over without a warning.
        switch (word_at(value, 0)) {
            case Bytes: apply_summary_property(id, read_bytes(value), metadata); break;
            case Units: apply_summary_property(id, read_units(value), metadata); break;
            case Time: apply_time(id, read_time(id, value), metadata); break;
        }
    }
    return metadata;
}

}  // namespace quirebox::hwp5
