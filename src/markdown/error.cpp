#include "markdown/error.h"

#include <iterator>
#include <string_view>

namespace quirebox {
namespace {

constexpr std::string_view messages[] = {
    "file too large: {} bytes exceeds {} byte limit",
    "invalid front matter: {}",
    "invalid hwpx comment: {}",
    "invalid style template: {}",
    "Markdown too complex: more than {} {}",
    "asset plan mismatch at {}: {}",
    "asset identity conflict at {}: {} was provided with two different byte sequences",
    "cannot derive warnings: the plan has {} entries but {} outcomes were given",
};
static_assert(std::size(messages) == MdError::AssetCountMismatch + 1);

}  // namespace

MdError::MdError(Kind kind, const std::vector<std::string>& values)
    : Failure(fill_message(messages[kind], values)), kind(kind) {}

}  // namespace quirebox
