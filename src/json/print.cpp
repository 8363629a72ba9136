// Writes JSON trees as text.
#include <array>
#include <charconv>
#include <cmath>

#include "foundation/append.h"
#include "json/value.h"

namespace quirebox {

namespace {

// Bytes from 0x80 on pass unchanged, so UTF-8 text is written as it is; a slash needs no escape
// either.
constexpr auto needs_escape = [] {
    std::array<bool, 256> result{};
    std::fill_n(result.begin(), 0x20, true);
    result['"'] = result['\\'] = true;
    return result;
}();

void print_text(std::string_view text, std::string& out) {
    out += '"';
    // The first byte not yet written. Runs without escapes go out in one append, the last of them
    // after the loop.
    std::size_t start = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const auto byte = static_cast<unsigned char>(text[i]);
        if (!needs_escape[byte]) continue;
        out.append(text, start, i - start);
        start = i + 1;
        static constexpr std::string_view bytes = "\"\\\b\f\n\r\t", codes = "\"\\bfnrt";
        if (const auto place = bytes.find(text[i]); place != bytes.npos) out += {'\\', codes[place]};
        else out += {'\\', 'u', '0', '0', "01"[byte >> 4], "0123456789abcdef"[byte & 15]};
    }
    out.append(text, start);
    out += '"';
}

template <class List, class Print>
void print_list(const List& list, char open, char close, std::string& out, Print print_item) {
    out += open;
    for (const auto& item : list) {
        if (&item != &list.front()) out += ',';
        print_item(item);
    }
    out += close;
}

void print(const Json& value, std::string& out) {
    switch (value.kind()) {
        case Json::Kind::text: return print_text(*value.get<Json::Text>(), out);
        case Json::Kind::null: out += "null"; return;
        case Json::Kind::boolean: out += *value.get<bool>() ? "true" : "false"; return;
        case Json::Kind::natural: return append(out, *value.get<std::uint64_t>());
        case Json::Kind::negative: return append(out, *value.get<std::int64_t>());
        case Json::Kind::real: {
            const double real = *value.get<double>();
            // JSON has no infinity and no NaN, so these come back as null when the text is read.
            out += std::isfinite(real) ? float_text(real) : "null";
            return;
        }
        case Json::Kind::array:
            return print_list(*value.get<Json::Array>(), '[', ']', out, [&](const Json& item) { print(item, out); });
        case Json::Kind::object:
            return print_list(*value.get<Json::Object>(), '{', '}', out, [&](const Json::Member& member) {
                print_text(member.key, out);
                out += ':';
                print(member.value, out);
            });
    }
}

}  // namespace

std::string json_text(const Json& value) {
    std::string out;
    print(value, out);
    return out;
}

// Without a precision, to_chars gives the fewest digits that read back as the same double. Sizes
// from 1e-5 to just below 1e16, and zero, are written without an exponent.
std::string float_text(double value) {
    const double size = std::abs(value);
    const bool plain = size == 0 || (size >= 1e-5 && size < 1e16);
    std::array<char, 64> digits;
    const auto end = std::to_chars(digits.data(), digits.data() + digits.size(), value,
                                   plain ? std::chars_format::fixed : std::chars_format::scientific)
                         .ptr;
    std::string text(digits.data(), end);
    // The `.0` keeps a whole number real: parse_json() would read `3` as an integer, but reads
    // `3.0` as a double.
    if (plain) return text.find('.') == text.npos ? text + ".0" : text;
    // Skips the `e` and its sign: in `1.5e-07` that is place 5, where the zero goes to leave
    // `1.5e-7`.
    const auto exponent = text.find('e') + 2;  // to_chars writes at least two digits: 1.5e-07
    if (text[exponent] == '0') text.erase(exponent, 1);
    return text;
}

}  // namespace quirebox
