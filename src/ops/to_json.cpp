/*
 * Decodes a package and gives the whole document, or one section of it, as a JSON tree with its
 * warnings. Both ways take the same steps: the decoded model is prepared, moved into an exported
 * form and turned into a tree, and then the cell addresses are added to that tree. Tables that get
 * no addresses do not stop the export; they are reported after the warnings of the decoder.
 */
#include "ops/to_json.h"

#include <utility>

#include "core/cell_address.h"
#include "core/exchange.h"
#include "hwpx/edit/text_slots.h"
#include "hwpx/reader/decode.h"
#include "json/engines.h"
#include "ops/error.h"
#include "ops/warning.h"

namespace quirebox::ops {
namespace {

constexpr Step<ExchangeShapeError> adding_addresses{ErrorCode::GRID_ADDR_PROJECTION_FAILED};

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

}  // namespace

Json to_json(Bytes data, bool styles) {
    HwpxDecoded decoded = decoding([&] { return decode_hwpx(data); });
    prepare_for_export(decoded.document);
    ExportedDocument exported{std::move(decoded.document)};
    if (styles) exported.styles = std::move(decoded.style_store);
    Json tree = quirebox::to_json(exported);

    std::vector<WarningRecord> warnings = render_warnings(decoded.warnings);
    // The addresses go into the finished tree, so this has to come before the tree is moved into
    // the report.
    warn_of_skipped(adding_addresses([&] { return inject_grid_addr(tree, exported.document); }), warnings);
    return tree_report("document", std::move(tree), warnings);
}

Json export_section(Bytes data, std::uint64_t index, bool styles) {
    HwpxDecoded decoded = opening_for_patch([&] { return decode_hwpx(data, {.sources = true}); });
    std::vector<Section>& sections = decoded.document.sections;
    // Has to stand before the first use of the index, which is not checked again below.
    require_section(index, sections.size());
    prepare_for_export(decoded.document);
    ExportedSection exported{.section_index = index, .section = std::move(sections[index])};
    // Moving the section out leaves its place in the list, so the index still fits the sources.
    exported.preservation = build_preservation(exported.section, decoded.sources[index]);
    if (styles) exported.styles = std::move(decoded.style_store);
    Json tree = quirebox::to_json(exported);

    std::vector<WarningRecord> warnings = render_warnings(decoded.warnings);
    // The section stands alone here, so its index is handed over too.
    warn_of_skipped(adding_addresses([&] { return inject_grid_addr(tree, exported.section, index); }), warnings);
    return tree_report("section", std::move(tree), warnings);
}

}  // namespace quirebox::ops
