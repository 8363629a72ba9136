/*
 * Opens the archive, checks its mimetype, and gives out entries as bytes or as XML trees. Errors
 * of the archive become an HwpxError on the way out. When the XML of a part fails, the manifest is
 * asked whether the part is encrypted, so that this is reported rather than a puzzling syntax
 * error.
 */
#include "hwpx/reader/package.h"

#include <algorithm>
#include <utility>

#include "foundation/text.h"
#include "hwpx/error.h"
#include "xml/error.h"
#include "zip/error.h"

namespace quirebox {
namespace {

// A missing entry hands on the values of its error, whereas the others hand on the whole text.
// Exceeded limits count as a faulty structure, not as a fault of the ZIP format.
HwpxError hwpx_error(const ZipError& error) {
    switch (error.kind) {
        case ZipError::MissingEntry: return {HwpxError::MissingFile, error.values};
        case ZipError::TooManyEntries:
        case ZipError::NameTooLong:
        case ZipError::EntryTooLarge:
        case ZipError::TotalTooLarge: return {HwpxError::InvalidStructure, {error.what()}};
        default: return {HwpxError::Zip, {error.what()}};
    }
}

Archive open_archive(std::string_view bytes) try { return Archive(bytes); } catch (const ZipError& error) {
    throw hwpx_error(error);
}

/// None when the manifest cannot be read either.
std::set<std::string, std::less<>> read_encrypted_entries(Archive& archive) try {
    const XmlDocument manifest(archive.read("META-INF/manifest.xml"));
    std::set<std::string, std::less<>> names;
    for (const XmlNode* entry = manifest.root().first_child; entry; entry = entry->next) {
        // An entry counts as encrypted if it has such a child, whatever the child says.
        if (!entry->child("encryption-data")) continue;
        for (const XmlAttribute& attribute : entry->attributes)
            if (local_name(attribute.name()) == "full-path") names.emplace(attribute.value());
    }
    return names;
} catch (const std::runtime_error&) {
    // With an empty set no part counts as encrypted, so the caller throws the XML error that it
    // already has.
    return {};
}

}  // namespace

HwpxPackage::HwpxPackage(std::string_view bytes) : archive_(open_archive(bytes)) {
    static constexpr std::string_view types[] = {"application/hwp+zip", "application/haansofthwp+zip",
                                                 "application/vnd.hancom.hwp+zip"};
    const std::string content = read("mimetype");
    if (!is_utf8(content)) throw HwpxError(HwpxError::Zip, {"read 'mimetype': stream did not contain valid UTF-8"});
    // Blanks around the type do no harm, but what remains has to equal one of the types in full.
    const std::string_view type = trimmed(content);
    if (std::ranges::find(types, type) == std::end(types)) throw HwpxError(HwpxError::InvalidMimetype, {excerpt(type)});
}

std::size_t HwpxPackage::section_entry_count() const {
    return static_cast<std::size_t>(std::ranges::count_if(archive_.names(), [](std::string_view name) {
        return name.starts_with("Contents/section") && name.ends_with(".xml");
    }));
}

std::string HwpxPackage::read(std::string_view entry) try {
    return archive_.read(entry);
} catch (const ZipError& error) {
    throw hwpx_error(error);
}

bool HwpxPackage::is_encrypted(std::string_view entry) {
    // Read once, at the first failure. An empty result is kept too, so a manifest that cannot be
    // read is not tried again.
    if (!encrypted_) encrypted_ = read_encrypted_entries(archive_);
    return encrypted_->contains(entry);
}

XmlDocument HwpxPackage::parse(std::string_view entry, std::string_view root_type) try {
    XmlDocument part(read(entry), root_type);
    // The sum runs over all parts that were parsed, including repeated reads. After a part of 6
    // million nodes, one of 5 million exceeds the limit, though neither does so alone.
    nodes_read_ += part.node_count();
    if (nodes_read_ > max_package_nodes) throw XmlError(XmlError::TooManyNodes, {std::to_string(max_package_nodes)});
    return part;
} catch (const XmlError&) {
    // Encrypted bytes do not parse as XML, so the question is asked only after a failure, and a
    // part that parses costs no look at the manifest.
    if (is_encrypted(entry)) throw HwpxError(HwpxError::Encrypted, {std::string(entry)});
    throw;
}

XmlDocument HwpxPackage::read_xml(std::string_view entry, std::string_view root_type) try {
    return parse(entry, root_type);
} catch (const XmlError& error) {
    throw HwpxError(HwpxError::XmlParse, {std::string(entry), error.what()});
}

}  // namespace quirebox
