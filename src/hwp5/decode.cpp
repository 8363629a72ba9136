/*
 * Decodes a file from its container to the finished document, gathering warnings on the way.
 * DocInfo comes before the sections because its list of binary data is what Assets is built from.
 * The sections, the borders and the final choice of images share that one Assets object through
 * the context. Most faults end the decoding with an exception, but one in the summary does not.
 */
#include "hwp5/decode.h"

#include <algorithm>
#include <set>

#include "hwp5/container/summary.h"
#include "hwp5/projection/section.h"

namespace quirebox {
namespace {

using namespace hwp5;

// A damaged summary costs only the metadata: the error becomes a warning and the document is still
// decoded.
Metadata read_metadata(const Hwp5Container& container, Hwp5Warnings& warnings) try {
    return parse_summary_information(container.summary_information.value_or(""));
} catch (const Hwp5Error& error) {
    warnings.add(Hwp5Warning::ParserFallback,
                 {"hwp_summary_information",
                  filled("HwpSummaryInformation parse failed ({}); using default metadata", error.message)});
    return {};
}

void add_fill_images(Hwp5Decoded& decoded, ProjectionContext& context) {
    // A set, so that an image used by many borders is looked up, or reported as missing, just
    // once.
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

/// What could not be read at all is told before what the model has no place for.
bool is_about_records(const Hwp5Warning& warning) {
    using enum Hwp5Warning::Kind;
    return warning.kind == SkippedStream || warning.kind == UnsupportedTag || warning.kind == ParserFallback;
}

}  // namespace

Hwp5Decoded decode_hwp5_document(std::string_view bytes) {
    Hwp5Container container = open_hwp5_container(bytes);
    Hwp5Decoded decoded;
    for (const std::string& path : container.unread_text) decoded.warnings.add(Hwp5Warning::SkippedStream, {path});
    decoded.style_source = parse_doc_info(container.budget.read_records(doc_info_path, container.doc_info)[0],
                                          container.file_header.version, decoded.warnings);

    Assets assets(decoded.style_source.bin_data, container);
    // A file without sections is projected as if it had a single empty one.
    if (container.sections.empty()) container.sections.emplace_back();
    ProjectionContext context{container.sections, decoded.warnings, assets, container.budget};
    decoded.document.sections = project_sections(context);
    decoded.document.metadata = read_metadata(container, decoded.warnings);
    context.report_unsupported();
    add_fill_images(decoded, context);
    // Has to follow add_fill_images, which marks the images of borders as shown.
    decoded.images = assets.take_shown_images();
    // Stable, so warnings keep their order within each of the two groups.
    std::ranges::stable_partition(decoded.warnings, is_about_records);
    return decoded;
}

}  // namespace quirebox
