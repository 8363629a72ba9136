/*
 * Tests the YAML block at the head of a Markdown text in both directions. The reader splits a text
 * into metadata and body, and the cases fix where the block ends, how values become text, which
 * line an error names and where nesting and aliases are stopped. The writer is checked once
 * against exact output, then by reading back what it wrote for many awkward texts. Broken blocks
 * go through failure_of, which gives the message of the error.
 */
#include "markdown/front_matter.h"

#include <gtest/gtest.h>

#include "markdown/error.h"

namespace quirebox {
namespace {

std::string failure_of(const std::string& yaml) try {
    read_front_matter("---\n" + yaml + "\n---\n");
    return "no failure";
} catch (const MdError& error) {
    return error.message;
}

std::string repeated(std::string_view text, std::size_t count) {
    std::string all;
    while (count-- > 0) all += text;
    return all;
}

}  // namespace

// Three dots close the block as well, and a further --- behind the end belongs to the body. An
// indented --- inside a text does not close it.
TEST(FrontMatter, StandsBetweenTwoLinesAtTheStart) {
    const struct {
        std::string_view text, body;
        std::optional<std::string> title;
    } cases[] = {
        {"---\ntitle: a\n---\nbody\n---\n", "body\n---\n", "a"},
        {"\uFEFF--- \r\ntitle: |-\r\n  a\r\n  ---\r\n...\r\nbody", "body", "a\n---"},
        {"---\n# why\ntitle: a\n---", "", "a"},
        {"---\n\n---\nbody", "body"},
        {"\uFEFFbody", "body"},
    };
    for (const auto& [text, body, title] : cases) {
        const FrontMatter read = read_front_matter(text);
        EXPECT_EQ(read.body, body) << text;
        EXPECT_EQ(read.metadata, Metadata{.title = title}) << text;
    }
    // No block here: the end is missing, a line has four dashes, the first line is empty, or only
    // a comment stands between the lines. The whole text must then stay as the body.
    for (const std::string_view text : {"", "---", "---\ntitle: a\n----\n", "\n---\ntitle: a\n---\n",
                                        "----\ntitle: a\n---\n", "---\n# Heading\n\n---\n"})
        EXPECT_EQ(read_front_matter(text).body, text);
}

// A list becomes its items with commas between them, ~ leaves the subject unset, and the comma at
// the end of the keywords adds no empty one. Keys without a field of their own go to the extras,
// nested values included.
TEST(FrontMatter, EveryValueBecomesText) {
    const Metadata expected{.title = "2026",
                            .author = "Kim, Lee",
                            .keywords = {"a", "b c"},
                            .created = "2026-03-01",
                            .extras = {{"draft", "true"}, {"team", "name: x, members: [Kim, Lee]"}}};
    EXPECT_EQ(read_front_matter("---\ntitle: 2026\nauthor: &all [Kim, Lee]\nsubject: ~\nkeywords: a, b c,\n"
                                "created: 2026-03-01\ndraft: true\nteam: {name: x, members: *all}\n---\n")
                  .metadata,
              expected);
}

// Columns count characters from 1, not bytes: 가 takes three bytes, yet the control character
// behind "가: " is at column 4.
TEST(FrontMatter, ABrokenOneIsToldWithItsLine) {
    const std::pair<std::string, std::string> cases[] = {
        {"a: b\nc: d: e", "mapping values are not allowed in this context at line 3 column 5"},
        {"a: b\n가: \x01", "control characters are not allowed at line 3 column 4"},
        {"- a", "expected a mapping at line 2 column 1"},
        {"title: a\ntitle: b", "duplicate key \"title\" at line 3 column 1"},
        {"a: &self [*self]", "unknown anchor at line 2 column 11"},
        {"a: b\n%TAG ! x\n--- c", "%TAG directives are not supported at line 3 column 1"},
    };
    for (const auto& [yaml, message] : cases) EXPECT_EQ(failure_of(yaml), "invalid front matter: " + message);
}

TEST(FrontMatter, LevelsAndCopiesAreLimited) {
    const auto nested = [](std::size_t levels, const std::string& inner = "") {
        return std::string(levels, '[') + inner + std::string(levels, ']');
    };
    // 127 lists and the mapping around them make 128 levels, which still pass.
    EXPECT_EQ(failure_of("a: " + nested(127)), "no failure");
    // In the last text neither value is too deep by itself. The alias puts 64 levels inside 64
    // others, so the depth of what it stands for has to be counted too.
    for (const std::string& yaml : {"a: " + nested(100'000), "a:\n" + repeated("- ", 100'000),
                                    "a: &a " + nested(64) + "\nb: " + nested(64, "*a")})
        EXPECT_TRUE(failure_of(yaml).contains("recursion limit exceeded"));

    std::string doubling = "a: &a []\n";
    // Each line gives the anchor a new value that holds the former one twice, so after 60 lines it
    // would stand for 2^60 copies.
    for (int i = 0; i < 60; ++i) doubling += std::to_string(i) + ": &a [*a, *a]\n";
    // The second text is flat, but its 50,000 aliases of 10,000 letters would make 500 million.
    for (const std::string& yaml :
         {doubling, "a: &a " + std::string(10'000, 'x') + "\nb: [" + repeated("*a,", 50'000) + "]"})
        EXPECT_TRUE(failure_of(yaml).contains("too much repeated by aliases"));
}

TEST(FrontMatter, IsWrittenPlainly) {
    // Without metadata not even the two lines are written.
    EXPECT_EQ(write_front_matter({}), "");
    // A plain no could be read as a boolean and the date as a timestamp, so both are quoted. The
    // extras of the original give way to the style.
    const Metadata all{"보고서", "no", {}, "left out", "too", {"a, b"}, "2026-03-01T00:00:00Z", {}, {{"x", "y"}}};
    EXPECT_EQ(write_front_matter(styled_metadata(all, {{"font", "함초롬 바탕"}})),
              "---\ntitle: 보고서\nauthor: \"no\"\ncreated: \"2026-03-01T00:00:00Z\"\nkeywords:\n  - a, b\n"
              "font: 함초롬 바탕\n---\n");
}

TEST(FrontMatter, AnyTextReadsBackTheSame) {
    // Texts that YAML could take for something else: null, marks of lists and keys, ends of
    // documents, line separators. The 2000 letters are longer than the 1024 that YAML allows for a
    // key on one line.
    std::vector<std::string> texts{"",        "null",   "title", "keywords", "extras",    "\n---\n",
                                   "\n%TAG ", "a: b",   "a #b",  "\u0085",   "a\u2028 b", "\uFEFFa",
                                   "a\uFFFF", "\u00A0", "😀",     "- a",      "? a",       std::string(2000, 'k')};
    for (int code = 0; code < 128; ++code) {
        const std::string sign(1, static_cast<char>(code));
        // Every ASCII character stands alone, at the end and before a space, as its meaning in
        // YAML depends on its place.
        texts.insert(texts.end(), {sign, "a" + sign, "a" + sign + " b"});
    }
    for (const std::string& text : texts) {
        // The text is also a key of the extras, so "title" or "keywords" there must not be mixed
        // up with the field of that name.
        const Metadata metadata{text, text, text, text, text, {text, text}, text, text, {{text, text}}};
        EXPECT_EQ(read_front_matter(write_front_matter(metadata)).metadata, metadata) << write_front_matter(metadata);
    }
}

}  // namespace quirebox
