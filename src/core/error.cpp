/*
 * Builds the text of a CoreError: the kind picks a template, the values fill its placeholders, and
 * broken document rules get a common prefix.
 */
#include "core/error.h"

#include <iterator>
#include <string_view>
#include <utility>

namespace quirebox {
namespace {

// Indexed by CoreError::Kind, so the order must be that of the enumerators. The placeholders take
// the values in order.
constexpr std::string_view messages[] = {
    "Empty document: at least 1 section required",
    "Section {} has no paragraphs",
    "Paragraph has no runs (section {}, paragraph {})",
    "Table has no rows (section {}, paragraph {}, run {})",
    "Table row has no cells (section {}, paragraph {}, run {}, row {})",
    "Invalid span: {} = {} (section {}, paragraph {}, run {}, row {}, cell {})",
    "TextBox has no paragraphs (section {}, paragraph {}, run {})",
    "Group has a non-shape child (section {}, paragraph {}, run {})",
    "Footnote has no paragraphs (section {}, paragraph {}, run {})",
    "Endnote has no paragraphs (section {}, paragraph {}, run {})",
    "Polygon has invalid vertex count: {} (section {}, paragraph {}, run {})",
    "Shape {} has zero dimension (section {}, paragraph {}, run {})",
    "Chart has empty data (section {}, paragraph {}, run {})",
    "Equation has empty script (section {}, paragraph {}, run {})",
    "Chart has empty category labels (section {}, paragraph {}, run {})",
    "XY series '{}' has mismatched lengths: x={}, y={} (section {}, paragraph {}, run {})",
    "Table cell has no paragraphs (section {}, paragraph {}, run {}, row {}, cell {})",
    "Table header row is not part of the leading header block (section {}, paragraph {}, run {}, row {})",
    "Invalid SUMMERY token {} (section {}, paragraph {}, run {})",
    "Foundation error: {}",
    "Invalid document structure in {}: {}",
};
// InvalidStructure is the last kind, number 20, so there must be 21 texts. This checks the count
// only: two swapped texts would still compile.
static_assert(std::size(messages) == CoreError::InvalidStructure + 1);

std::string message_of(CoreError::Kind kind, const std::vector<std::string>& values) {
    const std::string message = fill_message(messages[kind], values);
    // Kinds before Foundation are broken rules, so a new rule belongs above it in the enum.
    // EmptySection with the value 2 gives "Document validation failed: Section 2 has no
    // paragraphs".
    return kind < CoreError::Foundation ? "Document validation failed: " + message : message;
}

}  // namespace

// The base is built first, so message_of reads the parameter before it is moved into the member of
// the same name.
CoreError::CoreError(Kind kind, std::vector<std::string> values)
    : Failure(message_of(kind, values)), kind(kind), values(std::move(values)) {}

}  // namespace quirebox
