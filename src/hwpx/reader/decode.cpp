/*
 * Turns the bytes of a package into a document with its styles, in an order in which each step
 * feeds the next: the header, the pictures and charts that are referred to, the master pages, and
 * then the sections by number. The referred parts and the list of warnings go to master pages and
 * sections alike through their DecodeContext. A header or section that cannot be read ends the
 * decoding with an error, whereas a content part that cannot be read is done without, and a master
 * page with faulty XML is replaced by an empty one.
 */
#include "hwpx/reader/decode.h"

#include <algorithm>
#include <set>
#include <utility>

#include "hwpx/package_names.h"
#include "hwpx/reader/content.h"
#include "hwpx/reader/header.h"
#include "hwpx/reader/package.h"
#include "hwpx/reader/section.h"
#include "xml/error.h"

namespace quirebox {
namespace {

/// Runs what reads the elements of a part, and names the part if they are not what they must be.
template <class Work>
auto naming_part(std::string_view name, Work work) {
    // An HwpxError, such as the one for an encrypted part, passes through as it is, since it needs
    // no name added.
    try {
        return work();
    } catch (const XmlError& error) {
        throw HwpxError(HwpxError::XmlParse, {std::string(name), error.what()});
    }
}

// The levels bound the recursion, however deep the tree is. From the head with 4, refList gets 3,
// fontfaces 2, fontface 1 and font 0, which is still counted but not entered.
std::size_t count_fonts_and_shapes(const XmlNode& node, unsigned levels) {
    const std::string_view name = node.local_name();
    std::size_t count = name == "font" || name == "charPr" || name == "paraPr";
    for (const XmlNode* child = node.first_child; child && levels > 0; child = child->next)
        count += count_fonts_and_shapes(*child, levels - 1);
    return count;
}

HxHead read_head(HwpxPackage& package) {
    // More than a written header has room for. A few bytes of each become a kilobyte on the way there.
    constexpr std::size_t most = 400'000;
    // parse leaves an XmlError as it is, so that naming_part in the caller can report it under the
    // name header.xml. read_xml would name the entry instead.
    const XmlDocument part = package.parse(header_entry, "struct HxHead");
    // The elements are counted on the tree, before read_element makes the much larger structures
    // of them. Exactly 400,000 still pass.
    if (count_fonts_and_shapes(part.root(), 4) > most)
        throw invalid_structure("font and shape count exceeds limit of {}", {std::to_string(most)});
    return read_element<HxHead>(part.root());
}

ReferredParts read_referred_parts(HwpxPackage& package, Metadata& metadata) {
    ReferredParts parts;
    try {
        const XmlDocument content(package.read(content_entry));
        // Set before the manifest is read, so the metadata stays even if read_manifest throws and
        // leaves the pictures to the loop below.
        metadata = read_content_metadata(content);
        parts.pictures = read_manifest(content);
        std::erase_if(parts.pictures, [](const auto& item) { return !is_picture(item.second); });
    } catch (const std::runtime_error&) {
        // Documents open without it: their parts have fixed names, and pictures are found by theirs.
    }
    for (const std::string& name : package.archive().names()) {
        if (is_chart_part(name)) parts.charts.emplace(name, package.read(name));
        // The key is the name without folder and extension: image1.png in the folder is found as
        // image1. emplace does not replace a key that is there, so an id from the manifest goes
        // before a file name.
        if (name.starts_with(binary_folder))
            parts.pictures.emplace(name.substr(binary_folder.size(), name.rfind('.') - binary_folder.size()), name);
    }
    return parts;
}

/// A faulty one becomes empty, so that those behind it still go to their sections.
MasterPage read_master_page(HwpxPackage& package, const std::string& name, DecodeContext context) {
    // Still empty in the handler if the part could not be read at all. Then a fault in its XML is
    // forgiven, but others, such as encryption, are thrown on. Once it is filled, an HwpxError
    // concerns this page alone and becomes a warning.
    std::optional<XmlDocument> xml;
    try {
        xml.emplace(package.read_xml(name));
        return naming_part(name, [&] { return decode_master_page(xml->root(), context); });
    } catch (const HwpxError& error) {
        if (!xml && error.kind != HwpxError::XmlParse) throw;  // the fault is the package's
        context.leave_out("the master page " + name + " (" + error.what() + ")");
        return {.paragraphs = {{.runs = {Run()}}}};
    }
}

std::vector<MasterPage> read_master_pages(HwpxPackage& package, ReferredParts& parts, HwpxDecoded& decoded) {
    // Sorted by number, so that page 2 comes before page 10 whatever the order in the archive. If
    // two names give the same number, the later one replaces the earlier.
    std::map<std::uint64_t, std::string> entries;
    for (const std::string& name : package.archive().names())
        if (const auto number = master_page_number(name)) entries.insert_or_assign(*number, name);

    std::vector<MasterPage> pages;
    for (const auto& [number, name] : entries)
        pages.push_back(read_master_page(package, name, {parts, decoded.warnings}));
    return pages;
}

std::map<std::string, std::string> collect_bindata_entries(HwpxPackage& package) {
    // When two entries give the same picture name, the later one in the archive's list is kept.
    std::map<std::string, std::string> images;
    for (const std::string& entry : package.archive().names())
        if (is_picture(entry)) images.insert_or_assign(picture_name(entry), package.read(entry));
    return images;
}

/// Borders refer to pictures by the manifest's ids. Other programs choose them freely, so each becomes the one that a
/// written package gives.
void refer_to_written_ids(std::vector<HwpxBorderFill>& borders, ReferredParts& parts, const Archive& archive) {
    std::set<std::string> names;
    for (const std::string& entry : archive.names())
        if (is_picture(entry)) names.insert(picture_name(entry));
    const auto ids = picture_ids(names);
    for (HwpxBorderFill& border : borders) {
        if (!border.image_fill) continue;
        std::string& id = border.image_fill->binary_item_id_ref;
        const auto entry = parts.pictures.find(id);
        // Goes from the border's id to the entry, from there to the picture's name, and by that to
        // the written id. If one of these steps finds nothing, the border keeps the id it has.
        const auto written = entry == parts.pictures.end() ? ids.end() : ids.find(picture_name(entry->second));
        if (written != ids.end()) id = written->second;
        // Spent for unchanged ids too, because each border holds a string of its own, however many
        // of them share a picture.
        parts.copy_room.spend(id.size());
    }
}

}  // namespace

HwpxDecoded decode_hwpx(std::string_view bytes, DecodeWish wish) {
    HwpxPackage package(bytes);
    HwpxDecoded decoded;

    auto head = naming_part("header.xml", [&] { return read_head(package); });
    // Copied first, because the head is moved away in the next statement, while the first section
    // needs these numbers later.
    const std::optional<HxBeginNum> first_numbers = head.beginNum;
    decoded.style_store = decode_header_xml(std::move(head));

    ReferredParts parts = read_referred_parts(package, decoded.document.metadata);
    refer_to_written_ids(decoded.style_store.border_fills, parts, package.archive());
    std::vector<MasterPage> master_pages = read_master_pages(package, parts, decoded);
    auto next_page = master_pages.begin();

    // The count sets which numbers are asked for, so sections have to be numbered without gaps:
    // with two entries numbered 0 and 2, section 1 is asked for and its absence is an error.
    const std::size_t count = package.section_entry_count();
    for (std::size_t i = 0; i < count; ++i) {
        const std::string name = section_entry(i);
        SourcePart part{name, package.read_xml(name, "struct HxSection"), {}};
        // The context points to the nodes inside part, so part may move to the sources only after
        // its section is decoded.
        DecodeContext context{parts, decoded.warnings, wish.sources ? &part.nodes : nullptr};
        const PathScope scope(context.path, {ParagraphPathSegment::Kind::Section, i});
        auto [section, master_page_count] = naming_part(
            name, [&] { return decode_hx_section(part.xml.root(), i == 0 ? first_numbers : std::nullopt, context); });

        // Master pages belong to sections by their order alone.
        const auto left = static_cast<std::size_t>(master_pages.end() - next_page);
        // Takes no more than are left. With three pages and two sections that want two each, the
        // first gets two, the second gets one, and a further section would get none.
        const auto last = next_page + static_cast<std::ptrdiff_t>(std::min(master_page_count, left));
        if (last != next_page) section.master_pages.emplace(std::move_iterator(next_page), std::move_iterator(last));
        next_page = last;

        decoded.document.sections.push_back(std::move(section));
        if (wish.sources) decoded.sources.push_back(std::move(part));
    }
    // What remains is reported at the last section. Without sections there is no place to report
    // it at, so nothing is said.
    for (; count > 0 && next_page != master_pages.end(); ++next_page)
        decoded.warnings.add(
            ContentLeftOut{{{ParagraphPathSegment::Kind::Section, count - 1}}, "a master page that no section takes"});
    if (wish.images) decoded.images = collect_bindata_entries(package);
    return decoded;
}

}  // namespace quirebox
