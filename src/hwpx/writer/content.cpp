/*
 * Writes the package's content part: metadata, a manifest of the files, and a spine that gives the
 * reading order. encode_content_hpf gathers header, sections, settings and the caller's items in
 * one list, then goes through it twice, for the manifest and for the spine. binary_item makes an
 * item for a binary file, with the media type chosen by its ending. Metadata beyond the limits
 * throws midway, which leaves the output unfinished.
 */
#include "hwpx/writer/content.h"

#include <algorithm>
#include <optional>

#include "foundation/text.h"
#include "hwpx/error.h"
#include "hwpx/mapping/metadata.h"
#include "hwpx/package_names.h"
#include "hwpx/writer/part.h"

namespace quirebox {
namespace {

void write_property_text(std::string_view text, XmlWriter& out) {
    // Counts bytes, not characters. A text of just the limit passes.
    if (text.size() > max_property_bytes)
        throw invalid_structure("metadata text exceeds limit of {} bytes", {std::to_string(max_property_bytes)});
    out.text(text);
}

void write_opf_meta(std::string_view name, const std::optional<std::string>& value, XmlWriter& out) {
    out.open("opf:meta");
    out.attribute("name", name);
    out.attribute("content", "text");
    // A missing value still gets its element, so it looks the same as an empty one.
    if (value) write_property_text(*value, out);
    out.close();
}

std::string joined(const std::vector<std::string>& words) {
    std::string text;
    // "a" and "b" give "a;b". Empty words at the start leave no separator, as the text is still
    // empty then.
    for (const std::string& word : words) text += (text.empty() ? "" : ";") + word;
    return text;
}

void write_metadata(const Metadata& metadata, XmlWriter& out) {
    out.open("opf:metadata");
    out.open("opf:title");
    write_property_text(metadata.title.value_or(""), out);
    out.close();
    out.open("opf:language");
    out.text("ko");
    out.close();
    for (const auto& [name, member] : metadata_properties) write_opf_meta(name, metadata.*member, out);

    // The date is kept among the extras but has a fixed place here, and is written even when
    // missing.
    const auto date = metadata.extras.find("date");
    write_opf_meta("date", date == metadata.extras.end() ? std::nullopt : std::optional(date->second), out);
    write_opf_meta("keyword", joined(metadata.keywords), out);
    // The 2 are date and keyword. With six names in the table the count starts at 8, and the first
    // extra makes it 9. Title and language do not count.
    std::size_t written = std::size(metadata_properties) + 2;
    for (const auto& [name, value] : metadata.extras) {
        // Skips what has its own place above, so that no name is written twice.
        if (name == "date" || is_own_property(name)) continue;
        if (++written > max_properties)
            throw invalid_structure("metadata count exceeds limit of {}", {std::to_string(max_properties)});
        write_opf_meta(name, value, out);
    }
    out.close();
}

void write_item(const ManifestItem& item, XmlWriter& out) {
    out.open("opf:item");
    out.attribute("id", item.id);
    out.attribute("href", item.entry);
    out.attribute("media-type", item.media_type);
    if (!item.embedded.empty()) out.attribute("isEmbeded", item.embedded);  // spelled so by the format
    out.close();
}

}  // namespace

void encode_content_hpf(const Metadata& metadata, std::size_t section_count, std::span<const ManifestItem> others,
                        XmlWriter& out) {
    static constexpr std::string_view xml = "application/xml";
    // The order of this list is also the order of the spine: header first, then the sections by
    // number. The last value marks an item for the spine.
    std::vector<ManifestItem> items{{"header", std::string(header_entry), xml, {}, true}};
    for (std::size_t i = 0; i < section_count; ++i)
        items.push_back({"section" + std::to_string(i), section_entry(i), xml, {}, true});
    items.push_back({"settings", "settings.xml", xml});
    // The spine refers to items by id, so these must not reuse "header", "settings" or "section0"
    // and its like.
    items.insert(items.end(), others.begin(), others.end());

    open_part("opf:package", out);
    for (const std::string_view name : {"version", "unique-identifier", "id"}) out.attribute(name, "");
    write_metadata(metadata, out);
    out.open("opf:manifest");
    for (const ManifestItem& item : items) write_item(item, out);
    out.close();
    out.open("opf:spine");
    for (const ManifestItem& item : items) {
        if (!item.in_reading_order) continue;
        out.open("opf:itemref");
        out.attribute("idref", item.id);
        out.attribute("linear", "yes");
        out.close();
    }
    out.close();
    out.close();
}

ManifestItem binary_item(std::string id, std::string entry) {
    static constexpr std::pair<std::string_view, std::string_view> types[] = {
        {".png", "image/png"}, {".jpg", "image/jpeg"},  {".jpeg", "image/jpeg"}, {".gif", "image/gif"},
        {".bmp", "image/bmp"}, {".wmf", "image/x-wmf"}, {".emf", "image/x-emf"}};
    // Only for comparing: "A.PNG" counts as a png, but the entry keeps its spelling.
    const std::string lower = lower_case(entry);
    // OLE files alone are marked "0"; every other binary file gets "1", even one with an unknown
    // ending.
    if (lower.ends_with(".ole")) return {std::move(id), std::move(entry), "application/ole", "0"};
    for (const auto& [ending, type] : types)
        if (lower.ends_with(ending)) return {std::move(id), std::move(entry), type, "1"};
    return {std::move(id), std::move(entry), "application/octet-stream", "1"};
}

}  // namespace quirebox
