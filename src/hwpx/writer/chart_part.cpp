/*
 * Turns a chart of the document model into the XML of a chart part, written straight to an
 * XmlWriter as the calls run, so their order is the order of the elements. generate_chart_xml
 * writes the frame and hands the plot area to write_plot, or to write_volume_plots for stock
 * charts with volumes. Both send their series through write_chart_series, which picks the
 * write_data for the kind of data held. The values are stored as cached cells of an imagined
 * Sheet1, one column after another. Plots name their axes by id, and the same constant tables
 * later supply the axes themselves, which keeps both sides in step.
 */
#include "hwpx/writer/chart_part.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <initializer_list>
#include <span>
#include <utility>

#include "hwpx/error.h"
#include "hwpx/mapping/chart.h"
#include "hwpx/mapping/words/object.h"
#include "hwpx/namespaces.h"
#include "hwpx/writer/part.h"

namespace quirebox {
namespace {

using Attributes = std::initializer_list<std::pair<std::string_view, std::string_view>>;

// Runs write_content between opening and closing, so whatever it writes nests inside. Attributes
// have to come first, since a start tag takes none once content has begun.
void element(XmlWriter& out, std::string_view name, Attributes attributes, auto write_content) {
    out.open(name);
    for (const auto& [key, value] : attributes) out.attribute(key, value);
    write_content();
    out.close();
}
void element(XmlWriter& out, std::string_view name, Attributes attributes = {}) {
    element(out, name, attributes, [] {});
}
void text_element(XmlWriter& out, std::string_view name, std::string_view text) {
    element(out, name, {}, [&] { out.text(text); });
}

/// Most elements of a chart say one value.
void option(XmlWriter& out, std::string_view name, const auto& value) {
    out.open(name);
    out.attribute("val", value);
    out.close();
}

// ---- Title

void write_font(XmlWriter& out, std::string_view name) {
    element(out, name, {{"sz", "1400"}, {"b", "0"}, {"i", "0"}, {"u", "none"}}, [&] {
        element(out, "a:solidFill", {}, [&] {
            element(out, "a:sysClr", {{"val", "windowText"}, {"lastClr", "000000"}});
        });
        // Latin, East Asian, complex and symbol characters each look up their own typeface, so all
        // four are named to give a mixed title one look.
        for (const char* script : {"a:latin", "a:ea", "a:cs", "a:sym"})
            element(out, script, {{"typeface", "함초롬돋움"}});
    });
}

void write_title(XmlWriter& out, std::string_view title) {
    // The list views an array that lives as long as `box` does, because it is initialized from the
    // braces directly.
    const Attributes box = {{"rot", "0"},  {"vert", "horz"}, {"wrap", "none"},  {"lIns", "0"},     {"tIns", "0"},
                            {"rIns", "0"}, {"bIns", "0"},    {"anchor", "ctr"}, {"anchorCtr", "1"}};
    out.open("c:title");
    element(out, "c:tx", {}, [&] {
        element(out, "c:rich", {}, [&] {
            element(out, "a:bodyPr", box);
            element(out, "a:p", {}, [&] {
                // The font stands twice, as the paragraph's default and on the run, and write_font
                // keeps the two equal.
                element(out, "a:pPr", {{"algn", "l"}}, [&] { write_font(out, "a:defRPr"); });
                element(out, "a:r", {}, [&] {
                    write_font(out, "a:rPr");
                    text_element(out, "a:t", title);
                });
                element(out, "a:endParaRPr");
            });
        });
    });
    element(out, "c:layout");
    // With 0 the title takes room of its own instead of lying over the plot.
    option(out, "c:overlay", 0);
    out.close();
}

// ---- Series

/// The name of a column in the sheet that the data comes from: A to Z, AA and so on.
std::string column_name(std::size_t column) {
    // Counts from 0 in base 26 without a zero digit, hence the `- 1` in both steps. Column 25
    // starts with rest 26 and gives Z; column 26 starts with 27, gives A, goes on with rest 1 and
    // puts another A before it: AA.
    std::string name;
    for (std::size_t rest = column + 1; rest > 0; rest = (rest - 1) / 26)
        name.insert(name.begin(), static_cast<char>('A' + (rest - 1) % 26));
    return name;
}

std::string point_text(const std::string& label) { return label; }
std::string point_text(double value) {
    char digits[400];  // the smallest numbers have more than 300 zeros
    // Fixed notation gives the shortest digits that read back as the same number, without an
    // exponent and whatever the locale. The value must be finite, which is_gap sees to. No
    // terminator is written, so the string ends at the returned pointer.
    return {digits, std::to_chars(digits, std::end(digits), value, std::chars_format::fixed).ptr};
}

// An empty label is still a point and is written as such.
bool is_gap(const std::string&) { return false; }
bool is_gap(double value) { return !std::isfinite(value); }

/// The values and the column of the sheet that holds them, below its head.
template <class Value>
void write_column(XmlWriter& out, std::string_view name, std::size_t column, const std::vector<Value>& values) {
    constexpr bool is_number = std::is_same_v<Value, double>;
    const std::string letters = column_name(column);
    out.open(name);
    out.open(is_number ? "c:numRef" : "c:strRef");
    // Row 1 is the head, so the values start in row 2. Three values in column 1 give
    // Sheet1!$B$2:$B$4.
    text_element(out, "c:f", "Sheet1!$" + letters + "$2:$" + letters + "$" + std::to_string(values.size() + 1));
    out.open(is_number ? "c:numCache" : "c:strCache");
    if (is_number) text_element(out, "c:formatCode", "General");
    // Gaps count here, too, and later points keep their index: 1, NaN, 3 gives a count of 3 and
    // points 0 and 2.
    option(out, "c:ptCount", values.size());
    for (std::size_t i = 0; i < values.size(); ++i) {
        if (is_gap(values[i])) continue;
        element(out, "c:pt", {{"idx", std::to_string(i)}}, [&] { text_element(out, "c:v", point_text(values[i])); });
    }
    // Closes the cache, the reference and the element called `name`.
    for (int i = 0; i < 3; ++i) out.close();
}

void write_data(XmlWriter& out, const control::Chart& chart, const chart_data::Category& data, std::size_t index) {
    // The `else` belongs to the test for round charts: they never get c:invertIfNegative, and an
    // explosion set on any other chart is ignored.
    if (!kind_of(chart.chart_type).is_round) option(out, "c:invertIfNegative", 0);
    else if (chart.explosion) option(out, "c:explosion", *chart.explosion);
    const bool is_line = chart.chart_type == ChartType::Line || chart.chart_type == ChartType::Line3D;
    // Unset markers leave the element out, so the reading program decides; false says "none"
    // outright.
    if (is_line && chart.show_markers) {
        element(out, "c:marker", {}, [&] {
            option(out, "c:symbol", *chart.show_markers ? "circle" : "none");
            if (*chart.show_markers) option(out, "c:size", 5);
        });
    }
    // Column A is kept for the categories even if there are none, so series 0 has its values in
    // column B.
    if (!data.categories.empty()) write_column(out, "c:cat", 0, data.categories);
    write_column(out, "c:val", index + 1, data.series[index].values);
}

void write_data(XmlWriter& out, const control::Chart& chart, const chart_data::Xy& data, std::size_t index) {
    option(out, "c:invertIfNegative", 0);
    if (chart.chart_type == ChartType::Bubble && chart.bubble_3d) option(out, "c:bubble3D", *chart.bubble_3d);
    // Each series has its own x values and so takes two columns: series 0 has A and B, series 1
    // has C and D.
    write_column(out, "c:xVal", 2 * index, data.series[index].x_values);
    write_column(out, "c:yVal", 2 * index + 1, data.series[index].y_values);
}

/// The series from `begin` to before `end`.
void write_chart_series(XmlWriter& out, const control::Chart& chart, std::size_t begin, std::size_t end) {
    const auto write = [&](const auto& data) {
        // SIZE_MAX as `end` means up to the last series. A `begin` past the last one writes
        // nothing.
        for (std::size_t i = begin; i < std::min(end, data.series.size()); ++i) {
            element(out, "c:ser", {}, [&] {
                // Counts through the whole chart, not through one plot: beside a volume series
                // with 0, the prices start at 1. Starting anew would give two series the same
                // index and order.
                option(out, "c:idx", i);
                option(out, "c:order", i);
                element(out, "c:tx", {}, [&] { text_element(out, "c:v", data.series[i].name); });
                write_data(out, chart, data, i);
            });
            // Tested after each series rather than at the end, so that growth stops early: 10,000
            // categories in 100 series would make a million points.
            check_part_size(out);  // each series repeats the categories
        }
    };
    std::visit(write, chart.data);
}

// ---- Axes

struct Axis {
    /// Of categories, of the values beside them, or of values in both directions.
    enum Kind : std::uint8_t { category, value, xy } kind;
    // The axes of a table come in pairs that name each other. An id must be unique among all axes
    // written into one part.
    int id, crossed;
    std::string_view side;
    std::string_view crosses = "autoZero";
    bool is_hidden = false, has_grid = false;
};
// clang-format off
constexpr Axis category_axes[] = {{Axis::category, 1, 2, "b"}, {Axis::value, 2, 1, "l", "autoZero", false, true}};
constexpr Axis xy_axes[]       = {{Axis::xy, 1, 2, "b"}, {Axis::xy, 2, 1, "l"}};
// These share the plot area with category_axes, hence other ids. The second category axis would
// only repeat the first and is hidden; "max" puts the volumes' scale at the far end, on the right.
constexpr Axis volume_axes[]   = {{Axis::category, 3, 4, "b", "autoZero", true}, {Axis::value, 4, 3, "r", "max"}};
// clang-format on

void write_axis(XmlWriter& out, const Axis& axis) {
    // Both value and xy become c:valAx, but only value gets a number format and c:crossBetween.
    out.open(axis.kind == Axis::category ? "c:catAx" : "c:valAx");
    option(out, "c:axId", axis.id);
    element(out, "c:scaling", {}, [&] { option(out, "c:orientation", "minMax"); });
    option(out, "c:axPos", axis.side);
    option(out, "c:crossAx", axis.crossed);
    option(out, "c:delete", axis.is_hidden);
    if (axis.has_grid) element(out, "c:majorGridlines");
    if (axis.kind == Axis::value) element(out, "c:numFmt", {{"formatCode", "General"}, {"sourceLinked", "1"}});
    option(out, "c:majorTickMark", "out");
    option(out, "c:minorTickMark", "none");
    option(out, "c:tickLblPos", "nextTo");
    option(out, "c:crosses", axis.crosses);
    if (axis.kind == Axis::value) option(out, "c:crossBetween", "between");
    if (axis.kind == Axis::category) {
        option(out, "c:auto", 1);
        option(out, "c:lblAlgn", "ctr");
        option(out, "c:lblOffset", 100);
    }
    out.close();
}

std::span<const Axis> axes_of(const ChartKind& kind) {
    // An empty span makes both loops in write_plot do nothing, so round charts have neither ids
    // nor axes.
    if (kind.is_round) return {};
    if (kind.type == ChartType::Scatter || kind.type == ChartType::Bubble) return xy_axes;
    return category_axes;
}

// ---- Plots

void write_style(XmlWriter& out, const control::Chart& chart) {
    switch (chart.chart_type) {
        case ChartType::OfPie: return option(out, "c:ofPieType", wire_name(chart.of_pie_type.value_or(OfPieType::Pie)));
        case ChartType::Radar:
            return option(out, "c:radarStyle", wire_name(chart.radar_style.value_or(RadarStyle::Standard)));
        case ChartType::Scatter: {
            // Unset and Dots both come out with the word for LineMarker; other styles keep their
            // own.
            const ScatterStyle style = chart.scatter_style.value_or(ScatterStyle::Dots);
            return option(out, "c:scatterStyle",
                          wire_name(style == ScatterStyle::Dots ? ScatterStyle::LineMarker : style));
        }
        case ChartType::Surface:
        case ChartType::Surface3D:
            if (chart.wireframe) option(out, "c:wireframe", *chart.wireframe);
            return;
        default: return;
    }
}

void write_plot(XmlWriter& out, const control::Chart& chart) {
    const ChartKind& kind = kind_of(chart.chart_type);
    out.open("c:" + std::string(kind.element));
    if (!kind.direction.empty()) option(out, "c:barDir", kind.direction);
    if (kind.has_grouping) option(out, "c:grouping", wire_name(chart.grouping));
    // Slices of a round chart belong to one series, so the color has to change by point.
    option(out, "c:varyColors", kind.is_round);
    write_style(out, chart);
    write_chart_series(out, chart, 0, SIZE_MAX);
    if (kind.is_3d && !kind.direction.empty() && chart.bar_shape) option(out, "c:shape", wire_name(*chart.bar_shape));
    if (kind.type == ChartType::Pie || kind.type == ChartType::Pie3D) option(out, "c:firstSliceAng", 0);
    if (kind.type == ChartType::Doughnut) option(out, "c:holeSize", 50);
    for (const Axis& axis : axes_of(kind)) option(out, "c:axId", axis.id);
    out.close();
    // The axes are siblings of the plot, not children, so they follow its end.
    for (const Axis& axis : axes_of(kind)) write_axis(out, axis);
}

/// A stock chart whose first series, the volumes, stands as bars behind the prices.
void write_volume_plots(XmlWriter& out, const control::Chart& chart) {
    // By now `out` holds the start of the part, so it is of no use after the throw.
    if (!std::holds_alternative<chart_data::Category>(chart.data))
        throw invalid_structure("Stock VHLC/VOHLC requires Category data");
    element(out, "c:barChart", {}, [&] {
        option(out, "c:barDir", "col");
        option(out, "c:grouping", wire_name(chart.grouping));
        option(out, "c:varyColors", 0);
        // Only series 0, the volumes. The stock plot below starts at series 1.
        write_chart_series(out, chart, 0, 1);
        for (const Axis& axis : volume_axes) option(out, "c:axId", axis.id);
    });
    element(out, "c:stockChart", {}, [&] {
        write_chart_series(out, chart, 1, SIZE_MAX);
        element(out, "c:hiLowLines");
        for (const Axis& axis : category_axes) option(out, "c:axId", axis.id);
    });
    // All four axes follow both plots, as each plot has only referred to its own pair.
    for (const Axis& axis : category_axes) write_axis(out, axis);
    for (const Axis& axis : volume_axes) write_axis(out, axis);
}

bool has_volumes(const control::Chart& chart) {
    // A stock_variant left on a chart of another type has no effect.
    return chart.chart_type == ChartType::Stock &&
           (chart.stock_variant == StockVariant::Vhlc || chart.stock_variant == StockVariant::Vohlc);
}

void write_view(XmlWriter& out, ChartType type) {
    element(out, "c:view3D", {}, [&] {
        // Right angles exclude perspective, so a 3D surface is the one type drawn with it.
        option(out, "c:rAngAx", type != ChartType::Surface3D);
        option(out, "c:rotX", 15);
        option(out, "c:rotY", 20);
        option(out, "c:perspective", 30);
        option(out, "c:depthPercent", 100);
    });
}

}  // namespace

void generate_chart_xml(const control::Chart& chart, XmlWriter& out) {
    out.raw(xml_declaration);
    out.open("c:chartSpace");
    out.attribute("xmlns:r", "http://schemas.openxmlformats.org/officeDocument/2006/relationships");
    out.attribute("xmlns:a", "http://schemas.openxmlformats.org/drawingml/2006/main");
    out.attribute("xmlns:c", "http://schemas.openxmlformats.org/drawingml/2006/chart");
    option(out, "c:date1904", 0);
    option(out, "c:roundedCorners", 0);
    out.open("c:chart");
    if (chart.title) write_title(out, *chart.title);
    option(out, "c:autoTitleDeleted", 0);
    if (kind_of(chart.chart_type).is_3d) write_view(out, chart.chart_type);
    element(out, "c:plotArea", {}, [&] {
        element(out, "c:layout");
        if (has_volumes(chart)) write_volume_plots(out, chart);
        else write_plot(out, chart);
    });
    if (chart.legend != LegendPosition::None)
        element(out, "c:legend", {}, [&] { option(out, "c:legendPos", wire_name(chart.legend)); });
    // With 0, cells in hidden rows or columns of the sheet are plotted as well.
    option(out, "c:plotVisOnly", 0);
    // Points that write_column skipped show as breaks, not as zeros.
    option(out, "c:dispBlanksAs", "gap");
    out.close();
    out.close();
}

}  // namespace quirebox
