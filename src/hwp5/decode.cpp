#include "hwp5/decode.h"

#include <set>
#include <utility>

#include "hwp5/container/summary.h"
#include "hwp5/projection/section.h"

namespace quirebox {
namespace {

using namespace hwp5;

Metadata read_metadata(const Hwp5Container& container, Hwp5Warnings& warnings) try {
    return parse_summary_information(container.summary_information.value_or(""));
} catch (const Hwp5Error& error) {
    warnings.add(Hwp5Warning::ParserFallback,
                 {"hwp_summary_information",
                  filled("HwpSummaryInformation parse failed ({}); using default metadata", error.message)});
    return {};
}

void add_fill_images(Hwp5Decoded& decoded, ProjectionContext& context) {
    std::set<std::uint16_t> items;
    for (const record::BorderFill& border : decoded.style_source.border_fills)
        if (border.fill.type == record::Fill::Image) items.insert(border.fill.image.bin_item);
    for (const std::uint16_t item : items) {
        if (Hwp5ImageAsset* image = context.assets.image(item)) {
            image->is_shown = true;
            decoded.fill_images[item] = image->name;
        } else {
            context.fall_back("style.border_fill.image", missing_image, item);
        }
    }
}

}  // namespace

Hwp5Decoded decode_hwp5_document(std::string_view bytes) try {
    Hwp5Container container = open_hwp5_container(bytes);
    Hwp5Decoded decoded;
    for (const std::string& path : container.unread_text) decoded.warnings.add(Hwp5Warning::SkippedStream, {path});
    decoded.style_source = parse_doc_info(container.doc_info, container.file_header.version, decoded.warnings);
    decoded.document.metadata = read_metadata(container, decoded.warnings);

    Assets assets(decoded.style_source.bin_data, container);
    ProjectionContext context{decoded.warnings, assets};
    if (container.sections.empty()) container.sections.emplace_back();
    for (std::string& stream : container.sections)
        decoded.document.sections.push_back(project_section(std::exchange(stream, {}), context));
    context.report_unsupported();
    add_fill_images(decoded, context);
    decoded.images = assets.take_shown_images();
    return decoded;
} catch (const HwpxError& no_copy_room) {
    throw Hwp5Error(Hwp5Error::NotValid, no_copy_room.values);
}

}  // namespace quirebox
