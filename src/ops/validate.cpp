/*
 * Decodes a package, counts its sections and paragraphs and reports whether the document keeps the
 * rules. A broken rule is a result and not a failure: it sets ok to false and is listed as an
 * error. Decoding stands outside the try, so a package that cannot be decoded gives no report.
 */
#include "ops/validate.h"

#include "core/error.h"
#include "core/validation.h"
#include "hwpx/reader/decode.h"
#include "json/engines.h"
#include "ops/error.h"
#include "ops/warning.h"

namespace quirebox::ops {

namespace {

struct ValidateReport {
    RECORD(ValidateReport, "");
    FIELD(bool, ok, required, "") = true;
    FIELD(std::uint64_t, sections, required, "") = 0;
    FIELD(std::uint64_t, paragraphs, required, "") = 0;  ///< of the body itself
    FIELD(std::vector<WarningRecord>, errors, required, "");
    FIELD(std::vector<WarningRecord>, warnings, required, "");
};
EXCHANGE(ValidateReport);

}  // namespace

Json validate(Bytes data) {
    // The pictures too: a package is not sound if one of them cannot be read.
    const HwpxDecoded decoded = decoding([&] { return decode_hwpx(data, {.images = true}); });
    ValidateReport report{.sections = decoded.document.sections.size(), .warnings = render_warnings(decoded.warnings)};
    for (const Section& section : decoded.document.sections) report.paragraphs += section.paragraphs.size();
    try {
        // The first broken rule throws and ends the check, so the report has one error at most.
        validate_document(decoded.document);
    } catch (const CoreError& error) {
        report.ok = false;
        report.errors.push_back({"VALIDATION_FAILED", error.message, {}});
    }
    return to_json(report);
}

}  // namespace quirebox::ops
