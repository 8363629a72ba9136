/*
 * Holds two edits that decode a package, change it and encode it whole: one swaps the principal
 * font for that of a preset, the other sets texts in table cells. Both pass the reader's and the
 * writer's warnings through judge_rewrite before any bytes are returned, so a package that lost
 * content becomes an error. A single cell edit is turned into a batch of one, which leaves one
 * path for both forms.
 */
#include "ops/rewrite.h"

#include <algorithm>
#include <utility>

#include "core/validation.h"
#include "foundation/text.h"
#include "hwpx/edit/layout_carry.h"
#include "hwpx/edit/principal_font.h"
#include "hwpx/writer/style_presets.h"
#include "hwpx/writer/style_store_builder.h"
#include "json/engines.h"
#include "ops/error.h"

namespace quirebox::ops {

struct RestyleReport {
    RECORD(RestyleReport, "");
    FIELD(std::string, preset, required, "");
    FIELD(std::uint64_t, sections, required, "") = 0;
    FIELD(std::uint64_t, paragraphs, required, "") = 0;
    FIELD(std::vector<WarningRecord>, warnings, required, "");
};
EXCHANGE(RestyleReport);

struct SetCellReport {
    RECORD(SetCellReport, "");
    FIELD(std::vector<CellEditResult>, results, required, "");
    FIELD(std::vector<WarningRecord>, warnings, required, "");
};
EXCHANGE(SetCellReport);

namespace {

using enum ErrorCode;

constexpr Step<HwpxError> setting_cells{SET_CELL_CODEC_FAILED, "codec failure: {}"};

// The shared check for arguments that do not fit together; a failure carries
// INVALID_SET_CELL_ARGS.
void require(bool holds, const std::string& rule) {
    if (!holds) throw invalid_input(rule, INVALID_SET_CELL_ARGS);
}

GridCoord read_coord(std::string_view text) {
    std::string_view rest = text;
    // The two initialisers run in order, and this matters: the row is cut off `rest` before the
    // column is read from it. "2,3" gives row 2 and column 3.
    const auto row = read_number<std::uint32_t>(take_until(',', rest)), col = read_number<std::uint32_t>(rest);
    require(row && col, "at expects \"row,col\", got '" + std::string(text) + "'");
    return {*row, *col};
}

Output set_cells(Bytes data, std::span<const CellEditSpec> specs) {
    // An empty batch is an error with a code of its own, and not an edit that changes nothing.
    if (specs.empty()) throw invalid_input("spec list is empty", INVALID_SET_CELL_MAP);
    // The lambda names its return type because a braced list gives nothing to deduce one from.
    return editing(setting_cells, [&]() -> Output {
        // Comes before the edit: the package is admitted in its original state, then changed in
        // place and encoded from the same object.
        AdmittedPackage package = check_round_trip_safe(data, CheckedEdit::Cells);
        SetCellReport report{resolve_and_edit_cells(package.input.document, specs)};
        HwpxEncoded encoded = encode_with_carried_layout(package);
        // Filled in last, since the judgement needs the warnings of both the reader and the
        // writer.
        report.warnings = judge_rewrite(package.input.warnings, encoded.warnings);
        return {std::move(encoded.bytes), to_json(report)};
    });
}

}  // namespace

std::vector<WarningRecord> judge_rewrite(const HwpxDecodeWarnings& read, const std::vector<HwpxWarning>& written) {
    std::vector<HwpxWarning> judged;
    // Of the reader's warnings, those about content left out are judged. The others do not stop
    // the edit but still appear in the rendered list.
    for (const HwpxDecodeWarning& warning : read)
        if (const auto* left_out = std::get_if<ContentLeftOut>(&warning)) judged.push_back(*left_out);
    // The writer's warnings are judged without such a choice, after the reader's.
    judged.insert(judged.end(), written.begin(), written.end());
    refuse_lost_meaning(judged);
    return render_warnings(read, written);
}

Output restyle(Bytes data, std::string_view name) {
    // `preset` is an iterator into this range, so the range is kept in a local until the font has
    // been replaced.
    const auto presets = builtin_presets();
    const auto preset = std::ranges::find(presets, name, &StylePreset::name);
    if (preset == presets.end()) throw OpsError(PRESET_NOT_FOUND, "preset not found: " + std::string(name));

    HwpxDecoded decoded = decoding([&] { return decode_hwpx(data, {.images = true}); });
    const Document& document = decoded.document;
    HwpxStyleStore& styles = decoded.style_store;
    // The principal font is picked from the store, so an empty one is refused before the lookup.
    if (styles.fonts.empty()) throw OpsError(NO_FONTS, "document has no fonts to restyle");
    replace_font_face(styles, principal_font_face(document, styles), preset->font);
    // Checks the document before encoding, so that a broken rule is reported as such and not as a
    // failure to write.
    validating([&] { validate_document(document); });
    HwpxEncoded encoded = encoding([&] { return encode_hwpx_package(document, styles, decoded.images); });

    // The paragraph count starts at 0 and is summed below: sections of 3 and 5 paragraphs give 8.
    RestyleReport report{std::string(name), document.sections.size(), 0,
                         judge_rewrite(decoded.warnings, encoded.warnings)};
    for (const Section& section : document.sections) report.paragraphs += section.paragraphs.size();
    return {std::move(encoded.bytes), to_json(report)};
}

Output set_cell(Bytes data, std::optional<std::uint64_t> table, std::optional<std::string_view> at,
                std::optional<std::string_view> right_of, std::optional<std::string_view> below,
                std::optional<std::string_view> text, const CellBatch& specs) {
    // Counts how many of the three ways to name a cell were used.
    const int targets = at.has_value() + right_of.has_value() + below.has_value();
    // Tests whether a batch was passed, not whether it has entries. An empty one goes on to
    // set_cells and fails there with INVALID_SET_CELL_MAP.
    if (specs) {
        require(!table && targets == 0 && !text, "specs cannot be combined with table/at/right_of/below/text");
        return set_cells(data, *specs);
    }
    require(table.has_value(), "table is required (or pass specs)");
    require(text.has_value(), "text is required (the empty string clears the cell)");
    require(targets == 1, "exactly one of at / right_of / below is required");
    // The strings are copied in, so the spec does not depend on the caller's views.
    CellEditSpec spec{.table = *table, .text = std::string(*text)};
    if (at) spec.target = read_coord(*at);
    if (right_of) spec.target = LabelTarget{LabelTarget::RightOf, std::string(*right_of)};
    if (below) spec.target = LabelTarget{LabelTarget::Below, std::string(*below)};
    // A span over the one local spec. It stays valid because set_cells finishes before this
    // function returns.
    return set_cells(data, {&spec, 1});
}

}  // namespace quirebox::ops
