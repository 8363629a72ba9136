// Texts, fields, notes and other controls, from the elements of a paragraph to the model.
#include <gtest/gtest.h>

#include "core/walk.h"
#include "hwpx/mapping/field.h"
#include "hwpx/reader/context.h"
#include "json/exchange.h"
#include "known_losses.h"
#include "schema_check.h"
#include "xml/tree.h"

namespace quirebox {
namespace {

// Warnings stand beside the section because the tests check both: what was read, and how much was
// reported as lost.
struct ReadSection {
    Section section;
    HwpxDecodeWarnings warnings;
};

// Parses the text, maps its root to elements and decodes them paragraph by paragraph. No parts are
// given, so the XML has to hold all that a test needs.
ReadSection read_section(const std::string& xml) {
    const XmlDocument part(xml);
    ReferredParts parts;
    ReadSection read;
    // One context serves all paragraphs, since a bookmark may begin in one and end in a later one.
    // The end names only the number of its beginning, so what it closes has to be remembered
    // between the calls.
    DecodeContext context{parts, read.warnings};
    // The loop binds to a member of a temporary, which keeps the whole section alive until the
    // loop ends.
    for (const HxParagraph& paragraph : read_element<HxSection>(part.root()).p)
        read.section.paragraphs.push_back(decode_paragraph(paragraph, 0, context));
    return read;
}

// ---- Fields

/// The XML of a short form: {HYPERLINK 1} begins a field, {/1} ends it, {#2} begins a run of that shape, {p} a
/// paragraph.
std::string expand(std::string_view text) {
    // A paragraph and a run stand open from the start, so {p} and {#2} first close what is open,
    // and the return closes the last ones.
    std::string xml = "<hs:sec><hp:p><hp:run>";
    while (!text.empty()) {
        // A piece is a whole brace or the text up to the next one. Each { needs its }: without it
        // end would be 0 and the loop would not move on.
        const std::size_t end = text[0] == '{' ? text.find('}') + 1 : std::min(text.find('{'), text.size());
        // The id is the one character behind the first space, slash or hash, so ids have a single
        // digit. {/ } gives a blank id. Texts and {p} get some first letter here, which no branch
        // uses.
        const std::string part(text.substr(0, end)), id = part.substr(part.find_first_of(" /#") + 1, 1);
        text.remove_prefix(end);
        // In the last branch the four characters dropped are both braces, the space and the id:
        // {HYPERLINK 1} has 13, which leaves the 9 of HYPERLINK.
        if (part[0] != '{') xml += "<hp:t>" + part + "</hp:t>";
        else if (part[1] == 'p') xml += "</hp:run></hp:p><hp:p><hp:run>";
        else if (part[1] == '#') xml += "</hp:run><hp:run charPrIDRef='" + id + "'>";
        else if (part[1] == '/') xml += "<hp:ctrl><hp:fieldEnd beginIDRef='" + id + "'/></hp:ctrl>";
        else
            xml += "<hp:ctrl><hp:fieldBegin type='" + part.substr(1, part.size() - 4) + "' id='" + id + "'/></hp:ctrl>";
    }
    return xml + "</hp:run></hp:p></hs:sec>";
}

// Declared ahead because the two call each other: a memo holds runs, and runs hold controls.
std::string summary(const std::vector<Run>& runs);

struct ControlSummary {
    std::string operator()(const control::Hyperlink& link) const { return "[link " + link.text + "]"; }
    std::string operator()(const control::Field& field) const { return "[field " + field.display_text + "]"; }
    std::string operator()(const control::Memo& memo) const { return "[memo " + summary(memo.anchor_runs) + "]"; }
    // The two halves share one pair of brackets, so the runs between them appear enclosed:
    // [from|b|to].
    std::string operator()(const control::Bookmark& bookmark) const {
        return bookmark.bookmark_type == BookmarkType::SpanStart ? "[from" : "to]";
    }
    std::string operator()(const auto&) const { return "?"; }
};

// Puts bars between runs. Each run must hold a control or text, as the result of as_text is used
// without a check. An empty first text leaves no bar behind it.
std::string summary(const std::vector<Run>& runs) {
    std::string line;
    for (const Run& run : runs) {
        const auto* control = std::get_if<Box<Control>>(&run.content);
        line += (line.empty() ? "" : "|") + (control ? std::visit(ControlSummary(), **control) : *as_text(run.content));
    }
    return line;
}

// Where the model cannot hold a field, its words must stay as plain runs and one warning must tell
// of it. A link in two shapes becomes two links instead, and a memo cut by the end of a paragraph
// ends there, without a warning.
TEST(FlowReader, LosesNothingThatStandsInFields) {
    const struct {
        // One line for each paragraph is expected; lost_fields is the number of warnings, none
        // where it is left out.
        std::string_view text, expected;
        std::size_t lost_fields = 0;
    } cases[] = {
        {"a{MAILMERGE 1}b{/1}c", "a|b|c\n", 1},
        {"a{CLICK_HERE 1}b{#0}c{/1}d", "a|[field bc]|d\n"},
        {"a{CLICK_HERE 1}b{#1}c{/1}d", "a|b|c|d\n", 1},  // a control has one look
        {"a{HYPERLINK 1}b{#1}c{/1}d", "a|[link b]|[link c]|d\n"},
        {"a{HYPERLINK 1}b{p}c{/1}d", "a|b\nc|d\n", 1},
        {"a{HYPERLINK 1}b{/ }c", "a|[link b]|c\n"},  // not all programs number the ends
        {"a{BOOKMARK 1}b{p}c{/1}d", "a|[from|b\nc|to]|d\n"},
        {"a{BOOKMARK 1}b{HYPERLINK 2}c{/1}d{/2}e", "a|[from|b|to]|[link cd]|e\n"},
        // Words keep their order.
        {"{CLICK_HERE 1}a{HYPERLINK 2}b{/2}c{/1}", "a|[link b]|c\n", 1},
        {"{HYPERLINK 1}a{MEMO 2}b{/2}c{/1}", "[link a]|[memo b]|[link c]\n"},
        {"{CLICK_HERE 1}{HYPERLINK 2}a{/2}b{/1}", "[link a]|[field b]\n"},
        {"a{MEMO 1}b{#1}c{/1}d", "a|[memo b|c]|d\n"},
        {"a{MEMO 1}b{p}c{/1}d", "a|[memo b]\nc|d\n"},
        {"a{MEMO 1}b{MEMO 2}c{/1}d{/2}e", "a|[memo b|[memo c]]|d|e\n"},
    };
    for (const auto& [text, expected, lost_fields] : cases) {
        const ReadSection read = read_section(expand(text));
        std::string found;
        for (const Paragraph& paragraph : read.section.paragraphs) found += summary(paragraph.runs) + "\n";
        EXPECT_EQ(found, expected) << text;
        EXPECT_EQ(read.warnings.size(), lost_fields) << text;
    }
}

// The saved numbers count an element as eight: in ab, tab, cd the d stands at 2 + 8 + 1 = 11, but
// at 4 in the text of the model. A tab written as a character counts once, and a title mark leaves
// no character, so d is at 3.
TEST(FlowReader, FindsWhereSavedLinesStart) {
    const struct {
        std::string text;
        std::uint32_t saved, expected;
    } cases[] = {
        {"ab<hp:tab/>cd", 11, 4},
        {"ab\tcd", 4, 4},
        {"ab<hp:titleMark/>cd", 11, 3},
    };
    for (const auto& [text, saved, expected] : cases) {
        const ReadSection read =
            read_section("<sec><p><run><t>" + text + "</t></run><linesegarray><lineseg/><lineseg textpos='" +
                         std::to_string(saved) + "'/></linesegarray></p></sec>");
        // Both value() and at() throw, so a cache or line that was not read fails the test here.
        const LineSeg line = read.section.paragraphs[0].layout_cache.value().lines.at(1);
        EXPECT_EQ(line.textpos, expected) << text;
        EXPECT_EQ(line.start, (LineStart{0, expected})) << text;
    }
}

/// A note in a note, so many deep, as a package has it; the error, or what the innermost says.
std::string innermost_note(int depth) try {
    // Each note adds five elements. 33 notes are 169 elements deep, below the 224 that the XML
    // reader allows, so there the limit of sublists is met first; with 100,000 it is the reader's.
    const std::string xml = "<hs:sec><hp:p>" + repeated("<hp:run><hp:ctrl><hp:footNote><hp:subList><hp:p>", depth) +
                            "<hp:run><hp:t>글</hp:t></hp:run>" +
                            repeated("</hp:p></hp:subList></hp:footNote></hp:ctrl></hp:run>", depth) +
                            "</hp:p></hs:sec>";
    std::string text;
    // Each paragraph overwrites the text, so the last one visited counts, which has to be the
    // innermost.
    for_each_paragraph(read_section(xml).section, [&](const Paragraph& paragraph) { text = plain_text(paragraph); });
    return text;
} catch (const std::runtime_error& error) {
    return error.what();
}

TEST(FlowReader, StopsWhereTextsStandTooDeep) {
    EXPECT_EQ(innermost_note(32), "글");
    EXPECT_EQ(innermost_note(33), "Invalid HWPX structure: sublist nesting depth 32 exceeds limit of 32");
    EXPECT_EQ(innermost_note(100'000), "XML is too deeply nested, recursion limit of 224 exceeded");

    std::string fields;  // in one another, and nothing of them lost
    // None of these memos is ended, and all have the same id.
    for (int i = 0; i < 1000; ++i) fields += "{MEMO 1}a";
    std::size_t letters = 0;
    // What summary writes around a memo has no letter a, so only the texts are counted, however
    // the memos are nested.
    for (const char c : summary(read_section(expand(fields)).section.paragraphs[0].runs)) letters += c == 'a';
    EXPECT_EQ(letters, 1000u);
}

// The fields get a Command and no other parameter, so all that is found must come from it. A
// backslash keeps ; inside the address, and the length 3 counts UTF-16 units: two for the emoji,
// one for the syllable. The reference with 9;9 falls back to a bookmark and a page.
TEST(FlowReader, FindsInCommandsWhatOldFilesHaveNowhereElse) {
    static constexpr struct {
        const char *type, *command, *expected;
    } cases[] = {
        {"HYPERLINK", R"(http\://a.kr/b\;c;1;0;0;)", R"({"Hyperlink":{"text":"words","url":"http://a.kr/b;c"}})"},
        {"CLICK_HERE", "Clickhere:set:47:Direction:wstring:3:\U0001F600이 HelpState:wstring:1:?  ",
         "\"hint_text\":\"\U0001F600이\",\"help_text\":\"?\",\"name\":null"},
        {"CROSSREF", "?#12;0;1;1;0;",
         R"("target":{"Object":12},"ref_type":"Table","content_type":"Number","as_hyperlink":true)"},
        {"CROSSREF", "?#12;9;9;1;0;", R"("target":{"Name":"12"},"ref_type":"Bookmark","content_type":"Page")"},
    };
    for (const auto& [type, command, expected] : cases) {
        // The parameters must be present, even if empty, as the next line reaches into them.
        HxFieldBegin begin{.type = type, .parameters = HxFieldParameters{}};
        begin.parameters->list.push_back({HxStringParam{"Command", {}, command}});
        const std::string control = json_text(to_json(decode_field(begin, "words").value()));
        // Only a part of the JSON is given, so other members may change without touching this
        // test.
        EXPECT_NE(control.find(expected), control.npos) << control;
    }
}

TEST(FlowReader, KeepsTheTextsOfRealDocuments) {
    for (const SamplePart& part : sample_parts("Contents/section")) {
        SCOPED_TRACE(part.name);
        const ReadSection read = read_section(part.xml);
        for (const HwpxDecodeWarning& warning : read.warnings) EXPECT_PRED1(is_known_loss, warning);
    }
}

}  // namespace
}  // namespace quirebox
