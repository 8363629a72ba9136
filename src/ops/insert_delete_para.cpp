/*
 * Inserts or deletes whole paragraphs of one section. Both operations refuse an empty request,
 * leave the edit to the in-place editor, and return the new file with one shared kind of report.
 */
#include "ops/insert_delete_para.h"

#include <utility>

#include "hwpx/edit/in_place/paragraphs.h"
#include "json/engines.h"
#include "ops/error.h"
#include "ops/warning.h"

namespace quirebox::ops {
namespace {

constexpr Step<HwpxError> editing_paragraphs{ErrorCode::STRUCTURAL_CODEC, "codec: {}"};

struct EditReport {
    RECORD(EditReport, "");
    // Each operation sets its own count and leaves the other at zero.
    FIELD(std::uint64_t, inserted, required, "") = 0;
    FIELD(std::uint64_t, deleted, required, "") = 0;
    FIELD(std::vector<WarningRecord>, warnings, required, "");
};
EXCHANGE(EditReport);

}  // namespace

Output insert_para(Bytes data, std::uint64_t section, std::uint64_t anchor, const Texts& texts, bool before) {
    if (texts.empty())
        throw invalid_input("insert_para needs at least one paragraph text", ErrorCode::INSERT_TEXT_REQUIRED);
    // The flag is turned round on its way: a caller who wants the texts before the anchor passes
    // true, and insert_paragraphs receives false.
    auto package =
        editing(editing_paragraphs, [&] { return insert_paragraphs(data, section, anchor, !before, texts); });
    return {std::move(package.bytes),
            to_json(EditReport{.inserted = texts.size(),
                               .warnings = render_warnings(package.read_warnings, package.write_warnings)})};
}

Output delete_para(Bytes data, std::uint64_t section, const std::vector<std::uint64_t>& indexes) {
    if (indexes.empty())
        throw invalid_input("delete_para needs at least one paragraph index", ErrorCode::DELETE_NO_TARGET);
    auto [package, index_marks] =
        editing(editing_paragraphs, [&] { return delete_paragraphs(data, section, indexes); });
    // Warnings of reading and writing come first; those about index marks are added behind them.
    EditReport report{.deleted = indexes.size(),
                      .warnings = render_warnings(package.read_warnings, package.write_warnings)};
    // One warning for each listed paragraph. The last value only fits the noun to the number: 1
    // gives "entry", 2 gives "entries".
    for (const auto& [paragraph, count] : index_marks)
        report.warnings.push_back(
            render_warning(Warning::IndexMarkRemoved, {std::to_string(section), std::to_string(paragraph),
                                                       std::to_string(count), count == 1 ? "entry" : "entries"}));
    return {std::move(package.bytes), to_json(report)};
}

}  // namespace quirebox::ops
