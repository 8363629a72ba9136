// Walks over a document that holds paragraphs wherever they can stand.
#include "core/walk.h"

#include <gtest/gtest.h>

#include "core/table_list.h"

namespace quirebox {
namespace {

/// A paragraph that begins with its name, and what it holds.
Paragraph named(std::string name, std::vector<RunContent> contents = {}) {
    // The name takes run 0, so the first of the contents stands in run 1, the second in run 2, and
    // so on. The expected paths below count this way.
    Paragraph paragraph{.runs = {{.content = std::move(name)}}};
    for (RunContent& content : contents) paragraph.runs.push_back({.content = std::move(content)});
    return paragraph;
}

// Makes a single row with one cell for each paragraph, so the cell index equals the position in
// the argument.
Table table_of(std::vector<Paragraph> cells) {
    Table table{.rows = {{}}};
    for (Paragraph& cell : cells) table.rows[0].cells.push_back({.paragraphs = {std::move(cell)}});
    return table;
}

Caption caption_of(std::string name) { return {.paragraphs = {named(std::move(name))}}; }

// The body paragraph holds, from run 1 on, the table, picture, group, memo, footnote, equation and
// text box, so the text box is run 7. Adding or moving one changes the paths and table numbers
// that the tests expect.
Document make_document() {
    using namespace control;
    Table table = table_of({named("cell", {table_of({named("inner cell")})}), named("next cell")});
    table.caption = {.paragraphs = {named("table caption", {table_of({named("cell in caption")})})}};
    const Group group{.children = {TextBox{.paragraphs = {named("grouped")}}}};
    // A memo holds paragraphs in two ways: its own content, and the runs it is anchored to, here
    // with a table. The walks treat the two differently.
    const Memo memo{.content = {named("memo")}, .anchor_runs = {{.content = table_of({named("under the memo")})}}};

    Section section{
        .paragraphs = {
            named("first"),
            named("body", {table, Image{.caption = caption_of("picture caption")}, Control(group), Control(memo),
                           Control(Footnote{.paragraphs = {named("note")}}), Control(Equation{}),
                           Control(TextBox{.paragraphs = {named("box", {table_of({named("cell in box")})})},
                                           .caption = caption_of("box caption")})}),
        }};
    section.headers = {{.paragraphs = {named("header")}}};
    section.footers = {{.paragraphs = {named("footer")}}};
    section.master_pages = {{.paragraphs = {named("master page")}}};
    return {.sections = {section, {.paragraphs = {named("last", {table_of({named("last cell")})})}}}};
}

// Gives just the name, since it is the only text run that a paragraph of this document has.
std::string name_of(const Paragraph& paragraph) { return plain_text(paragraph); }

}  // namespace

TEST(ForEachParagraph, GoesThroughAllButPictureCaptions) {
    const Document document = make_document();
    std::vector<std::string> names;
    for_each_paragraph(document.sections[0], [&](const Paragraph& paragraph) { names.push_back(name_of(paragraph)); });
    // Cells come before the caption of their table, each paragraph comes before what it holds, and
    // headers, footers and master pages follow the body.
    EXPECT_EQ(names, (std::vector<std::string>{"first", "body", "cell", "inner cell", "next cell", "table caption",
                                               "cell in caption", "grouped", "memo", "under the memo", "note", "box",
                                               "cell in box", "box caption", "header", "footer", "master page"}));
}

TEST(ForEachParagraph, EntersWhatTheVisitorLeftInTheRuns) {
    Document document = make_document();
    std::vector<std::string> names;
    // The visitor may change the paragraph it is given, because the runs are entered after it
    // returns: the table added to "first" is walked, and nothing under "body" is, since its runs
    // were cleared.
    for_each_paragraph(document.sections[0], [&](Paragraph& paragraph) {
        names.push_back(name_of(paragraph));
        if (names.back() == "first") paragraph.runs.push_back({.content = table_of({named("added")})});
        if (names.back() == "body") paragraph.runs.clear();
    });
    EXPECT_EQ(names, (std::vector<std::string>{"first", "added", "body", "header", "footer", "master page"}));
}

TEST(ForEachRun, TellsWhereEachRunStands) {
    const Document document = make_document();
    // Indexed by the number of the container kind, so the order must match the order of that enum.
    static constexpr const char* containers[] = {"body", "cell", "caption", "note", "shape"};
    std::vector<std::string> places;
    for_each_run(document, [&](const Paragraph& paragraph, const quirebox::Run& run, const RunPlace& place) {
        // Compares addresses to keep one entry per paragraph, the one for its first run, which
        // carries the name.
        if (&run != &paragraph.runs.front()) return;
        const std::string table = place.table ? " of table " + std::to_string(*place.table) : "";
        places.push_back(name_of(paragraph) + ": " + containers[static_cast<std::size_t>(place.container)] + table +
                         " at " + path_text(place.path));
    });
    // The second piece starts with the bracket that closes a run index: body + "[1" + cells + "0]"
    // gives paragraphs[1].runs[1].content.Table.rows[0].cells[0].
    const std::string body = "paragraphs[1].runs", cells = "].content.Table.rows[0].cells[";
    const std::vector<std::string> expected{
        "first: body at paragraphs[0].runs[0]",
        "body: body at " + body + "[0]",
        "table caption: caption of table 0 at " + body + "[1].content.Table.caption.paragraphs[0].runs[0]",
        "cell in caption: cell of table 1 at " + body + "[1].content.Table.caption.paragraphs[0].runs[1" + cells +
            "0].paragraphs[0].runs[0]",
        "cell: cell of table 0 at " + body + "[1" + cells + "0].paragraphs[0].runs[0]",
        "inner cell: cell of table 2 at " + body + "[1" + cells + "0].paragraphs[0].runs[1" + cells +
            "0].paragraphs[0].runs[0]",
        "next cell: cell of table 0 at " + body + "[1" + cells + "1].paragraphs[0].runs[0]",
        "picture caption: caption at " + body + "[2].content.Image.caption.paragraphs[0].runs[0]",
        "under the memo: cell of table 3 at " + body + "[4].content.Control.Memo.anchor_runs[0" + cells +
            "0].paragraphs[0].runs[0]",
        "note: note at " + body + "[5].content.Control.Footnote.paragraphs[0].runs[0]",
        "box: shape at " + body + "[7].content.Control.TextBox.paragraphs[0].runs[0]",
        "cell in box: cell of table 4 at " + body + "[7].content.Control.TextBox.paragraphs[0].runs[1" + cells +
            "0].paragraphs[0].runs[0]",
        "box caption: caption at " + body + "[7].content.Control.TextBox.caption.paragraphs[0].runs[0]",
        "last: body at paragraphs[0].runs[0]",
        "last cell: cell of table 5 at paragraphs[0].runs[1" + cells + "0].paragraphs[0].runs[0]",
    };
    // This walk differs from for_each_paragraph: a table's caption comes before its cells, picture
    // captions are included, and the group, the memo's content, headers, footers and master pages
    // are left out. Table numbers follow the same order, so the table in the caption is 1 and the
    // inner one 2. They run on into the second section, while paths start anew in each section.
    EXPECT_EQ(places, expected);
}

TEST(CollectTables, NumbersThemThroughTheDocument) {
    const Document document = make_document();
    const std::vector<TableEntry> tables = collect_tables(document);
    // Stops the test here if the count is wrong, as the lines below index up to 5.
    ASSERT_EQ(tables.size(), 6U);
    for (std::size_t i = 0; i < tables.size(); ++i) EXPECT_EQ(tables[i].ordinal, i);
    // Table 2 lies inside a cell of table 0, yet its entry tells the paragraph of the section body
    // that holds them both.
    EXPECT_EQ(tables[2].body_paragraph, 1U);
    EXPECT_EQ(tables[5].section, 1U);
    EXPECT_EQ(name_of(tables[5].table->rows[0].cells[0].paragraphs[0]), "last cell");

    std::vector<std::string> paths;
    for_each_table(document, [&](const TableEntry&, const TreePath& path) { paths.push_back(path_text(path)); });
    ASSERT_EQ(paths.size(), 6U);
    EXPECT_EQ(paths[2], "paragraphs[1].runs[1].content.Table.rows[0].cells[0].paragraphs[0].runs[1].content.Table");
    // Walking one section starts the ordinals at 0 again. The section number is the one passed in,
    // and the path is the same as in the whole walk because it does not name the section.
    for_each_table(document.sections[1], 1, [&](const TableEntry& alone, const TreePath& path) {
        EXPECT_EQ(alone.ordinal, 0U);
        EXPECT_EQ(alone.section, 1U);
        EXPECT_EQ(path_text(path), paths[5]);
    });
}

TEST(CellTextEdits, TakeTheLookOfTheFirstText) {
    Document document = make_document();
    // A reference into the document itself, so it shows the edits made below without another
    // lookup.
    TableCell& cell = (*std::get<Box<Table>>(document.sections[1].paragraphs[0].runs[1].content)).rows[0].cells[0];
    const Paragraph without_text{.runs = {{.content = Image{}, .char_shape_id = {7}}}, .para_shape_id = {8}};
    cell.paragraphs = {without_text,
                       Paragraph{.runs = {{.content = "old", .char_shape_id = {3}}}, .para_shape_id = {4}}};
    // Each edit names a table by its ordinal in the whole document, then a cell and its new text.
    // One call changes both the nested table 2 and table 5 of the other section.
    apply_cell_text_edits(document, {{2, {{0, 0, "nested"}}}, {5, {{0, 0, "new"}}}});
    // All paragraphs of the cell give way to a single one. Its shapes 3 and 4 come from the
    // paragraph with "old", although the one with the picture stands before it.
    EXPECT_EQ(cell.paragraphs,
              std::vector{(Paragraph{.runs = {{.content = "new", .char_shape_id = {3}}}, .para_shape_id = {4}})});
    EXPECT_EQ(name_of(collect_tables(document)[2].table->rows[0].cells[0].paragraphs[0]), "nested");

    // With no text in the cell, the look is taken from the picture's run and its paragraph
    // instead, shapes 7 and 8.
    cell.paragraphs = {without_text};
    apply_cell_text_edits(document, {{5, {{0, 0, "new"}}}});
    EXPECT_EQ(cell.paragraphs,
              std::vector{(Paragraph{.runs = {{.content = "new", .char_shape_id = {7}}}, .para_shape_id = {8}})});
}

}  // namespace quirebox
