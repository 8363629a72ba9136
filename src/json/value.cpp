#include "json/value.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <iterator>
#include <unordered_map>

namespace quirebox {

const Json* Json::find(std::string_view key) const {
    if (const auto* object = get<Object>())
        for (const auto& member : *object)
            if (member.key == key) return &member.value;
    return nullptr;
}

bool Json::operator==(const Json& other) const { return value_ == other.value_; }

namespace {

class Parser {
public:
    explicit Parser(std::string_view text) : text_(text) {}

    Json document() {
        Json value = this->value("EOF while parsing a value");
        if (peek() != end) fail("trailing characters");
        return value;
    }

private:
    static constexpr int end = -1;
    static constexpr int max_depth = 127;

    // Each failure stops the parse at the byte at `at_`, or past the end of the text.
    [[noreturn]] void fail(std::string_view message) const {
        const auto read = text_.substr(0, std::min(at_ + 1, text_.size()));
        const auto line = 1 + std::count(read.begin(), read.end(), '\n');
        const auto column = read.size() - (read.rfind('\n') + 1);  // npos + 1 is 0
        throw JsonError(std::string(message) + " at line " + std::to_string(line) + " column " +
                        std::to_string(column));
    }

    int byte() const { return at_ < text_.size() ? static_cast<unsigned char>(text_[at_]) : end; }

    int peek() {  // the next byte that is no blank
        while (at_ < text_.size() &&
               (text_[at_] == ' ' || text_[at_] == '\n' || text_[at_] == '\r' || text_[at_] == '\t'))
            ++at_;
        return byte();
    }

    Json value(std::string_view at_end) {
        switch (const int next = peek()) {
            case end: fail(at_end);
            case '{': return nested([this] { return object(); });
            case '[': return nested([this] { return array(); });
            case '"': return string();
            case 't': return word("true", Json(true));
            case 'f': return word("false", Json(false));
            case 'n': return word("null", Json());
            default:
                if (next == '-' || (next >= '0' && next <= '9')) return number();
                fail("expected value");
        }
    }

    template <class Read>
    Json nested(Read read) {
        if (depth_ == max_depth) fail("recursion limit exceeded");
        ++depth_;
        ++at_;
        Json value = read();
        --depth_;
        return value;
    }

    Json word(std::string_view word, Json value) {
        for (const char expected : word) {
            if (byte() == end) fail("EOF while parsing a value");
            if (byte() != expected) fail("expected ident");
            ++at_;
        }
        return value;
    }

    // Elements are gathered on a shared stack, so that every list gets its exact size.
    Json array() {
        const std::size_t first = values_.size();
        if (peek() == ']') return ++at_, Json(Json::Array());
        for (;;) {
            values_.push_back(value("EOF while parsing a list"));
            const int next = peek();
            if (next == ']') break;
            if (next == end) fail("EOF while parsing a list");
            if (next != ',') fail("expected `,` or `]`");
            ++at_;
            if (peek() == ']') fail("trailing comma");
        }
        ++at_;
        return take(values_, first);
    }

    Json object() {
        const std::size_t first = members_.size();
        if (peek() == '}') return ++at_, Json(Json::Object());
        for (;;) {
            if (peek() == end) fail("EOF while parsing an object");
            if (peek() != '"') fail("key must be a string");
            std::string key = string();
            if (peek() == end) fail("EOF while parsing an object");
            if (peek() != ':') fail("expected `:`");
            ++at_;
            Json member = value("EOF while parsing a value");
            members_.push_back({std::move(key), std::move(member)});
            const int next = peek();
            if (next == '}') break;
            if (next == end) fail("EOF while parsing an object");
            if (next != ',') fail("expected `,` or `}`");
            ++at_;
            if (peek() == '}') fail("trailing comma");
        }
        ++at_;
        merge_repeated_keys(first);
        return take(members_, first);
    }

    template <class Item>
    static Json take(std::vector<Item>& stack, std::size_t first) {
        const auto from = stack.begin() + static_cast<std::ptrdiff_t>(first);
        std::vector<Item> items(std::make_move_iterator(from), std::make_move_iterator(stack.end()));
        stack.erase(from, stack.end());
        return items;
    }

    // A repeated key keeps its first place and its last value.
    void merge_repeated_keys(std::size_t first) {
        const std::size_t count = members_.size() - first;
        if (count <= 16) {  // as every record: comparing is cheaper than hashing
            for (std::size_t i = first + 1; i < members_.size(); ++i)
                for (std::size_t k = first; k < i; ++k)
                    if (members_[k].key == members_[i].key) return merge_by_hash(first);
            return;
        }
        merge_by_hash(first);
    }

    void merge_by_hash(std::size_t first) {
        std::unordered_map<std::string, std::size_t> places;
        std::size_t kept = first;
        for (std::size_t i = first; i < members_.size(); ++i) {
            const auto [place, is_new] = places.try_emplace(members_[i].key, kept);
            if (!is_new) members_[place->second].value = std::move(members_[i].value);
            else if (kept++ != i) members_[kept - 1] = std::move(members_[i]);
        }
        members_.erase(members_.begin() + static_cast<std::ptrdiff_t>(kept), members_.end());
    }

    Json number() {
        const std::size_t start = at_;
        const bool negative = byte() == '-';
        bool integer = true;
        if (negative) ++at_;
        if (byte() == '0') ++at_;
        else digits();
        if (byte() >= '0' && byte() <= '9') fail("invalid number");  // a leading zero
        if (byte() == '.') integer = false, ++at_, digits();
        if (byte() == 'e' || byte() == 'E') {
            integer = false;
            ++at_;
            if (byte() == '+' || byte() == '-') ++at_;
            digits();
        }
        const char* from = text_.data() + start;
        const char* to = text_.data() + at_;
        if (integer && !negative) {
            std::uint64_t value{};
            if (std::from_chars(from, to, value).ec == std::errc()) return value;
        } else if (integer) {
            std::int64_t value{};
            if (std::from_chars(from, to, value).ec == std::errc() && value != 0) return value;
        }
        double value{};
        if (std::from_chars(from, to, value).ec == std::errc()) return value;
        // Out of range either way: too small reads as zero, too large is an error.
        value = std::strtod(std::string(from, to).c_str(), nullptr);
        if (std::isinf(value)) --at_, fail("number out of range");
        return value;
    }

    void digits() {
        if (byte() == end) fail("EOF while parsing a value");
        if (byte() < '0' || byte() > '9') fail("invalid number");
        while (byte() >= '0' && byte() <= '9') ++at_;
    }

    std::string string() {
        ++at_;
        std::string out;
        for (;;) {
            const std::size_t start = at_;
            while (at_ < text_.size() && text_[at_] != '"' && text_[at_] != '\\' &&
                   static_cast<unsigned char>(text_[at_]) >= 0x20)
                ++at_;
            out.append(text_, start, at_ - start);
            if (byte() == end) fail("EOF while parsing a string");
            if (byte() == '"') return ++at_, out;
            if (byte() != '\\') fail("control character (\\u0000-\\u001F) found while parsing a string");
            ++at_;
            escape(out);
        }
    }

    void escape(std::string& out) {
        const int code = byte();
        if (code == end) fail("EOF while parsing a string");
        if (code == 'u') return ++at_, unicode_escape(out);
        static constexpr std::string_view codes = "\"\\/bfnrt", bytes = "\"\\/\b\f\n\r\t";
        const auto place = codes.find(static_cast<char>(code));
        if (place == codes.npos) fail("invalid escape");
        out += bytes[place];
        ++at_;
    }

    void unicode_escape(std::string& out) {
        std::uint32_t code = hex4();
        if (code >= 0xDC00 && code <= 0xDFFF) --at_, fail("lone leading surrogate in hex escape");
        if (code >= 0xD800 && code <= 0xDBFF) {
            for (const char expected : {'\\', 'u'}) {
                if (byte() == end) fail("EOF while parsing a string");
                if (byte() != expected) fail("unexpected end of hex escape");
                ++at_;
            }
            const std::uint32_t low = hex4();
            if (low < 0xDC00 || low > 0xDFFF) --at_, fail("lone leading surrogate in hex escape");
            code = 0x10000 + ((code - 0xD800) << 10) + (low - 0xDC00);
        }
        if (code < 0x80) out += static_cast<char>(code);
        else if (code < 0x800) out += {static_cast<char>(0xC0 | code >> 6), static_cast<char>(0x80 | (code & 0x3F))};
        else if (code < 0x10000)
            out += {static_cast<char>(0xE0 | code >> 12), static_cast<char>(0x80 | (code >> 6 & 0x3F)),
                    static_cast<char>(0x80 | (code & 0x3F))};
        else
            out += {static_cast<char>(0xF0 | code >> 18), static_cast<char>(0x80 | (code >> 12 & 0x3F)),
                    static_cast<char>(0x80 | (code >> 6 & 0x3F)), static_cast<char>(0x80 | (code & 0x3F))};
    }

    std::uint32_t hex4() {
        std::uint32_t code = 0;
        for (int i = 0; i < 4; ++i, ++at_) {
            const int next = byte();
            if (next == end) fail("EOF while parsing a string");
            const int digit = next >= '0' && next <= '9'                     ? next - '0'
                              : (next | 0x20) >= 'a' && (next | 0x20) <= 'f' ? (next | 0x20) - 'a' + 10
                                                                             : -1;
            if (digit < 0) fail("invalid escape");
            code = code << 4 | static_cast<std::uint32_t>(digit);
        }
        return code;
    }

    std::string_view text_;
    std::size_t at_ = 0;
    int depth_ = 0;
    std::vector<Json> values_;
    std::vector<Json::Member> members_;
};

void write_string(std::string_view text, std::string& out) {
    out += '"';
    std::size_t start = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const auto byte = static_cast<unsigned char>(text[i]);
        if (byte >= 0x20 && byte != '"' && byte != '\\') continue;
        out.append(text, start, i - start);
        start = i + 1;
        static constexpr std::string_view bytes = "\"\\\b\f\n\r\t", codes = "\"\\bfnrt";
        if (const auto place = bytes.find(text[i]); place != bytes.npos) out += {'\\', codes[place]};
        else out += {'\\', 'u', '0', '0', "01"[byte >> 4], "0123456789abcdef"[byte & 15]};
    }
    out.append(text, start);
    out += '"';
}

template <class Number>
void write_digits(Number value, std::string& out) {
    std::array<char, 32> digits;
    out.append(digits.data(), std::to_chars(digits.data(), digits.data() + digits.size(), value).ptr);
}

void write(const Json& value, std::string& out) {
    const auto items = [&out](const auto& list, char open, char close, auto item) {
        out += open;
        for (bool first = true; const auto& element : list) {
            if (!std::exchange(first, false)) out += ',';
            item(element);
        }
        out += close;
    };
    if (const auto* flag = value.get<bool>()) out += *flag ? "true" : "false";
    else if (const auto* count = value.get<std::uint64_t>()) write_digits(*count, out);
    else if (const auto* number = value.get<std::int64_t>()) write_digits(*number, out);
    else if (const auto* real = value.get<double>()) out += std::isfinite(*real) ? float_text(*real) : "null";
    else if (const auto* text = value.get<std::string>()) write_string(*text, out);
    else if (const auto* array = value.get<Json::Array>())
        items(*array, '[', ']', [&out](const Json& element) { write(element, out); });
    else if (const auto* object = value.get<Json::Object>())
        items(*object, '{', '}', [&out](const Json::Member& member) {
            write_string(member.key, out);
            out += ':';
            write(member.value, out);
        });
    else out += "null";
}

}  // namespace

Json parse_json(std::string_view text) { return Parser(text).document(); }

std::string json_text(const Json& value) {
    std::string out;
    write(value, out);
    return out;
}

std::string float_text(double value) {
    const double size = std::abs(value);
    const bool plain = size == 0 || (size >= 1e-5 && size < 1e16);
    std::array<char, 64> digits;
    const auto end = std::to_chars(digits.data(), digits.data() + digits.size(), value,
                                   plain ? std::chars_format::fixed : std::chars_format::scientific)
                         .ptr;
    std::string text(digits.data(), end);
    if (plain) return text.find('.') == text.npos ? text + ".0" : text;
    const auto exponent = text.find('e') + 2;  // to_chars writes at least two digits: 1.5e-07
    if (text[exponent] == '0') text.erase(exponent, 1);
    return text;
}

}  // namespace quirebox
