/*
 * Turns Markdown text into a package and a JSON report on its size, its pictures and the warnings.
 * The text is decoded under the default template, its front matter is made to fit the package, and
 * the font of the preset replaces the principal one. Then pictures are provisioned, styles are
 * stored and bound, and the validated document is encoded. Later steps take the document as
 * earlier ones left it, so their order matters.
 */
#include "ops/convert_md.h"

#include <algorithm>
#include <utility>

#include "blueprint/builtin.h"
#include "blueprint/load.h"
#include "core/validation.h"
#include "hwpx/mapping/field.h"
#include "hwpx/mapping/metadata.h"
#include "hwpx/writer/encode.h"
#include "hwpx/writer/style_ids.h"
#include "json/engines.h"
#include "markdown/assets.h"
#include "markdown/limits.h"
#include "markdown/reader/decode.h"
#include "ops/error.h"
#include "ops/templates.h"
#include "ops/warning.h"

namespace quirebox {
EXCHANGE(AssetOccurrence);
}

namespace quirebox::ops {
namespace {

struct AssetReport {
    RECORD(AssetReport, "");
    FIELD(std::string, kind, required, "");
    FIELD(AssetOccurrence, occurrence, required, "");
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

// An embedded picture carries key and format, a dropped one its reason; a record of neither kind
// is reported as remote, with its occurrence alone.
AssetReport asset_report(const AssetRecord& record) {
    const AssetOccurrence& at = record.occurrence;
    if (record.kind == AssetRecord::Embedded) return {"embedded", at, record.key, record.format};
    if (record.kind == AssetRecord::Dropped) return {.kind = "dropped", .occurrence = at, .reason = record.reason};
    return {"remote", at};
}

/// An extra that is named like a property of the package itself would not be written: "creator" becomes "x-creator".
void rename_namesakes(Properties& extras) {
    // Collected first, since extracting an entry while the loop stands on it would invalidate the
    // loop's iterator.
    std::vector<std::string> namesakes;
    for (const auto& [name, value] : extras)
        if (is_own_property(name)) namesakes.push_back(name);
    for (const std::string& name : namesakes) {
        auto entry = extras.extract(name);
        // Prefixes once and goes on while the result is taken: with "x-creator" already there,
        // "creator" ends as "x-x-creator". So the insertion below cannot meet a duplicate.
        do entry.key().insert(0, "x-");
        while (extras.contains(entry.key()));
        extras.insert(std::move(entry));
    }
}

/// Refuses front matter of which nothing could be read from the package again.
void check_property_limits(const Metadata& metadata) {
    constexpr std::size_t always_written = std::size(metadata_properties) + 2;  // with "date" and "keyword"
    // A "date" among the extras is taken off, as `always_written` already reserves its place: of
    // three extras with one "date", two count.
    md::check_limit(metadata.extras.size() - metadata.extras.count("date"), max_properties - always_written,
                    "further keys in the front matter");
    std::size_t longest = metadata.title.value_or("").size(), keywords = 0;
    for (const auto& [name, member] : metadata_properties)
        longest = std::max(longest, (metadata.*member).value_or("").size());
    for (const auto& [name, value] : metadata.extras) longest = std::max(longest, value.size());
    // Measures the keywords as one joined value with one byte between words: "ab" and "cde" give
    // 2, then 2 + 1 + 3 = 6.
    for (const std::string& word : metadata.keywords) keywords += (keywords > 0) + word.size();
    md::check_limit(std::max(longest, keywords), max_property_bytes, "bytes in one value of the front matter");
}

MdDecoded convert_md_with_default_template(std::string_view text, std::string_view preset_name) {
    const StylePreset& preset = find_preset(preset_name);
    MdDecoded decoded = md_decode(text, load_template_yaml(default_template_yaml), is_safe_address);
    rename_namesakes(decoded.document.metadata.extras);
    check_property_limits(decoded.document.metadata);

    StyleRegistry& registry = decoded.registry;
    // Keeps the old first font while overwriting it, so that the loop can find the shapes that
    // used it; shapes with another font stay as they are.
    const std::string principal = std::exchange(registry.fonts.at(0), std::string(preset.font));
    for (ResolvedCharShape& shape : registry.char_shapes)
        if (shape.font == principal) shape.font = preset.font;
    return decoded;
}

Output build_package(std::string_view text, std::string_view preset, const std::optional<std::filesystem::path>& base) {
    MdDecoded decoded = convert_md_with_default_template(text, preset);
    const std::vector<AssetPlanEntry> plan = collect_asset_plan_entries(decoded.document);
    // The plan must exist before this call, because the document is moved away here and comes back
    // with its pictures provisioned.
    auto [document, assets, images] =
        md_provision_assets(std::move(decoded.document), plan, md_prepare_assets(plan, base));

    ConvertMdReport report{.sections = document.sections.size()};
    for (const Section& section : document.sections) report.paragraphs += section.paragraphs.size();
    std::ranges::transform(assets, std::back_inserter(report.assets), asset_report);
    for (const auto& [image, reason] : md_derive_asset_warnings(plan, assets))
        report.warnings.push_back(
            render_warning(Warning::ImageEmbedSkipped, {image, std::string(reason_text(reason))}));

    // Remapping needs the stored styles, and it precedes validation so that the ids checked are
    // those that get encoded. A failed validation throws before any bytes are made.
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
    // An MdError from any step inside gets this code unless its kind has one of its own; an
    // OpsError passes through unchanged.
    return with_markdown(ErrorCode::MD_DECODE_FAILED, [&] { return build_package(text, preset, base_dir); });
}

}  // namespace quirebox::ops
