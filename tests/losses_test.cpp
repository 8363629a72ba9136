// Everything that a text can hold, in everything that can hold a text, written as a package and read again.
#include <gtest/gtest.h>

#include <set>

#include "core/walk.h"
#include "hwpx/reader/decode.h"
#include "hwpx/writer/encode.h"
#include "json/exchange.h"
#include "settled_values.h"
#include "xml/tree.h"
#include "zip/archive.h"

namespace quirebox {
namespace {

// The section is the only one of its document, and one picture with the bytes "image" goes with
// it. The result carries the bytes and the warnings of writing, which the tests look at
// separately.
HwpxEncoded encoded(const Section& section) {
    return encode_hwpx_package({.sections = {section}}, {}, {{"file.png", "image"}});
}

// Two counters outlive each call: `first_` varies the values from one set of runs to the next, and
// `next_id_` hands out object numbers. Runs that end up in one section must come from the same
// maker, or their numbers repeat.
class RunMaker {
public:
    /// One run for each kind of content, different ones each time.
    std::vector<Run> every_run() {
        using namespace control;
        add(std::string("글"));
        add(InlineText{{{InlineTabAttr{100, 1, 2}}}});
        add(Box(settled<Table>(first_)));
        add(Box(settled<Image>(first_)));
        add_all<TextBox, Hyperlink, Footnote, Endnote, Line, Ellipse, Rect, Polygon, Equation, Dutmal, Compose, Arc,
                Curve, ConnectLine, TextArt, Field, Memo, IndexMark, UnknownSummary, PathField, PageHiding>();
        add(InlinePageNumber{InlinePageKind::TotalPages});
        add(NewNumber{NewNumberKind::Table, 3});
        add(Chart{
            .width = 10, .height = 20, .placement = ObjectPlacement(), .part = "<c><chart><legend/></chart></c>"});
        // A member of a group has at most offsets for its place, so the full placement from
        // `settled` would show up as a difference after reading.
        auto member = settled<TextBox>(first_);
        member.placement.reset();
        // The empty ObjectId only marks the number as present; `add` replaces it with the next
        // free one.
        add(Group{.children = {member}, .inst_id = ObjectId()});
        // The reference stands between the start and the end of the range. The start has to come
        // first, because an end without its begin is left out with a warning.
        add(Bookmark{"n", BookmarkType::SpanStart});
        // `add` hands out numbers from 1000, so it gives none of its objects the 5 named here. The
        // test of the numbers relies on this.
        add(CrossRef{.target = {RefTarget(std::in_place_index<RefTarget::Object>, ObjectId{5})},
                     .ref_type = RefType::Table,
                     .display_text = "글"});
        add(Bookmark{"n", BookmarkType::SpanEnd});
        // The next call gets other values, and the exchange below leaves `runs_` empty for it.
        ++first_;
        return std::exchange(runs_, {});
    }

private:
    template <class... Kinds>
    void add_all() {
        (add(settled<Kinds>(first_)), ...);
    }
    void add(auto content) {
        // Kinds without an `inst_id` are passed over at compile time, and one whose number is
        // absent keeps it absent, so that this case is tried as well.
        if constexpr (requires { content.inst_id->value; })
            if (content.inst_id) content.inst_id = ObjectId{next_id_++};
        Run& run = runs_.emplace_back();
        // Goes round through 0, 1 and 2: the first set of runs has shape 1, the second 2, the
        // third 0.
        run.char_shape_id = {first_ % 3};
        // Texts and boxed tables and images fit into a run directly; what does not fit is taken
        // for a control and boxed as one.
        if constexpr (std::constructible_from<RunContent, decltype(content)>) run.content = std::move(content);
        else run.content = Box<Control>(std::move(content));
    }

    unsigned first_ = 1;
    std::uint64_t next_id_ = 1000;
    std::vector<Run> runs_;
};

// Starts from a section with numbered values and replaces those that could not come back from a
// package as they are. The optional parts can be dereferenced because NumberedValues gives each of
// them a value.
Section settled_section() {
    Section section = NumberedValues(1).make<Section>();
    // Mirrored margins are reported as left out, so true would break the check for no warnings.
    section.page_settings.mirror_margins = false;
    section.line_number_shape->restart_type = 2;
    section.page_number->body_paragraph = 1;
    // NumberedValues makes lists of two, so the section has paragraphs 0 and 1, and a numbered
    // index of up to 200 would point behind them. The two headers go to paragraphs 0 and 1, and so
    // do the two footers.
    for (auto* regions : {&section.headers, &section.footers})
        for (std::uint32_t i = 0; i < regions->size(); ++i) (*regions)[i].body_paragraph = i;
    for (ColumnSettings& columns : section.column_changes) {
        columns.body_paragraph = 1;
        columns.col_line = {BorderLineType::Dash, 34, {112}};
    }
    // Copied after the loop, so that the section's own columns take the settled values and equal
    // the first change.
    section.column_settings = section.column_changes[0];
    return section;
}

/// Everything, and in each text of it everything again.
Section full_section() {
    // Shared by all the calls below, which keeps the object numbers distinct across the whole
    // section.
    RunMaker make;
    Section section = settled_section();
    section.paragraphs[0].runs = make.every_run();
    control::Memo memo = settled<control::Memo>(1);
    // The runs under a memo are a place of their own beside its content, so they are filled here
    // as well.
    memo.anchor_runs = make.every_run();
    section.paragraphs[1].runs = {{.content = Box<Control>(std::move(memo))}};

    // The paragraphs are collected before anything is appended. A walk that appended as it went
    // could come upon the runs it had just added, and would change the lists it is going through.
    std::vector<Paragraph*> places;
    for_each_paragraph(section, [&](Paragraph& paragraph) { places.push_back(&paragraph); });
    for (Paragraph* place : places) std::ranges::move(make.every_run(), std::back_inserter(place->runs));
    return section;
}

// `first_difference` is empty for equal sections and otherwise names what differs. The warnings of
// writing and of reading are checked too, since a loss may be reported on either side.
TEST(Losses, AreNoneWhateverStandsInWhatever) {
    const Section section = full_section();
    const HwpxEncoded package = encoded(section);
    const HwpxDecoded read = decode_hwpx(package.bytes);
    EXPECT_EQ(first_difference(section, read.document.sections[0]), "");
    EXPECT_TRUE(package.warnings.empty());
    EXPECT_TRUE(read.warnings.empty());
}

/// What is wrong with the numbers of objects, fields and notes.
struct NumberCheck {
    std::set<std::string_view> numbers, open_fields;
    std::string faults;

    // Goes through the tree in document order, so a field must begin before it ends. An end takes
    // its begin out of `open_fields`; a second end for the same field is therefore a fault, and
    // whatever remains afterwards was not ended.
    void element(const XmlNode& node) {
        for (const std::string_view name : {"id", "instid", "instId"}) {
            const XmlAttribute* number = node.attribute(name);
            // An empty number counts as none. Paragraphs have numbers too, but these are not
            // checked.
            if (!number || number->value().empty() || node.name() == "hp:p") continue;
            if (!numbers.insert(number->value()).second) faults += std::string(number->value()) + " twice\n";
            if (node.name() == "hp:fieldBegin") open_fields.insert(number->value());
        }
        if (node.name() == "hp:fieldEnd" && open_fields.erase(node.attribute("beginIDRef")->value()) == 0)
            faults += "an end without its begin\n";
        for (const XmlNode* child = node.first_child; child; child = child->next)
            if (!child->is_text()) element(*child);
    }
};

TEST(Losses, LeaveEachObjectANumberOfItsOwn) {
    const HwpxEncoded written = encoded(full_section());
    Archive package(written.bytes);
    NumberCheck check;
    // The check holds views into these documents, so they are kept until after the last look at
    // its sets.
    std::vector<XmlDocument> parts;
    // One check goes through all three parts, so a number may not return in a master page either.
    for (const char* name : {"Contents/section0.xml", "Contents/masterpage0.xml", "Contents/masterpage1.xml"}) {
        parts.emplace_back(package.read(name));
        check.element(parts.back().root());
    }
    EXPECT_EQ(check.faults, "");
    EXPECT_TRUE(check.open_fields.empty());
    EXPECT_GT(check.numbers.size(), 1000u);
    // The references of the section name object 5. If a written object had that number, they would
    // point to it by accident.
    EXPECT_FALSE(check.numbers.contains("5")) << "what the references name is no longer there";

    // Two notes that are alike down to their number. They can differ after reading only if writing
    // gave them different numbers.
    Section section;
    const control::Footnote note{.inst_id = ObjectId{1}};
    section.paragraphs = {{.runs = {{.content = Box<Control>(note)}, {.content = Box<Control>(note)}}}};
    const HwpxDecoded notes = decode_hwpx(encoded(section).bytes);
    EXPECT_NE(notes.document.sections[0].paragraphs[0].runs[0], notes.document.sections[0].paragraphs[0].runs[1]);
}

// Comparing the whole list at once checks the order and the places as well as the wording, and
// shows a warning that comes twice.
TEST(Losses, AreReportedOnceWithTheirPlace) {
    const Control unknown = control::Unknown{.tag = "wave"};
    const ShapeStyle pictured{.fill = Fill(fill::Image{"image"})};
    // One row with two cells: the first has only a background colour, the second a paragraph with
    // the unknown control. Their warnings therefore name cell[0][0] and cell[0][1].
    const Table table{.rows = {{.cells = {{.background = Color{1}}, {.paragraphs = {{.runs = {{Box(unknown)}}}}}}}}};
    Section section;
    section.page_settings.mirror_margins = true;
    section.paragraphs.resize(2);
    section.paragraphs[1].runs = {{.content = Box(table)}};
    for (const Control& control : std::initializer_list<Control>{
             control::NewNumber{NewNumberKind::Unknown},
             control::Bookmark{"n", BookmarkType::SpanEnd},
             control::Rect{.style = pictured},
         })
        section.paragraphs[1].runs.push_back({.content = Box(control)});

    std::string found;
    for (const HwpxWarning& warning : encoded(section).warnings) {
        const auto& [path, content] = std::get<ContentLeftOut>(warning);
        found += path_text(path) + ": " + content + "\n";
    }
    EXPECT_EQ(found,
              "section[0]: the mirroring of margins\n"
              "section[0].para[1].cell[0][0]: the background colour of a cell\n"
              "section[0].para[1].cell[0][1].npara[0]: control \"wave\"\n"
              "section[0].para[1]: a number of unknown kind\n"
              "section[0].para[1]: the end of bookmark range \"n\" without its begin\n"
              "section[0].para[1]: the picture that fills a shape\n");
}

/// How many texts come back that stood in one another, or the error of writing or reading them.
std::string nested_texts(int depth, Control (*wrapped)(std::vector<Paragraph>)) try {
    Section section{.paragraphs = {{.runs = {{.content = std::string("글")}}}}};
    // Each turn moves the paragraphs into a new object and puts that into a single new paragraph.
    // A depth of 2 gives three paragraphs in one another.
    for (int i = 0; i < depth; ++i)
        section.paragraphs = {{.runs = {{.content = Box(wrapped(std::move(section.paragraphs)))}}}};
    int texts = 0;
    Document read = decode_hwpx(encoded(section).bytes).document;
    for_each_paragraph(read, [&](const Paragraph&) { ++texts; });
    return std::to_string(texts);
} catch (const HwpxError& error) {
    return error.what();
}

// Notes, memos and captions lead to their texts by different ways, and all must count the depth
// alike.
TEST(Losses, AreNoneDownToTheDeepestText) {
    using Texts = std::vector<Paragraph>;
    Control (*const wrappers[])(Texts) = {
        [](Texts texts) -> Control {
            return control::Footnote{ObjectId{1}, std::move(texts)};
        },
        [](Texts texts) -> Control { return control::Memo{.content = std::move(texts)}; },
        [](Texts texts) -> Control { return control::Rect{.caption = Caption{.paragraphs = std::move(texts)}}; },
    };
    for (const auto wrapped : wrappers) {
        // The outermost text is not nested, so 32 wrappings give 33 texts. The depth counts from
        // 0, which is why the message for the 33rd wrapping speaks of depth 32.
        EXPECT_EQ(nested_texts(32, wrapped), "33");
        EXPECT_EQ(nested_texts(33, wrapped), "Invalid HWPX structure: sublist nesting depth 32 exceeds limit of 32");
    }
}

}  // namespace
}  // namespace quirebox
