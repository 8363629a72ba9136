/*
 * Walks the records below the root once and appends each table entry to the vector of its kind, so
 * that its index follows from the order of the records. An entry that cannot be parsed is replaced
 * by a default one, which keeps the indexes of those after it. Tab definitions, bullets and
 * numberings pass on the reason in a warning; other failures report the tag of the record at most.
 */
#include "hwp5/records/doc_info.h"

#include <utility>

namespace quirebox::hwp5 {
namespace {

/// References have 16 bits, so nothing can name what stands behind. Four bytes of a damaged record become a thousand
/// in a package.
constexpr std::size_t max_table_size = 0x10000;

template <class... Values>
std::unexpected<Hwp5Error> fault(std::size_t offset, std::string_view what, const Values&... values) {
    return std::unexpected(record_error(offset, filled(what, values...)));
}

std::expected<record::TabDef, Hwp5Error> parse_tab_def(std::string_view data) {
    const auto count = read_little_endian<std::int32_t>(data, 4);
    if (!count) return fault(0, "TabDef too short: {} bytes (expected >= 8)", data.size());
    if (*count < 0) return fault(4, "TabDef has negative tab_count: {}", *count);
    // The negative count is ruled out first, since the cast would make it huge. 3 tab stops need
    // exactly 32 bytes; both fewer and more are faults.
    const std::size_t size = 8 + 8 * static_cast<std::size_t>(*count);
    if (data.size() < size)
        return fault(8, "TabDef truncated: {} bytes (need {} for {} tab stops)", data.size(), size, *count);
    if (data.size() > size)
        return fault(size, "TabDef has {} unexpected trailing bytes after {} tab stops", data.size() - size, *count);
    return parse_record<record::TabDef>(data);
}

std::expected<record::Bullet, Hwp5Error> parse_bullet(std::string_view data) {
    // The reader's own error is given up for one that tells the size of the record.
    if (const auto bullet = parse_record<record::Bullet>(data)) return bullet;
    return fault(0, "Bullet too short: {} bytes (expected >= 23)", data.size());
}

/// Puts one record into its table.
struct Filing {
    const Hwp5Record& record;
    Hwp5Warnings& warnings;

    void skip() const { warnings.add(Hwp5Warning::UnsupportedTag, {value_text(std::to_underlying(record.kind))}); }

    template <class Layout>
    void add(std::vector<Layout>& table, std::optional<Layout> entry) const {
        // Indexes 0 to 0xFFFF can be filled; each record after that costs a warning and no memory
        // in the table.
        if (table.size() == max_table_size) return skip();
        table.push_back(entry ? std::move(*entry) : Layout{});
    }
    template <class Layout>
    std::optional<Layout> parse() const {
        // Only warns and returns none; it is `add` that puts the default entry in the place of the
        // record.
        if (auto parsed = parse_record<Layout>(record.data)) return std::move(*parsed);
        return skip(), std::nullopt;
    }
    template <class Layout>
    void add(std::vector<Layout>& table) const {
        add(table, parse<Layout>());
    }
    /// For the tables whose warnings say what is wrong.
    template <class Layout>
    void add(std::vector<Layout>& table, std::expected<Layout, Hwp5Error> parsed, std::string subject,
             std::string_view name, std::size_t first_id) const {
        if (parsed) return add(table, std::optional(std::move(*parsed)));
        // The slot is worked out before the default entry is added. With two entries there, the
        // next bullet is slot 3, as bullets count from 1, and the next tab definition is slot 2.
        warnings.add(Hwp5Warning::ParserFallback,
                     {std::move(subject), filled("{} slot {} could not be parsed: {}", name, first_id + table.size(),
                                                 parsed.error().message)});
        add(table, std::optional<Layout>());
    }
};

}  // namespace

Hwp5DocInfo parse_doc_info(const Hwp5Record& root, std::uint32_t file_version, Hwp5Warnings& warnings) {
    Hwp5DocInfo info;
    for (const Hwp5Record& record : root.all_below()) {
        const Filing filing{record, warnings};
        switch (record.kind) {
            using enum RecordKind;
            case IdMappings:
                // A damaged record leaves the mappings as they were.
                if (const auto mappings = filing.parse<record::IdMappings>()) info.id_mappings = mappings;
                break;
            case BinData:  // that of a picture outside the file holds paths instead
                // A failure files a default entry without a warning, so the `bin_item` of
                // pictures, a place counted from 1, still meets the right record.
                filing.add(info.bin_data, {parse_record<record::BinData>(record.data).value_or(record::BinData{})});
                break;
            case FaceName: filing.add(info.face_names); break;
            case BorderFill: filing.add(info.border_fills); break;
            case CharShape: filing.add(info.char_shapes); break;
            case ParaShape: filing.add(info.para_shapes); break;
            case Style: filing.add(info.styles); break;
            case TabDef:
                filing.add(info.tab_defs, parse_tab_def(record.data), "tab_def.parse", "tab definition", 0);
                break;
            case Bullet: filing.add(info.bullets, parse_bullet(record.data), "bullet.parse", "bullet", 1); break;
            case Numbering:
                // The layout of a numbering depends on the file version, so the record brings it
                // along before its fields are read.
                filing.add(info.numberings, parse_record(record.data, record::Numbering{file_version}),
                           "numbering.parse", "numbering", 1);
                break;
            default:
                // Known kinds that have no table here are passed over silently.
                if (!is_known(record.kind)) filing.skip();
        }
    }
    return info;
}

}  // namespace quirebox::hwp5
