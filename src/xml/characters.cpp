/*
 * Converts between characters and the way they are written in XML, and checks bytes for valid
 * UTF-8. Reading goes through decode_character, one character or reference at a time. Writing goes
 * through escape, which copies plain runs whole and asks escape_start only about bytes that a
 * table marks. Both directions append to a string that the caller owns.
 */
#include "xml/characters.h"

#include <algorithm>
#include <array>
#include <charconv>

#include "foundation/text.h"

namespace quirebox {
namespace {

struct Entity {
    std::string_view name;
    char character;
};
constexpr Entity entities[] = {{"amp", '&'}, {"lt", '<'}, {"gt", '>'}, {"quot", '"'}, {"apos", '\''}};

bool is_character(std::uint32_t code) { return code < 0xD800 || (code > 0xDFFF && code < 0x110000); }

bool decode_reference(std::string_view name, std::string& text) {
    for (const Entity& entity : entities)
        if (name == entity.name) return text += entity.character, true;
    if (!name.starts_with('#')) return false;
    const bool hexadecimal = name.starts_with("#x");
    name.remove_prefix(hexadecimal ? 2 : 1);
    std::uint32_t code = 0;
    const auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), code, hexadecimal ? 16 : 10);
    // The digits must fill the whole name: "#x41" gives A, while "#12a" and a bare "#" are
    // refused. Nothing has been appended to the text by then.
    if (error != std::errc{} || end != name.data() + name.size() || !is_character(code)) return false;
    append_utf8(code, text);
    return true;
}

using Byte = std::uint8_t;

/// Not zero when `c` cannot follow the three bytes before it, the last of which is b1. Without branches, so
/// that the compiler takes many bytes at once: the ends of words cannot be predicted.
Byte find_fault(Byte c, Byte b1, Byte b2, Byte b3) {
    const Byte continues = (c & 0xC0) == 0x80;
    // A lead byte asks for one, two or three bytes after it, so the three bytes before c tell
    // whether c must continue. In E2 82 AC, AC must, because E2 stands two places before it.
    const Byte must_continue = (b1 >= 0xC0) | (b2 >= 0xE0) | (b3 >= 0xF0);
    const Byte no_lead = (c == 0xC0) | (c == 0xC1) | (c > 0xF4);
    // These leads would allow a longer form of a character that fits in fewer bytes, such as E0 80
    // 80.
    const Byte too_long = ((b1 == 0xE0) & (c < 0xA0)) | ((b1 == 0xF0) & (c < 0x90));
    const Byte surrogate = (b1 == 0xED) & (c > 0x9F);
    const Byte too_large = (b1 == 0xF4) & (c > 0x8F);
    return (continues ^ must_continue) | no_lead | too_long | surrogate | too_large;
}

/// As most of each part is.
bool is_ascii(std::string_view text) {
    Byte all = 0;
    for (const char c : text) all |= static_cast<Byte>(c);
    return all < 0x80;
}

/// The size of the character that a text starts with if XML does not allow it, else 0.
std::size_t forbidden_size(std::string_view text) {
    // The text must not be empty. Tab, line feed and carriage return are blanks and give 0; other
    // control characters give 1.
    if (static_cast<Byte>(text[0]) < ' ') return !is_blank(text.substr(0, 1));
    return text.starts_with("\xEF\xBF\xBE") || text.starts_with("\xEF\xBF\xBF") ? 3 : 0;
}

}  // namespace

std::size_t find_broken_utf8(std::string_view text) {
    // Places outside the text read as blanks. Before the start, i - 1 wraps to a huge index and so
    // counts as outside too.
    const auto at = [&](std::size_t i) { return i < text.size() ? static_cast<Byte>(text[i]) : Byte{' '}; };
    const auto fault_at = [&](std::size_t i) { return find_fault(at(i), at(i - 1), at(i - 2), at(i - 3)); };
    // The first three bytes lack neighbours to read directly. The place just past the end finds a
    // character that is cut off there, since a blank cannot continue it.
    Byte found = fault_at(0) | fault_at(1) | fault_at(2) | fault_at(text.size());
    const Byte* bytes = reinterpret_cast<const Byte*>(text.data());
    constexpr std::size_t block = 64;
    for (std::size_t begin = 3; begin < text.size(); begin += block) {
        // The three bytes before the block count as well: a lead among them would still make
        // demands on the block's first bytes.
        if (is_ascii(text.substr(begin - 3, block + 3))) continue;
        for (std::size_t i = begin; i < std::min(begin + block, text.size()); ++i)
            found |= find_fault(bytes[i], bytes[i - 1], bytes[i - 2], bytes[i - 3]);
    }
    if (!found) return text.npos;
    // Only now is the place looked up, byte by byte; the loop ends because a fault is known to
    // exist. It names the byte that does not fit, not its lead: for C3 41 that is 1, and for a
    // cut-off end it is the size of the text.
    std::size_t place = 0;
    while (!fault_at(place)) ++place;
    return place;
}

std::string strip_xml_invalid_chars(std::string_view text) {
    std::string stripped;
    while (!text.empty()) {
        const std::size_t size = forbidden_size(text);
        if (size == 0) stripped += text[0];
        text.remove_prefix(std::max<std::size_t>(size, 1));
    }
    return stripped;
}

std::size_t decode_character(std::string_view raw, std::string& text) {
    if (raw[0] == '&') {
        const std::size_t end = raw.find(';');
        // For "&amp;" the semicolon is at 4, so 5 bytes are used up. Without a semicolon nothing
        // is appended.
        return end != raw.npos && decode_reference(raw.substr(1, end - 1), text) ? end + 1 : 0;
    }
    text += raw[0] == '\r' ? '\n' : raw[0];
    return raw.starts_with("\r\n") ? 2 : 1;
}

namespace {

enum class Place { text, value };

/// How the start of a text is written in another way.
struct Escape {
    std::size_t size = 1;  ///< of what it stands for; 0 when the text can stay as it is
    std::string_view written = {};
    bool is_forbidden = false;
};

Escape escape_start(std::string_view text, Place place) {
    switch (text[0]) {
        case '&': return {1, "&amp;"};
        case '<': return {1, "&lt;"};
        case '>': return {1, "&gt;"};
        case '"': return place == Place::value ? Escape{1, "&quot;"} : Escape{0};
        case '\t':
        case '\n': return place == Place::value ? Escape{1, " "} : Escape{0};
        // Between tags a carriage return must be written as a reference, or a reader would turn it
        // into a line feed. In a value, a pair of carriage return and line feed becomes one blank.
        case '\r': return place == Place::value ? Escape{text.starts_with("\r\n") ? 2u : 1u, " "} : Escape{1, "&#13;"};
        // The flag is set even for allowed characters; it counts only when the size is not 0.
        default: return {forbidden_size(text), {}, true};
    }
}

// Marks each byte at which escape_start may have something to change; EF begins U+FFFE and U+FFFF.
// A byte missing here would be copied unchanged, so a new case there needs its mark here.
constexpr auto may_need_escape = [] {
    std::array<bool, 256> result{};
    std::fill_n(result.begin(), 0x20, true);
    for (const unsigned char c : {'&', '<', '>', '"', '\xEF'}) result[c] = true;
    return result;
}();

std::size_t escape(std::string_view text, Place place, std::string& out) {
    const auto find_next = [text](std::size_t from) {
        const auto is_special = [](char c) { return may_need_escape[static_cast<unsigned char>(c)]; };
        return static_cast<std::size_t>(std::find_if(text.begin() + from, text.end(), is_special) - text.begin());
    };
    std::size_t dropped = 0, copied = 0;
    for (std::size_t i = find_next(0); i < text.size(); i = find_next(i)) {
        const Escape found = escape_start(text.substr(i), place);
        if (found.size == 0) {
            ++i;
            continue;
        }
        out.append(text.substr(copied, i - copied)).append(found.written);
        // Everything before copied is already in out. For "a<b", "a" and "&lt;" are appended,
        // copied becomes 2, and "b" follows after the loop.
        copied = i += found.size;
        dropped += found.is_forbidden;
    }
    out.append(text.substr(copied));
    return dropped;
}

}  // namespace

std::size_t escape_xml_text(std::string_view text, std::string& out) { return escape(text, Place::text, out); }
std::size_t escape_value(std::string_view value, std::string& out) { return escape(value, Place::value, out); }

bool leaves_only(std::string_view characters, std::string_view text) {
    std::string others(text), written;
    std::erase_if(others, [&](char byte) { return characters.contains(byte); });
    // Only forbidden characters are written as nothing, so an empty result means that nothing else
    // was left.
    escape_xml_text(others, written);
    return written.empty();
}

}  // namespace quirebox
