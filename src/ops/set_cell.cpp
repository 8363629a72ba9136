/*
 * Sets the texts of table cells and writes the package anew. The arguments name either a batch of
 * edits or a single cell, by coordinate or by a neighbouring label; a single one becomes a batch
 * of one. set_cells then admits the package, edits its document, encodes it with the layout
 * carried over and refuses the result if meaning was lost.
 */
#include "ops/set_cell.h"

#include <utility>

#include "foundation/text.h"
#include "hwpx/edit/anew/layout_carry.h"
#include "json/engines.h"
#include "ops/error.h"
#include "ops/warning.h"

namespace quirebox::ops {
namespace {

using enum ErrorCode;

constexpr Step<HwpxError> setting_cells{SET_CELL_CODEC_FAILED, "codec failure: {}"};

struct SetCellReport {
    RECORD(SetCellReport, "");
    FIELD(std::vector<CellEditResult>, results, required, "");
    FIELD(std::vector<WarningRecord>, warnings, required, "");
};
EXCHANGE(SetCellReport);

void require(bool holds, const std::string& rule) {
    if (!holds) throw invalid_input(rule, INVALID_SET_CELL_ARGS);
}

GridCoord read_coord(std::string_view text) {
    std::string_view rest = text;
    // `take_until` has to run before the second initialiser, which reads what is left: "0,4" is
    // row 0 and column 4.
    const auto row = read_number<std::uint32_t>(take_until(',', rest)), col = read_number<std::uint32_t>(rest);
    require(row && col, "at expects \"row,col\", got '" + std::string(text) + "'");
    return {*row, *col};
}

Output set_cells(Bytes data, std::span<const CellEditSpec> specs) {
    if (specs.empty()) throw invalid_input("spec list is empty", INVALID_SET_CELL_MAP);
    // The whole sequence runs inside this step, so an HwpxError from reading, editing or writing
    // is reported with the same code.
    return editing(setting_cells, [&]() -> Output {
        AdmittedPackage package = check_round_trip_safe(data, CheckedEdit::Cells);
        // Resolves the targets and changes `package.input.document` in place; the encoder below
        // takes the same package.
        SetCellReport report{resolve_and_edit_cells(package.input.document, specs)};
        HwpxEncoded encoded = encode_with_carried_layout(package);
        // Stands before the report is completed, so a lossy result ends as an error and its bytes
        // are not handed out.
        refuse_lost_meaning(package.input.warnings, encoded.warnings);
        report.warnings = render_warnings(package.input.warnings, encoded.warnings);
        return {std::move(encoded.bytes), to_json(report)};
    });
}

}  // namespace

Output set_cell(Bytes data, std::optional<std::uint64_t> table, std::optional<std::string_view> at,
                std::optional<std::string_view> right_of, std::optional<std::string_view> below,
                std::optional<std::string_view> text, const CellBatch& specs) {
    const int targets = at.has_value() + right_of.has_value() + below.has_value();
    if (specs) {
        // A batch entry brings its own table, target and text, so a value given beside the batch
        // would have no clear meaning.
        require(!table && targets == 0 && !text, "specs cannot be combined with table/at/right_of/below/text");
        return set_cells(data, *specs);
    }
    require(table.has_value(), "table is required (or pass specs)");
    require(text.has_value(), "text is required (the empty string clears the cell)");
    // One target exactly, so no more than one of the assignments below sets `spec.target`.
    require(targets == 1, "exactly one of at / right_of / below is required");
    CellEditSpec spec{.table = *table, .text = std::string(*text)};
    if (at) spec.target = read_coord(*at);
    if (right_of) spec.target = LabelTarget{LabelTarget::RightOf, std::string(*right_of)};
    if (below) spec.target = LabelTarget{LabelTarget::Below, std::string(*below)};
    // The span points at the local spec, which lives until the call is done.
    return set_cells(data, {&spec, 1});
}

}  // namespace quirebox::ops
