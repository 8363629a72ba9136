// Parses JSON texts.
#include <array>
#include <cmath>
#include <map>

#include "foundation/text.h"
#include "json/value.h"

namespace quirebox {

namespace {

constexpr bool is_digit(int byte) { return byte >= '0' && byte <= '9'; }

/// Bytes that a string holds as they are, without a look at what follows.
constexpr auto is_plain = [] {
    // Bytes from 0x80 on stay false, so that skip_characters() checks them as whole UTF-8
    // characters; those below 0x20 stay false because a string may not hold them bare.
    std::array<bool, 256> result{};
    for (int byte = 0x20; byte < 0x80; ++byte) result[byte] = byte != '"' && byte != '\\';
    return result;
}();

/// Tells numbers that are too large for a double from those too near to zero. Both were refused by from_chars.
bool is_large(std::string_view number) {
    // Compares the power of ten with the place of the first digit that is not zero: `1e400` has
    // first 0 and point 1, and 400 > -1 means large; `0.001e-400` has first 4 and point 1, and
    // -400 > 3 fails, so it is near zero. A minus sign shifts both places alike.
    const auto exponent_at = std::min(number.find_first_of("eE"), number.size());
    const auto digits = number.substr(0, exponent_at);
    const auto first = digits.find_first_of("123456789");
    if (first == digits.npos) return false;
    const auto point = std::min(digits.find('.'), digits.size());
    const auto power = exponent_at < number.size() ? number.substr(exponent_at + 1) : "0";
    const auto exponent = read_number<long>(power);
    if (!exponent) return power[0] != '-';
    return *exponent > static_cast<long>(first) - static_cast<long>(point);
}

// Parses one text by recursive descent. The readers share the place `at_`: each finds it on its
// first byte, or just behind the bracket for array() and object(), and leaves it behind its last
// one. A failure throws from any depth and does not tidy the stacks, so a Parser serves for a
// single document() call.
class Parser {
public:
    explicit Parser(std::string_view text) : text_(text) {}

    Json document() {
        Json value = this->value("EOF while parsing a value");
        if (next() != end) fail("trailing characters");
        return value;
    }

private:
    // No byte equals this, since byte() gives 0 to 255 otherwise; a zero byte in the text is
    // therefore not taken for its end.
    static constexpr int end = -1;
    static constexpr int max_depth = 127;

    // Each failure stops the parse at the byte at `at_`, or past the end of the text.
    [[noreturn]] void fail(std::string_view message) const {
        // Includes the byte at `at_`, so that columns count from 1: in `[1,]` the closing bracket
        // at offset 3 gives column 4. Past the end, min() keeps the whole text and the position is
        // that of its last byte.
        const auto read = text_.substr(0, std::min(at_ + 1, text_.size()));
        const auto line = 1 + std::count(read.begin(), read.end(), '\n');
        const auto column = read.size() - (read.rfind('\n') + 1);  // npos + 1 is 0
        throw JsonError(std::string(message) + " at line " + std::to_string(line) + " column " +
                        std::to_string(column));
    }

    int byte() const { return at_ < text_.size() ? static_cast<unsigned char>(text_[at_]) : end; }

    /// The next byte that is no blank.
    int next() {
        while (byte() == ' ' || byte() == '\n' || byte() == '\r' || byte() == '\t') ++at_;
        return byte();
    }

    Json value(std::string_view at_end) {
        const int first = next();
        switch (first) {
            case end: fail(at_end);
            case '{': return nested([this] { return object(); });
            case '[': return nested([this] { return array(); });
            case '"': return string();
            case 't': return word("true", true);
            case 'f': return word("false", false);
            case 'n': return word("null", {});
            default: break;
        }
        if (first != '-' && !is_digit(first)) fail("expected value");
        return number();
    }

    template <class Read>
    Json nested(Read read) {
        // Checked before the bracket is entered: 127 lists or objects may be open at once and the
        // 128th fails, which bounds the recursion through value().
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

    // Elements are gathered on a stack that all lists share, so that each gets its exact size.
    Json array() {
        // Lists further out keep their elements below `first`. In `[1,[2,3]]` the inner list
        // starts at 1, puts 2 and 3 on top and splits them off before it is itself pushed behind
        // the 1.
        const std::size_t first = values_.size();
        if (next() == ']') return ++at_, Json::Array();
        for (std::string_view at_end = "EOF while parsing a list";; at_end = "EOF while parsing a value") {
            values_.push_back(value(at_end));
            if (ends_after_item(']', "EOF while parsing a list", "expected `,` or `]`")) break;
        }
        return values_.split(first);
    }

    Json object() {
        const std::size_t first = members_.size();
        if (next() == '}') return ++at_, Json::Object();
        // A clear bit proves a key new without a comparison. A set bit may come from another key
        // with the same mark, so may_repeat() then compares.
        std::uint64_t known = 0;  // a bit for each key's mark
        bool repeated = false;
        do {
            if (next() == end) fail("EOF while parsing an object");
            if (next() != '"') fail("key must be a string");
            Json::Text key = string();
            if (next() == end) fail("EOF while parsing an object");
            if (next() != ':') fail("expected `:`");
            ++at_;
            const std::uint64_t bit = std::uint64_t{1} << mark(key);
            // Runs before the value is read, while the stack from `first` on holds just the
            // earlier members of this object. After one repeat no more comparisons are needed, as
            // the merge goes through all members anyway.
            if (known & bit && !repeated) repeated = may_repeat(key, first);
            known |= bit;
            Json member = value("EOF while parsing a value");
            members_.push_back({std::move(key), std::move(member)});
        } while (!ends_after_item('}', "EOF while parsing an object", "expected `,` or `}`"));
        if (repeated) merge_repeated_keys(first);
        return members_.split(first);
    }

    // Returns true with the closing bracket consumed, or false with `at_` where the next item
    // should start. The comma is consumed before the look at `close`, so that `[1,]` fails at the
    // bracket.
    bool ends_after_item(char close, std::string_view at_end, std::string_view expected) {
        const int found = next();
        if (found == close) return ++at_, true;
        if (found == end) fail(at_end);
        if (found != ',') fail(expected);
        ++at_;
        if (next() == close) fail("trailing comma");
        return false;
    }

    /// A number below 64, seldom the same for two keys of a record.
    static unsigned mark(std::string_view key) {
        // An empty key has no letters to look at. For `id` the sum is 2*17 + 105*5 + 100*3 + 100 =
        // 959, which gives mark 63. The result must stay below 64, as object() shifts a 64-bit one
        // by it.
        if (key.empty()) return 0;
        const auto letter = [key](std::size_t place) { return static_cast<unsigned char>(key[place]); };
        return (key.size() * 17 + letter(0) * 5u + letter(key.size() / 2) * 3u + letter(key.size() - 1)) % 64;
    }

    bool may_repeat(std::string_view key, std::size_t first) const {
        if (members_.size() - first > 64) return true;  // the marks tell little by now
        return std::any_of(members_.begin() + first, members_.end(),
                           [key](const Json::Member& member) { return member.key == key; });
    }

    // A repeated key keeps its first place and its last value.
    void merge_repeated_keys(std::size_t first) {
        std::map<std::string_view, std::size_t> places;
        // Both indexes count from the bottom of the shared stack, so the members of outer objects
        // below `first` stay untouched. The keys a, b, a with the values 1, 2, 3 become a: 3, b:
        // 2, and `kept` ends 2 above `first`.
        std::size_t kept = first;
        for (std::size_t i = first; i < members_.size(); ++i) {
            if (const auto known = places.find(members_[i].key); known != places.end()) {
                members_[known->second].value = std::move(members_[i].value);
                continue;
            }
            if (kept != i) members_[kept] = std::move(members_[i]);
            // The view is taken from the key in its final place; one of members_[i].key would
            // refer to a key that may have been moved from.
            places.emplace(members_[kept].key, kept);
            ++kept;
        }
        members_.truncate(kept);
    }

    Json number() {
        const std::size_t start = at_;
        const bool negative = byte() == '-';
        if (negative) ++at_;
        if (byte() == '0') ++at_;
        else digits();
        if (is_digit(byte())) fail("invalid number");  // after a leading zero
        bool integer = true;
        if (byte() == '.') integer = false, ++at_, digits();
        if (byte() == 'e' || byte() == 'E') {
            integer = false;
            ++at_;
            if (byte() == '+' || byte() == '-') ++at_;
            digits();
        }
        const std::string_view text = text_.substr(start, at_ - start);
        // Whole numbers up to 2^64 - 1 stay exact. Larger ones fall through to double, as does
        // anything written with a point or an exponent, even `1.0`.
        if (integer && !negative) {
            if (const auto value = read_number<std::uint64_t>(text)) return *value;
        } else if (integer) {
            // `-0` is passed on to double, where its sign survives.
            if (const auto value = read_number<std::int64_t>(text); value && *value != 0) return *value;
        }
        if (const auto value = read_number<double>(text); value && std::isfinite(*value)) return *value;
        // Steps back to the number's last byte, so that `1e400` fails at column 5.
        if (is_large(text)) --at_, fail("number out of range");
        return negative ? -0.0 : 0.0;
    }

    void digits() {
        if (byte() == end) fail("EOF while parsing a value");
        if (!is_digit(byte())) fail("invalid number");
        while (is_digit(byte())) ++at_;
    }

    Json::Text string() {
        const std::size_t start = ++at_;
        skip_characters();
        if (byte() == '"') return text_.substr(start, at_++ - start);
        std::string text(text_, start, at_ - start);
        while (byte() != '"') {
            if (byte() == end) fail("EOF while parsing a string");
            if (byte() != '\\') fail("control character (\\u0000-\\u001F) found while parsing a string");
            ++at_;
            escape(text);
            const std::size_t after = at_;
            skip_characters();
            text.append(text_, after, at_ - after);
        }
        ++at_;
        return std::string_view(text);
    }

    /// Moves to the next byte that does not stand for itself.
    void skip_characters() {
        while (at_ < text_.size()) {
            const auto byte = static_cast<unsigned char>(text_[at_]);
            if (is_plain[byte]) ++at_;
            else if (byte < 0x80) return;
            else if (const auto size = character_size(text_.substr(at_))) at_ += size;
            else fail("invalid unicode code point");
        }
    }

    void escape(std::string& out) {
        const int code = byte();
        if (code == end) fail("EOF while parsing a string");
        if (code == 'u') return ++at_, unicode_escape(out);
        // The two strings run in parallel: `n` stands at place 5 of `codes` and a line feed at
        // place 5 of `bytes`.
        static constexpr std::string_view codes = "\"\\/bfnrt", bytes = "\"\\/\b\f\n\r\t";
        const auto place = codes.find(static_cast<char>(code));
        if (place == codes.npos) fail("invalid escape");
        out += bytes[place];
        ++at_;
    }

    void unicode_escape(std::string& out) {
        char32_t code = hexadecimal();
        if (code >= 0xDC00 && code <= 0xDFFF) --at_, fail("lone leading surrogate in hex escape");
        if (code >= 0xD800 && code <= 0xDBFF) {
            for (const char expected : {'\\', 'u'}) {
                if (byte() == end) fail("EOF while parsing a string");
                if (byte() != expected) fail("unexpected end of hex escape");
                ++at_;
            }
            const char32_t low = hexadecimal();
            if (low < 0xDC00 || low > 0xDFFF) --at_, fail("lone leading surrogate in hex escape");
            // Joins the ten low bits of both halves: D83D and DE00 give 0x10000 + 0xF400 + 0x200 =
            // 0x1F600.
            code = 0x10000 + ((code - 0xD800) << 10) + (low - 0xDC00);
        }
        append_utf8(code, out);
    }

    char32_t hexadecimal() {
        char32_t code = 0;
        for (int i = 0; i < 4; ++i, ++at_) {
            if (byte() == end) fail("EOF while parsing a string");
            // Upper-case letters stand 16 places after lower-case ones, which the remainder
            // undoes: `A` is found at 26 and counts 10.
            static constexpr std::string_view digits = "0123456789abcdef0123456789ABCDEF";
            const auto digit = digits.find(static_cast<char>(byte()));
            if (digit == digits.npos) fail("invalid escape");
            code = code << 4 | static_cast<char32_t>(digit % 16);
        }
        return code;
    }

    std::string_view text_;
    std::size_t at_ = 0;
    int depth_ = 0;
    Json::Array values_;
    Json::Object members_;
};

}  // namespace

Json parse_json(std::string_view text) { return Parser(text).document(); }

}  // namespace quirebox
