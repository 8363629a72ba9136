/*
 * Finds the places in a document that can be stamped, and stamps them. The plan lists candidate
 * texts and cells with a hash of the source. The stamp parses a request, writes the package,
 * refuses lost meaning, verifies the output and reports what was done, on request with a manifest
 * in front. Both run inside one step, which gives codec errors a common code.
 */
#include "ops/stamp.h"

#include <utility>

#include "foundation/sha256.h"
#include "hwpx/edit/stamp/manifest.h"
#include "hwpx/reader/decode.h"
#include "json/engines.h"
#include "ops/error.h"
#include "ops/warning.h"

namespace quirebox::ops {

// The version is the one current for stamp requests, set by default and not by stamp_plan.
struct StampPlan {
    RECORD(StampPlan, "");
    FIELD(std::uint32_t, schema_version, required, "") = StampRequest::current_version;
    FIELD(std::string, source_sha256, required, "");
    FIELD(std::vector<TextCandidate>, text, required, "");
    FIELD(std::vector<CellCandidate>, cells, required, "");
    FIELD(std::vector<GridlessTable>, skipped_tables, required, "");
    FIELD(std::vector<WarningRecord>, warnings, required, "");
};
EXCHANGE(StampPlan);

/// What follows the manifest.
struct StampReport {
    RECORD(StampReport, "");
    FIELD(std::vector<StampedText>, stamped, required, "");
    FIELD(std::vector<StampedCell>, stamped_cells, required, "");
    // This count and the next are sums over texts and cells: 2 ignored texts and 1 ignored cell
    // give 3.
    FIELD(std::uint64_t, ignored, required, "") = 0;
    FIELD(std::uint64_t, skipped_guarded, required, "") = 0;
    FIELD(std::vector<WarningRecord>, warnings, required, "");
};
EXCHANGE(StampReport);

namespace {

constexpr Step<HwpxError> stamping{ErrorCode::STAMP_CODEC_FAILED, "codec failure: {}"};

}  // namespace

Json stamp_plan(Bytes data) {
    return stamping([&] {
        const HwpxDecoded decoded = decode_hwpx(data);
        // One pass gives both the cells that can be stamped and the tables without a usable grid,
        // so that the latter are reported and not silently missing.
        auto [cells, skipped_tables] = collect_cell_candidates(decoded.document);
        // The hash is taken over the bytes as given, not over the decoded document, so it
        // identifies this exact file.
        return to_json(StampPlan{.source_sha256 = sha256_hex(data),
                                 .text = detect_stamp_candidates(decoded.document),
                                 .cells = std::move(cells),
                                 .skipped_tables = std::move(skipped_tables),
                                 .warnings = render_warnings(decoded.warnings)});
    });
}

StampOutput stamp(Bytes data, const JsonText& request, bool manifest) {
    return editing(stamping, [&]() -> StampOutput {
        const StampRequest map = parse_stamp_map(request);
        StampedPackage stamped = stamp_package(data, map);
        refuse_lost_meaning(stamped.read_warnings, stamped.output.warnings);
        // Runs whether or not a manifest is wanted, so an output that fails verification is not
        // returned. The fields it yields are used in the manifest.
        const std::vector<FieldRecord> fields = verify_stamp_output(stamped);

        Json::Object report;
        // Has to come before the report below, which moves the stamped texts and cells out of
        // `stamped`. Being pushed first, the manifest also leads the object.
        if (manifest) report.push_back({"manifest", build_stamp_manifest(data, map, stamped, fields)});
        Json rest = to_json(StampReport{std::move(stamped.text.stamped), std::move(stamped.cells.stamped),
                                        stamped.text.ignored + stamped.cells.ignored,
                                        stamped.text.skipped_guarded + stamped.cells.skipped_guarded,
                                        render_warnings(stamped.read_warnings, stamped.output.warnings)});
        // Appends the report's members at the top level, beside "manifest" and not nested under a
        // key. `rest` is not const because its members are moved out.
        for (Json::Member& member : *rest.get<Json::Object>()) report.push_back(std::move(member));
        return {{std::move(stamped.output.bytes), std::move(report)}};
    });
}

}  // namespace quirebox::ops
