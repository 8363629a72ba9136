// Grid addresses in exported trees: written, and compared when they come back.
#include "core/cell_address.h"

#include <gtest/gtest.h>

#include "json/exchange.h"

namespace quirebox {
namespace {

TableCell cell(std::string text, std::uint16_t row_span = 1, std::uint16_t col_span = 1) {
    return {.paragraphs = {{.runs = {{.content = std::move(text)}}}}, .col_span = col_span, .row_span = row_span};
}

Section section_with(std::vector<TableRow> rows) {
    return {.paragraphs = {{.runs = {{.content = Table{.rows = std::move(rows)}}}}}};
}

/// "A" stands beside "B" and above "C".
const Section sound = section_with({{.cells = {cell("A", 2), cell("B")}}, {.cells = {cell("C")}}});
// Without the row span of "A" nothing covers the second place of the second row, so no grid can be
// derived.
const Section with_hole = section_with({{.cells = {cell("A"), cell("B")}}, {.cells = {cell("C")}}});

// The wrapping key is where the paths in the messages begin: "section.paragraphs[0]" and so on.
Json tree_of(const Section& section) { return Json::Object{{"section", to_json(section)}}; }

// Changes the first occurrence only. When there is none, the expectation names the missing text
// and the replace then throws, so a case cannot pass on an unchanged tree.
std::string replaced(std::string text, std::string_view what, std::string_view by) {
    const std::size_t place = text.find(what);
    EXPECT_NE(place, text.npos) << what;
    return text.replace(place, what.size(), by);
}

// Goes through text, so that a test can give trees which to_json would never write.
std::string check(std::string_view tree, const Section& section) {
    try {
        check_grid_addr(parse_json(tree), section, 0);
        return "fine";
    } catch (const ExchangeShapeError& error) {
        return error.what();
    }
}

}  // namespace

TEST(CellAddresses, StandLastInTheCellsOfSoundTables) {
    const Document document{.sections = {with_hole, sound}};
    Json tree = Json::Object{{"document", to_json(document)}};
    // The addresses are written into `tree` itself. A table without a sound grid is left as it was
    // and told in the result, and the tables after it are still done.
    const std::vector<SkippedTable> skipped = inject_grid_addr(tree, document);
    ASSERT_EQ(skipped.size(), 1U);
    EXPECT_EQ(skipped[0].message, "no cell covers logical position (1, 1)");
    EXPECT_EQ(skipped[0].section, 0U);

    const std::string text = json_text(tree);
    const std::size_t first = text.find(R"("addr")");
    EXPECT_GT(first, text.find(R"("Text":"C")"));  // the cells of the first table have none
    // The closing braces in the patterns show that the address is the last member. "C" is the
    // first cell of its row but stands at (1, 1), because "A" covers (1, 0).
    for (const char* address : {R"("background":null,"addr":{"row":0,"col":0}})", R"("addr":{"row":0,"col":1}})",
                                R"("addr":{"row":1,"col":1}})"})
        EXPECT_NE(text.find(address), text.npos) << address;
    EXPECT_NO_THROW(check_grid_addr(tree, document));
    // Reading passes over the addresses, so the document comes back equal to the one without them.
    EXPECT_EQ(from_json<Document>(*tree.find("document")), document);
}

TEST(CellAddresses, MustBeThoseOfTheGrid) {
    Json tree = tree_of(sound);
    inject_grid_addr(tree, sound, 0);
    const std::string text = json_text(tree);
    const std::string table = "section.paragraphs[0].runs[0].content.Table";
    // This is "C", the one cell whose address is {"row":1,"col":1}, so the replacement below
    // cannot hit another.
    const std::string cell = table + ".rows[1].cells[0]", malformed = " is not a {row, col} integer object";
    // The order of the keys does not matter, but there must be these two and no more, both whole
    // numbers written without a fraction. 4294967296 is one more than 32 bits hold and is refused
    // as malformed, not cut down to 0.
    const std::pair<std::string_view, std::string> cases[] = {
        {R"({"col":1,"row":1})", "fine"},
        {R"({"row":1,"col":0})", "cell addr at " + cell + " is (1, 0) but the derived grid anchor is (1, 1)"},
        {R"({"row":1.0,"col":1})", "cell addr at " + cell + malformed},
        {R"({"row":1,"col":-1})", "cell addr at " + cell + malformed},
        {R"({"row":1,"col":4294967296})", "cell addr at " + cell + malformed},
        {R"({"row":1})", "cell addr at " + cell + malformed},
        {R"({"row":1,"col":1,"x":0})", "cell addr at " + cell + malformed},
        {"null", "cell addr at " + cell + malformed},
    };
    for (const auto& [address, expected] : cases)
        EXPECT_EQ(check(replaced(text, R"({"row":1,"col":1})", address), sound), expected) << address;

    // Addresses are optional, so a table without a grid passes as long as it has none. With one
    // there is nothing to compare it to, and the message names the table and not the cell.
    const std::string unaddressed = json_text(tree_of(with_hole));
    EXPECT_EQ(check(unaddressed, with_hole), "fine");
    EXPECT_EQ(check(replaced(unaddressed, R"("background":null)", R"("addr":{"row":0,"col":0})"), with_hole),
              "cell addr supplied at " + table +
                  " but the table grid cannot be derived: no cell covers logical position (1, 1)");
    // A tree that parts from the section is refused with the path to the place, before any address
    // is looked at.
    EXPECT_EQ(check(R"({"section":{"paragraphs":[[[],0]]}})", sound),
              "exported JSON does not match the document shape at section.paragraphs[0].runs");
}

}  // namespace quirebox
