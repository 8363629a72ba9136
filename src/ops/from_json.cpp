/*
 * Builds a new package from a JSON tree. The text is parsed, turned into a typed document and
 * checked for its cell addresses; the document is then validated, encoded with its styles and
 * pictures, and reported on. Encoding relies on the steps before it, which supply the styles and
 * refuse an invalid document.
 */
#include "ops/from_json.h"

#include <utility>

#include "core/exchange.h"
#include "core/saved_lines.h"
#include "core/validation.h"
#include "hwpx/reader/decode.h"
#include "hwpx/writer/encode.h"
#include "hwpx/writer/style_presets.h"
#include "json/engines.h"
#include "ops/error.h"
#include "ops/warning.h"

namespace quirebox::ops {
namespace {

struct FromJsonReport {
    RECORD(FromJsonReport, "");
    FIELD(std::uint64_t, paragraphs, required, "") = 0;
    FIELD(std::vector<WarningRecord>, warnings, required, "");
};
EXCHANGE(FromJsonReport);

ExportedDocument read_document(std::string_view text) {
    const Json tree = reading_json([&] { return parse_json(text); });
    auto exported = reading_json([&] { return quirebox::from_json<ExportedDocument>(tree); });
    // Needs the tree as well as the typed document, which is why the tree outlives the conversion.
    checking_addresses([&] { check_grid_addr(tree, exported.document); });
    return exported;
}

/// Saved lines belong to the file that they were saved in. One warning for each section is enough.
void layout_cache_warnings(const Document& document, std::vector<HwpxWarning>& warnings) {
    static constexpr auto reason =
        "layout cache present in the JSON was not re-emitted — from_json encodes with emit_layout_cache off by design";
    for (std::size_t i = 0; i < document.sections.size(); ++i)
        if (auto path = find_saved_lines(document.sections[i], i))
            warnings.push_back(LayoutCacheDropped{std::move(*path), reason});
}

}  // namespace

Output from_json(std::string_view text, std::optional<Bytes> base) {
    ExportedDocument exported = read_document(text);
    const Document& document = exported.document;
    // Styles in the JSON win; the preset only fills the gap, so that the dereference in the
    // encoding step is valid.
    if (!exported.styles) exported.styles = preset_style_store("default");
    validating([&] { validate_document(document); });

    // Stays empty without a base, and the encoder then gets no pictures from here.
    std::map<std::string, std::string> images;
    if (base) images = decoding([&] { return decode_hwpx(*base, {.images = true}).images; });
    HwpxEncoded encoded = encoding([&] { return encode_hwpx_package(document, *exported.styles, images); });
    // Must precede the report, which renders the encoder's list with these warnings added.
    layout_cache_warnings(document, encoded.warnings);

    FromJsonReport report{.warnings = render_warnings(encoded.warnings)};
    for (const Section& section : document.sections) report.paragraphs += section.paragraphs.size();
    return {std::move(encoded.bytes), quirebox::to_json(report)};
}

}  // namespace quirebox::ops
