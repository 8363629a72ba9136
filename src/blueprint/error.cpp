/*
 * Turns a kind of fault and its values into the message of an exception. The kind is the index
 * into the table, so the rows must follow the order of the enumerators, and the values that of the
 * placeholders in the row.
 */
#include "blueprint/error.h"

#include <iterator>
#include <string_view>

namespace quirebox {
namespace {

constexpr std::string_view messages[] = {
    "YAML parse error: {}",
    "invalid dimension '{}': expected format like '16pt', '20mm', or '1in'",
    "invalid percentage '{}': expected format like '160%'",
    "invalid color '{}': expected '#RRGGBB' format",
    "circular template inheritance: {}",
    "template not found: '{}'",
    "inheritance depth {} exceeds maximum {}",
    "template has no styles defined",
    "cannot resolve style '{}': missing required field '{}'",
    "markdown mapping '{}' references unknown style '{}'",
    "invalid style name '{}': {}",
    "style '{}' references invalid tab definition {}: {}",
    "duplicate tab definition id {}",
    "tab definition {} is invalid: {}",
    "duplicate numbering definition id {}",
    "duplicate bullet definition id {}",
    "style '{}' uses invalid list level {}: expected 0..={}",
    "style '{}' references unknown {} definition {}",
    "style '{}' mixes legacy heading_type with explicit para_shape.list",
    "style '{}' uses unsupported legacy heading_type '{}'; use para_shape.list instead",
    "style '{}' references non-checkable bullet definition {}",
    "style '{}' references checkable bullet definition {} as a plain bullet",
    "bullet definition {} is invalid: {}",
    "{}",
};
// Foundation is the last kind, so a kind added before it without a message stops the build. Only
// the number of rows is compared: two swapped rows would still compile.
static_assert(std::size(messages) == BlueprintError::Foundation + 1);

}  // namespace

// MissingField with `body` and `font` gives "cannot resolve style 'body': missing required field
// 'font'".
BlueprintError::BlueprintError(Kind kind, const std::vector<std::string>& values)
    : Failure(fill_message(messages[kind], values)), kind(kind) {}

}  // namespace quirebox
