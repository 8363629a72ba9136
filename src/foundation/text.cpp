/*
 * Measures, trims, folds, quotes and converts texts held as plain bytes. is_utf8 steps through a
 * text by character_size, which accepts only well-formed characters. excerpt and utf16_length
 * merely look for first bytes with starts_character, so their results are exact only for valid
 * UTF-8. The case functions change the bytes of ASCII letters alone, which leaves longer
 * characters whole. Units of UTF-16 are joined into codes and written through append_utf8.
 */
#include "foundation/text.h"

#include <algorithm>
#include <charconv>

#include <utf8proc.h>

namespace quirebox {
namespace {

char lower(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; }
char upper(char c) { return c >= 'a' && c <= 'z' ? static_cast<char>(c - 32) : c; }

/// Not so are controls, format characters, combining marks, unassigned and private characters, and all blanks but the
/// ordinary one.
bool is_printable(char32_t code) {
    // Comes before the switch because the ordinary blank is in category ZS, which is refused
    // there.
    if (code == ' ') return true;
    switch (utf8proc_category(static_cast<utf8proc_int32_t>(code))) {
        case UTF8PROC_CATEGORY_CN:
        case UTF8PROC_CATEGORY_MN:
        case UTF8PROC_CATEGORY_MC:
        case UTF8PROC_CATEGORY_ME:
        case UTF8PROC_CATEGORY_ZS:
        case UTF8PROC_CATEGORY_ZL:
        case UTF8PROC_CATEGORY_ZP:
        case UTF8PROC_CATEGORY_CC:
        case UTF8PROC_CATEGORY_CF:
        case UTF8PROC_CATEGORY_CS:
        case UTF8PROC_CATEGORY_CO: return false;
        default: return true;
    }
}

}  // namespace

void append_utf8(char32_t code, std::string& text) {
    utf8proc_uint8_t bytes[4];
    // The size is 0 for a code above U+10FFFF, which then adds nothing.
    const auto size = utf8proc_encode_char(static_cast<utf8proc_int32_t>(code), bytes);
    text.append(reinterpret_cast<const char*>(bytes), static_cast<std::size_t>(size));
}

std::size_t character_size(std::string_view text) {
    const auto byte = [text](std::size_t place) { return static_cast<unsigned char>(text[place]); };
    // Checks the bounds first, so a character cut off by the end of the text gives 0 and no read
    // beyond it.
    const auto follows = [&](std::size_t place, unsigned char from = 0x80, unsigned char to = 0xBF) {
        return place < text.size() && byte(place) >= from && byte(place) <= to;
    };
    if (text.empty()) return 0;
    const unsigned char lead = byte(0);
    if (lead < 0x80) return 1;
    // The limits of the second byte keep out longer forms than needed, surrogates and codes above U+10FFFF.
    if (lead >= 0xC2 && lead <= 0xDF) return follows(1) ? 2 : 0;
    // E0 9F BF would be U+07FF in a longer form than needed, and ED A0 80 the surrogate U+D800:
    // both fail at the second byte.
    if (lead >= 0xE0 && lead <= 0xEF)
        return follows(1, lead == 0xE0 ? 0xA0 : 0x80, lead == 0xED ? 0x9F : 0xBF) && follows(2) ? 3 : 0;
    if (lead >= 0xF0 && lead <= 0xF4)
        return follows(1, lead == 0xF0 ? 0x90 : 0x80, lead == 0xF4 ? 0x8F : 0xBF) && follows(2) && follows(3) ? 4 : 0;
    return 0;
}

bool is_utf8(std::string_view text) {
    while (const std::size_t size = character_size(text)) text.remove_prefix(size);
    // The loop stops with size 0 at the end as well as at a malformed byte; only the end leaves
    // nothing over.
    return text.empty();
}

std::string excerpt(std::string_view text) {
    std::size_t size = 256;
    // In a longer text, text[size] is the first byte to be left out. While that byte continues a
    // character, the cut moves back: a character in bytes 255 to 257 moves it from 256 to 255.
    if (text.size() <= size) return std::string(text);
    while (size > 0 && !starts_character(text[size])) --size;
    return std::string(text.substr(0, size)) + "…";
}

std::string_view trimmed(std::string_view text) {
    // Most texts begin and end with a sign of ASCII or with Hangul, whose first byte is higher than that of any blank.
    const auto is_letter = [&](std::size_t place, std::size_t lead) {
        return (text[place] > ' ' && text[place] < '\x7F') ||
               (lead < text.size() && static_cast<unsigned char>(text[lead]) > 0xE3);
    };
    // All that Unicode calls white space.
    static constexpr std::string_view blanks[] = {" ",      "\t",     "\n",     "\v",     "\f",     "\r",     "\u0085",
                                                  "\u00A0", "\u1680", "\u2000", "\u2001", "\u2002", "\u2003", "\u2004",
                                                  "\u2005", "\u2006", "\u2007", "\u2008", "\u2009", "\u200A", "\u2028",
                                                  "\u2029", "\u202F", "\u205F", "\u3000"};
    // Gives the size of the blank that matches, so U+3000 goes as three bytes at once, or 0, which
    // ends the loops below.
    const auto find = [&](auto matches) {
        const auto* found = std::ranges::find_if(blanks, matches);
        return found == std::end(blanks) ? 0 : found->size();
    };
    const auto is_before = [&](std::string_view blank) { return text.starts_with(blank); };
    const auto is_behind = [&](std::string_view blank) { return text.ends_with(blank); };
    for (std::size_t size; !text.empty() && !is_letter(0, 0) && (size = find(is_before));) text.remove_prefix(size);
    // In a text of fewer than three bytes the subtraction of 3 wraps to a huge number, which
    // is_letter turns down by comparing it with the size.
    for (std::size_t size; !text.empty() && !is_letter(text.size() - 1, text.size() - 3) && (size = find(is_behind));)
        text.remove_suffix(size);
    return text;
}

std::string_view take_until(char end, std::string_view& text) {
    const std::string_view taken = text.substr(0, text.find(end));
    // Without an `end` the whole text is taken, and the minimum keeps the extra 1 from going past
    // its end. "a;" and "a" both give "a" and leave nothing.
    text.remove_prefix(std::min(taken.size() + 1, text.size()));
    return taken;
}

std::string lower_case(std::string_view word) {
    std::string result(word);
    std::ranges::transform(result, result.begin(), lower);
    return result;
}

std::string upper_case(std::string_view word) {
    std::string result(word);
    std::ranges::transform(result, result.begin(), upper);
    return result;
}

bool equal_but_for_case(std::string_view left, std::string_view right) {
    // Both sides are folded while they are compared, so no copies are made.
    return std::ranges::equal(left, right, {}, lower, lower);
}

std::string quoted(std::string_view text) {
    std::string out = "\"";
    while (!text.empty()) {
        utf8proc_int32_t code;
        // A malformed byte gives a negative result; raising it to 1 keeps the loop moving.
        const auto size =
            std::max<std::ptrdiff_t>(1, utf8proc_iterate(reinterpret_cast<const utf8proc_uint8_t*>(text.data()),
                                                         static_cast<utf8proc_ssize_t>(text.size()), &code));
        // The two lists match by position: the tab at 2 becomes "\t". The explicit length keeps
        // the NUL in the first list.
        static constexpr std::string_view plain("\"\\\t\n\r\0", 6), escaped = "\"\\tnr0";
        if (const auto place = plain.find(text[0]); place != plain.npos) out += {'\\', escaped[place]};
        else if (is_printable(static_cast<char32_t>(code))) out.append(text, 0, static_cast<std::size_t>(size));
        else {
            // The largest code, 10ffff, needs six digits.
            char digits[8];
            out.append("\\u{").append(digits, std::to_chars(digits, std::end(digits), code, 16).ptr).append("}");
        }
        text.remove_prefix(static_cast<std::size_t>(size));
    }
    return out + '"';
}

std::size_t utf16_length(std::string_view text) {
    std::size_t length = 0;
    // U+0061, U+AC00 and U+1F600 take eight bytes together and count 1 + 1 + 2 = 4.
    for (const char byte : text) {
        length += starts_character(byte);
        length += static_cast<unsigned char>(byte) >= 0xF0;  // those above U+FFFF count twice
    }
    return length;
}

std::string utf8_from_utf16le(std::string_view bytes) {
    const auto unit = [bytes](std::size_t place) -> char32_t {
        // This is no low surrogate, so a high one at the very end finds no partner either.
        if (place + 1 >= bytes.size()) return 0xFFFD;
        return static_cast<unsigned char>(bytes[place]) | char32_t{static_cast<unsigned char>(bytes[place + 1])} << 8;
    };
    std::string text;
    // A unit of two bytes becomes at most three, and a pair of four stays at four.
    text.reserve(bytes.size() + bytes.size() / 2);
    for (std::size_t place = 0; place < bytes.size(); place += 2) {
        char32_t code = unit(place);
        if (code >= 0xD800 && code <= 0xDFFF) {
            const char32_t low = unit(place + 2);
            const bool is_pair = code <= 0xDBFF && low >= 0xDC00 && low <= 0xDFFF;
            // D83D DE00 gives 0x10000 + (0x3D << 10) + 0x200 = 0x1F600.
            code = is_pair ? 0x10000 + ((code - 0xD800) << 10) + (low - 0xDC00) : 0xFFFD;
            // Only a true pair uses up the second unit. Otherwise that unit gets its own turn, so
            // a letter after a lone surrogate is kept.
            if (is_pair) place += 2;
        }
        append_utf8(code, text);
    }
    return text;
}

}  // namespace quirebox
