/*
 * Turns a package into Markdown text, a JSON report and the pictures beside them. The mode is
 * settled first, because it decides whether pictures are decoded at all. Then the document is
 * decoded, validated and encoded, and the warnings of the decoder come before those about
 * flattened tables.
 */
#include "ops/to_md.h"

#include <algorithm>
#include <utility>

#include "core/picture_size.h"
#include "core/validation.h"
#include "hwpx/reader/decode.h"
#include "hwpx/style_lookup.h"
#include "json/engines.h"
#include "markdown/writer/encode.h"
#include "ops/error.h"
#include "ops/warning.h"

namespace quirebox::ops {
namespace {

struct ToMdReport {
    RECORD(ToMdReport, "");
    FIELD(MarkdownMode, mode, required, "") = MarkdownMode::Styled;
    FIELD(Properties, images, required, "");  ///< their place: bytes are no JSON, and go beside the report
    FIELD(std::vector<WarningRecord>, warnings, required, "");
};
EXCHANGE(ToMdReport);

// The position in the list of names becomes the enum value, so the names have to stand in the
// order of the values, from zero on.
MarkdownMode mode_named(std::string_view name) {
    const auto& modes = describe::names<MarkdownMode>.list;
    const auto found = std::ranges::find(modes, name, &describe::Name::name);
    if (found == modes.end())
        throw invalid_input("unknown markdown mode '" + std::string(name) +
                            "' — available modes: styled, lossy, lossless");
    return static_cast<MarkdownMode>(found - modes.begin());
}

}  // namespace

TextOutput to_md(Bytes data, std::string_view mode_name) {
    const MarkdownMode mode = mode_named(mode_name);
    const DecodeWish wish{.images = md::rules_of(mode).gives_pictures};
    HwpxDecoded decoded = decoding([&] { return decode_hwpx(data, wish); });
    // A document that breaks the rules ends the operation here, before the encoder walks through
    // it.
    validating([&] { validate_document(decoded.document); });
    set_images_upright(decoded.document);
    const OpsStyleView styles(decoded.style_store, decoded.images);
    MdEncoded encoded =
        with_markdown(ErrorCode::ENCODE_FAILED, [&] { return md_encode(decoded.document, styles, mode); });

    ToMdReport report{.mode = mode, .warnings = render_warnings(decoded.warnings)};
    // One warning for each entry: {3, 2} gives one about 3 merged cells and one about 2.
    for (const std::uint64_t merged : encoded.flattened)
        report.warnings.push_back(render_warning(Warning::TableMergeFlattened, {std::to_string(merged)}));
    return {std::move(encoded.text), quirebox::to_json(report), std::move(encoded.images)};
}

}  // namespace quirebox::ops
