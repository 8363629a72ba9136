/*
 * Compares counts, names and sizes with the configured limits and throws a ZipError that carries
 * the numbers. A value equal to its limit passes.
 */
#include "zip/limits.h"

#include <algorithm>
#include <string>

#include "foundation/text.h"
#include "zip/error.h"

namespace quirebox {

void ZipLimits::check_count(std::uint64_t count) const {
    if (count > entries) throw ZipError(ZipError::TooManyEntries, {std::to_string(count), std::to_string(entries)});
}

void ZipLimits::check_name(std::string_view name) const {
    if (name.size() > name_bytes)
        throw ZipError(ZipError::NameTooLong, {std::to_string(name.size()), std::to_string(name_bytes)});
    // The icon of a folder packed on a Mac is named "Icon\r".
    const auto is_control = [](unsigned char c) { return c < ' ' && c != '\t' && c != '\n' && c != '\r'; };
    // Bytes are tested as unsigned, since those of UTF-8 from 128 up could otherwise be negative
    // and pass for control characters.
    if (!is_utf8(name) || std::ranges::any_of(name, is_control)) throw ZipError(ZipError::InvalidName, {});
}

// The message names the limit plus one as the bytes seen, 52428801 by default, whatever size was
// stated.
void ZipLimits::check_size(std::string_view name, std::uint64_t size) const {
    if (size > entry_bytes)
        throw ZipError(ZipError::EntryTooLarge,
                       {std::string(name), std::to_string(entry_bytes + 1), std::to_string(entry_bytes)});
}

void ZipLimits::check_total(std::uint64_t size) const {
    if (size > total_bytes)
        throw ZipError(ZipError::TotalTooLarge, {std::to_string(size), std::to_string(total_bytes)});
}

}  // namespace quirebox
