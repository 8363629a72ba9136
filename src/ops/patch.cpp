/*
 * Puts an exported section with edited texts back into the package it came from. The text is
 * parsed and its cell addresses checked before the package is opened, so bad JSON fails first. The
 * section asked for must then agree with the index inside the JSON and exist in the package. After
 * that the edited section goes to the in-place patch, and the new bytes return with a small
 * report.
 */
#include "ops/patch.h"

#include <utility>

#include "core/exchange.h"
#include "hwpx/edit/in_place/patch.h"
#include "hwpx/reader/package.h"
#include "json/engines.h"
#include "ops/error.h"
#include "ops/warning.h"

namespace quirebox::ops {
namespace {

constexpr Step<HwpxError> patching{ErrorCode::PATCH_FAILED, "Preserving patch failed: {}"};

struct PatchReport {
    RECORD(PatchReport, "");
    FIELD(std::uint64_t, section, required, "") = 0;
    FIELD(std::vector<WarningRecord>, warnings, required, "");
};
EXCHANGE(PatchReport);

ExportedSection read_section(std::string_view text) {
    // The tree is kept beside the typed record because the address check reads the tree itself.
    const Json tree = reading_json([&] { return parse_json(text); });
    auto exported = reading_json([&] { return quirebox::from_json<ExportedSection>(tree); });
    checking_addresses([&] { check_grid_addr(tree, exported.section, exported.section_index); });
    return exported;
}

}  // namespace

Output patch(Bytes data, std::uint64_t section, std::string_view text) {
    ExportedSection edited = read_section(text);
    const std::size_t sections = opening_for_patch([&] { return HwpxPackage(data).section_entry_count(); });
    // Compared before the range check: asking for section 2 with the JSON of section 1 is a
    // mismatch, however many sections the package has.
    if (section != edited.section_index)
        throw OpsError(ErrorCode::SECTION_INDEX_MISMATCH, "Requested section " + std::to_string(section) +
                                                              " but JSON contains section " +
                                                              std::to_string(edited.section_index) + " data");
    require_section(section, sections);
    // `edited` is moved away here, so its index has to be compared above.
    EditedPackage patched = patching([&] { return apply_preserving_patch(data, std::move(edited)); });
    const PatchReport report{section, render_warnings(patched.read_warnings, patched.write_warnings)};
    return {std::move(patched.bytes), quirebox::to_json(report)};
}

}  // namespace quirebox::ops
