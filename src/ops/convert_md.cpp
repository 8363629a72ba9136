#include "ops/convert_md.h"

#include <algorithm>
#include <utility>

#include "blueprint/builtin.h"
#include "blueprint/load.h"
#include "core/validation.h"
#include "hwpx/mapping/field.h"
#include "hwpx/writer/encode.h"
#include "hwpx/writer/style_ids.h"
#include "json/engines.h"
#include "markdown/assets.h"
#include "markdown/reader/decode.h"
#include "ops/error.h"
#include "ops/templates.h"
#include "ops/warning.h"

namespace quirebox::ops {
namespace {

struct Occurrence {
    RECORD(Occurrence, "");
    FIELD(std::uint64_t, paragraph, required, "") = 0;
    FIELD(std::uint64_t, run, required, "") = 0;
};
EXCHANGE(Occurrence);

struct AssetReport {
    RECORD(AssetReport, "");
    FIELD(std::string, kind, required, "");
    FIELD(Occurrence, occurrence, required, "");
    FIELD(std::optional<std::string>, key, omitted, "");  ///< of an embedded picture, like the next
    FIELD(std::optional<ImageFormat>, format, omitted, "");
    FIELD(std::optional<AssetDropReason>, reason, omitted, "");  ///< of a dropped one
};
EXCHANGE(AssetReport);

struct ConvertMdReport {
    RECORD(ConvertMdReport, "");
    FIELD(std::uint64_t, sections, required, "") = 0;
    FIELD(std::uint64_t, paragraphs, required, "") = 0;  ///< of the body itself
    FIELD(std::vector<AssetReport>, assets, required, "");
    FIELD(std::vector<WarningRecord>, warnings, required, "");
};
EXCHANGE(ConvertMdReport);

AssetReport asset_report(const AssetRecord& record) {
    const Occurrence at{record.occurrence.paragraph, record.occurrence.run};
    if (record.kind == AssetRecord::Embedded) return {"embedded", at, record.key, record.format};
    if (record.kind == AssetRecord::Dropped) return {.kind = "dropped", .occurrence = at, .reason = record.reason};
    return {"remote", at};
}

MdDecoded convert_md_with_default_template(std::string_view text, std::string_view preset_name) {
    const StylePreset& preset = find_preset(preset_name);
    MdDecoded decoded = md_decode(text, load_template_yaml(default_template_yaml), is_safe_address);

    StyleRegistry& registry = decoded.registry;
    const std::string principal = std::exchange(registry.fonts.at(0), std::string(preset.font));
    for (ResolvedCharShape& shape : registry.char_shapes)
        if (shape.font == principal) shape.font = preset.font;
    return decoded;
}

Output build_package(std::string_view text, std::string_view preset, const std::optional<std::filesystem::path>& base) {
    MdDecoded decoded = convert_md_with_default_template(text, preset);
    const std::vector<AssetPlanEntry> plan = collect_asset_plan_entries(decoded.document);
    auto [document, assets, images] =
        md_provision_assets(std::move(decoded.document), plan, md_prepare_assets(plan, base));

    ConvertMdReport report{.sections = document.sections.size()};
    for (const Section& section : document.sections) report.paragraphs += section.paragraphs.size();
    std::ranges::transform(assets, std::back_inserter(report.assets), asset_report);
    for (const auto& [image, reason] : md_derive_asset_warnings(plan, assets))
        report.warnings.push_back(
            render_warning(Warning::ImageEmbedSkipped, {image, std::string(reason_text(reason))}));

    const BuiltStyleStore styles = storing_styles([&] { return style_store_from_registry(decoded.registry); });
    rebinding_styles([&] { remap_document_style_ids(document, styles); });
    validating([&] { validate_document(document); });
    HwpxEncoded encoded = encoding([&] { return encode_hwpx_package(document, styles.store, images); });
    for (const HwpxWarning& warning : encoded.warnings) report.warnings.push_back(render_warning(warning));
    return {std::move(encoded.bytes), quirebox::to_json(report)};
}

}  // namespace

Output convert_md(std::string_view text, std::string_view preset,
                  const std::optional<std::filesystem::path>& base_dir) {
    return with_markdown(ErrorCode::MD_DECODE_FAILED, [&] { return build_package(text, preset, base_dir); });
}

}  // namespace quirebox::ops
