/*
 * Replaces the face of a document's principal font with that of a preset and encodes the package
 * anew. The preset is looked up first, so an unknown name fails before decoding. The changed
 * document is validated before encoding, and the result is refused if reading or writing lost
 * meaning.
 */
#include "ops/restyle.h"

#include <utility>

#include "core/validation.h"
#include "hwpx/edit/anew/principal_font.h"
#include "hwpx/reader/decode.h"
#include "hwpx/writer/encode.h"
#include "hwpx/writer/style_store_builder.h"
#include "json/engines.h"
#include "ops/error.h"
#include "ops/templates.h"
#include "ops/warning.h"

namespace quirebox::ops {
namespace {

struct RestyleReport {
    RECORD(RestyleReport, "");
    FIELD(std::string, preset, required, "");
    FIELD(std::uint64_t, sections, required, "") = 0;
    FIELD(std::uint64_t, paragraphs, required, "") = 0;
    FIELD(std::vector<WarningRecord>, warnings, required, "");
};
EXCHANGE(RestyleReport);

}  // namespace

Output restyle(Bytes data, std::string_view name) {
    const StylePreset& preset = find_preset(name);
    // Images are asked for because the new package is written from `decoded.images`.
    HwpxDecoded decoded = decoding([&] { return decode_hwpx(data, {.images = true}); });
    const Document& document = decoded.document;
    // A reference into `decoded`, so the font change reaches the store that is encoded below.
    HwpxStyleStore& styles = decoded.style_store;
    if (styles.fonts.empty()) throw OpsError(ErrorCode::NO_FONTS, "document has no fonts to restyle");
    replace_font_face(styles, principal_font_face(document, styles), preset.font);
    validating([&] { validate_document(document); });
    HwpxEncoded encoded = encoding([&] { return encode_hwpx_package(document, styles, decoded.images); });
    refuse_lost_meaning(decoded.warnings, encoded.warnings);

    RestyleReport report{std::string(name), document.sections.size(), 0,
                         render_warnings(decoded.warnings, encoded.warnings)};
    // Counts the sections' own paragraphs; those inside table cells are not added.
    for (const Section& section : document.sections) report.paragraphs += section.paragraphs.size();
    return {std::move(encoded.bytes), to_json(report)};
}

}  // namespace quirebox::ops
