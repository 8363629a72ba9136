/*
 * Builds a whole package in memory: pictures are named and listed, then the header, the sections
 * and the content list are encoded, and an archive is written from them all. One EncodeContext
 * goes through these steps and gathers ids, note counters, warnings and the parts that sections
 * bring along. Object ids and picture names must be in it before the first section, and the
 * content list can only follow the last one, because master pages and OLE objects turn up while
 * sections are encoded.
 */
#include "hwpx/writer/encode.h"

#include <algorithm>
#include <ranges>
#include <set>
#include <utility>

#include "core/walk.h"
#include "hwpx/package_names.h"
#include "hwpx/writer/content.h"
#include "hwpx/writer/header.h"
#include "hwpx/writer/part.h"
#include "hwpx/writer/section.h"
#include "zip/error.h"
#include "zip/write.h"

namespace quirebox {
namespace {

// ---- Parts that are the same in every package

constexpr std::string_view version_xml =
    R"(<?xml version="1.0" encoding="UTF-8" standalone="yes" ?><hv:HCFVersion xmlns:hv="http://www.hancom.co.kr/hwpml/2011/version" tagetApplication="WORDPROCESSOR" major="5" minor="1" micro="1" buildNumber="0" os="10" xmlVersion="1.5" application="Hancom Office Hangul" appVersion="12.0.0.0"/>)";
// The path in here must stay the same as `content_entry`, since this is where a reader learns
// which entry lists the parts.
constexpr std::string_view container_xml =
    R"(<?xml version="1.0" encoding="UTF-8" standalone="yes" ?><ocf:container xmlns:ocf="urn:oasis:names:tc:opendocument:xmlns:container" xmlns:hpf="http://www.hancom.co.kr/schema/2011/hpf"><ocf:rootfiles><ocf:rootfile full-path="Contents/content.hpf" media-type="application/hwpml-package+xml"/></ocf:rootfiles></ocf:container>)";
constexpr std::string_view manifest_xml =
    R"(<?xml version="1.0" encoding="UTF-8" standalone="yes" ?><odf:manifest xmlns:odf="urn:oasis:names:tc:opendocument:xmlns:manifest:1.0"/>)";
constexpr std::string_view settings_xml =
    R"(<?xml version="1.0" encoding="UTF-8" standalone="yes" ?><ha:HWPApplicationSetting xmlns:ha="http://www.hancom.co.kr/hwpml/2011/app" xmlns:config="urn:oasis:names:tc:opendocument:xmlns:config:1.0"><ha:CaretPosition listIDRef="0" paraIDRef="0" pos="0"/></ha:HWPApplicationSetting>)";

// ---- Pictures

std::map<std::string, std::string_view> clean_images(const std::map<std::string, std::string>& images) {
    // The values are views into `images`, so that map has to outlive the result. Two names that
    // differ before cleaning may be equal after it; the second one throws, as an archive entry can
    // stand for one picture only.
    std::map<std::string, std::string_view> clean;
    for (const auto& [name, bytes] : images)
        if (!clean.try_emplace(clean_bindata_path(name), bytes).second)
            throw HwpxError(HwpxError::Zip, {"two pictures are named BinData/" + clean_bindata_path(name)});
    return clean;
}

// Ids come from the whole set of names at once. The entry is the cleaned name with its folder in
// front, the same text under which the bytes are added to the archive later.
std::vector<ManifestItem> list_images(const std::map<std::string, std::string_view>& images) {
    const auto names = std::views::keys(images);
    std::vector<ManifestItem> items;
    for (const auto& [name, id] : picture_ids({names.begin(), names.end()}))
        items.push_back(binary_item(id, std::string(binary_folder) + name));
    return items;
}

/// Those of borders; runs say themselves what they miss.
void warn_of_missing_pictures(const std::vector<HwpxBorderFill>& borders, const std::vector<ManifestItem>& items,
                              std::vector<HwpxWarning>& warnings) {
    // The set holds views of the ids in `items`, which stay unchanged while it is in use.
    std::set<std::string_view> ids;
    for (const ManifestItem& item : items) ids.insert(item.id);
    for (const HwpxBorderFill& border : borders) {
        // A border without a picture, or with an empty reference, asks for nothing and gets no
        // warning.
        if (!border.image_fill || border.image_fill->binary_item_id_ref.empty()) continue;
        const std::string& id = border.image_fill->binary_item_id_ref;
        if (!ids.contains(id)) warnings.push_back(PictureMissing{id});
    }
}

// "folder/page0.xml" gives "page0". Without a slash `rfind` gives npos, and adding 1 wraps to 0,
// so the whole name is kept; without a dot nothing is cut from the end.
std::string id_of(const PackagePart& part) {
    const std::string name = part.name.substr(part.name.rfind('/') + 1);
    return name.substr(0, name.rfind('.'));
}

}  // namespace

// The try block covers the whole function, so that a ZipError from the count check as well as from
// writing the archive reaches the caller as an HwpxError.
HwpxEncoded encode_hwpx_package(const Document& document, const HwpxStyleStore& styles,
                                const std::map<std::string, std::string>& images, EncodeWish wish) try {
    ZipLimits().check_count(document.sections.size());  // before any is written
    const auto pictures = clean_images(images);
    std::vector<ManifestItem> items = list_images(pictures);

    EncodeContext context;
    context.write_saved_lines = wish.saved_lines;
    // `emplace` keeps what is there. Entry names go in first, so an entry that happens to read
    // like another picture's short name still leads to its own picture.
    for (const ManifestItem& item : items) context.picture_ids.emplace(item.entry, item.id);
    // A tree may also name a picture by its id: "BinData/image1".
    for (const ManifestItem& item : items) context.picture_ids.emplace(std::string(binary_folder) + item.id, item.id);
    // Reserved for the whole document before anything is written. Otherwise `next` could give a
    // new object the id that a later object brings, and the two would clash.
    for_each_object_id(document, [&](ObjectId id) { context.ids.reserve(id.value); });
    // The first section's numbers serve the header and the counters alike; a document without
    // sections has none, and both counters then stay at 1.
    const std::optional<BeginNum> first_numbers =
        document.sections.empty() ? std::nullopt : document.sections[0].begin_num;
    if (first_numbers) {  // a 0 goes on from before, where there is nothing
        context.next_footnote = std::max(first_numbers->footnote, 1U);
        context.next_endnote = std::max(first_numbers->endnote, 1U);
    }

    XmlWriter header;
    encode_header_xml(styles, static_cast<std::uint32_t>(document.sections.size()), first_numbers, header);
    const std::string header_xml = take_part(header, header_entry, context);
    warn_of_missing_pictures(styles.border_fills, items, context.warnings);

    std::vector<PackagePart> sections;
    for (std::size_t i = 0; i < document.sections.size(); ++i) {
        // Sections must be encoded in order, since note numbers and open bookmark ranges carry on
        // from one to the next in `context`.
        std::string xml = encode_section_xml(document.sections[i], i, context);
        // `finish_section` gets the finished text and what it returns is stored unchecked by this
        // function; the context has already moved on, so it cannot alter numbers or ids.
        sections.push_back(
            {section_entry(i), wish.finish_section ? wish.finish_section(i, std::move(xml)) : std::move(xml)});
    }

    // Filled by the section encoder, so these lists are complete only now. Charts are written to
    // the archive but get no item here.
    for (const PackagePart& page : context.master_pages)
        items.push_back({id_of(page), page.name, "application/xml", {}, true});
    for (const PackagePart& object : context.ole_objects) items.push_back(binary_item(id_of(object), object.name));
    XmlWriter content;
    encode_content_hpf(document.metadata, sections.size(), items, content);
    const std::string content_xml = take_part(content, content_entry, context);

    // The mimetype stands first and uncompressed, as in other OCF containers, so that the type can
    // be told from the first bytes of the archive.
    std::vector<NewEntry> entries{
        {"mimetype", "application/hwp+zip", false}, {"version.xml", version_xml},
        {"META-INF/container.xml", container_xml},  {"META-INF/manifest.xml", manifest_xml},
        {std::string(content_entry), content_xml},  {"settings.xml", settings_xml},
        {std::string(header_entry), header_xml},
    };
    const auto add_parts = [&entries](const std::vector<PackagePart>& parts, bool deflated) {
        for (const PackagePart& part : parts) entries.push_back({part.name, part.content, deflated});
    };
    add_parts(sections, true);
    for (const auto& [name, bytes] : pictures) entries.push_back({std::string(binary_folder) + name, bytes, false});
    add_parts(context.master_pages, true);
    add_parts(context.charts, true);
    add_parts(context.ole_objects, false);
    // This can only take compression away: with the wish off everything is stored plainly, with it
    // on the mimetype, pictures and OLE objects still are.
    for (NewEntry& entry : entries) entry.deflated &= wish.deflated;
    return {write_archive(entries), std::move(context.warnings)};
} catch (const ZipError& error) {
    throw HwpxError(HwpxError::Zip, {error.what()});
}

}  // namespace quirebox
