// What the records of HWP 5.0 files become: text, fields, objects, pages and styles.
#include <gtest/gtest.h>

#include "convert/hwp5_styles.h"
#include "hwp5_files.h"

namespace quirebox::hwp5 {
namespace {

using Kind = RecordKind;

// ---- A document in a line: runs between "|", paragraphs between "/", and what an object holds in brackets

std::string sketch(const std::vector<Paragraph>& paragraphs);
// Declared ahead because the calls go round: sketch visits each run with Sketch, and Sketch calls
// sketch for the paragraphs and runs inside an object. A table cell that holds an equation thus
// reads Table(Equation(x)), and a test can state a nested structure as one string.
std::string sketch(const std::vector<Run>& runs);

// Puts the separator behind each item and then cuts the last one off: a and b become a|b| and then
// a|b. For an empty list the min makes the erase start at 0, not below it. Two paragraphs with an
// empty second one give body/, but a single empty item looks the same as an empty list.
std::string joined(const auto& items, std::string_view separator, auto text_of) {
    std::string text;
    for (const auto& item : items) text.append(text_of(item)).append(separator);
    return text.erase(text.size() - std::min(text.size(), separator.size()));
}

// A visitor for what a run or an object can hold. The overloads for boxes and variants unwrap
// their argument until an object is left, which the template then sketches. A type with an
// overload of its own, such as TableRow, never reaches the template.
struct Sketch {
    std::string operator()(const std::string& text) const { return text; }
    std::string operator()(const InlineText& text) const { return plain_text(text); }
    std::string operator()(const Box<Control>& control) const { return (*this)(*control); }
    std::string operator()(const Control& control) const { return std::visit(*this, control); }
    std::string operator()(const Box<Table>& table) const { return (*this)(*table); }
    std::string operator()(const Box<Image>& image) const { return (*this)(*image); }
    std::string operator()(const TableRow& row) const {
        return joined(row.cells, ",", [](const TableCell& cell) { return sketch(cell.paragraphs); });
    }
    // Goes by the names of members: an object that has rows, children, paragraphs and so on gets
    // that part, in the order of the lines below. The conditions depend on Object, so a branch for
    // a member that the type lacks is discarded and need not compile. The type must have a static
    // heading with a name, which opens the sketch.
    template <class Object>
    std::string operator()(const Object& object) const {
        std::string text;
        if constexpr (requires { object.rows; }) text += joined(object.rows, ";", *this);
        if constexpr (requires { object.children; }) text += joined(object.children, ",", *this);
        if constexpr (requires { object.paragraphs; }) text += sketch(object.paragraphs);
        if constexpr (requires { object.path; }) text += object.path;
        if constexpr (requires { object.script; }) text += object.script;
        if constexpr (requires { object.compose_text; }) text += object.compose_text;
        // The check for sub_text also vouches for main_text, as the checks for shape and url below
        // do for text. A type that has one without the other would not compile.
        if constexpr (requires { object.sub_text; }) text += object.main_text + "^" + object.sub_text;
        if constexpr (requires { object.primary; }) text += object.primary;
        if constexpr (requires { object.shape; }) text += object.text + " as " + object.shape;
        if constexpr (requires { object.url; }) text += object.text + ">" + object.url;
        if constexpr (requires { object.bookmark_type; }) text += object.name;
        // Gives name?hint= and leaves the place of an absent name or hint empty. What was typed
        // follows from display_text below, so a full field reads Field(name?hint=typed) and one
        // with neither name nor hint Field(?=a).
        if constexpr (requires { object.hint_text; })
            text += object.name.value_or("") + "?" + object.hint_text.value_or("") + "=";
        if constexpr (requires { object.target; }) text += wire_text(object.target) + "=";
        if constexpr (requires { object.display_text; }) text += object.display_text;
        if constexpr (requires { object.anchor_runs; })
            text += sketch(object.content) + " on " + sketch(object.anchor_runs);
        // Two questions: whether the type can have a caption at all, settled at compile time, and
        // whether this object has one.
        if constexpr (requires { object.caption; })
            if (object.caption) text += " caption " + sketch(object.caption->paragraphs);
        return std::string(Object::heading.name) + "(" + text + ")";
    }
};

std::string sketch(const std::vector<Run>& runs) {
    return joined(runs, "|", [](const Run& run) { return std::visit(Sketch(), run.content); });
}
std::string sketch(const std::vector<Paragraph>& paragraphs) {
    return joined(paragraphs, "/", [](const Paragraph& paragraph) { return sketch(paragraph.runs); });
}

std::string sketch(const Hwp5Warnings& warnings) {
    // The values of a warning are joined by a colon and a space, the warnings by line breaks. An
    // expected piece may therefore run from the end of one warning into the next, which also
    // checks their order.
    return joined(warnings, "\n",
                  [](const Hwp5Warning& warning) { return joined(warning.values, ": ", std::identity()); });
}

// ---- Documents

std::string ole_object(const std::string& stream, const std::string& content) {
    // Four bytes, the letters size, stand before the compound file, and the whole is deflated. A
    // reader has to inflate it and pass over them before the compound file begins.
    return deflated("size" + compound_file({{stream, content}}));
}

/// Number 1 is outside the file, 2 and 3 have each other's id, 4 is a TIFF, 5 a chart and 6 another OLE object. 7 and 8
/// are charts that no package may have. 3 is a GIF of 4 by 2 pixels, whatever its name says.
Hwp5Decoded decode(const Records& body, const Records& styles = {}) {
    // A picture gives the place of its item in this list, counted from 1, and the item gives the
    // id in the stream's name. Item 2 has id 3, so picture(2) is BIN0003.png and picture(3) is
    // BIN0002.JPG. Mixing up place and id therefore yields the wrong file.
    Records doc_info = raw(Kind::BinData, bytes_of(u'\0', std::string("C:\\a.png")));
    for (const record::BinData& data : {record::BinData{1, 3, "png"},
                                        {1, 2, "JPG"},
                                        {1, 4, "tif"},
                                        {2, 5, "OLE"},
                                        {2, 6, "OLE"},
                                        {2, 7, "OLE"},
                                        {2, 8, "OLE"}})
        doc_info = doc_info + one(Kind::BinData, data);
    // The items come before the styles of a test, so records added there cannot shift their
    // numbers. BIN0003.png holds just the letters png; of the pictures, BIN0002.JPG alone has a
    // size in pixels to read. The chart in BIN0005.OLE begins with a byte order mark.
    return decode_hwp5_document(
        hwp5_file(body, doc_info + styles,
                  {{"BinData/BIN0002.JPG", "GIF89a" + bytes_of(u'\4', u'\2')},
                   {"BinData/BIN0003.png", "png"},
                   {"BinData/BIN0004.tif", "tif"},
                   {"BinData/BIN0005.OLE", ole_object("OOXMLChartContents", "\uFEFF" + chart_xml)},
                   {"BinData/BIN0006.OLE", ole_object("Contents", "old")},
                   {"BinData/BIN0007.OLE", ole_object("OOXMLChartContents", "<chart/>")},
                   {"BinData/BIN0008.OLE", ole_object("OOXMLChartContents", "<chart>")}}));
}

// at() throws if the section or paragraph is absent, which fails the test instead of reading past
// the end. The result is a copy, as the decoded document ends with this line.
Paragraph first_paragraph(const Records& body) { return decode(body).document.sections.at(0).paragraphs.at(0); }

// Puts the control at an anchor in a paragraph of its own, decodes it and takes the object out of
// one run. run is there for controls that become several runs, such as a group whose picture is
// lifted out and put before it. If the run holds something else, std::get throws and the test
// fails.
template <class Object>
Object object_in(const Records& control, std::size_t run = 0) {
    const RunContent content = first_paragraph(paragraph(anchor, control)).runs.at(run).content;
    // Tables and images have their own box in the content of a run, while the other objects lie
    // inside a boxed Control.
    if constexpr (std::same_as<Object, Table> || std::same_as<Object, Image>) return *std::get<Box<Object>>(content);
    else return std::get<Object>(*std::get<Box<Control>>(content));
}

struct Case {
    Records body;
    std::string_view document;
    std::string_view warning{};  ///< a part of them; empty for none at all
};

// Looks at the first section only. A case without a warning must decode with none at all.
// Otherwise the given piece has to occur somewhere among the warnings, and others beside it go
// unnoticed.
void check(std::initializer_list<Case> cases) {
    for (const auto& [body, document, warning] : cases) {
        const Hwp5Decoded decoded = decode(body);
        const std::string warnings = sketch(decoded.warnings);
        EXPECT_EQ(sketch(decoded.document.sections.at(0).paragraphs), document);
        EXPECT_TRUE(warning.empty() ? warnings.empty() : warnings.contains(warning)) << document << ": " << warnings;
    }
}

Records words(const std::u16string& text) { return text_list(paragraph(text)); }
// Takes pairs of a position and a char shape id. Positions count UTF-16 units as stored in the
// file, where a wide control character takes eight.
Records shapes(auto... positions_and_ids) { return raw(Kind::ParaCharShape, bytes_of(positions_and_ids...)); }
Records number(std::uint32_t kind, std::uint16_t value) {
    return control_header("atno", record::AutoNumber{{kind, value}});
}
// The records of the caption go before the script, inside the same control.
Records equation(const Records& caption = {}) {
    return control_header("eqed", in_line, caption + one(Kind::EqEdit, record::EqEdit{"x"}));
}
Records ole(std::uint16_t item) { return one(Kind::ShapeComponentOle, record::ShapeComponentOle{.bin_item = item}); }
// The list is one matrix and then two for each level, so its length is odd: one matrix gives 0
// levels, three give 1 and five give 2. The count is taken before the vector is moved away.
// Members are 100 by 50, the size from which the expected numbers of the tests below start.
Records member(std::string_view id, const Records& children, std::vector<record::Matrix> matrices = {{}}) {
    const auto levels = static_cast<std::uint16_t>(matrices.size() / 2);
    return component({true, id_of(id), 100, 50, 0, 0, 0, 0, levels, std::move(matrices)}, children);
}

// ---- Text

TEST(Hwp5Text, KeepsEveryCharacter) {
    // The circle before the digits must not show up in the text, while the two private use
    // characters must be kept.
    const std::string frame_and_digits = utf16(u"\u25EF123"), halves = utf16(u"\U000F02BA\U000F02C3");
    // Where runs split: in the case with the emoji, it takes units 1 and 2, so a change of shape
    // at 2 falls inside it and takes effect at b. In the case after it, a is unit 0, the wide
    // character 1 to 8, b 9 and c 10, so the change at 10 starts a run at c. Damaged and unknown
    // records are reported by their number in decimal, kind 0x2F as 47. Half a surrogate pair
    // becomes U+FFFD.
    check({
        {paragraph(u"a\x18"
                   u"b\x1E\x1F\n" +
                   wide(9) + u"c"),
         "a-b\u00A0\x1F\n\tc"},
        {paragraph({u'a', 0xD800, u'b'}), "a\uFFFDb"},
        {paragraph(u"a😀b", shapes(0, 1, 2, 2)), "a😀|b"},
        {paragraph(u"a" + wide(2) + u"bc", shapes(0, 1, 10, 2)), "a|b|c"},
        {paragraph(u"cut" + anchor.substr(0, 3)), "cut", "67"},
        {raw(Kind::ParaHeader, "short") + paragraph(u"next"), "next", "66"},
        {paragraph(u"a", raw(Kind{0x2F}, "")), "a", "47"},
        {paragraph(anchor, table(cell({}, paragraph(u"a") + raw(Kind{0x2F}, "") + paragraph(u"b")))), "Table(a/b)",
         "47"},
        {paragraph(u"Table " + wide(18), number(4, 12)), "Table |12"},
        {paragraph(wide(17), control_header("fn  ", 0, text_list(paragraph(wide(18) + u" note", number(1, 1))))),
         "Footnote( note)"},
        {paragraph(wide(23), control_header("tcps", record::Compose{4, frame_and_digits})), "Compose(123)"},
        {paragraph(wide(23), control_header("tcps", record::Compose{4, halves})), "Compose(\U000F02BA\U000F02C3)"},
        {paragraph(wide(23), control_header("tdut", record::Dutmal{"a", "b"})), "Dutmal(a^b)"},
        {paragraph(wide(22) + wide(22),
                   control_header("idxm", record::IndexMark{"key"}) + control_header("bokm", 0, named("here"))),
         "IndexMark(key)|Bookmark(here)"},
        {paragraph(wide(21), control_header("nwno", 0)), "",
         "dropping number restart\nunknown_control: unsupported ctrl 'nwno'"},
    });
    // The text 12 does not say what is being counted, so the kind, 4 for tables, has to be kept
    // beside it.
    EXPECT_EQ(first_paragraph(paragraph(wide(18), number(4, 12))).runs[0].counted, NewNumberKind::Table);
    // A paragraph without text still gets a run, which carries its char shape.
    EXPECT_EQ(first_paragraph(paragraph(u"", shapes(0, 7))).runs[0].char_shape_id.value, 7U);
}

TEST(Hwp5Text, TellsOfListsThatNobodyReads) {
    // A list that finds no place in the result has to be reported: the second list of an endnote,
    // one directly under a paragraph, or a header inside a table cell. An id that does not spell
    // four letters is shown in hex, so 0xABCD appears as 0x0000abcd.
    check({
        {paragraph(u"a" + wide(15), control_header("tcmt", 0, words(u"hidden"))), "a", "ctrl 'tcmt' dropped 1 time(s)"},
        {paragraph(wide(17), control_header("en  ", 0, words(u"a") + words(u"b"))), "Endnote(a)",
         "ctrl 'en  ' dropped"},
        {paragraph(u"a", words(u"last page")), "a", "paragraph_list: 1 paragraph(s)"},
        {paragraph(anchor, table(cell({}, paragraph(wide(2) + wide(16), control_header("cold", 0) +
                                                                            control_header("head", 0, words(u"h")))))),
         "Table()", "ctrl 'head' dropped 1 time(s)"},
        {paragraph(anchor, raw(Kind::CtrlHeader, bytes_of(0xABCD))), "", "ctrl '0x0000abcd'"},
    });
}

TEST(Hwp5Text, FindsWhereSavedLinesStart) {
    // For each saved line, gives its position in the text as read, then the run and the offset
    // within it where the line starts; or none if the lines were not kept.
    const auto starts = [](const std::u16string& text, const Records& children) {
        const Paragraph read = first_paragraph(paragraph(text, children));
        if (!read.layout_cache) return std::string("none");
        return joined(read.layout_cache->lines, " ", [](const LineSeg& line) {
            return filled("{}@{}.{}", line.textpos, line.start->run, line.start->offset);
        });
    };
    // In the file the syllable is unit 0, the tab 1 to 8, b 9, the anchor 10 to 17 and c 18. As
    // read, the tab counts as one character and the object as none, so the lines start at 0, 2, 3
    // and 3. Offsets count bytes: three for the syllable in UTF-8 and one for the tab put b at
    // 0.4.
    EXPECT_EQ(starts(u"가" + wide(9) + u"b" + anchor + u"c", lines_from({0, 9, 10, 18}) + equation()),
              "0@0.0 2@0.4 3@1.0 3@2.0");
    // Here a is unit 0, the start of the field 1 to 8, b 9, c 10, the field's end 11 to 18 and d
    // 19. The text of the link does not advance the position, so c and d both have 1. Run and
    // offset tell them apart: 1.1 is the second letter of the link, 2.0 the text behind it.
    EXPECT_EQ(starts(u"a" + in_field("%hlk", u"bc") + u"d", lines_from({0, 10, 19}) + field("%hlk", "x")),
              "0@0.0 1@1.1 1@2.0");
    // Unit 4 lies within the eight units of the anchor, where no line can start, so none of the
    // saved lines are kept.
    EXPECT_EQ(starts(anchor, lines_from({0, 4}) + equation()), "none");
    // Unit 9 is past the end of the text. That costs a warning but not the paragraph.
    check({{paragraph(u"a", lines_from({9})), "a", "lineseg textpos 9: coordinate 9 outside"}});
}

TEST(Hwp5Fields, TakeTheirTextOrLeaveItWhereItIs) {
    // The 4 is the length of the word hint. A case below gives 5 for the same word; the command
    // then fails the grammar, and what was typed stays as plain text.
    const Records click =
        field("%clk", "Clickhere:set:9:Direction:wstring:4:hint HelpState:wstring:0:  ", named("name"));
    // A backslash takes away the meaning of the character after it, so the escaped semicolon
    // belongs to the address and the first bare one ends it.
    const Records link = field("%hlk", R"(http\://a.org/\?b\;c\#d;1;0;0;)");
    // The 7 ties the field to the list that memo_text marks with the same number. One without the
    // other gives a warning in the cases below.
    const Records memo = field("%unk", "MEMO/65535/7/0/0/me/\\;;");
    const Records memo_text = one(Kind::MemoList, 7) + words(u"why?");
    // A field takes its text in as long as that is plain. If it holds another field or an object,
    // its text stays behind as an ordinary run, the inner object follows, and a warning names the
    // outer field. A field left open closes with its paragraph, and the stray end in the next one
    // is passed over. A bookmark around an object becomes two, one on each side.
    check({
        {paragraph(in_field("%clk", u"typed"), shapes(0, 0, 10, 1) + click), "Field(name?hint=typed)"},
        {paragraph(in_field("%hlk", u"go") + u"!", link), "Hyperlink(go>http://a.org/?b;c#d)|!"},
        {paragraph(in_field("%clk", u"a" + in_field("%clk", u"b")), click + click), "a|Field(name?hint=b)",
         "field.clickhere: the field holds"},
        {paragraph(in_field("%hlk", u"a" + anchor), link + equation()), "a|Equation(x)",
         "field.hyperlink: the field holds"},
        {paragraph(wide(3) + u"a", click) + paragraph(u"b" + wide(4)), "Field(name?hint=a)/b"},
        {paragraph(in_field("%bmk", anchor), field("%bmk", "", named("r")) + equation()),
         "Bookmark(r)|Equation(x)|Bookmark(r)"},
        {paragraph(in_field("%xrf", u"3"), field("%xrf", "?#12;0;1;0;0;")), "CrossRef(#12=3)"},
        {paragraph(in_field("%xrf", u"3"), field("%xrf", "?#12;0;1;0;999;")), "3", "crossref: malformed %xrf"},
        {paragraph(in_field("%clk", u"a"), field("%clk", "other")), "a", "does not match Clickhere:set grammar"},
        {paragraph(in_field("%clk", u"a"),
                   field("%clk", "Clickhere:set:9:Direction:wstring:5:hint HelpState:wstring:0:")),
         "a", "does not match Clickhere:set grammar"},
        {paragraph(in_field("%pat", u"a"), field("%pat", std::string(257, 'x'))), "a", "malformed %pat"},
        {paragraph(in_field("%fmu", u"42"), field("%fmu", "=SUM")), "42", "ctrl '%fmu' dropped"},
        {paragraph(in_field("", u"a") + in_field("", u"b") + in_field("", u"c"),
                   field("%smr", "$title") + field("%dte", "T") + field("%pat", "$F")),
         "Field(?=a)|DateCodeField(b)|PathField(c)"},
        {paragraph(in_field("%%me", u"this") + u".", memo) + paragraph(u"end", memo_text), "Memo(why? on this)|./end"},
        {paragraph(in_field("%%me", u"this"), memo), "Memo( on this)", "no content cluster for memo_id=7"},
        {paragraph(u"end", memo_text), "end", "orphan content cluster for memo_id=7"},
    });
}

TEST(Hwp5Fields, KeepTheCodesOfAReference) {
    // Needs a name, since reference below points into it. The codes 9 and 7 have to come through
    // as plain numbers, and the target written as #+12 comes out as #12.
    const Paragraph read = first_paragraph(paragraph(in_field("%xrf", u"3"), field("%xrf", "?#+12;9;7;2;0;")));
    const auto& reference = *get_control<control::CrossRef>(read.runs.at(0).content);
    EXPECT_TRUE(reference.ref_type.raw == 9 && reference.content_type.raw == 7 && reference.as_hyperlink);
    EXPECT_EQ(wire_text(reference.target), "#12");
}

TEST(Hwp5Fields, FindTheTextOfAMemoInTheLastSection) {
    const auto memo = [](int number) { return field("%unk", filled("MEMO/65535/{}/0/0/me/\\;;", number)); };
    const auto text = [](int number, const char16_t* said) { return one(Kind::MemoList, number) + words(said); };
    const std::u16string marked = in_field("%%me", u"x");
    // Both sections have a text numbered 1, but number 2 has one in the last section only. A memo
    // takes the text of its own section first, so the two memos numbered 1 say own and last.
    // Number 2 finds nothing at home and gets far from the last section.
    const Records first = paragraph(marked + marked, memo(1) + memo(2) + text(1, u"own"));
    const Records last = paragraph(marked, memo(1) + text(1, u"last") + text(2, u"far"));
    const Hwp5Decoded decoded = decode_hwp5_document(hwp5_file(first, {}, {{"BodyText/Section1", last.stream()}}));
    EXPECT_EQ(sketch(decoded.document.sections.at(0).paragraphs), "Memo(own on x)|Memo(far on x)");
    // The warnings are appended to the sketch, so the comparison also fails if there are any.
    EXPECT_EQ(sketch(decoded.document.sections.at(1).paragraphs) + sketch(decoded.warnings), "Memo(last on x)");
}

// ---- Objects

TEST(Hwp5Objects, KeepTheirPlaceAndTheirText) {
    // Attribute 2 turns the ellipse into an arc. An arc takes no text here, so the words follow it
    // in a text box and a warning says so.
    const auto ellipse = [](std::uint32_t attribute) {
        return words(u"in") + one(Kind::ShapeComponentEllipse, record::ShapeComponentEllipse{attribute});
    };
    const Records triangle =
        one(Kind::ShapeComponentPolygon, record::ShapeComponentPolygon{3, {{0, 0}, {9, 0}, {0, 9}}});
    const Records curve = one(Kind::ShapeComponentCurve, record::ShapeComponentCurve{{2, {{0, 0}, {9, 9}}}, {0}});
    // Shape 55 is unknown, so the art falls back to RECTANGLE with a warning.
    const Records art = one(Kind::ShapeComponentTextArt, record::ShapeTextArt{.text = "art", .text_shape = 55});
    const Records box =
        drawing("$rec", text_list(paragraph(anchor, table(cell({}, paragraph(anchor, equation()))))) + rectangle);
    const auto alone = [](const Records& control) { return paragraph(anchor, control); };
    // Content outlives an object that cannot hold it: the text of an arc, or the caption of an
    // equation or of a refused picture or chart, becomes a text box. A rectangle, picture or chart
    // of no size is dropped with a warning. Pictures and charts leave their group and stand before
    // it, and the inner group emptied that way vanishes, so Group(TextBox(a)) is what remains of
    // the last case.
    check({
        {paragraph(wide(16) + u"a" + anchor + u"b", control_header("head", 0, words(u"h")) + equation()),
         "a|Equation(x)|b"},
        {alone(table(cell({}, alone(box)), {}, words(u"c"))), "Table(TextBox(Table(Equation(x))) caption c)"},
        {alone(drawing("$ell", ellipse(0))), "Ellipse(in)"},
        {alone(drawing("$ell", ellipse(2))), "Arc()|TextBox(in)", "shape.text: "},
        {alone(drawing("$pol", words(u"in") + triangle)), "Polygon(in)"},
        {alone(drawing("$cur", curve)), "Curve()"},
        {alone(drawing("$tat", art)), "TextArt(art as RECTANGLE)", "unknown TextArt shape enum 55"},
        {alone(drawing("$rec", rectangle, {})), "", "ctrl 'gso ' dropped"},
        {alone(equation(words(u"c"))), "Equation(x)|TextBox(c)", "object.caption: "},
        {alone(drawing("$pic", picture(2), in_line, words(u"c"))), "Image(BinData/BIN0003.png caption c)"},
        {alone(drawing("$pic", picture(1), in_line, words(u"c"))), "TextBox(c)",
         "missing_image_asset_for_binary_data_id=1"},
        {alone(drawing("$pic", picture(4))), "", "missing_image_asset_for_binary_data_id=4"},
        {alone(drawing("$pic", picture(3), {})), "", "image_zero_size_projection binary_data_id=3 width=0"},
        {alone(drawing("$pic", picture(3), {})) + alone(drawing("$pic", picture(3))),
         "Image(BinData/BIN0002.JPG)/Image(BinData/BIN0002.JPG)"},
        {alone(drawing("$ole", ole(6))), "", "ole_payload_not_chart binary_data_id=6"},
        {alone(drawing("$ole", ole(7), in_line, words(u"c"))), "TextBox(c)", "ole_chart_no_data"},
        {alone(drawing("$ole", ole(8))), "", "ole_chart_xml_not_readable"},
        {alone(control_header("eqed", in_line, words(u"c") + one(Kind::EqEdit, record::EqEdit{}))), "TextBox(c)",
         "equation: the script is empty"},
        {alone(drawing("$ole", ole(5), {})), "",
         "ole_chart_invalid_width binary_data_id=5 geometry_width=0 extent_width=0"},
        {alone(drawing("$con", member("$rec", words(u"a") + rectangle) + member("$con", member("$pic", picture(3))) +
                                   member("$ole", ole(5)))),
         "Image(BinData/BIN0002.JPG)|EmbeddedChart()|Group(TextBox(a))"},
    });
    // The stream began with a byte order mark, which must be gone from the chart.
    EXPECT_EQ(object_in<control::EmbeddedChart>(drawing("$ole", ole(5))).chart_xml, chart_xml);
    // Only the picture in use gets into the images, under the name of its stream without the
    // folder. The other items of decode must not appear.
    EXPECT_EQ(decode(alone(drawing("$pic", picture(2)))).images, (Streams{{"BIN0003.png", "png"}}));
}

TEST(Hwp5Objects, ArePlacedByTheirAttribute) {
    using enum ObjectTextWrap;
    // Behind the attribute come the vertical offset 20, the horizontal offset 10, width and height
    // of 9, and the 3 that ends the expected placement.
    const auto place = [](std::uint32_t attribute) {
        return object_in<control::Rect>(drawing("$rec", rectangle, {attribute, 20, 10, 9, 9, 3})).placement;
    };
    // Bit 0 puts the rectangle in line with the text, and then it has no placement.
    EXPECT_FALSE(place(1));
    // Most parts of the attribute hold a value other than 0, so a wrong shift shows. The wrap,
    // from bit 21, stays 0 and gives Square. Bits 13 and 14 are set here and in the next check
    // alike, but the number at bit 3 is 2 here and 1 there, where overlap has to be allowed.
    EXPECT_TRUE(
        (place(2 << 3 | 1 << 5 | 2 << 8 | 2 << 10 | 3 << 13 | 2 << 24) ==
         ObjectPlacement{Square, ObjectTextFlow::RightOnly, false, true, false, ObjectRelativeTo::Para,
                         ObjectRelativeTo::Column, 20, 10, ObjectVertAlign::Center, ObjectHorzAlign::Right, 3}));
    EXPECT_TRUE(place(1 << 3 | 3 << 13)->allow_overlap);
    const Records art = one(Kind::ShapeComponentTextArt, record::ShapeTextArt{.text = "art"});
    // Unlike the rectangle, TextArt in line does have a placement, which says that it is treated
    // as a character.
    EXPECT_TRUE(object_in<control::TextArt>(drawing("$tat", art)).placement->treat_as_char);
    // Code 6 names no wrap and falls back to Square.
    for (const auto& [code, wrap] : {std::pair(1, TopAndBottom), {2, BehindText}, {3, InFrontOfText}, {6, Square}})
        EXPECT_EQ(place(code << 21)->text_wrap.value, wrap);

    // The caption of a group becomes a text box in the run after it, placed below the group: its
    // top at 20, its height of 500 and 850 more.
    const Records captioned = drawing("$con", member("$rec", rectangle), {0, 20, 10, 900, 500}, words(u"c"));
    EXPECT_EQ(object_in<control::TextBox>(captioned, 1).placement->vert_offset.value, 20 + 500 + 850);
}

TEST(Hwp5Objects, FollowTheirMatrices) {
    // The first matrix of a member moves it. Of the two for each level, the first scales and the
    // second turns or mirrors.
    const record::Matrix shift{.shift_x = 400, .shift_y = 100}, twice{.a = 2, .d = 2}, mirror{.d = -1, .shift_y = 50};
    const Records line = one(Kind::ShapeComponentLine, record::ShapeComponentLine{{0, 0}, {100, 50}});
    // The line's shift of 430 counts from the outer group, as does the 400 of the inner group
    // around it.
    const Records inner =
        member("$con", member("$lin", line, {{.shift_x = 430, .shift_y = 100}, twice, mirror}), {shift});
    const Records group =
        drawing("$con", inner + member("$pic", picture(2), {shift, twice, {}}), {0, 2000, 1000, 900, 900});

    const auto image = object_in<Image>(group);
    // The group stands at 1000 across and 2000 down. The shift by 400 and 100 gives 1400 and 2100,
    // and doubling 100 by 50 gives 200 by 100.
    EXPECT_EQ(filled("{} {} {} {}", image.placement->horz_offset.value, image.placement->vert_offset.value,
                     image.width.value, image.height.value),
              "1400 2100 200 100");
    const auto nested = std::get<control::Group>(object_in<control::Group>(group, 1).children.at(0));
    const auto drawn = std::get<control::Line>(nested.children.at(0));
    EXPECT_EQ(nested.placement->horz_offset.value, 400);
    // The place of a child counts from its own group: 430 less 400.
    EXPECT_EQ(drawn.placement->horz_offset.value, 30);
    // Doubled, the line runs from 0,0 to 200,100. The mirror turns y into 50 minus y, so the ends
    // lie at 50 and -50. Measured from the top of their box, at -50, these are 100 and 0.
    EXPECT_TRUE((drawn.start == ShapePoint{0, 100} && drawn.end == ShapePoint{200, 0}));

    // Validation refuses a polygon without a height, and with it the whole file.
    const Records triangle =
        one(Kind::ShapeComponentPolygon, record::ShapeComponentPolygon{3, {{0, 0}, {9, 0}, {0, 9}}});
    // With d at 0 the height shrinks from 50 to 0, and 1 is expected in its place.
    const Records flat = drawing("$con", member("$pol", triangle, {{}, {.d = 0}, {}}));
    EXPECT_EQ(std::get<control::Polygon>(object_in<control::Group>(flat).children.at(0)).height.value, 1);
}

TEST(Hwp5Objects, TakeTheBoxAroundThemAsTheyAreTurned) {
    // Two parts of the attribute say how the header's width and height are meant. With these
    // values they count as they stand. With others, such as 3 << 15, the number in the header is
    // no length, and the component's size is used.
    constexpr std::uint32_t fixed_width = 4 << 15, fixed_height = 2 << 18;
    const auto alone = [](record::ObjectHeader header, std::int16_t angle) {
        // The shown size, 900 by 30, differs from the sizes in the headers, so the result tells
        // which one was used. Turned by 90 degrees, the shown width of 900 serves as the height,
        // hence 31x900.
        const record::ShapeComponent shape{.id = id_of("$pic"), .shown_width = 900, .shown_height = 30, .angle = angle};
        return control_header("gso ", header, component(shape, picture(2)));
    };
    const auto grouped = [](std::vector<record::Matrix> matrices) {
        return drawing("$con", member("$pic", picture(2), std::move(matrices)), {});
    };
    // quarter sends x,y to -y,x. In the first group, wider makes 300 by 50 of 100 by 50, and
    // quarter makes that 50 by 300 with x from -50 to 0; the shift by 57 moves it to 7. With two
    // levels the later pair acts first: quarter gives 50 by 100 from -50, and wider stretches that
    // to 150 by 100 from -150.
    const record::Matrix quarter{0, -1, 0, 1, 0, 0}, wider{.a = 3};
    const std::pair<Records, std::string_view> cases[] = {
        {alone({fixed_width | fixed_height, 0, 0, 31, 901}, 90), "31x901 at 0,0 turned 90 None"},
        {alone({3 << 15 | fixed_height, 0, 0, 10000, 31}, 0), "900x31 at 0,0 turned 0 None"},
        {alone({fixed_width | 1 << 18, 0, 0, 31, 10000}, 90), "31x900 at 0,0 turned 90 None"},
        {grouped({{.shift_x = 57, .shift_y = 8}, wider, quarter}), "50x300 at 7,8 turned 90 None"},
        {grouped({{}, wider, {}, {}, quarter}), "150x100 at -150,0 turned 90 None"},
        {grouped({{}, {.a = -1}, {}}), "100x50 at -100,0 turned 0 Horizontal"},
    };
    for (const auto& [control, expected] : cases) {
        const auto image = object_in<Image>(control);
        EXPECT_EQ(filled("{}x{} at {},{} turned {} {}", image.width.value, image.height.value,
                         image.placement->horz_offset.value, image.placement->vert_offset.value, image.rotation,
                         describe::name_of(image.flip)),
                  expected);
    }
}

TEST(Hwp5Objects, KeepTheirLook) {
    const auto box = [](record::Outline line, record::Fill fill) {
        // The 0x20 in the list header centres the text vertically, which the check of
        // text_vertical_align below relies on.
        const Records text = one(Kind::ListHeader, record::ListHeader{0x20}) + paragraph(u"a");
        return object_in<control::TextBox>(control_header(
            "gso ", in_line, component({.id = id_of("$rec"), .line = line, .fill = fill}, text + rectangle)));
    };
    EXPECT_TRUE((box({0xFF, 50, 0x43}, {.type = 1, .solid = {0xFF00}}).style ==
                 ShapeStyle{Color{0xFF}, Color{0xFF00}, 50, LineStyle::Dash}));
    EXPECT_TRUE((box({}, {}).style == ShapeStyle{Color{}, no_color, 0, LineStyle::None}));
    // With its high byte set the value means no colour at all; black would be 0.
    EXPECT_EQ(box({}, {.type = 1, .solid = {0xFF000000}}).style->fill_color, no_color);
    for (const std::uint32_t type : {record::Fill::Solid, record::Fill::Gradation})
        EXPECT_EQ(box({}, {.type = type, .transparency = 128}).style->transparency, 128);
    // Only the tail arrow has bits: its type from bit 16, its size from bit 26 and its flag at bit
    // 31. The head arrow must therefore stay empty. The numbers are unsigned because bit 31 does
    // not fit a positive int.
    const auto fancy = box({.attribute = 4u << 16 | 8u << 26 | 1u << 31},
                           {.type = record::Fill::Gradation, .gradation = {.type = 2, .count = 2, .colors = {1, 2}}})
                           .style;
    EXPECT_TRUE((!fancy->head_arrow && fancy->tail_arrow == ArrowStyle{ArrowType::Diamond, ArrowSize::Large, true}));
    EXPECT_TRUE((fancy->fill == Fill{fill::Gradient{GradientType::Radial, 0, {{Color{1}, 0}, {Color{2}, 0}}}}));
    EXPECT_TRUE((box({}, {.type = record::Fill::Solid, .solid = {0xFF000000, 0xFF, 2}}).style->fill ==
                 Fill{fill::Pattern{PatternType::BackSlash, Color{0xFF}, no_color}}));
    // The fill of a shape keeps the item's number as text. The border fills of the styles name the
    // stream instead, so the same item 2 is BIN0003 there.
    EXPECT_TRUE(
        (box({}, {.type = record::Fill::Image, .image = {.bin_item = 2}}).style->fill == Fill{fill::Image{"2"}}));
    EXPECT_EQ(box({}, {}).text_vertical_align, VerticalAlign::Center);

    // Written as bytes to pin down the places: behind the first 68 come the contrast, -50, and
    // then the brightness, 70, both signed.
    const Records pale =
        raw(Kind::ShapeComponentPicture, bytes_of(std::array<char, 68>{}, char{-50}, char{70}, '\0', 2));
    EXPECT_TRUE((object_in<Image>(drawing("$pic", pale)).look == ImageLook{.brightness = 70, .contrast = -50}));
}

TEST(Hwp5Objects, ShowOnlyWhatWasNotCroppedAway) {
    // The record supplies the first 78 bytes, with the crop from 1 to right and from 2 to 40. Each
    // case adds what follows: a number that tells of effects, their data and the size of the whole
    // picture.
    const auto crop = [](std::int32_t right, auto... from_78_on) {
        const std::string head =
            bytes_of(record::ShapeComponentPicture{1, 2, right, 40, {.bin_item = 3}}).substr(0, 78);
        return object_in<Image>(drawing("$pic", raw(Kind::ShapeComponentPicture, head + bytes_of(from_78_on...)))).crop;
    };
    const std::array<char, 56> shadow{};
    // Picture 3 has 4 by 2 pixels, which at 75 units each is 300 by 150. That size serves where
    // the record gives none, or where the number 3 announces more than the 56 bytes of a shadow. A
    // right edge up to 330, a tenth more than 300, widens the picture; at 331 the crop is ignored.
    // So is a right edge of 0, left of the left edge at 1.
    const std::pair<std::optional<ImageCrop>, std::optional<ImageCrop>> cases[] = {
        {crop(30, 0, 50, 60), {{1, 30, 2, 40, 50, 60}}},
        {crop(30, 1, shadow, 50, 60), {{1, 30, 2, 40, 50, 60}}},
        {crop(30, 3, shadow, 50, 60), {{1, 30, 2, 40, 300, 150}}},
        {crop(300), {{1, 300, 2, 40, 300, 150}}},
        {crop(330), {{1, 330, 2, 40, 330, 150}}},
        {crop(331), {}},
        {crop(0), {}},
    };
    // The comma steps the counter before the comparison, so the message names the case, counted
    // from 1. The inner parentheses keep the macro from taking the comma for a second argument.
    for (int row = 0; const auto& [read, expected] : cases) EXPECT_TRUE((++row, read == expected)) << row;
}

TEST(Hwp5Tables, GetRowsFromTheAddressesOfTheirCells) {
    constexpr std::uint32_t header = 1 << 18;
    // The letter follows from the address: row 0 has a and b, row 1 c and d, row 2 e and f. The
    // sketch thus shows where each cell ended up, whatever the order of the records.
    const auto at = [](std::uint16_t row, std::uint16_t col, std::uint32_t attribute = 0, std::uint16_t rows = 1) {
        return cell({.attribute = attribute, .col = col, .row = row, .row_span = rows},
                    paragraph({char16_t(u'a' + 2 * row + col)}));
    };
    const auto alone = [](const Records& cells, record::TableRecord body = {}) {
        return paragraph(anchor, table(cells, body));
    };
    // Rows come from the addresses and spans of the cells; a table without cells gets rows times
    // cols empty ones. A header row has to consist of header cells and stand at the top, or a
    // warning follows. Placeholders are limited, and tables add up: 10100 are too many for one
    // table, and of two that need 6000 each the second is refused.
    check({
        {alone(at(1, 0) + at(0, 1) + at(0, 0) + at(1, 1)), "Table(a,b;c,d)"},
        {alone(at(0, 0, 0, 3)), "Table(a;;)"},
        {alone(at(0, 0) + at(2, 0)), "Table(a;;e)", "uncovered_empty_hwp5_table_row row=1"},
        {alone(at(0, 0, header) + at(0, 1)), "Table(a,b)", "row=0 header_cells=1 total_cells=2"},
        {alone(at(0, 0, header) + at(1, 0) + at(2, 0, header)), "Table(a;c;e)",
         "non_leading_hwp5_table_header_row row=2"},
        {alone(at(0, 0) + at(1, 0, header) + at(2, 0, header) + at(2, 1)), "Table(a;c;e,f)",
         "non_header_row\ntable.header_row: non_leading"},
        {alone({}, {.rows = 2, .cols = 2}), "Table(,;,)"},
        {alone({}, {.rows = 101, .cols = 100}), "", "table needs 10100 placeholder cells"},
        {alone(at(0, 0, 0, 6001)) + alone(at(0, 0, 0, 6001)), "Table(a" + std::string(6000, ';') + ")/",
         "table needs 6000"},
    });
}

TEST(Hwp5Tables, KeepMarginsAndHeight) {
    const Records line = paragraph(u"a", lines_from({0}));
    // Margins and spacing are all different, so the height expected below shows which of them went
    // into it.
    const record::TableRecord body{
        .attribute = 2, .cell_spacing = 7, .margins = {1, 2, 30, 40}, .zone_count = 1, .zones = {{0, 0, 1, 0, 5}}};
    // The first cell has no margins of its own, only -1, and leaves them to the table. In the
    // second, bit 16 of the attribute makes its own margins count.
    const auto read =
        object_in<Table>(table(cell({.margins = {-1, -1, -1, -1}}, line) +
                                   cell({.attribute = 1 << 16, .row = 1, .margins = {5, 6, 100, 200}}, line),
                               body));
    EXPECT_TRUE((read.in_margin == TableMargin{1, 2, 30, 40} && !read.rows[0].cells[0].margin));
    EXPECT_TRUE((read.rows[1].cells[0].margin == TableMargin{5, 6, 100, 200}));
    EXPECT_TRUE((read.placement->treat_as_char && read.page_break == TablePageBreak::Cell &&
                 read.cell_zones.at(0).end_row == 1));
    // A line is 1000 high. The first row adds the table's margins, 30 and 40, for 1070; the second
    // adds its own, 100 and 200, for 1300. Between them lies the cell spacing of 7.
    EXPECT_EQ(read.layout_cache->saved_sz_height->value, 1070 + 7 + 1300);
    // A cell over two rows does not tell the height of either, so the height in the table's header
    // stands.
    EXPECT_EQ(object_in<Table>(table(cell({.row_span = 2}, line))).layout_cache->saved_sz_height->value,
              in_line.height);

    // Lines tell the height neither of a table that floats in a cell nor of the table around it.
    const Records floating = control_header("tbl ", record::ObjectHeader{.height = 300},
                                            one(Kind::Table, record::TableRecord{.attribute = 2}) + cell({}, line));
    const auto outer = object_in<Table>(table(cell({}, paragraph(anchor, floating + lines_from({0})))));
    // A reference into outer, so outer must stay alive while inner is used.
    const auto& inner = std::get<Box<Table>>(outer.rows[0].cells[0].paragraphs[0].runs.at(0).content);
    EXPECT_EQ(outer.layout_cache->saved_sz_height->value, in_line.height);
    EXPECT_EQ(inner->layout_cache->saved_sz_height->value, 300);
}

// ---- Pages

TEST(Hwp5Section, TakesItsSettingsWhereTheyStand) {
    // Of the first numbers only the page has one, 5; the zeros must reach begin_num as 0.
    const record::SectionDef definition{.attribute = 3U << 30, .outline_numbering = 4, .first_numbers = {{5, 0, 0, 0}}};
    const Records notes = one(Kind::FootnoteShape, record::FootnoteShape{-2, 1, 2, 3, {3, 7}});
    // The count goes in from bit 2. The cast is needed because the result of the bit operations is
    // an int, which braces would not narrow.
    const auto columns = [](std::uint16_t count) {
        return control_header("cold", record::Hwp5ColumnDef{std::uint16_t(0x1000 | count << 2), 850, {{2, 7}}});
    };
    const Records page_number = control_header("pgnp", record::PageNumber{2, 6, {0, 0, 0, u'-'}});
    // Each wide character stands for one control, matched in order, so their number in the text
    // has to equal the number of control headers. The settings are spread over two paragraphs on
    // purpose of the check: what the second one sets has to remember that it belongs to body
    // paragraph 1, counted from 0.
    const Hwp5Decoded decoded = decode(
        paragraph(wide(2) + wide(2) + u"body",
                  control_header("secd", definition, notes + words(u"even") + words(u"odd")) + columns(1)) +
        paragraph(wide(2) + wide(16) + wide(21), columns(2) + control_header("foot", 2, words(u"foot")) + page_number));
    // A reference into decoded, which therefore has to be a named value.
    const Section& section = decoded.document.sections[0];

    // The controls leave no text behind: the second paragraph is empty but still there, hence the
    // slash at the end.
    EXPECT_EQ(sketch(section.paragraphs) + sketch(decoded.warnings), "body/");
    // The two lists in the section definition become master pages, not body text, and the second
    // is the one for odd pages.
    EXPECT_TRUE(section.master_pages->at(1).apply_page_type == ApplyPageType::Odd &&
                sketch(section.master_pages->at(1).paragraphs) == "odd");
    EXPECT_TRUE((section.begin_num == BeginNum{.page = 5, .pic = 0, .tbl = 0, .equation = 0} &&
                 section.outline_numbering == 4));
    // Line type 3 is Dash and width 7 is 142. The line between the columns below has the same
    // width number and must give 142 as well.
    EXPECT_TRUE((section.footnote_layout == NoteLayout{-2, BorderLineType::Dash, 142, {}, 1, 2, 3}));
    EXPECT_TRUE(
        (section.column_changes.at(1) ==
         ColumnSettings{.columns = {{0, 850}, {}}, .col_line = {{BorderLineType::Dot, 142}}, .body_paragraph = 1}));
    // The settings of the section are those of the last change, not of the first.
    EXPECT_TRUE(section.column_settings == section.column_changes[1]);
    EXPECT_TRUE(section.footers.at(0).apply_page_type == ApplyPageType::Odd && section.footers[0].body_paragraph == 1U);
    EXPECT_TRUE(
        (section.page_number == PageNumber{PageNumberPosition::BottomRight, NumberFormatType::RomanCapital, "-", 1}));
}

// ---- Styles

struct Styles {
    HwpxStyleStore store;
    std::string warnings;
};

// Braces evaluate from left to right, so the warnings are sketched after carry_styles has run and
// include any that it adds.
Styles styles_of(const Records& records) {
    Hwp5Decoded decoded = decode({}, records);
    return {carry_styles(decoded), sketch(decoded.warnings)};
}

TEST(Hwp5Styles, KeepTheirIdsBehindADamagedRecord) {
    // A record of one byte, too short for its kind, followed by a good one. The good one must
    // still be found in the second place, because other records refer to styles by place.
    const auto second = [](Kind kind, auto layout) { return raw(kind, "x") + one(kind, layout); };
    // The counts in IdMappings leave room for one font in the first language. The damaged record
    // uses it up, so Serif becomes font 0 of LATIN.
    const auto [store, warnings] = styles_of(one(Kind::IdMappings, record::IdMappings{{1, 1}}) +
                                             second(Kind::FaceName, record::FaceName{0, "Serif"}) +
                                             second(Kind::CharShape, record::CharShape{.height = 1200}) +
                                             second(Kind::Bullet, record::Bullet{.character = u'-'}) +
                                             second(Kind::TabDef, record::TabDef{1, 2, {{-2}, {8000, 1, 3}}}));
    EXPECT_TRUE((store.fonts.at(1) == HwpxFont{0, "Serif", "LATIN"}));
    // The damaged char shape keeps its place with the initial height of 1000.
    EXPECT_TRUE(store.char_shapes.at(0).height.value == 1000 && store.char_shapes.at(1).height.value == 1200);
    EXPECT_TRUE(store.bullets.at(1).id == 2 && store.bullets[1].bullet_char == "-");
    // Positions are stored at twice their value, so 8000 becomes 4000. The stop at -2 becomes -1
    // and is dropped with the last warning below.
    EXPECT_TRUE((store.tabs.at(1) == TabDef{1, true, false, {{4000, TabAlign::Right, "DASH"}}}));
    // 19 and 21 are the record numbers of the damaged font and char shape. Bullets are counted
    // from 1 in the warnings, tab definitions from 0.
    EXPECT_EQ(warnings,
              "19\n21\n"
              "bullet.parse: bullet slot 1 could not be parsed: Record parse error at offset 0: Bullet too short: 1 "
              "bytes (expected >= 23)\n"
              "tab_def.parse: tab definition slot 0 could not be parsed: Record parse error at offset 0: TabDef too "
              "short: 1 bytes (expected >= 8)\n"
              "style.tab_def.stop: tab_def=1 negative_position=-1; dropping_stop");
}

TEST(Hwp5Styles, TellTheColoursOfAGradientFromTheirPlaces) {
    const auto colors_of = [](auto... words) {
        // After 32 bytes of zeros the 4 announces a gradient, and the 3 at the end of head is the
        // number of colours. The escape \62 is octal, a byte of 50.
        const std::string head = bytes_of(std::array<char, 32>{}, 4, '\1', 0, 0, 0, 255, 3);
        const Styles styles = styles_of(raw(Kind::BorderFill, head + bytes_of(words..., 1, '\62', '\0')));
        return styles.store.border_fills.at(0).gradient_fill->colors;
    };
    const std::vector<Color> colors{{0xFF}, {0xFF00}, {0xFF0000}};
    // Three places, 0, 50 and 100, come before the colours here, and none do in the next check.
    // Both have to give the same three colours, so the places must not be taken for colours.
    EXPECT_TRUE(colors_of(0, 50, 100, 0xFF, 0xFF00, 0xFF0000) == colors);
    EXPECT_TRUE(colors_of(0xFF, 0xFF00, 0xFF0000) == colors);
}

TEST(Hwp5Styles, AreReadInAllTheirLengths) {
    // Cuts a record to the length that a shorter form of it has. Fields behind the cut have to be
    // left at their initial values, without a warning.
    const auto cut = [](Kind kind, auto layout, std::size_t size) {
        return raw(kind, bytes_of(layout).substr(0, size));
    };
    const record::BorderFill hatched{.left = {2, 10, 0xFF}, .fill = {.type = 1, .solid = {0xFF000000, 0xFF0000, 2}}};
    // Holds two answers to each question. Cut to 42 bytes, the old fields count: spacing 900, type
    // 1 from the lowest bits, which is Fixed, and level 6 from bit 25. At 58 bytes the later
    // fields count: 700, type 3 for AtLeast, and level 8.
    const record::ParaShape spaced{.properties = 1 | 3 << 2 | 1 << 23 | 6 << 25,
                                   .old_line_spacing = 900,
                                   .line_properties = 3,
                                   .line_spacing = 700,
                                   .level = 8};
    // At 23 bytes the checked character is cut off and the bullet cannot be checked; at 25 it is
    // there. A third bullet has a space for it, which counts as none.
    const record::Bullet checked{.checked_character = u'x'};
    const record::CharShape struck{.spacings = {0, -5}, .properties = 1 << 18, .border_fill = 3};
    // The checks below go by place, so a record added in front of another of its kind shifts their
    // indexes.
    const auto [store, warnings] = styles_of(
        cut(Kind::BorderFill, hatched, 52) +
        one(Kind::BorderFill,
            record::BorderFill{.fill = {.type = 2, .image_mode = 5, .image = {.bin_item = 2}, .transparency = 9}}) +
        cut(Kind::ParaShape, spaced, 42) + cut(Kind::ParaShape, spaced, 58) + cut(Kind::Bullet, checked, 23) +
        cut(Kind::Bullet, checked, 25) + one(Kind::Bullet, record::Bullet{.checked_character = u' '}) +
        cut(Kind::CharShape, struck, 68) +
        one(Kind::CharShape, record::CharShape{.properties = 2 << 2 | 1 << 18 | 15 << 26}));
    EXPECT_EQ(warnings, "");

    const HwpxBorderFill& border = store.border_fills.at(0);
    EXPECT_TRUE((border.left == HwpxBorderLine{"DOT", "1.0 mm", "#FF0000"} && border.fill_hatch_style == "SLASH"));
    // The face colour 0xFF000000 becomes none. In 0xFF0000 the high one of the three bytes is
    // blue, hence #0000FF.
    EXPECT_TRUE((std::get<WinBrush>(*border.fill) == WinBrush{"none", "#0000FF", "0"}));
    // Item 2 has id 3, so the fill names BIN0003.
    EXPECT_TRUE((store.border_fills.at(1).image_fill == HwpxImageFill{"TOTAL", "BIN0003", 0, 0, "REAL_PIC", 9}));

    const auto spacing = [](const HwpxParaShape& shape) {
        return std::tuple(shape.line_spacing, shape.line_spacing_type, shape.heading_level);
    };
    EXPECT_EQ(spacing(store.para_shapes.at(0)), std::tuple(900, LineSpacingType::Fixed, 6U));
    EXPECT_EQ(spacing(store.para_shapes.at(1)), std::tuple(700, LineSpacingType::AtLeast, 8U));
    EXPECT_TRUE(!is_checkable(store.bullets.at(0)) && is_checkable(store.bullets.at(1)) &&
                !is_checkable(store.bullets.at(2)));

    const HwpxCharShape &old = store.char_shapes.at(0), &plain = store.char_shapes.at(1);
    // The cut at 68 bytes takes away the border fill, so 0 is expected and not the 3 of the
    // layout.
    EXPECT_TRUE(old.strikeout_shape == StrikeoutShape::Solid && old.border_fill_id == 0U &&
                old.spacing_by_language->at(1) == -5);
    // Bit 18 asks for a strikeout in both shapes, but here the line shape from bit 26 is 15, which
    // names none, so there is no strikeout. An underline of 2 counts as none too.
    EXPECT_TRUE(plain.strikeout_shape == StrikeoutShape::None && plain.underline_type == UnderlineType::None);
}

}  // namespace
}  // namespace quirebox::hwp5
