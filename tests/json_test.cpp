// JSON texts: what the parser accepts, where and how it refuses, and what is written.
#include "json/value.h"

#include <gtest/gtest.h>

namespace quirebox {

// Turns a refusal into its message. An accepted text gives a sentence with what was read, so a row
// that expects an error fails and shows how the text was understood.
std::string fault(std::string_view text) {
    try {
        return "no fault; read as " + json_text(parse_json(text));
    } catch (const JsonError& error) {
        return error.what();
    }
}

TEST(JsonText, NamesEachFaultAndItsPlace) {
    constexpr struct {
        std::string_view text, message;
    } faults[] = {
        {"", "EOF while parsing a value at line 1 column 0"},
        {"\n ", "EOF while parsing a value at line 2 column 1"},
        {"[", "EOF while parsing a list at line 1 column 1"},
        {"[1", "EOF while parsing a list at line 1 column 2"},
        {"[1,", "EOF while parsing a value at line 1 column 3"},
        {"{", "EOF while parsing an object at line 1 column 1"},
        {"{\"a\"", "EOF while parsing an object at line 1 column 4"},
        {"{\"a\":", "EOF while parsing a value at line 1 column 5"},
        {"{\"a\":1", "EOF while parsing an object at line 1 column 6"},
        {"\"a", "EOF while parsing a string at line 1 column 2"},
        {"\"a\\", "EOF while parsing a string at line 1 column 3"},
        {"\"\\u00", "EOF while parsing a string at line 1 column 5"},
        {"tru", "EOF while parsing a value at line 1 column 3"},
        {"-", "EOF while parsing a value at line 1 column 1"},
        {"{\"a\" 1}", "expected `:` at line 1 column 6"},
        {"[1 2]", "expected `,` or `]` at line 1 column 4"},
        {"[1\n\n2]", "expected `,` or `]` at line 3 column 1"},
        {"{\"a\":1 \"b\"}", "expected `,` or `}` at line 1 column 8"},
        {"nul1", "expected ident at line 1 column 4"},
        {"[,]", "expected value at line 1 column 2"},
        {"+1", "expected value at line 1 column 1"},
        {R"("\x")", "invalid escape at line 1 column 3"},
        {R"("\u00g0")", "invalid escape at line 1 column 6"},
        {"01", "invalid number at line 1 column 2"},
        {"1.e5", "invalid number at line 1 column 3"},
        {"1e400", "number out of range at line 1 column 5"},
        {"-1e99999999999999999999", "number out of range at line 1 column 23"},
        {"1e9223372036854775807", "number out of range at line 1 column 21"},
        {"\"\xED\xA0\x80\"", "invalid unicode code point at line 1 column 2"},
        {"\"\xC0\x80\"", "invalid unicode code point at line 1 column 2"},
        {"\"\xEA\xB0\"", "invalid unicode code point at line 1 column 2"},
        {"\"a\nb\"", "control character (\\u0000-\\u001F) found while parsing a string at line 2 column 0"},
        {"{1:2}", "key must be a string at line 1 column 2"},
        {R"("\uD800\u0041")", "lone leading surrogate in hex escape at line 1 column 13"},
        {R"("\uD800x")", "unexpected end of hex escape at line 1 column 8"},
        {"[1,]", "trailing comma at line 1 column 4"},
        {"{\"a\":1,}", "trailing comma at line 1 column 8"},
        {"1 \n x", "trailing characters at line 2 column 2"},
    };
    for (const auto& [text, message] : faults) EXPECT_EQ(fault(text), message) << text;
}

// Integers stay exact from -9223372036854775808 to 18446744073709551615; one step beyond either
// end they become floating point. -0 does so too, because an integer cannot keep the sign. Numbers
// too small for a double turn into a zero with their sign, while too large ones are refused, as
// 1e400 is above. A repeated key keeps its first position and takes its last value: b:1, a:2, b:3
// is written as b:3, a:2.
TEST(JsonText, IsReadAndWritten) {
    constexpr struct {
        std::string_view text, written;
    } cases[] = {
        {" [ true , false , null ] \n", "[true,false,null]"},
        {"[0, 18446744073709551615, -9223372036854775808]", "[0,18446744073709551615,-9223372036854775808]"},
        {"[-0, 18446744073709551616, -9223372036854775809]", "[-0.0,1.8446744073709552e+19,-9.223372036854776e+18]"},
        {"[5.0, 1e-5, 9.5e-6, 1e15, 1e16, 123456.5]", "[5.0,0.00001,9.5e-6,1000000000000000.0,1e+16,123456.5]"},
        {"[1e-400, -1e-99999999999999999999, 0e999, 5e-324]", "[0.0,-0.0,0.0,5e-324]"},
        {R"("\"\\\/\b\f\n\r\t\u0001\u00e9\uD83D\uDE00")", "\"\\\"\\\\/\\b\\f\\n\\r\\t\\u0001é😀\""},
        {"\"쪽 번호가 열다섯 바이트를 넘는 글\"", "\"쪽 번호가 열다섯 바이트를 넘는 글\""},
        {R"({"b": 1, "a": 2, "b": 3, "": {}})", R"({"b":3,"a":2,"":{}})"},
    };
    for (const auto& [text, written] : cases) EXPECT_EQ(json_text(parse_json(text)), written);
}

// The 300 members have only 200 different keys, so key0 to key99 come twice.
TEST(JsonText, MergesRepeatedKeysOfLargeObjects) {
    std::string text = "{", merged = "{";
    for (int i = 0; i < 300; ++i) {
        text += "\"key" + std::to_string(i % 200) + "\":" + std::to_string(i) + ",";
        // The later value wins: key5 is first 5 and then 205, from i = 205, while key150 comes
        // once and stays 150.
        if (i < 200) merged += "\"key" + std::to_string(i) + "\":" + std::to_string(i < 100 ? i + 200 : i) + ",";
    }
    // Both loops leave a comma at the end. It becomes the closing brace, since a trailing comma
    // would be refused.
    text.back() = merged.back() = '}';
    EXPECT_EQ(json_text(parse_json(text)), merged);
}

// The limit falls on the opening bracket that goes too deep: 127 levels are read, and the 128th
// bracket is refused at column 128, before any closing one is seen.
TEST(JsonText, NestsUpToItsLimit) {
    const auto nested = [](std::size_t depth) { return std::string(depth, '[') + std::string(depth, ']'); };
    EXPECT_EQ(json_text(parse_json(nested(127))), nested(127));
    EXPECT_EQ(fault(nested(128)), "recursion limit exceeded at line 1 column 128");
}

}  // namespace quirebox
