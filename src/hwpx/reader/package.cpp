#include "hwpx/reader/package.h"

#include <algorithm>
#include <utility>

#include "foundation/text.h"
#include "hwpx/error.h"
#include "xml/error.h"
#include "zip/error.h"

namespace quirebox {
namespace {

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

}  // namespace

HwpxPackage::HwpxPackage(std::string_view bytes) : archive_(open_archive(bytes)) {
    static constexpr std::string_view types[] = {"application/hwp+zip", "application/haansofthwp+zip",
                                                 "application/vnd.hancom.hwp+zip"};
    const std::string content = read("mimetype");
    if (!is_utf8(content)) throw HwpxError(HwpxError::Zip, {"read 'mimetype': stream did not contain valid UTF-8"});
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

XmlDocument HwpxPackage::parse(std::string xml, std::string_view root_type) {
    XmlDocument part(std::move(xml), root_type);
    nodes_read_ += part.node_count();
    if (nodes_read_ > max_package_nodes) throw XmlError(XmlError::TooManyNodes, {std::to_string(max_package_nodes)});
    return part;
}

XmlDocument HwpxPackage::read_xml(std::string_view entry, std::string_view root_type) try {
    return parse(read(entry), root_type);
} catch (const XmlError& error) {
    throw HwpxError(HwpxError::XmlParse, {std::string(entry), error.what()});
}

}  // namespace quirebox
