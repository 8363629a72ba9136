/*
 * Turns a kind of failure and its values into the text of an exception.
 */
#include "zip/error.h"

#include <string_view>
#include <utility>

#include "foundation/message.h"

namespace quirebox {
namespace {

constexpr std::string_view messages[] = {
    "{}",
    "archive has {} entries, exceeds limit of {}",
    "an entry name of {} bytes exceeds limit of {}",
    "an entry name is not UTF-8 text",
    "archive has no entry '{}'",
    "read '{}': {}",
    "entry '{}' decompressed to {} bytes, exceeds limit of {}",
    "total decompressed data ({} bytes) exceeds limit of {}",
    "{}",
};
// A kind added at the end without its message fails to compile.
static_assert(std::size(messages) == ZipError::UnwritableArchive + 1);

}  // namespace

// The base class is built first, so the message is filled before the values are moved away.
ZipError::ZipError(Kind kind, std::vector<std::string> values)
    : runtime_error(fill_message(messages[kind], values)), kind(kind), values(std::move(values)) {}

}  // namespace quirebox
