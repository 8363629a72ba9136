/*
 * Goes through a document from sections to paragraphs and runs and throws a CoreError at the first
 * rule that does not hold. The rules are calls of require, which adds the indexes of the current
 * Place to the error. Tables extend this place by row and cell, while the children of a group are
 * checked at the place of the group. Paragraphs in cells, text boxes and notes must be present,
 * but their runs are not entered.
 */
#include "core/validation.h"

#include <algorithm>
#include <array>

#include "core/error.h"
#include "core/table_grid.h"

namespace quirebox {
namespace {

// Two overloads, so that require can take names and numbers side by side.
std::string text(std::string_view value) { return std::string(value); }
std::string text(std::size_t value) { return std::to_string(value); }

/// Section, paragraph and run; within tables also row and cell.
struct Place {
    // Room for the deepest place, a cell; within() relies on the depth being less than five when
    // it adds an index.
    std::array<std::size_t, 5> indexes{};
    std::size_t depth = 0;

    // Not explicit, so that callers can write a place as {s, p, r}.
    Place(std::initializer_list<std::size_t> list) : depth(list.size()) { std::ranges::copy(list, indexes.begin()); }
};

// The place is taken by value, so the caller's own stays as it was for the next row or cell.
Place within(Place place, std::size_t index) {
    place.indexes[place.depth++] = index;
    return place;
}

template <class... Values>
void require(bool holds, CoreError::Kind kind, const Place& place, const Values&... values) {
    if (holds) return;
    std::vector<std::string> all{text(values)...};
    // The values come first and the indexes after them: a column span of 0 gives "col_span", "0",
    // then section, paragraph, run, row and cell. The texts for a message depend on this order.
    for (std::size_t i = 0; i < place.depth; ++i) all.push_back(text(place.indexes[i]));
    throw CoreError(kind, std::move(all));
}

// ---- Tables

/// Whether cells from above fill the rows that have none of their own.
bool rows_may_be_empty(const Table& table) {
    // With no empty row there is nothing to excuse, and the grid need not be built.
    if (std::ranges::none_of(table.rows, [](const TableRow& row) { return row.cells.empty(); })) return true;
    try {
        // A table whose rows are all empty builds without an error but has 0 columns, so it has to
        // be told apart here.
        return build_table_grid(table).cols > 0;
    } catch (const TableGridError&) {
        // A grid that cannot be built excuses nothing: the empty row is then reported as
        // EmptyTableRow instead of the grid's own error.
        return false;
    }
}

void check(const TableCell& cell, const Place& place) {
    require(cell.col_span != 0, CoreError::InvalidSpan, place, "col_span", 0);
    require(cell.row_span != 0, CoreError::InvalidSpan, place, "row_span", 0);
    require(!cell.paragraphs.empty(), CoreError::EmptyTableCell, place);
}

void check(const Table& table, const Place& place) {
    require(!table.rows.empty(), CoreError::EmptyTable, place);
    const bool may_be_empty = rows_may_be_empty(table);
    bool in_header = true;
    for (std::size_t r = 0; r < table.rows.size(); ++r) {
        const TableRow& row = table.rows[r];
        const Place row_place = within(place, r);
        require(may_be_empty || !row.cells.empty(), CoreError::EmptyTableRow, row_place);
        require(in_header || !row.is_header, CoreError::HeaderRowOutsideBlock, row_place);
        // The first row without the mark ends the block: marks of true, true, false, true throw at
        // row 3.
        in_header = row.is_header;
        for (std::size_t c = 0; c < row.cells.size(); ++c) check(row.cells[c], within(row_place, c));
    }
}

// ---- Controls

template <class Kind>
inline constexpr bool may_stand_in_group =
    is_one_of<Kind, control::TextBox, control::Line, control::Ellipse, control::EmbeddedChart, control::Rect,
              control::Polygon, control::Equation, control::Arc, control::Curve, control::ConnectLine, control::Group,
              control::TextArt>;

// Kinds outside this list, such as Line and TextBox, pass with a width or height of 0.
template <class Kind>
inline constexpr bool needs_size = is_one_of<Kind, control::Ellipse, control::EmbeddedChart, control::Rect,
                                             control::Polygon, control::Equation, control::Chart, control::TextArt>;

/// What each kind must hold besides its size.
struct ContentRules {
    // A reference to the caller's place, so the rules must not outlive the call that made them.
    const Place& place;

    void operator()(const control::TextBox& box) const {
        require(!box.paragraphs.empty(), CoreError::EmptyTextBox, place);
    }
    void operator()(const control::Footnote& note) const {
        require(!note.paragraphs.empty(), CoreError::EmptyFootnote, place);
    }
    void operator()(const control::Endnote& note) const {
        require(!note.paragraphs.empty(), CoreError::EmptyEndnote, place);
    }
    void operator()(const control::EmbeddedChart& chart) const {
        // Both forms of the chart's data have to be there; one alone is refused.
        require(!chart.chart_xml.empty() && !chart.ole_bytes.empty(), CoreError::EmptyChartData, place);
    }
    void operator()(const control::Polygon& polygon) const {
        require(polygon.vertices.size() >= 3, CoreError::InvalidPolygon, place, polygon.vertices.size());
    }
    void operator()(const control::Equation& equation) const {
        require(!equation.script.empty(), CoreError::EmptyEquation, place);
    }
    // The same rules visit the chart's data and so reach the overloads for Category and Xy below.
    void operator()(const control::Chart& chart) const { std::visit(*this, chart.data); }
    void operator()(const chart_data::Category& data) const {
        require(!data.series.empty(), CoreError::EmptyChartData, place);
        require(!data.categories.empty(), CoreError::EmptyCategoryLabels, place);
    }
    void operator()(const chart_data::Xy& data) const {
        require(!data.series.empty(), CoreError::EmptyChartData, place);
        // Points are pairs, so a series with 3 x values and 2 y values throws, naming the series
        // and both counts.
        for (const XySeries& series : data.series)
            require(series.x_values.size() == series.y_values.size(), CoreError::XySeriesLengthMismatch, place,
                    series.name, series.x_values.size(), series.y_values.size());
    }
    void operator()(const control::UnknownSummary& field) const {
        require(field.token.starts_with('$'), CoreError::InvalidSummaryToken, place, field.token);
    }
    // Takes each kind without a rule above. A newly added kind lands here and compiles unchecked
    // until it gets its own overload.
    void operator()(const auto&) const {}
};

void check(const Control& control, const Place& place) {
    // Content comes before size: a polygon with 2 vertices and no width is reported as
    // InvalidPolygon.
    std::visit(ContentRules{place}, control);
    std::visit(
        [&]<class Kind>(const Kind& shape) {
            // Decided at compile time, so kinds outside the list need not have a width or height
            // at all.
            if constexpr (needs_size<Kind>)
                require(shape.width.value != 0 && shape.height.value != 0, CoreError::ZeroDimension, place,
                        Kind::heading.name);
        },
        control);
    const auto* group = std::get_if<control::Group>(&control);
    if (!group) return;
    for (const Control& child : group->children) {
        const bool allowed = std::visit([]<class Kind>(const Kind&) { return may_stand_in_group<Kind>; }, child);
        require(allowed, CoreError::NonShapeGroupChild, place);
        // Groups may hold groups, so this recurses and applies the rules for content, size and
        // children again at each level.
        check(child, place);
    }
}

}  // namespace

void validate_document(const Document& document) {
    // An empty document has no index to report, so the place is empty.
    require(!document.sections.empty(), CoreError::EmptyDocument, {});
    for (std::size_t s = 0; s < document.sections.size(); ++s) {
        const auto& paragraphs = document.sections[s].paragraphs;
        require(!paragraphs.empty(), CoreError::EmptySection, {s});
        for (std::size_t p = 0; p < paragraphs.size(); ++p) {
            const auto& runs = paragraphs[p].runs;
            require(!runs.empty(), CoreError::EmptyParagraph, {s, p});
            for (std::size_t r = 0; r < runs.size(); ++r) {
                if (const auto* table = std::get_if<Box<Table>>(&runs[r].content)) check(**table, {s, p, r});
                if (const auto* control = std::get_if<Box<Control>>(&runs[r].content)) check(**control, {s, p, r});
            }
        }
    }
}

}  // namespace quirebox
