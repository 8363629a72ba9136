/*
 * Text is copied up to an ampersand, and what stands behind it is replaced if it is a number or a
 * listed name. Otherwise the ampersand goes out alone and the search goes on right behind it. The
 * helpers append only when they succeed, so a failed try leaves nothing in the output.
 */
#include "markdown/reader/entities.h"

#include <algorithm>
#include <charconv>

#include "foundation/text.h"

namespace quirebox::md {
namespace {

struct Entity {
    std::string_view name, text;
};

constexpr Entity entities[] = {
#include <html_entities.inc>  // sorted by name; made by cmake/entities.cmake
};

bool append_numbered(std::string_view digits, std::string& out) {
    const bool is_hexadecimal = digits.starts_with('x') || digits.starts_with('X');
    digits.remove_prefix(is_hexadecimal);
    std::uint32_t code = 0;
    const auto [end, error] = std::from_chars(digits.begin(), digits.end(), code, is_hexadecimal ? 16 : 10);
    if (error != std::errc() || end != digits.end()) return false;
    // Zero, surrogates and codes above 0x10FFFF become U+FFFD, as in "&#0;". A number too big for
    // 32 bits has failed before this and stays as text.
    const bool is_character = code != 0 && code <= 0x10FFFF && (code < 0xD800 || code > 0xDFFF);
    append_utf8(is_character ? code : 0xFFFD, out);
    return true;
}

bool append_entity(std::string_view name, std::string& out) {
    if (name.starts_with('#')) return append_numbered(name.substr(1), out);
    const auto* found = std::ranges::lower_bound(entities, name, {}, &Entity::name);
    if (found == std::end(entities) || found->name != name) return false;
    out += found->text;
    return true;
}

}  // namespace

std::string decode_entities(std::string_view text) {
    constexpr std::size_t longest = 48;
    std::string out;
    for (std::size_t place; (place = text.find('&')) != text.npos;) {
        out += text.substr(0, place);
        text.remove_prefix(place + 1);
        // The short window keeps many ampersands without a semicolon from each searching the whole
        // rest.
        const std::size_t end = text.substr(0, longest).find(';');
        if (end != text.npos && append_entity(text.substr(0, end), out)) text.remove_prefix(end + 1);
        else out += '&';
    }
    return out += text;
}

}  // namespace quirebox::md
