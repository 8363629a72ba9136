/*
 * Turns either input format into a PDF by one route: a HWP 5.0 file first becomes a HWPX package
 * in memory, then both are decoded, validated and rendered alike. Warnings are gathered in the
 * order of these steps.
 */
#include "convert/to_pdf.h"

#include "convert/error.h"
#include "convert/hwp5_to_hwpx.h"
#include "core/error.h"
#include "core/validation.h"
#include "hwpx/error.h"

namespace quirebox {
namespace {

HwpxDecoded decode(std::string_view bytes, std::vector<PipelineWarning>& warnings) {
    std::string package;
    if (bytes.starts_with("\xD0\xCF\x11\xE0\xA1\xB1\x1A\xE1")) {
        Converted converted = convert_hwp5_to_hwpx(bytes, true);
        warnings = std::move(converted.warnings);
        // `bytes` is only a view, so `package` has to own the converted text until decode_hwpx has
        // read it.
        bytes = package = std::move(converted.bytes);
    } else if (!bytes.starts_with("PK")) {
        throw PipelineError(ErrorCode::UNRECOGNIZED_FORMAT,
                            "input is neither an OLE2 (HWP5) nor a ZIP (HWPX) container");
    }
    return run_stage<HwpxError>(ErrorCode::DECODE_FAILED, "{}", [&] { return decode_hwpx(bytes, {.images = true}); });
}

RenderFailureDetails render_failure_details(const pdf::RenderError& error) {
    const auto unless_empty = [](const std::string& text) { return text.empty() ? std::nullopt : std::optional(text); };
    // An empty kind or location becomes no value, so that it does not pass for a known one.
    return {describe::name_of(error.code), unless_empty(error.kind), unless_empty(error.location)};
}

}  // namespace

ConvertedToPdf convert_to_pdf(std::string_view bytes, pdf::Renderer&& renderer) try {
    std::vector<PipelineWarning> warnings;
    HwpxDecoded decoded = decode(bytes, warnings);
    run_stage<CoreError>(ErrorCode::VALIDATION_FAILED, "{}", [&] { validate_document(decoded.document); });
    // `bytes` is still the caller's input here, so for a HWP 5.0 file the size is that of the
    // file, not of the package. The call uses up the renderer.
    pdf::Rendered rendered = std::move(renderer).render(decoded, bytes.size());
    warnings.insert(warnings.end(), decoded.warnings.begin(), decoded.warnings.end());
    warnings.insert(warnings.end(), rendered.warnings.begin(), rendered.warnings.end());
    return {std::move(rendered.file), rendered.pages, std::move(warnings)};
} catch (const pdf::RenderError& error) {
    throw PipelineError(ErrorCode::PDF_RENDER_FAILED, error.message, render_failure_details(error));
}

}  // namespace quirebox
