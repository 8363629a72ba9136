/*
 * Puts warnings into words, as records of a code and a message. Those of the decoder and the other
 * HWPX warnings are variants, and one visitor renders both; those that operations find themselves
 * take their text from a table. All of them end in record(), which fills the values into the
 * message.
 */
#include "ops/warning.h"

#include "foundation/message.h"
#include "json/engines.h"

namespace quirebox::ops {

EXCHANGE(WarningRecord);

namespace {

// The values fill the {} of the message in order, so their number and order have to fit the text.
WarningRecord record(std::string_view code, std::string_view message, const std::vector<std::string>& values) {
    return {std::string(code), fill_message(message, values), {}};
}

// std::visit needs an overload for each type that either variant can hold, so a new type of
// warning does not compile until it has one here.
struct Render {
    WarningRecord operator()(const LayoutCacheDropped& warning) const {
        return record("LAYOUT_CACHE_DROPPED", "layout cache dropped at {}: {}",
                      {path_text(warning.path), warning.reason});
    }
    WarningRecord operator()(const UnknownEnumValue& warning) const {
        return record("UNKNOWN_ENUM_VALUE", "{}: \"{}\" unknown — fell back to {}",
                      {std::string(warning.attribute), warning.raw, std::string(warning.fallback)});
    }
    WarningRecord operator()(const PictureMissing& warning) const {
        return quirebox::ops::render_warning(Warning::ImageEmbedSkipped, {warning.picture, "file not found"});
    }
    WarningRecord operator()(const NoteHeadSkipped& warning) const {
        return record("NOTE_HEAD_SKIPPED", "note number head skipped at {}: {}",
                      {path_text(warning.path), warning.reason});
    }
    WarningRecord operator()(const NoteRestartIgnored& warning) const {
        return record("NOTE_RESTART_IGNORED", "note restart ignored at {}: {}",
                      {path_text(warning.path), warning.reason});
    }
    WarningRecord operator()(const ContentLeftOut& warning) const {
        return record("CONTENT_LEFT_OUT", "content left out at {}: {}", {path_text(warning.path), warning.content});
    }
    WarningRecord operator()(const XmlForbiddenCharsRemoved& warning) const {
        return record("XML_FORBIDDEN_CHARS_REMOVED", "removed {} XML-forbidden character(s) from {} in {}",
                      {std::to_string(warning.count), warning.location, warning.part});
    }
};

// Indexed by Warning, so the order has to be that of the enum. IndexMarkRemoved with {"0", "4",
// "2", "entries"} gives "deleting paragraph 0:4 removes 2 index-mark entries from the document
// index".
constexpr struct {
    std::string_view code, message;
} texts[] = {
    {"INDEX_MARK_REMOVED", "deleting paragraph {}:{} removes {} index-mark {} from the document index"},
    {"TABLE_GRID_UNADDRESSABLE", "table #{} in section {} exported without grid addresses: {}"},
    {"TABLE_MERGE_FLATTENED",
     "table with {} merged cell(s) flattened to a plain GFM grid (use styled mode to keep spans as HTML)"},
    {"IMAGE_EMBED_SKIPPED", "image \"{}\" not embedded ({}) — image dropped"},
};
// Compares the number of texts only, not their order. A value added after ImageEmbedSkipped has to
// take its place here.
static_assert(std::size(texts) == static_cast<std::size_t>(Warning::ImageEmbedSkipped) + 1);

}  // namespace

WarningRecord render_warning(Warning warning, const std::vector<std::string>& values) {
    const auto& [code, message] = texts[static_cast<std::size_t>(warning)];
    return record(code, message, values);
}
WarningRecord render_warning(const HwpxDecodeWarning& warning) { return std::visit(Render(), warning); }
WarningRecord render_warning(const HwpxWarning& warning) { return std::visit(Render(), warning); }

}  // namespace quirebox::ops
