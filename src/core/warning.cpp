/*
 * Turns a Warning and its values into the record that is reported: its number picks a code and a
 * message from one table, and the values fill the message.
 */
#include "core/warning.h"

#include "foundation/message.h"
#include "json/engines.h"

namespace quirebox {

EXCHANGE(WarningRecord);

namespace {

constexpr struct {
    std::string_view code, message;
} texts[] = {
    {"LAYOUT_CACHE_DROPPED", "layout cache dropped at {}: {}"},
    {"UNKNOWN_ENUM_VALUE", "{}: \"{}\" unknown — fell back to {}"},
    {"NOTE_HEAD_SKIPPED", "note number head skipped at {}: {}"},
    {"NOTE_RESTART_IGNORED", "note restart ignored at {}: {}"},
    {"XML_FORBIDDEN_CHARS_REMOVED", "removed {} XML-forbidden character(s) from {} in {}"},
    {"INDEX_MARK_REMOVED", "deleting paragraph {}:{} removes {} index-mark {} from the document index"},
    {"TABLE_GRID_UNADDRESSABLE", "table #{} in section {} exported without grid addresses: {}"},
    {"PRESERVATION_METADATA_UNAVAILABLE", "Preserving patch metadata unavailable: {}"},
    {"TABLE_MERGE_FLATTENED",
     "table with {} merged cell(s) flattened to a plain GFM grid (use styled mode to keep spans as HTML)"},
    {"IMAGE_EMBED_SKIPPED", "image \"{}\" not embedded ({}) — image dropped"},
};
// Catches a forgotten text, as the last value, 9, needs ten of them, but not two that are swapped:
// a row belongs to the value at its position.
static_assert(std::size(texts) == static_cast<std::size_t>(Warning::ImageEmbedSkipped) + 1);

}  // namespace

WarningRecord make_warning(Warning warning, const std::vector<std::string>& values) {
    const auto& [code, message] = texts[static_cast<std::size_t>(warning)];
    return {std::string(code), fill_message(message, values), {}};
}

// Goes by the code texts, so one that is renamed in the table has to be renamed here too.
bool loses_meaning(const WarningRecord& warning) {
    return warning.code == "NOTE_HEAD_SKIPPED" || warning.code == "NOTE_RESTART_IGNORED";
}

}  // namespace quirebox
