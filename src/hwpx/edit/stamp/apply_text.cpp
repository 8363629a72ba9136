// Stamps on markers in texts.
#include <map>
#include <set>
#include <tuple>

#include "core/walk.h"
#include "hwpx/edit/error.h"
#include "hwpx/edit/stamp/apply.h"
#include "json/engines.h"

namespace quirebox {

EXCHANGE(StampedText);

namespace {

using enum ErrorCode;

[[noreturn]] void refuse(ErrorCode code, const std::string& message, const auto&... values) {
    throw EditError(code, "stamp preflight: " + message, values...);
}

/// By which a spec names a candidate.
auto key_of(const auto& it) { return std::tie(it.section, it.span.start, it.span.end, it.path); }
using CandidateKey = decltype(key_of(std::declval<TextCandidate>()));

/// For each spec the index of its candidate.
std::vector<std::size_t> match_specs(std::span<const StampSpec> specs, const std::vector<TextCandidate>& candidates,
                                     const Document& document) {
    // The keys are tuples of references into the candidates, so that list must not change while
    // the map is in use.
    std::map<CandidateKey, std::size_t> live;
    // The size before each insertion is the index of the candidate, as long as no two share a key.
    for (const TextCandidate& candidate : candidates) live.emplace(key_of(candidate), live.size());

    std::vector<std::size_t> matches;
    std::vector<bool> taken(candidates.size());
    std::set<std::string_view> names;
    for (const StampSpec& spec : specs) {
        const auto [start, end] = spec.span;
        const auto found = live.find(key_of(spec));
        if (found == live.end())
            refuse(STAMP_SPEC_STALE, "spec matches no live candidate: section {}, {} [{}..{}]", spec.section, spec.path,
                   start, end);
        const std::size_t index = matches.emplace_back(found->second);
        // The place alone is not enough: another marker may stand in the same span by now.
        if (spec.marker != candidates[index].marker)
            refuse(STAMP_MARKER_MISMATCH, "marker mismatch at {}: spec {}, document {}", spec.path, spec.marker,
                   candidates[index].marker);
        if (taken[index]) refuse(STAMP_SPEC_DUPLICATE, "duplicate specs for {} [{}..{}]", spec.path, start, end);
        // A spec that ignores its candidate also takes it, so it counts as covered below and a
        // second spec for it is a duplicate.
        taken[index] = true;

        const auto& field = spec.action.field;
        // Without a field the candidate is to be ignored, and there is no name to check.
        if (field && field->name.empty()) refuse(STAMP_NAME_EMPTY, "field name must not be empty");
        if (field && !names.insert(field->name).second)
            refuse(STAMP_NAME_DUPLICATE, "duplicate field name {}", field->name);
    }

    // The set holds views of the names in the specs, so one pass over the document's fields finds
    // any collision.
    for (const std::string& name : collect_field_names(document))
        if (names.contains(name)) refuse(STAMP_NAME_COLLISION, "field name {} already exists in the document", name);
    // Guarded candidates may go without a spec; the first other one that has none stops the
    // stamping.
    for (std::size_t i = 0; i < candidates.size(); ++i)
        if (const TextCandidate& it = candidates[i]; !taken[i] && !it.guard)
            refuse(STAMP_CANDIDATE_UNCOVERED,
                   "unguarded candidate {} (section {}, {} [{}..{}]) has no spec — name it or ignore it explicitly",
                   it.marker, it.section, it.path, it.span.start, it.span.end);
    return matches;
}

/// The specs that make fields in one run, by where their markers start.
using RunStamps = std::map<std::uint64_t, const StampSpec*>;

void append_split(const Run& run, const RunStamps& stamps, std::vector<Run>& runs) {
    const std::string& text = std::get<std::string>(run.content);
    std::size_t done = 0;
    const auto append_text_before = [&](std::size_t end) {
        // A marker at the start of the text, or right after another one, leaves no empty run.
        if (done < end) runs.push_back({text.substr(done, end - done), run.char_shape_id});
    };
    // The map yields the stamps by start, so `done` only moves forward. In `ab__cd` with a marker
    // from 2 to 4 this gives a run `ab`, the field and a run `cd`, all with the character shape of
    // the old run.
    for (const auto& [start, spec] : stamps) {
        append_text_before(start);
        const auto& [name, hint] = *spec->action.field;
        // Without a hint the marker serves as one. It is also the text shown, so the paragraph
        // still reads as before.
        runs.push_back({click_here(name, hint.value_or(spec->marker), spec->marker), run.char_shape_id});
        done = spec->span.end;
    }
    append_text_before(text.size());
}

/// What tables and controls hold keeps its address when their runs move.
void split_runs(std::vector<Run>& runs, const std::map<const Run*, RunStamps>& stamps) {
    // The runs in a memo form a list of their own, which is split in the same way.
    for (Run& run : runs)
        if (get_control<control::Memo>(run.content))
            split_runs(std::get<control::Memo>(*std::get<Box<Control>>(run.content)).anchor_runs, stamps);
    // The stamps know their runs by address. A list that holds none of them stays as it is.
    if (std::ranges::none_of(runs, [&](const Run& run) { return stamps.contains(&run); })) return;

    // The new list is built beside the old one, because inserting into `runs` would shift later
    // runs away from the addresses that serve as keys.
    std::vector<Run> split;
    for (Run& run : runs) {
        if (const auto found = stamps.find(&run); found != stamps.end()) append_split(run, found->second, split);
        else split.push_back(std::move(run));
    }
    runs = std::move(split);
}
// When a vector grows, it copies elements whose move may throw. A copied run would hold its table
// at another address, and the stamps for runs inside that table would no longer be found.
static_assert(std::is_nothrow_move_constructible_v<Run>, "a list that grows would copy its runs");

}  // namespace

std::vector<std::string> collect_field_names(const Document& document) {
    std::vector<std::string> names;
    for_each_run(document, [&](const Paragraph&, const Run& run, const RunPlace&) {
        // Fields without a name are left out, and a name used twice is listed twice.
        if (const auto* field = get_control<control::Field>(run.content); field && field->name)
            names.push_back(*field->name);
    });
    return names;
}

StampOutcome<StampedText> apply_text_specs(Document& document, std::span<const StampSpec> specs) {
    const std::vector<TextCandidate> candidates = detect_stamp_candidates(document);
    // All refusals happen in here, while the document is still unchanged.
    const std::vector<std::size_t> matches = match_specs(specs, candidates, document);

    // Each spec has a candidate of its own by now, so this cannot go below zero, and the rest are
    // known to be guarded: 5 candidates and 3 specs leave 2.
    StampOutcome<StampedText> outcome{.skipped_guarded = candidates.size() - specs.size()};
    std::map<const Run*, RunStamps> stamps;
    for (std::size_t i = 0; i < specs.size(); ++i) {
        const TextCandidate& it = candidates[matches[i]];
        if (const auto& field = specs[i].action.field) {
            outcome.stamped.push_back({field->name, it.section, it.path, it.span, it.marker, it.pattern});
            // Stamps are grouped by run, since one run can hold several markers that must be split
            // in one go. The pointers into `specs` are used until the runs are split.
            stamps[it.run].emplace(it.span.start, &specs[i]);
        }
    }
    // Of 3 specs with 2 fields, 1 is ignored.
    outcome.ignored = specs.size() - outcome.stamped.size();
    // This is the first change to the document. The run pointers of the candidates must not be
    // used after it, which is why the outcome was filled before.
    for_each_paragraph(document, [&](Paragraph& paragraph) { split_runs(paragraph.runs, stamps); });
    return outcome;
}

}  // namespace quirebox
