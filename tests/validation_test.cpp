// The rules of documents, by their messages.
#include "core/validation.h"

#include <gtest/gtest.h>

#include "core/error.h"

namespace quirebox {
namespace {

// Has no runs. That is refused directly in a section but accepted in table cells and text boxes,
// which is why it can fill them below.
const Paragraph empty_paragraph;

// Returns the message without its common prefix, or "none" when the document passes. The prefix is
// checked with EXPECT because the ASSERT macros need a function that returns void.
std::string broken_rule(const Document& document) {
    try {
        validate_document(document);
        return "none";
    } catch (const CoreError& error) {
        static constexpr std::string_view prefix = "Document validation failed: ";
        const std::string message = error.what();
        EXPECT_EQ(message.substr(0, prefix.size()), prefix);
        return message.substr(prefix.size());
    }
}

/// The content stands in the second run of the third paragraph.
Document holding(RunContent content) {
    const Paragraph text{.runs = {{.content = "a"}}};
    // Section 0, paragraph 2 and run 1 are three different numbers, so a message that mixed them
    // up would be noticed.
    const Paragraph last{.runs = {{.content = "a"}, {.content = std::move(content)}}};
    return {.sections = {{.paragraphs = {text, text, last}}}};
}

std::string broken_rule_of(Control control) { return broken_rule(holding(std::move(control))); }

// The row span comes first here, although the struct lists col_span first: cell(2, 1) is two rows
// high and one column wide.
TableCell cell(std::uint16_t row_span = 1, std::uint16_t col_span = 1) {
    return {.paragraphs = {empty_paragraph}, .col_span = col_span, .row_span = row_span};
}

TableRow row(bool is_header) { return {.cells = {cell()}, .is_header = is_header}; }

// Works on a copy and gives it a size other than zero, so that the zero dimension rule does not
// hide the result a case is after.
template <class Shape>
Shape sized(Shape shape) {
    shape.width = 100;
    shape.height = 100;
    return shape;
}

}  // namespace

TEST(Validation, NeedsSectionsParagraphsAndRuns) {
    const Section sound{.paragraphs = {{.runs = {{.content = "a"}}}}};
    EXPECT_EQ(broken_rule({}), "Empty document: at least 1 section required");
    // The sound section comes first to show that the index in the message counts from 0.
    EXPECT_EQ(broken_rule({.sections = {sound, {}}}), "Section 1 has no paragraphs");
    EXPECT_EQ(broken_rule({.sections = {{.paragraphs = {empty_paragraph}}}}),
              "Paragraph has no runs (section 0, paragraph 0)");
    EXPECT_EQ(broken_rule({.sections = {sound}}), "none");
}

TEST(Validation, ChecksTables) {
    // A row without cells passes only if cells from above cover its full width: two cells of row
    // span 2 do, while cell(2, 1) beside cell(1, 1) leaves the second column open. Rows of unequal
    // width pass, and so does a span that runs past the last row. For cell(0, 0) the column span
    // is the one reported.
    const std::pair<std::vector<TableRow>, std::string_view> cases[] = {
        {{row(true), row(true), row(false)}, "none"},
        {{{.cells = {cell(2, 1), cell(2, 1)}}, {}}, "none"},  // the cells above fill the second row
        {{{.cells = {cell(1, 2)}}, {.cells = {cell(2, 1)}}}, "none"},
        {{}, "Table has no rows (section 0, paragraph 2, run 1)"},
        {{{.cells = {cell(2, 1), cell(1, 1)}}, {}}, "Table row has no cells (section 0, paragraph 2, run 1, row 1)"},
        {{{}}, "Table row has no cells (section 0, paragraph 2, run 1, row 0)"},
        {{{.cells = {cell(), cell(0, 0)}}},
         "Invalid span: col_span = 0 (section 0, paragraph 2, run 1, row 0, cell 1)"},
        {{{.cells = {cell(0, 1)}}}, "Invalid span: row_span = 0 (section 0, paragraph 2, run 1, row 0, cell 0)"},
        {{{.cells = {TableCell{}}}}, "Table cell has no paragraphs (section 0, paragraph 2, run 1, row 0, cell 0)"},
        {{row(true), row(false), row(true)},
         "Table header row is not part of the leading header block (section 0, paragraph 2, run 1, row 2)"},
    };
    for (const auto& [rows, expected] : cases) EXPECT_EQ(broken_rule(holding(Table{.rows = rows})), expected);
}

TEST(Validation, ChecksControls) {
    using namespace control;
    // Gives points but no size, so polygon(3) passes the vertex count and then fails on its
    // dimension, while polygon(2) is stopped by the count.
    const auto polygon = [](std::size_t count) { return Polygon{.vertices = std::vector<ShapePoint>(count)}; };
    const auto chart = [](ChartData data) { return Chart{.data = std::move(data)}; };
    // The first series matches, so the message must name 'b', with its 3 x values and 2 y values.
    const chart_data::Xy uneven{{{"a", {1}, {1}}, {"b", {1, 2, 3}, {1, 2}}}};
    // Content is checked before size: an empty chart or script is reported even though its
    // dimension is zero too. Only zero is refused as a dimension, so a height of -5 passes. Groups
    // are checked through all their levels, and a chart that passes by itself is still refused as
    // a child of a group.
    const std::pair<Control, std::string_view> cases[] = {
        {TextBox{}, "TextBox has no paragraphs"},
        {TextBox{.paragraphs = {empty_paragraph}}, "none"},
        {Footnote{}, "Footnote has no paragraphs"},
        {Endnote{}, "Endnote has no paragraphs"},
        {Line{}, "none"},
        {Ellipse{}, "Shape Ellipse has zero dimension"},
        {Rect{.width = 5}, "Shape Rect has zero dimension"},
        {Rect{.width = 5, .height = -5}, "none"},
        {EmbeddedChart{.chart_xml = "a"}, "Chart has empty data"},
        {EmbeddedChart{.chart_xml = "a", .ole_bytes = {1}}, "Shape EmbeddedChart has zero dimension"},
        {polygon(2), "Polygon has invalid vertex count: 2"},
        {polygon(3), "Shape Polygon has zero dimension"},
        {Equation{}, "Equation has empty script"},
        {Equation{.script = "a"}, "Shape Equation has zero dimension"},
        {TextArt{}, "Shape TextArt has zero dimension"},
        {chart({}), "Chart has empty data"},
        {chart(chart_data::Category{.series = {{}}}), "Chart has empty category labels"},
        {chart(chart_data::Category{{"a"}, {{}}}), "Shape Chart has zero dimension"},
        {sized(chart(chart_data::Category{{"a"}, {{}}})), "none"},
        {chart(chart_data::Xy{}), "Chart has empty data"},
        {sized(chart(uneven)), "XY series 'b' has mismatched lengths: x=3, y=2"},
        {Group{}, "none"},
        {Group{.children = {Line{}, Group{.children = {Rect{}}}}}, "Shape Rect has zero dimension"},
        {Group{.children = {sized(chart(chart_data::Category{{"a"}, {{}}}))}}, "Group has a non-shape child"},
        {UnknownSummary{.token = "$title"}, "none"},
        {UnknownSummary{.token = "title"}, "Invalid SUMMERY token title"},
        {UnknownSummary{}, "Invalid SUMMERY token "},
    };
    for (const auto& [control, expected] : cases) {
        // The place is that of the run holding the control. For a shape deep inside a group it
        // stays the same, as the group's levels are not told.
        const std::string place = expected == "none" ? "" : " (section 0, paragraph 2, run 1)";
        EXPECT_EQ(broken_rule_of(control), std::string(expected) + place);
    }
}

}  // namespace quirebox
