// Paragraphs through their elements and back.
#include <gtest/gtest.h>

#include <utility>

#include "core/walk.h"
#include "foundation/text.h"
#include "hwpx/mapping/field.h"
#include "hwpx/reader/context.h"
#include "hwpx/writer/context.h"
#include "json/exchange.h"
#include "random_value.h"
#include "schema_check.h"
#include "xml/tree.h"

namespace quirebox {
namespace {

// Goes through real XML text, so escaping and parsing are tested along with the mapping. Neither
// direction may warn. The checks are EXPECT because ASSERT needs a function that returns nothing.
Paragraph through_package(const Paragraph& paragraph) {
    // Saved lines are asked for because the callers compare the layout cache too.
    EncodeContext encoding{.write_saved_lines = true};
    const XmlDocument part(write_to_text("hp:p", encode_paragraph(paragraph, 0, 0, encoding)));
    EXPECT_TRUE(encoding.warnings.empty());
    ReferredParts parts;
    HwpxDecodeWarnings warnings;
    DecodeContext decoding{parts, warnings};
    Paragraph read = decode_paragraph(read_element<HxParagraph>(part.root()), 0, decoding);
    EXPECT_TRUE(warnings.empty()) << write_to_text("hp:p", read_element<HxParagraph>(part.root()));
    return read;
}

// ---- Random paragraphs, as far as documents can have them

/// Digits stand for blanks of all kinds in the texts of runs.
constexpr std::string_view words[] = {"0", "1", "2", "3", "\"", "a\\b", "é", "\u2028", "😀", "</t>", "한글 & more"};

// Changes random paragraphs, in place and before they are written, into ones that a package can
// hold. What is still changed on the way is the business of Carried, which is applied to the same
// paragraphs afterwards.
struct Tame {
    void operator()(Paragraph& paragraph) const {
        // Small numbers make 0 frequent, and with it the style that comes back as none.
        paragraph.para_shape_id.value %= 5;
        if (paragraph.style_id) paragraph.style_id->value %= 5;
        // Random lines would point to places that the texts do not have. lines_everywhere makes
        // fitting ones for the second way through.
        paragraph.layout_cache.reset();
        runs(paragraph.runs);
    }

    // Works on a list of runs, not on a paragraph, because the anchor of a memo is such a list
    // too. '0' becomes a tab, '1' a line feed, '2' the character 1F and '3' a space.
    void runs(std::vector<Run>& runs) const {
        for (Run& run : runs) {
            run.char_shape_id.value %= 3;
            if (auto* text = std::get_if<std::string>(&run.content))
                for (char& c : *text)
                    if (c >= '0' && c <= '3') c = "\t\n\x1F "[c - '0'];
            auto* control = std::get_if<Box<Control>>(&run.content);
            // The visit also alters what it keeps: the overloads take the control by reference and
            // answer whether it may stay.
            const bool is_kept = control ? std::visit(*this, **control) : is_text(run.content);
            // Replaced rather than erased, so the number of runs and their shapes stay as they
            // were made.
            if (!is_kept) run.content = std::string("object");
        }
    }

    // Objects have tests of their own, as has what no package can hold.
    template <class Kind>
    bool operator()(Kind& kind) const {
        // A control with a kind is judged by that alone and may stay unless it is Unknown. Of the
        // others, those with a width count as objects and go.
        if constexpr (requires { kind.kind; }) return kind.kind != decltype(kind.kind)::Unknown;
        if constexpr (requires { kind.width; }) return false;
        return !std::same_as<Kind, control::Unknown>;
    }
    // An end is written with the number of the field it closes, and a random one has no beginning
    // to name. A beginning may stand alone.
    bool operator()(control::Bookmark& bookmark) const { return bookmark.bookmark_type != BookmarkType::SpanEnd; }
    bool operator()(control::Hyperlink& link) const {
        link.url.insert(0, "https://");
        return true;
    }
    // The anchor is tamed here, as it consists of runs and not of paragraphs. The dots keep the
    // three texts from being empty, since the writer makes up what is missing: memo number 2
    // without an id gets memo2.
    bool operator()(control::Memo& memo) const {
        runs(memo.anchor_runs);
        for (auto* text : {&memo.metadata.id, &memo.metadata.create_datetime, &memo.metadata.command}) *text += '.';
        return true;
    }
};

// ---- What packages cannot say, and what comes back instead

struct Carried {
    // Turns the original into what is expected back, so both can be compared exactly. Each line
    // here is a known change; whatever else differs fails the test.
    void operator()(Paragraph& paragraph) const {
        if (paragraph.heading_level) paragraph.heading_level = 1;  // titles are marked, without a level
        // A paragraph without a style is written with styleIDRef 0, so the two cannot be told
        // apart when read.
        if (paragraph.style_id == StyleIndex{0}) paragraph.style_id.reset();
        // Taken before runs() erases empty texts. A paragraph with one empty text of shape 2 comes
        // back as one empty run of shape 2, which would be lost if the shape were looked up
        // afterwards.
        const CharShapeIndex shape = paragraph.runs.empty() ? CharShapeIndex() : paragraph.runs[0].char_shape_id;
        runs(paragraph.runs);
        if (paragraph.runs.empty()) paragraph.runs.push_back({std::string(), shape});
    }

    /// Texts are one where nothing stands between them, and leave nothing where they are empty.
    void runs(std::vector<Run>& runs) const {
        // Joining has to come before the erasing below: an InlineText of empty segments only
        // becomes an empty string here and must go with the others.
        for (Run& run : runs) {
            if (auto* text = std::get_if<InlineText>(&run.content)) run.content = joined(*text);
            // The overloads return a new control by value, so the old one is overwritten only once
            // the result is complete.
            if (auto* control = std::get_if<Box<Control>>(&run.content)) **control = std::visit(*this, **control);
        }
        // For a control as_text holds nothing, which is not equal to an empty string, so only
        // empty texts are erased.
        std::erase_if(runs, [](const Run& run) { return as_text(run.content) == ""; });
    }

    // Merges neighbouring strings and skips empty ones: "a", "", "b" becomes "ab". Tabs with
    // attributes and other segments stand between strings and keep them apart.
    static RunContent joined(const InlineText& text) {
        InlineText result;
        for (const InlineSegment& segment : text.segments) {
            const auto* characters = std::get_if<std::string>(&segment);
            // Looked up anew for each segment, because push_back may move the segments and leave
            // an older pointer dangling.
            auto* before = result.segments.empty() ? nullptr : std::get_if<std::string>(&result.segments.back());
            if (characters && before) *before += *characters;
            else if (!characters || !characters->empty()) result.segments.push_back(segment);
        }
        // Only a tab with attributes needs segments. Without one the same content comes back as a
        // plain string, so the expected value has to change its type as well, not just its
        // segments.
        const bool has_tab = std::ranges::any_of(
            result.segments, [](const auto& segment) { return std::holds_alternative<InlineTabAttr>(segment); });
        if (has_tab) return result;
        return plain_text(result);
    }

    // Kinds without an overload of their own are expected back unchanged.
    Control operator()(const auto& kind) const { return kind; }

    // The anchor follows the same rules as the runs of a paragraph: joined texts, and no empty
    // ones.
    Control operator()(control::Memo memo) const {
        runs(memo.anchor_runs);
        return memo;
    }

    Control operator()(control::Compose compose) const {
        // Ten entries come back whatever went in: three are filled up with seven times UINT32_MAX,
        // and more than ten are cut.
        compose.char_pr_ids.resize(10, UINT32_MAX);
        return compose;
    }

    /// A field shows its hint while it has no text, but for dates. Only fields to fill in keep hints.
    Control operator()(control::Field field) const {
        const bool is_date = field.field_type == FieldType::CreatedTime || field.field_type == FieldType::ModifiedTime;
        // Must stand before the next line, which drops the hint of all fields but those to fill
        // in. By then the hint has become the text shown.
        if (field.display_text.empty() && !is_date) field.display_text = field.hint_text.value_or("");
        if (field.field_type != FieldType::ClickHere) field.hint_text.reset(), field.help_text.reset();
        // A missing name is written as an empty one, so an empty text is expected back as none.
        for (auto* text : {&field.name, &field.hint_text, &field.help_text})
            if (*text == "") text->reset();
        return field;
    }

    /// The word processor fills in dates itself, and has one form for them.
    Control operator()(const control::DateCodeField& date) const {
        // Returned as it is, without the rules for fields above: a date without text stays without
        // text.
        return control::Field{.field_type = date.is_time_mode ? FieldType::CreatedTime : FieldType::ModifiedTime,
                              .display_text = date.display_text};
    }

    /// The type of a reference decides what its target is.
    Control operator()(control::CrossRef reference) const {
        // Taken before the target is replaced below, as the text shown and the new target both
        // derive from it. Object 12 gives "#12".
        const std::string target = wire_text(reference.target);
        const bool is_object = reference.target.index() == RefTarget::Object;
        // A type known only by its number falls back to a bookmark. This must come before the test
        // of the type below, which then turns the target into a name.
        if (reference.ref_type.is_open()) reference.ref_type = RefType::Bookmark;
        if (reference.content_type.is_open()) reference.content_type = RefContentType::Page;
        if (reference.display_text.empty()) reference.display_text = target;
        if (reference.ref_type.value == RefType::Bookmark)
            reference.target.emplace<RefTarget::Name>(target.substr(is_object));
        else if (!is_object) reference.target.emplace<RefTarget::Raw>(target);
        return reference;
    }
};

/// A line at each run, and one behind the first letter of each text.
LayoutCache lines_everywhere(const Paragraph& paragraph) {
    // Positions count UTF-16 units from the start of the paragraph, while each start names a run
    // and a place in it. Runs without text add nothing to the position.
    LayoutCache cache;
    std::uint32_t position = 0;
    for (std::uint32_t run = 0; run < paragraph.runs.size(); ++run) {
        cache.lines.push_back({.textpos = position, .start = LineStart{run, 0}});
        const std::string text = as_text(paragraph.runs[run].content).value_or("");
        // Only texts that begin with a get the second line. In others the place 1 could lie inside
        // a character: 😀 takes two units.
        if (text.starts_with('a')) cache.lines.push_back({.textpos = position + 1, .start = LineStart{run, 1}});
        position += static_cast<std::uint32_t>(utf16_length(text));
    }
    return cache;
}

// Each paragraph goes through twice. The first time it is compared with what Carried expects. The
// result already has the form that packages give back, so the second time it must return without
// any change, now with saved lines. The seed names a failing paragraph, which can be made again
// from it.
TEST(Flow, ComesBackFromPackages) {
    for (unsigned seed = 0; seed < 5000; ++seed) {
        SCOPED_TRACE(seed);
        RandomValues values(seed);
        // Random texts are put together from these words, so blanks, markup and characters outside
        // the basic plane turn up often.
        values.pieces = words;
        Section section{.paragraphs = {values.make<Paragraph>()}};
        for_each_paragraph(section, Tame());
        // Has to stand between the two walks: Carried changes the section in place, and the
        // package must be made from the paragraph before that.
        Paragraph read = through_package(section.paragraphs[0]);
        for_each_paragraph(section, Carried());
        const Paragraph& expected = section.paragraphs[0];
        ASSERT_EQ(first_difference(expected, read), "") << json_text(to_json(read));

        // Made from the paragraph that was read, whose runs may be fewer than those of the
        // original.
        read.layout_cache = lines_everywhere(read);
        const Paragraph again = through_package(read);
        ASSERT_EQ(first_difference(read, again), "") << json_text(to_json(again));
    }
}

// The number of a caption must come back as a run of its own with its mark, not joined with the
// words around it.
TEST(Flow, KeepsTheNumbersOfCaptions) {
    Paragraph caption{.runs = {{std::string("표 ")}, {std::string("12")}, {std::string(". 제목")}}};
    caption.runs[1].counted = NewNumberKind::Table;
    // Made last, since the lines follow from the lengths of the texts.
    caption.layout_cache = lines_everywhere(caption);
    const Paragraph read = through_package(caption);
    EXPECT_EQ(first_difference(caption, read), "");
    EXPECT_EQ(read.runs[1].counted, NewNumberKind::Table);
    // The third run starts behind "표 " and "12", at 2 + 2.
    EXPECT_EQ(read.layout_cache->lines.back().textpos, 4u);
}

// ---- The forms that the word processor expects

std::string runs_of(const Paragraph& paragraph) try {
    // A new context for each call, so ids and the numbers of notes begin at 1 in every expected
    // text.
    EncodeContext encoding;
    std::string text;
    for (const HxRun& run : encode_paragraph(paragraph, 0, 0, encoding).run) text += write_to_text("hp:run", run);
    return text;
} catch (const HwpxError& error) {
    // Errors become the result, so a test can compare messages in the same way as XML.
    return error.what();
}

// Each control gets a run of its own in shape 4, which tells it from the runs inside notes and
// memos, whose shape is the default 0.
Paragraph with(std::initializer_list<Control> controls) {
    Paragraph paragraph;
    for (const Control& control : controls) paragraph.runs.push_back({Box<Control>(control), CharShapeIndex{4}});
    return paragraph;
}

// Exact forms, which a round trip cannot check, as the reader accepts others too. \r\n gives one
// line break, like a single \r. A field without text shows its hint, and the lengths in its
// command count the letters: 2 for 이름, 1 for ?. The two ends of a bookmark stand in separate runs
// and share id 1. A note writes its number into its own first paragraph, in front of the sentence.
TEST(Flow, HasTheFormsOfTheWordProcessor) {
    const Paragraph sentence{.runs = {{std::string("글")}}};
    const std::pair<Paragraph, std::string_view> cases[] = {
        {{.runs = {{std::string("a\tb\r\nc\rd\u00A0e\x1F"), CharShapeIndex{4}}}, .heading_level = 2},
         R"(<hp:run charPrIDRef="4"><hp:t>a<hp:tab/>b<hp:lineBreak/>c<hp:lineBreak/>d<hp:nbSpace/>e<hp:fwSpace/></hp:t>
            <hp:titleMark ignore="false"/></hp:run>)"},

        {{.runs = {{InlineText{{{"a"}, {InlineTabAttr{4000, 3, 1}}}}}}},
         R"(<hp:run charPrIDRef="0"><hp:t>a<hp:tab width="4000" leader="3" type="1"/></hp:t></hp:run>)"},

        {with({control::Field{.hint_text = "이름", .help_text = "?", .name = "n"}}),
         R"(<hp:run charPrIDRef="4"><hp:ctrl>
            <hp:fieldBegin id="1" type="CLICK_HERE" name="n" editable="1" dirty="0" zorder="-1"
                           fieldid="627272811" metaTag="">
              <hp:parameters cnt="4" name="">
                <hp:integerParam name="Prop">9</hp:integerParam>
                <hp:stringParam name="Command"
                                xml:space="preserve">Clickhere:set:45:Direction:wstring:2:이름 HelpState:wstring:1:?  </hp:stringParam>
                <hp:stringParam name="Direction">이름</hp:stringParam>
                <hp:stringParam name="HelpState">?</hp:stringParam>
              </hp:parameters>
            </hp:fieldBegin></hp:ctrl>
            <hp:t>이름</hp:t>
            <hp:ctrl><hp:fieldEnd beginIDRef="1" fieldid="627272811"/></hp:ctrl></hp:run>)"},

        {with({control::Field{.field_type = FieldType::CreatedTime, .display_text = "2025"}}),
         R"(<hp:run charPrIDRef="4"><hp:ctrl>
            <hp:fieldBegin id="1" type="SUMMERY" name="" editable="1" dirty="0" zorder="-1"
                           fieldid="628321650" metaTag="">
              <hp:parameters cnt="3" name="">
                <hp:integerParam name="Prop">8</hp:integerParam>
                <hp:stringParam name="Command">$createtime</hp:stringParam>
                <hp:stringParam name="Property">$createtime</hp:stringParam>
              </hp:parameters>
            </hp:fieldBegin></hp:ctrl>
            <hp:t>2025</hp:t>
            <hp:ctrl><hp:fieldEnd beginIDRef="1" fieldid="628321650"/></hp:ctrl><hp:t/></hp:run>)"},

        {with({control::Hyperlink{"글", "mailto:a@example.org"}}),
         R"(<hp:run charPrIDRef="4"><hp:ctrl>
            <hp:fieldBegin id="1" type="HYPERLINK" name="" editable="0" dirty="0" zorder="-1"
                           fieldid="627600491" metaTag="">
              <hp:parameters cnt="4" name="">
                <hp:stringParam name="Path">mailto:a@example.org</hp:stringParam>
                <hp:stringParam name="Category">HWPHYPERLINK_TYPE_EMAIL</hp:stringParam>
                <hp:stringParam name="TargetType">HWPHYPERLINK_TARGET_DOCUMENT_DONTCARE</hp:stringParam>
                <hp:stringParam name="DocOpenType">HWPHYPERLINK_JUMP_NEWTAB</hp:stringParam>
              </hp:parameters>
            </hp:fieldBegin></hp:ctrl>
            <hp:t>글</hp:t>
            <hp:ctrl><hp:fieldEnd beginIDRef="1" fieldid="627600491"/></hp:ctrl></hp:run>)"},

        {with({control::CrossRef{.target = {RefTarget(std::in_place_index<RefTarget::Object>, ObjectId{12})},
                                 .ref_type = RefType::Table,
                                 .as_hyperlink = true}}),
         R"(<hp:run charPrIDRef="4"><hp:ctrl>
            <hp:fieldBegin id="1" type="CROSSREF" name="" editable="0" dirty="0" zorder="-1"
                           fieldid="628650598" metaTag="">
              <hp:parameters cnt="8" name="">
                <hp:booleanParam name="Fiexde">1</hp:booleanParam>
                <hp:integerParam name="Prop">0</hp:integerParam>
                <hp:stringParam name="Command">?#12;0;0;1;0;</hp:stringParam>
                <hp:stringParam name="RefPath">?#12;</hp:stringParam>
                <hp:stringParam name="RefType">TARGET_TABLE</hp:stringParam>
                <hp:stringParam name="RefContentType">OBJECT_TYPE_PAGE</hp:stringParam>
                <hp:booleanParam name="RefHyperLink">true</hp:booleanParam>
                <hp:stringParam name="RefOpenType">HWPHYPERLINK_JUMP_CURRENTTAB</hp:stringParam>
              </hp:parameters>
            </hp:fieldBegin></hp:ctrl>
            <hp:t>#12</hp:t>
            <hp:ctrl><hp:fieldEnd beginIDRef="1" fieldid="628650598"/></hp:ctrl></hp:run>)"},

        {with({control::Bookmark{"n", BookmarkType::SpanStart}, control::Bookmark{"n", BookmarkType::SpanEnd}}),
         R"(<hp:run charPrIDRef="4"><hp:ctrl>
              <hp:fieldBegin id="1" type="BOOKMARK" name="n" editable="0" dirty="0" zorder="-1"
                             fieldid="627207531" metaTag=""/></hp:ctrl></hp:run>
            <hp:run charPrIDRef="4"><hp:ctrl>
              <hp:fieldEnd beginIDRef="1" fieldid="627207531"/></hp:ctrl></hp:run>)"},

        {with({control::Memo{.content = {sentence},
                             .anchor_runs = {{std::string("a"), CharShapeIndex{4}}, {std::string("b")}},
                             .metadata = {.number = 2, .author = "김", .create_datetime = "2025-01-02T03:04:05Z"}}}),
         R"(<hp:run charPrIDRef="4"><hp:ctrl>
            <hp:fieldBegin id="1" type="MEMO" name="" editable="1" dirty="1" zorder="1"
                           fieldid="623209829" metaTag="">
              <hp:parameters cnt="7" name="">
                <hp:integerParam name="Prop">0</hp:integerParam>
                <hp:stringParam name="Command">MEMO/65535/2/0/0/김/\;;</hp:stringParam>
                <hp:stringParam name="ID">memo2</hp:stringParam>
                <hp:integerParam name="Number">2</hp:integerParam>
                <hp:stringParam name="Author">김</hp:stringParam>
                <hp:stringParam name="MemoShapeIDRef">65535</hp:stringParam>
                <hp:stringParam name="CreateDateTime">2025-01-02T03:04:05Z</hp:stringParam>
              </hp:parameters>
              <hp:subList id="" textDirection="HORIZONTAL" lineWrap="BREAK" vertAlign="TOP" linkListIDRef="0"
                          linkListNextIDRef="0" textWidth="0" textHeight="0" hasTextRef="0" hasNumRef="0">
                <hp:p id="0" paraPrIDRef="0" styleIDRef="0" pageBreak="0" columnBreak="0" merged="0">
                  <hp:run charPrIDRef="0"><hp:t>글</hp:t></hp:run></hp:p>
              </hp:subList>
            </hp:fieldBegin></hp:ctrl><hp:t>a</hp:t></hp:run>
            <hp:run charPrIDRef="0"><hp:t>b</hp:t></hp:run>
            <hp:run charPrIDRef="4"><hp:ctrl><hp:fieldEnd beginIDRef="1" fieldid="623209829"/></hp:ctrl></hp:run>)"},

        {with({control::Footnote{ObjectId{77}, {sentence}}}),
         R"xml(<hp:run charPrIDRef="4"><hp:ctrl><hp:footNote number="1" suffixChar="41" instId="77">
              <hp:subList id="" textDirection="HORIZONTAL" lineWrap="BREAK" vertAlign="TOP" linkListIDRef="0"
                          linkListNextIDRef="0" textWidth="0" textHeight="0" hasTextRef="0" hasNumRef="0">
                <hp:p id="0" paraPrIDRef="0" styleIDRef="0" pageBreak="0" columnBreak="0" merged="0">
                  <hp:run charPrIDRef="0"><hp:ctrl><hp:autoNum num="1" numType="FOOTNOTE">
                    <hp:autoNumFormat type="DIGIT" userChar="" prefixChar="" suffixChar=")" supscript="0"/>
                  </hp:autoNum></hp:ctrl></hp:run>
                  <hp:run charPrIDRef="0"><hp:t> </hp:t></hp:run>
                  <hp:run charPrIDRef="0"><hp:t>글</hp:t></hp:run></hp:p>
              </hp:subList></hp:footNote></hp:ctrl></hp:run>)xml"},
    };
    // The expected texts are laid out over several lines, while runs_of gives one without breaks,
    // so joined has to bring them to the same form.
    for (const auto& [paragraph, xml] : cases) EXPECT_EQ(runs_of(paragraph), joined(xml));
}

std::string written_address(const std::string& address) try {
    // Reads the address from the parameter of the encoded field, so this shows what a package
    // would hold. The text of the link does not matter and is empty.
    return field_parameter(encode_field(control::Hyperlink{"", address}).begin, "Path").value();
} catch (const HwpxError& error) {
    return error.what();
}

TEST(Flow, LinksToTheWebAndToFilesBesideTheDocumentOnly) {
    const std::pair<std::string, std::string_view> cases[] = {
        {"HTTPS://a.kr", "HTTPS://a.kr"},
        {"www.example.org/a", "http://www.example.org/a"},
        {"example.kr", "http://example.kr"},
        {"server:8080/a", "http://server:8080/a"},
        {"notes/a.kr", "notes/a.kr"},
        {"report.hwp", "report.hwp"},
        {"readme.md", "readme.md"},
        {"#mark", "#mark"},
        {"..\\notes\\a.kr", "..\\notes\\a.kr"},
        {"192.168.0.1", "http://192.168.0.1"},
        {"EXAMPLE.COM", "http://EXAMPLE.COM"},
        {"\\\\host\\share\\a.exe", "http://\\\\host\\share\\a.exe"},
        {"//host/x", "http:////host/x"},
        {"\uFFFF /etc/passwd", "http://\uFFFF /etc/passwd"},
        {"", ""},
        {"javascript:alert(1)",
         "Invalid HWPX structure: Unsafe URL scheme in hyperlink: 'javascript:alert(1)'. "
         "Only http://, https://, and mailto: are allowed."},
        // Nobody sees the first character, and XML cannot hold it.
        {"\x01javascript:alert(1)",
         "Invalid HWPX structure: Unsafe URL scheme in hyperlink: '\x01javascript:alert(1)'. "
         "Only http://, https://, and mailto: are allowed."},
        {"C:\\a.exe",
         "Invalid HWPX structure: Unsafe URL scheme in hyperlink: 'C:\\a.exe'. "
         "Only http://, https://, and mailto: are allowed."},
    };
    for (const auto& [address, written] : cases) EXPECT_EQ(written_address(address), written);
}

/// The numbers of all elements that begin like this.
std::string numbers_behind(std::string_view begin, std::string_view xml) {
    // The begin must reach up to and include the opening quote, as the number is what follows
    // until the next quote. It must not be empty, or the search would stay at one place.
    std::string numbers;
    for (std::size_t at = 0; (at = xml.find(begin, at)) != xml.npos;) {
        at += begin.size();
        numbers += std::string(xml.substr(at, xml.find('"', at) - at)) + " ";
    }
    return numbers;
}

// A note takes its number before the notes inside it: the outer one is 1, its inner one 2 and that
// in the text box 3. The new number makes the next one 10, and counting goes on into the table
// with 11. Endnotes count for themselves and are not touched by it.
TEST(Flow, NumbersNotesAsTheyAreRead) {
    const Paragraph inner = with({control::Footnote(), control::Endnote()});
    const Table table{.rows = {{.cells = {{.paragraphs = {inner}}}}}};
    Paragraph paragraph = with({control::Footnote{{}, {inner}}, control::TextBox{.paragraphs = {inner}},
                                control::NewNumber{NewNumberKind::Footnote, 10}, control::Footnote()});
    // Added by hand, because a table is a content of runs but not a control, and with() takes
    // controls only.
    paragraph.runs.push_back({Box<Table>(table)});
    const std::string runs = runs_of(paragraph);
    EXPECT_EQ(numbers_behind("<hp:footNote number=\"", runs), "1 2 3 10 11 ");
    EXPECT_EQ(numbers_behind("<hp:endNote number=\"", runs), "1 2 3 ");

    const auto last = NewNumberKind::Endnote;
    // The counter is set to its largest value, so the notes behind it must end in an error instead
    // of going on from 0.
    EXPECT_EQ(runs_of(with({control::NewNumber{last, UINT32_MAX}, control::Endnote(), control::Endnote()})),
              "Invalid HWPX structure: endnote counter overflow (u32::MAX exhausted)");
}

}  // namespace
}  // namespace quirebox
