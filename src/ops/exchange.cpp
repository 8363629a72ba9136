/*
 * Turns packages into JSON trees and such trees back into packages. The two exports decode the
 * bytes, name the reference targets, build the tree and then add cell addresses to it. The two
 * ways back parse the text, build the typed value and check the tree's addresses against it before
 * they write anything. from_json encodes a new package, while patch applies one section to the
 * bytes it was given, and takes only a section whose recorded index matches the request. Steps
 * that can fail run inside named step objects, which tie the failure to an error code.
 */
#include "ops/exchange.h"

#include <utility>

#include "core/cell_address.h"
#include "core/exchange.h"
#include "core/saved_lines.h"
#include "core/validation.h"
#include "core/walk.h"
#include "hwpx/edit/patch.h"
#include "hwpx/edit/text_slots.h"
#include "hwpx/reader/decode.h"
#include "hwpx/reader/package.h"
#include "hwpx/writer/encode.h"
#include "hwpx/writer/style_presets.h"
#include "json/engines.h"
#include "ops/error.h"
#include "ops/warning.h"

namespace quirebox::ops {

namespace {

constexpr Step<HwpxError> opening{ErrorCode::DECODE_FAILED, "HWPX decode failed: {}"};
constexpr Step<HwpxError> patching{ErrorCode::PATCH_FAILED, "Preserving patch failed: {}"};
constexpr Step<ExchangeShapeError> adding_addresses{ErrorCode::GRID_ADDR_PROJECTION_FAILED};
constexpr Step<ExchangeShapeError> checking_addresses{ErrorCode::GRID_ADDR_INVALID};

/// A report around a tree, which is too large to be copied into a RECORD.
Json tree_report(std::string_view key, Json tree, const std::vector<WarningRecord>& warnings) {
    Json::Array list;
    for (const WarningRecord& warning : warnings) list.push_back(quirebox::to_json(warning));
    Json::Object report;
    report.push_back({key, std::move(tree)});
    report.push_back({"warnings", std::move(list)});
    return report;
}

void warn_of_skipped(const std::vector<SkippedTable>& tables, std::vector<WarningRecord>& warnings) {
    for (const SkippedTable& table : tables)
        warnings.push_back(
            render_warning(Warning::TableGridUnaddressable,
                           {std::to_string(table.ordinal), std::to_string(table.section), table.message}));
}

// The raw tree is kept beside the typed value because the address check compares the two, so it
// has to run while both are at hand.
ExportedDocument read_document(std::string_view text) {
    const Json tree = reading_json([&] { return parse_json(text); });
    auto exported = reading_json([&] { return quirebox::from_json<ExportedDocument>(tree); });
    checking_addresses([&] { check_cell_addresses(tree, exported.document); });
    return exported;
}

ExportedSection read_section(std::string_view text) {
    const Json tree = reading_json([&] { return parse_json(text); });
    auto exported = reading_json([&] { return quirebox::from_json<ExportedSection>(tree); });
    // A section does not carry its own position, so the index recorded in the JSON goes along.
    // Whether it is the one the caller asked for is checked later, in patch.
    checking_addresses([&] { check_cell_addresses(tree, exported.section, exported.section_index); });
    return exported;
}

void require_section(std::uint64_t index, std::size_t count) {
    // Indexes start at zero: with 3 sections, 2 passes and 3 throws. With no sections, every index
    // throws.
    if (index >= count)
        throw OpsError(ErrorCode::SECTION_OUT_OF_RANGE, "Section " + std::to_string(index) +
                                                            " does not exist (document has " + std::to_string(count) +
                                                            " sections)");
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

struct FromJsonReport {
    RECORD(FromJsonReport, "");
    FIELD(std::uint64_t, paragraphs, required, "") = 0;
    FIELD(std::vector<WarningRecord>, warnings, required, "");
};
EXCHANGE(FromJsonReport);

struct PatchReport {
    RECORD(PatchReport, "");
    FIELD(std::uint64_t, section, required, "") = 0;
    FIELD(std::vector<WarningRecord>, warnings, required, "");
};
EXCHANGE(PatchReport);

Json to_json(Bytes data, bool styles) {
    HwpxDecoded decoded = decoding([&] { return decode_hwpx(data); });
    // Has to run before the document is moved away and turned into JSON, or the names would be
    // lacking from the tree.
    name_reference_targets(decoded.document);
    ExportedDocument exported{std::move(decoded.document)};
    // Without styles the tree says nothing about them, and from_json then falls back to its
    // preset.
    if (styles) exported.styles = std::move(decoded.style_store);
    Json tree = quirebox::to_json(exported);

    std::vector<WarningRecord> warnings = render_warnings(decoded.warnings);
    // Works on the finished tree, and so stands between building it and moving it into the report.
    // A table that cannot be addressed costs a warning, not the export.
    warn_of_skipped(adding_addresses([&] { return add_cell_addresses(tree, exported.document); }), warnings);
    return tree_report("document", std::move(tree), warnings);
}

Json export_section(Bytes data, std::uint64_t index, bool styles) {
    // The sources are asked for because build_preservation below needs the source of the chosen
    // section.
    HwpxDecoded decoded = opening([&] { return decode_hwpx(data, {.sources = true}); });
    std::vector<Section>& sections = decoded.document.sections;
    // Guards both subscripts below, into the sections and into the sources.
    require_section(index, sections.size());
    // Gets the whole document while every section is still in place; the next statement moves one
    // of them out.
    name_reference_targets(decoded.document);
    ExportedSection exported{.section_index = index, .section = std::move(sections[index])};
    // Reads the section from its new home, since the slot in the document has been moved from.
    exported.preservation = build_preservation(exported.section, decoded.sources[index]);
    if (styles) exported.styles = std::move(decoded.style_store);
    Json tree = quirebox::to_json(exported);

    std::vector<WarningRecord> warnings = render_warnings(decoded.warnings);
    warn_of_skipped(adding_addresses([&] { return add_cell_addresses(tree, exported.section, index); }), warnings);
    return tree_report("section", std::move(tree), warnings);
}

Output from_json(std::string_view text, std::optional<Bytes> base) {
    ExportedDocument exported = read_document(text);
    const Document& document = exported.document;
    // The encoder dereferences the styles, so they must be set by then.
    if (!exported.styles) exported.styles = preset_style_store("default");
    // An invalid document fails here, before the base is decoded or anything is encoded.
    validating([&] { validate_document(document); });

    std::map<std::string, std::string> images;
    if (base) images = decoding([&] { return decode_hwpx(*base, {.images = true}).images; });
    HwpxEncoded encoded = encoding([&] { return encode_hwpx_package(document, *exported.styles, images); });
    // Joins the encoder's own warnings, and so must come before they are rendered for the report.
    layout_cache_warnings(document, encoded.warnings);

    FromJsonReport report{.warnings = render_warnings(encoded.warnings)};
    // Counts the paragraphs of the bodies alone: sections with 3 and 5 give 8, whatever their
    // table cells hold.
    for (const Section& section : document.sections) report.paragraphs += section.paragraphs.size();
    return {std::move(encoded.bytes), quirebox::to_json(report)};
}

Output patch(Bytes data, std::uint64_t section, std::string_view text) {
    ExportedSection edited = read_section(text);
    const std::size_t sections = opening([&] { return HwpxPackage(data).section_count(); });
    // Comes before the range check: asking for section 4 with JSON of section 0 is a mismatch,
    // even if the document has only one section. Past this point both numbers are the same.
    if (section != edited.section_index)
        throw OpsError(ErrorCode::SECTION_INDEX_MISMATCH, "Requested section " + std::to_string(section) +
                                                              " but JSON contains section " +
                                                              std::to_string(edited.section_index) + " data");
    require_section(section, sections);
    // The edited section is given away here, so the checks that read its index have to come first.
    EditedPackage patched = patching([&] { return apply_preserving_patch(data, std::move(edited)); });
    const PatchReport report{section, render_warnings(patched.read_warnings, patched.write_warnings)};
    return {std::move(patched.bytes), quirebox::to_json(report)};
}

}  // namespace quirebox::ops
