/*
 * Checks how tables are written as XML and read back, and which ones are refused on either side.
 * Most tests turn a table or a piece of XML into text, which is either the result or the message
 * of the error, and look for a fragment in it. Covered are complete round trips, header rows,
 * nesting, and the addresses and heights that the writer works out from spans and rows.
 */
#include "object_check.h"
#include "settled_values.h"

namespace quirebox {
namespace {

TEST(Tables, ComeBackWithEverythingSet) {
    for (unsigned first = 0; first < 12; ++first) expect_reread(settled<Table>(first));
}

std::string table_xml(std::string_view attributes, std::string_view rows) {
    return "<hp:tbl " + std::string(attributes) + ">" + std::string(rows) + "</hp:tbl>";
}

// Numbers just past 100000000 are refused with the name of their field. The spacing 4294967295 is
// taken as a signed 32-bit number and so reported as -1. The last two cases show that the names of
// the anchors match in either case, and that treatAsChar alone turns the default flow position
// off.
TEST(Tables, AreReadStrictly) {
    const std::string row = "<hp:tr><hp:tc/></hp:tr>";
    const struct {
        std::string attributes, rows, found;
    } cases[] = {
        {R"(rowCnt="3")", row + row, "Table declared rowCnt=3 but contains 2 <tr> elements"},
        {R"(pageBreak="table")", "", "unsupported table pageBreak value: table"},
        {R"(cellSpacing="4294967295")", "", "table cellSpacing out of range: -1"},
        {R"(cellSpacing="100000001")", "", "invalid table cellSpacing: 100000001"},
        {"", R"(<hp:sz width="100000001"/>)", "invalid table width: 100000001"},
        {"", R"(<hp:sz height="100000001"/>)", "invalid table sz height: 100000001"},
        {"", R"(<hp:outMargin bottom="-100000001"/>)", "invalid table margin bottom: -100000001"},
        {R"(rowCnt="1")", R"(<hp:tr><hp:tc><hp:cellSz height="100000001"/></hp:tc></hp:tr>)",
         "invalid table cell height: 100000001"},
        {R"(rowCnt="1")", R"(<hp:tr><hp:tc><hp:subList vertAlign="center"/></hp:tc></hp:tr>)",
         "unsupported table cell vertAlign value: center"},
        // A margin that the cell does not use may be anything.
        {R"(rowCnt="1")", R"(<hp:tr><hp:tc hasMargin="0"><hp:cellMargin left="100000001"/></hp:tc></hp:tr>)",
         R"({"Table":{"rows":[{"cells":[{"paragraphs":[{"runs":[],)"},
        {"", R"(<hp:pos flowWithText="1" vertRelTo="para" horzRelTo="Column"/>)", R"("default_flow_pos":true)"},
        {"", R"(<hp:pos treatAsChar="1" flowWithText="1" vertRelTo="PARA" horzRelTo="COLUMN"/>)",
         R"("default_flow_pos":false)"},
    };
    for (const auto& [attributes, rows, found] : cases)
        EXPECT_PRED2(holds, json_of_run(table_xml(attributes, rows)), found);
}

// A row is a header only if all its cells are marked and the rows above are headers too. With the
// marks 1, 0, 1 the third row is therefore none, though its cell keeps its mark. An empty row
// counts between two header rows, but not before an unmarked one.
TEST(Tables, HaveHeaderRowsOnlyAtTheTopAndKeepEveryMark) {
    const struct {
        std::vector<std::string> marks;  // of the cells of each row
        std::string header_rows;
    } cases[] = {
        {{"11", "11", "00"}, "110"},
        {{"10", "00"}, "00"},
        {{"1", "0", "1"}, "100"},
        {{"10", "11"}, "00"},
        // Cells from above fill the rows that have none.
        {{"1", "", "1", "", "0"}, "11100"},
    };
    for (const auto& [marks, header_rows] : cases) {
        std::string rows, found;
        for (const std::string& row : marks) {
            rows += "<hp:tr>";
            for (const char mark : row) rows += std::string("<hp:tc header='") + mark + "'/>";
            rows += "</hp:tr>";
        }
        Surroundings surroundings;
        const RunContents read =
            decoded_run(table_xml("rowCnt='" + std::to_string(marks.size()) + "'", rows), surroundings);
        // The table is written and read a second time, so the marks must survive the writer and
        // not just the first reading.
        const RunContents again = reread(*std::get<Box<Table>>(read[0]));
        std::vector<std::string> kept;
        for (const TableRow& row : std::get<Box<Table>>(again[0])->rows) {
            found += row.is_header ? '1' : '0';
            kept.emplace_back();
            for (const TableCell& cell : row.cells) kept.back() += cell.is_header ? '1' : '0';
        }
        EXPECT_EQ(found, header_rows);
        EXPECT_EQ(kept, marks);
    }
}

/// Tables within one another, `count` deep.
Table nested_tables(int count) {
    Table table;
    // The innermost cell holds text, and each further turn wraps the table so far in a new one.
    // The moved-from table is assigned anew before it is used again.
    for (int i = 0; i < count; ++i) {
        TableCell cell;
        cell.paragraphs.emplace_back().runs.push_back(
            {.content = i == 0 ? RunContent("text") : Box<Table>(std::move(table))});
        table = {.rows = {{.cells = {std::move(cell)}}}};
    }
    return table;
}

TEST(Tables, AreRefusedWhenNestedTooDeep) {
    const std::string message = "Invalid HWPX structure: table nesting depth 32 exceeds limit of 32";
    // Depth is counted from 0, so the 32nd table stands at depth 31 and passes, while the 33rd
    // stands at 32 and is refused.
    EXPECT_EQ(reread(nested_tables(32)).size(), 1u);
    EXPECT_EQ(element_of(nested_tables(33)), message);

    const std::string xml = element_of(nested_tables(32));
    Surroundings surroundings;
    const XmlDocument part(xml);
    const auto table = read_element<HxTable>(part.root());
    try {
        // Starting at depth 1 instead of 0 pushes the innermost of 32 tables to depth 32, so the
        // reader's own limit is reached with XML that the writer accepts.
        decoded(table, surroundings, 1);
        FAIL();
    } catch (const HwpxError& error) {
        EXPECT_EQ(error.what(), message);
    }
}

TEST(Tables, SayWhereTheirCellsStand) {
    const auto cell = [](std::uint16_t rows, std::uint16_t columns, std::optional<HwpUnit> height = {}) {
        return TableCell{.col_span = columns, .row_span = rows, .width = 1000, .height = height};
    };
    // The first cell covers column 0 of two rows, so the cells of the second row stand in columns
    // 1 and 2. The height asked for below is 900 + 700 + 1282 = 2882, where 1282 is the line's
    // height given to the silent third row.
    const Table table{.rows = {
                          {.cells = {cell(2, 1), cell(1, 2)}, .height = 900},
                          {.cells = {cell(1, 1, 500), cell(1, 1)}, .height = 700},
                          {.cells = {cell(1, 3)}},
                      }};
    const std::string xml = element_of(table);
    for (
        const char* part : {
            R"(rowCnt="3" colCnt="3")",
            R"(<hp:cellAddr colAddr="1" rowAddr="1"/><hp:cellSpan rowSpan="1" colSpan="1"/><hp:cellSz width="1000" height="500"/>)",
            // One cell's own height ends what its row says for all.
            R"(<hp:cellAddr colAddr="2" rowAddr="1"/><hp:cellSpan rowSpan="1" colSpan="1"/><hp:cellSz width="1000" height="0"/>)",
            R"(<hp:cellSz width="1000" height="900"/>)",
            // The third row says nothing and takes the room of a line.
            R"(<hp:sz width="2000" widthRelTo="ABSOLUTE" height="2882" heightRelTo="ABSOLUTE" protect="0"/>)",
        })
        EXPECT_PRED2(holds, xml, part);
}

TEST(Tables, AreAsHighAsTheirCellsNeed) {
    const auto cell = [](std::uint16_t rows, std::optional<HwpUnit> height) {
        return TableCell{.row_span = rows, .height = height};
    };
    // In the first table the cells need 1000 + 2000 = 3000, which the tall cell fits, and the
    // rows' own 3000 + 2000 are not summed. In the second the tall cell needs 5000 where its rows
    // need 3000, and the last row adds its higher cell, 20. In the third a height of 0 still takes
    // a line. In the fourth the sum stops at the maximum instead of overflowing.
    const std::pair<Table, int> cases[] = {
        {{.rows = {{{cell(2, 3000), cell(1, 1000)}, 3000}, {{cell(1, 2000)}, 2000}}}, 3000},
        {{.rows = {{{cell(2, 5000), cell(1, 1000)}}, {{cell(1, 2000)}}, {{cell(1, 10), cell(1, 20)}}}}, 5020},
        {{.rows = {{{cell(1, 0)}, 0}}, .layout_cache = TableLayoutCache{0}}, 1282},
        {{.rows = {{{cell(1, HwpUnit::max)}}, {{cell(1, 1)}}}}, HwpUnit::max},
    };
    for (const auto& [table, height] : cases)
        EXPECT_PRED2(holds, element_of(table), "height=\"" + std::to_string(height) + "\" heightRelTo");
}

TEST(Tables, AreRefusedWhenTheyCannotBeWritten) {
    // One cell covering 1024 times 1024 positions reaches the cap of 1048576 exactly. A second row
    // with a single cell then makes 1048577.
    const TableRow wide{.cells = {TableCell{.col_span = 1024, .row_span = 1024}}};
    EXPECT_PRED2(holds, element_of(Table{.rows = {wide}}), "<hp:object");
    EXPECT_PRED2(holds, element_of(Table{.rows = {wide, {.cells = {{}}}}}),
                 "table covered area 1048577 exceeds the 1048576-position placement cap");
    // The spacing is signed in the model but written as an unsigned number, so a negative one has
    // no form in the package.
    EXPECT_PRED2(holds, element_of(Table{.cell_spacing = -1}), "table cell_spacing out of HWPX u32 range: -1");
}

}  // namespace
}  // namespace quirebox
