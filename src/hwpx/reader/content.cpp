/*
 * Reads the package's content file in two independent passes: one gathers the metadata, the other
 * maps the manifest's ids to entry names. The metadata pass walks the tree recursively and fills
 * one Metadata as it goes. When a limit or rule is broken, it throws a private exception and the
 * caller gets empty metadata instead of a half-filled one. The manifest pass has no such rule and
 * merely skips items it cannot use.
 */
#include "hwpx/reader/content.h"

#include <algorithm>

#include "foundation/text.h"
#include "hwpx/mapping/metadata.h"
#include "xml/characters.h"
#include "zip/limits.h"

namespace quirebox {
namespace {

constexpr std::size_t max_depth = 16;

// Thrown inside this file only; read_content_metadata catches it.
struct BadMetadata {};

std::string text_of(const XmlNode& element) {
    std::string text;
    for (const XmlNode* child = element.first_child; child; child = child->next) text += child->text();
    // Measured over the joined pieces, before characters that XML cannot hold are taken out.
    if (text.size() > max_property_bytes) throw BadMetadata();
    return strip_xml_invalid_chars(text);
}

std::vector<std::string> split_keywords(std::string_view text) {
    std::vector<std::string> words;
    while (!text.empty()) {
        // Blank words vanish: " a ; ;b" gives "a" and "b".
        const std::string_view word = trimmed(take_until(';', text));
        if (!word.empty()) words.emplace_back(word);
    }
    return words;
}

// A known property is replaced by each later one of its name, and an empty value clears it.
// Keywords and extras ignore empty values, so an earlier one stays. A name that is neither known
// nor "keyword" goes to the extras.
void apply_opf_meta(std::string_view name, std::string value, Metadata& metadata) {
    for (const auto& [known, member] : metadata_properties) {
        if (name != known) continue;
        auto& property = metadata.*member;
        if (value.empty()) property.reset();
        else property = std::move(value);
        return;
    }
    if (value.empty()) return;
    if (name == "keyword") metadata.keywords = split_keywords(value);
    else metadata.extras.insert_or_assign(strip_xml_invalid_chars(name), std::move(value));
}

/// Titles and properties count wherever they stand.
struct MetadataReader {
    Metadata metadata;
    std::size_t properties = 0;

    void read(const XmlNode& element, std::size_t depth, bool in_block) {
        // The root has depth 0, so an element at depth 16 ends the reading; this also bounds the
        // recursion. The prefix is required only below a metadata element, not of that element
        // itself.
        if (depth == max_depth || (in_block && !element.name().starts_with("opf:"))) throw BadMetadata();
        if (element.local_name() == "title") {
            if (std::string title = text_of(element); !title.empty()) metadata.title = std::move(title);
        } else if (element.local_name() == "meta") {
            // Counts a meta without a name as well.
            if (++properties > max_properties) throw BadMetadata();
            if (const XmlAttribute* name = element.attribute("name"))
                apply_opf_meta(name->value(), text_of(element), metadata);
        }
        for (const XmlNode* child = element.first_child; child; child = child->next)
            if (!child->is_text()) read(*child, depth + 1, in_block || element.local_name() == "metadata");
    }
};

}  // namespace

Metadata read_content_metadata(const XmlDocument& content) try {
    MetadataReader reader;
    reader.read(content.root(), 0, false);
    return std::move(reader.metadata);
} catch (const BadMetadata&) {
    return {};
}

std::map<std::string, std::string, std::less<>> read_manifest(const XmlDocument& content) {
    std::map<std::string, std::string, std::less<>> entries;
    const XmlNode* manifest = content.root().child("manifest");
    for (const XmlNode* item = manifest ? manifest->first_child : nullptr; item; item = item->next) {
        if (item->is_text()) continue;
        const XmlAttribute* id = item->attribute("id");
        const XmlAttribute* entry = item->attribute("href");
        // emplace keeps the first entry when an id occurs twice.
        if (id && entry && entry->value().size() <= ZipLimits().name_bytes)
            entries.emplace(id->value(), entry->value());
    }
    return entries;
}

}  // namespace quirebox
