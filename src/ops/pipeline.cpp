/*
 * Turns what the conversion pipelines throw or collect into the errors and warning records of this
 * layer. A pipeline error keeps its code and message, and gains a hint from the table here and, if
 * it carries details, a JSON object of them. Warnings go through one visitor that picks the
 * wording by warning type.
 */
#include "ops/pipeline.h"

#include "json/engines.h"

namespace quirebox::ops {
namespace {

using enum ErrorCode;

// Searched by code. A code without a row gives an error without a hint.
constexpr struct {
    ErrorCode code;
    std::string_view text;
} hints[] = {
    // clang-format off
    {HWP5_DECODE_FAILED, "Check that the file is a valid HWP5 document"},
    {HWP5_CONVERT_FAILED, "Check that the source is a supported HWP5 document"},
    {DECODE_FAILED, "Check that the file is a valid HWPX document"},
    {PDF_RENDER_FAILED, "cacheless documents need a Hancom re-save; font errors may need font_dirs/discovery or degraded"},
    {UNRECOGNIZED_FORMAT, "the format is detected by content, not by extension — pass HWP5 (OLE2) or HWPX (ZIP) bytes"},
    // clang-format on
};

// `stage` is not set where this is filled, so it stays "render".
struct FailureDetails {
    RECORD(FailureDetails, "");
    FIELD(std::string, stage, required, "") = "render";
    FIELD(std::string, code, required, "");
    FIELD(std::optional<std::string>, kind, omitted, "");
    FIELD(std::optional<std::string>, location, omitted, "");
};
EXCHANGE(FailureDetails);

// Indexed by the warning's kind, so the rows must stand in the order of the enumerators. The
// message's placeholders are filled from the warning's values.
constexpr struct {
    std::string_view code, message;
} hwp5_texts[] = {
    {"UNSUPPORTED_TAG", "record {} was not read"},
    {"SKIPPED_STREAM", "stream '{}' was not read"},
    {"DROPPED_CONTROL", "{}: {}"},
    {"PROJECTION_FALLBACK", "{}: {}"},
    {"PARSER_FALLBACK", "{}: {}"},
    {"LAYOUT_CACHE_DROPPED", "{}"},
};
// Compares the count alone: a new last kind needs a row and a change here, while two swapped rows
// would still compile.
static_assert(std::size(hwp5_texts) == Hwp5Warning::LayoutCacheDropped + 1);

struct Render {
    WarningRecord operator()(const Hwp5Warning& warning) const {
        const auto& [code, message] = hwp5_texts[warning.kind];
        return {std::string(code), fill_message(message, warning.values), {}};
    }
    WarningRecord operator()(const pdf::RenderWarning& warning) const {
        return {std::string(describe::name_of(warning.code)), warning.message, {}};
    }
    // Chosen for the remaining warning types, since a non-template overload wins over this one on
    // an equal match.
    WarningRecord operator()(const auto& warning) const { return render_warning(warning); }
};

}  // namespace

OpsError pipeline_failure(const PipelineError& error) {
    OpsError failure(error.code, error.message);
    // Clears what the constructor may have set, so that a code missing from the table ends up with
    // no hint at all.
    failure.hint = {};
    for (const auto& [code, text] : hints)
        if (code == error.code) failure.hint = text;
    if (const auto& details = error.details)
        failure.details = to_json(
            FailureDetails{.code = std::string(details->code), .kind = details->kind, .location = details->location});
    return failure;
}

std::vector<WarningRecord> render_convert_warnings(const std::vector<PipelineWarning>& warnings) {
    std::vector<WarningRecord> records;
    // emplace_back returns the new record, whose hint is dropped at once, whichever overload made
    // it.
    for (const PipelineWarning& warning : warnings) records.emplace_back(std::visit(Render(), warning)).hint.reset();
    return records;
}

}  // namespace quirebox::ops
