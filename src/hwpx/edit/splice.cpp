/*
 * Builds a changed part in one pass over its sorted splices, and puts changed parts into a new
 * archive.
 */
#include "hwpx/edit/splice.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "foundation/large_text.h"
#include "hwpx/error.h"
#include "zip/error.h"
#include "zip/write.h"

namespace quirebox {

std::string apply_splices(std::string_view part, std::vector<Splice> splices) {
    // An insertion at 10 sorts before a replacement of 10 to 15. The other way round, the
    // insertion would begin before `done` and count as an overlap.
    std::ranges::stable_sort(splices, {}, [](const Splice& it) { return std::pair(it.span.begin, it.span.end); });
    std::size_t room = part.size();
    // Removed bytes are not subtracted, so this is an upper bound.
    for (const Splice& splice : splices) room += splice.bytes.size();
    std::string result;
    reserve_large(result, room);

    std::size_t done = 0;
    for (const auto& [span, bytes] : splices) {
        if (span.begin < done) throw std::logic_error("two changes to a part overlap");
        result.append(part, done, span.begin - done).append(bytes);
        done = span.end;
    }
    // The rest after the last splice, or the whole part if there are none.
    result.append(part, done);
    return result;
}

std::string replace_parts(std::string_view package, const std::map<std::string, std::string>& parts) try {
    return parts.empty() ? std::string(package) : replace_entries(Archive(package), parts);
} catch (const ZipError& error) {
    throw HwpxError(HwpxError::Zip, {error.what()});
}

}  // namespace quirebox
