#include "pdf/faults.h"

#include "foundation/text.h"

namespace quirebox::pdf {
namespace {

/// One habit of a document can be worth a warning in a million places. The first of each kind are enough to tell.
constexpr std::size_t most_warnings = 10'000;

// Indexed by the value of RenderFault, so a new code needs its message at the same place in this
// list.
constexpr std::string_view messages[] = {
    "no paragraph of the body has saved lines",
    "the paragraph has no saved lines",
    "only typesetting could draw this content: {}",
    "internal invariant broken: {}",
    "characters are missing in the font {}",
    "two {}s of one paragraph claim the same pages",
    "no font file has the face {}",
    "the font {} is not there",
    "the package has no picture {}",
    "the picture {} is not PNG, JPEG, GIF, WebP or BMP",
    "the picture {} is damaged or too large",
    "the picture {} has no width or no height",
    "the name {} fits several pictures",
    "the variable font {} lacks the weight asked for",
    "the font {} forbids embedding",
    "two files in one folder hold the font {}",
    "invalid saved layout: {}",
    "fonts cannot be read from {}",
    "the document has no {}",
    "the PDF cannot be drawn: {}",
};
// This compares only the counts: two messages in swapped places would still compile.
static_assert(std::size(messages) == describe::names<RenderFault>.list.size());

std::string message_of(RenderFault code, std::string_view subject, const ParagraphPath& path) {
    return (path.empty() ? "" : path_text(path) + ": ") +
           fill_message(messages[static_cast<std::size_t>(code)], std::vector{std::string(subject)});
}

}  // namespace

std::string named(std::string_view name) { return quirebox::quoted(excerpt(name)); }

RenderError::RenderError(RenderFault code, std::string_view subject, const ParagraphPath& path)
    : Failure(message_of(code, subject, path)),
      code(code),
      kind(code == RenderFault::UNSUPPORTED_CONTENT ? subject : ""),
      location(path_text(path)) {}

void Faults::report(RenderFault code, std::string_view subject, std::string_view stand_in) {
    // Missing saved lines have a tolerance of their own; the other codes go by `degraded`.
    const bool lacks_lines = code == RenderFault::MISSING_LAYOUT_CACHE;
    if (!(lacks_lines ? tolerance_.missing_lines : tolerance_.degraded)) fail(code, subject);
    std::set<std::string>& known = warned_of_[static_cast<std::size_t>(code)];
    // The size is tested first, so past 10,000 subjects neither the set nor the warnings grow. For
    // missing lines the paragraph's path tells one case from the next.
    if (known.size() < most_warnings && known.emplace(lacks_lines ? path_text(path) : subject).second)
        warnings.push_back({code, message_of(code, subject, path) + "; " + std::string(stand_in)});
}

void Faults::fail(RenderFault code, std::string_view subject) const { throw RenderError(code, subject, path); }

}  // namespace quirebox::pdf
