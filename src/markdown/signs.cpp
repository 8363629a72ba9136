/*
 * Sorts the characters at the ends of a text into blanks, punctuation, symbols and letters, and
 * tells whether a text looks like the scheme of an address. ASCII blanks and punctuation are
 * settled directly, the rest by Unicode category.
 */
#include "markdown/signs.h"

#include <utf8proc.h>

#include "foundation/text.h"

namespace quirebox::md {

Neighbour first_character(std::string_view text) {
    if (text.empty() || is_blank_sign(text[0])) return Neighbour::Blank;
    // Comes before the categories, so "$" and "+" are punctuation here, though Unicode calls them
    // symbols.
    if (is_punctuation(text[0])) return Neighbour::Punctuation;
    utf8proc_int32_t code = 0;
    utf8proc_iterate(reinterpret_cast<const utf8proc_uint8_t*>(text.data()), std::ssize(text), &code);
    const utf8proc_category_t category = utf8proc_category(code);
    if (category == UTF8PROC_CATEGORY_ZS) return Neighbour::Blank;
    if (category >= UTF8PROC_CATEGORY_PC && category <= UTF8PROC_CATEGORY_PO) return Neighbour::Punctuation;
    if (category >= UTF8PROC_CATEGORY_SM && category <= UTF8PROC_CATEGORY_SO) return Neighbour::Symbol;
    return Neighbour::Letter;
}

Neighbour last_character(std::string_view text) { return first_character(from_last_character(text)); }

std::string_view from_last_character(std::string_view text) {
    std::size_t begin = text.size();
    while (begin > 0 && !starts_character(text[--begin])) {
    }
    return text.substr(begin);
}

bool is_like_scheme(std::string_view rest) {
    constexpr std::size_t longest = 32;
    const auto is_of_scheme = [](char sign) {
        return is_letter_or_digit(sign) || sign == '+' || sign == '-' || sign == '.';
    };
    if (rest.empty()) return false;
    // The first sign is not checked, and at least one must follow it: "https:" gives 4 and has its
    // colon at 5, while "c:" gives 0.
    const std::size_t size = count_leading(rest.substr(1, longest), is_of_scheme);
    return size > 0 && sign_at(rest, size + 1) == ':';
}

}  // namespace quirebox::md
