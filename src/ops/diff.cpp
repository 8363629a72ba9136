/*
 * Compares two packages on two levels and reports both as JSON. Each is decoded and the documents
 * are compared by meaning, while the entries of the archives are compared by name and content.
 * Differences in styles and pictures, which lie outside the decoded document, are handed to the
 * semantic comparison as extra entries.
 */
#include "ops/diff.h"

#include <algorithm>

#include "core/semantic_diff.h"
#include "hwpx/package_names.h"
#include "hwpx/reader/decode.h"
#include "hwpx/reader/package.h"
#include "json/engines.h"
#include "ops/error.h"
#include "ops/warning.h"

namespace quirebox::ops {

/// The names of the package's entries that changed.
struct EntryChanges {
    RECORD(EntryChanges, "");
    FIELD(std::vector<std::string>, added, required, "");
    FIELD(std::vector<std::string>, removed, required, "");
    FIELD(std::vector<std::string>, changed, required, "");
};
EXCHANGE(EntryChanges);

struct DiffReport {
    RECORD(DiffReport, "");
    FIELD(bool, identical, required, "") = false;
    FIELD(std::string, note, required, "") =
        "semantic = decoded Core structure; package = ZIP entries compared by bytes. Wire-internal layout caches (e.g. "
        "hp:linesegarray) inside changed entries are not itemized.";
    FIELD(SemanticDiff, semantic, required, "");
    FIELD(EntryChanges, package, required, "");
    FIELD(std::vector<WarningRecord>, warnings, required, "");
};
EXCHANGE(DiffReport);

namespace {

// Content is compared just for names that both archives hold, so a renamed entry shows up as one
// removed and one added.
EntryChanges compare_entries(Bytes base, Bytes revised) {
    HwpxPackage before(base), after(revised);
    EntryChanges changes;
    for (const std::string& name : after.archive().names())
        if (!before.archive().holds(name)) changes.added.push_back(name);
    for (const std::string& name : before.archive().names()) {
        if (!after.archive().holds(name)) changes.removed.push_back(name);
        else if (before.read(name) != after.read(name)) changes.changed.push_back(name);
    }
    return changes;
}

}  // namespace

Json diff(Bytes base, Bytes revised) {
    HwpxDecoded before = decoding([&] { return decode_hwpx(base); });
    HwpxDecoded after = decoding([&] { return decode_hwpx(revised); });

    // Runs inside `decoding` too, because it opens both packages anew and may fail with the same
    // kind of error.
    DiffReport report{.package = decoding([&] { return compare_entries(base, revised); })};
    std::vector<RawDifference> others;
    if (before.style_store != after.style_store)
        others.push_back({"$.style_store", first_difference(before.style_store, after.style_store)});
    const auto has_picture = [](const auto& names) { return std::ranges::any_of(names, is_picture); };
    if (has_picture(report.package.added) || has_picture(report.package.removed) || has_picture(report.package.changed))
        others.push_back({"$.image_store", "(image payloads)"});
    // Moves both documents away; the warnings used below are separate members and remain intact.
    report.semantic = diff_semantic(std::move(before.document), std::move(after.document), std::move(others));
    // Both levels must be without difference: one changed entry makes this false even where the
    // meaning is the same.
    report.identical = report.semantic == SemanticDiff() && report.package == EntryChanges();
    // The references spare a copy of each decoded package. Warnings of the base come before those
    // of the revised one.
    for (const HwpxDecoded& package : {std::cref(before), std::cref(after)})
        for (const HwpxDecodeWarning& warning : package.warnings) report.warnings.push_back(render_warning(warning));
    return to_json(report);
}

}  // namespace quirebox::ops
