/*
 * Prepares the conversion of a document to PDF and gives it back as a function, whose result is
 * the file and a report of pages and warnings.
 */
#include "ops/to_pdf.h"

#include "convert/to_pdf.h"
#include "json/engines.h"
#include "ops/pipeline.h"

namespace quirebox::ops {
namespace {

struct ToPdfReport {
    RECORD(ToPdfReport, "");
    FIELD(std::uint64_t, pages, required, "") = 0;
    FIELD(std::vector<WarningRecord>, warnings, required, "");
};
EXCHANGE(ToPdfReport);

FontDiscovery parse_discovery(std::string_view name) {
    if (name == "explicit") return FontDiscovery::Explicit;
    if (name == "hancom") return FontDiscovery::Hancom;
    if (name == "platform") return FontDiscovery::Platform;
    throw invalid_input("unknown discovery mode '" + std::string(name) + "' (expected explicit|hancom|platform)",
                        ErrorCode::INVALID_DISCOVERY);
}

}  // namespace

std::function<Output()> to_pdf(Bytes data, const std::vector<std::filesystem::path>& font_dirs,
                               std::string_view discovery, bool degraded, bool partial_cache_reject) {
    // Parsed here and not in the function below, so that an unknown discovery mode fails at once.
    const ToPdfOptions options{font_dirs, degraded, partial_cache_reject, parse_discovery(discovery)};
    // std::function needs a callable that can be copied, which the shared_ptr allows whatever the
    // renderer is. The call moves the renderer out, so a second one would find it spent.
    return [data, renderer = std::make_shared<pdf::Renderer>(options)]() -> Output {
        ConvertedToPdf converted = run_pipeline([&] { return convert_to_pdf(data, std::move(*renderer)); });
        return {std::move(converted.bytes),
                to_json(ToPdfReport{converted.pages, render_convert_warnings(converted.warnings)})};
    };
}

}  // namespace quirebox::ops
