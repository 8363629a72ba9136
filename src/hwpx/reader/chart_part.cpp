/*
 * Turns the XML of a chart part into the chart of the document model. One walk over the whole
 * chart element collects settings such as grouping and legend position, then the plots are read
 * one after another for their type and series. Helpers accept a null node and return something
 * empty, so missing elements need no checks on the way. Counts are limited and copies are paid for
 * from the CopyRoom, which keeps a small part from growing into a huge chart. Errors of the XML
 * parser leave as HwpxError, like those of the limits.
 */
#include "hwpx/reader/chart_part.h"

#include <algorithm>
#include <cmath>

#include "foundation/text.h"
#include "hwpx/error.h"
#include "hwpx/mapping/chart.h"
#include "hwpx/mapping/object.h"
#include "xml/error.h"
#include "xml/tree.h"

namespace quirebox {
namespace {

// max_series counts the series of all plots of a chart together; max_points holds for each list of
// points by itself.
constexpr std::size_t max_series = 256, max_points = 10'000;

void check_count(std::size_t count, std::string_view what, std::size_t limit) {
    if (count > limit)
        throw invalid_structure("chart {} count exceeds limit of {}", {std::string(what), std::to_string(limit)});
}

// ---- Elements

const XmlNode* child(const XmlNode* node, std::string_view name) { return node ? node->child(name) : nullptr; }

/// The node after `node` in document order, or null at the end of `top`.
const XmlNode* following(const XmlNode* node, const XmlNode* top) {
    // Goes down first, then to the next sibling, then up until an ancestor has one. The climb ends
    // at `top`, so the walk does not run on into the siblings of `top`. `node` must be `top` or
    // stand below it, or the climb would run past the root.
    if (node->first_child) return node->first_child;
    while (node != top && !node->next) node = node->parent;
    return node == top ? nullptr : node->next;
}

// Looks at the first child only. A null or childless node gives an empty text.
std::string_view text_in(const XmlNode* node) {
    return node && node->first_child ? node->first_child->text() : std::string_view{};
}

std::string_view chart_attr_val(const XmlNode* node) {
    const XmlAttribute* value = node ? node->attribute("val") : nullptr;
    return value ? value->value() : std::string_view{};
}

/// The text of a title or name. Each paragraph is a line.
std::string text_below(const XmlNode* top) {
    std::string text;
    // Rich text has its words in "t", a name taken from cells has them in "v". The line break is
    // set only when there is text already, so paragraphs "A" and "B" give "A\nB", and empty ones
    // at the start add no lines.
    for (const XmlNode* node = top; node; node = following(node, top)) {
        const std::string_view name = node->local_name();
        if (name == "p" && !text.empty()) text += '\n';
        if (name == "t" || name == "v") text += text_in(node);
    }
    return text;
}

// ---- Data

template <class Number>
std::optional<Number> parse_number(std::string_view text) {
    return read_number<Number>(trimmed(text));
}

/// The points of a series, each in its place: a gap must not move the others to other categories.
std::vector<std::string_view> read_points(const XmlNode* top, std::string_view what, CopyRoom& room) {
    // The views point into the tree of the part, so they must be used or copied while the
    // XmlDocument lives.
    std::vector<std::string_view> points;
    for (const XmlNode* node = top; node; node = following(node, top)) {
        if (node->local_name() != "pt") continue;
        const XmlAttribute* index = node->attribute("idx");
        // A point without a readable index goes behind the last one so far.
        const std::size_t place = parse_number<std::size_t>(index ? index->value() : "").value_or(points.size());
        // Checked before the list grows, so a huge index costs no memory. The min keeps + 1 from
        // overflowing: index 9,999 makes 10,000 and passes, while 10,000 and whatever is above it
        // count as 10,001 and throw.
        check_count(std::min(place, max_points) + 1, what, max_points);
        if (place >= points.size()) points.resize(place + 1);
        // Categories can have several levels. The first is the one beside the axis.
        if (points[place].empty()) points[place] = text_in(child(node, "v"));
    }
    // Gaps are paid for, too: a single point with index 99 costs 100 strings.
    room.spend(points.size() * sizeof(std::string));
    return points;
}

// Numbers keep the places of their points. The list grows only when a finite number is found, so
// gaps before it become 0 and unusable points at the end add nothing: "1", "", "3", "x" give 1, 0,
// 3.
std::vector<double> read_numbers(const XmlNode* top, std::string_view what, CopyRoom& room) {
    std::vector<double> numbers;
    const auto points = read_points(top, what, room);
    for (std::size_t i = 0; i < points.size(); ++i) {
        const auto number = parse_number<double>(points[i]);
        if (!number || !std::isfinite(*number)) continue;
        numbers.resize(i + 1);
        numbers[i] = *number;
    }
    return numbers;
}

XySeries read_xy_series(const XmlNode& node, CopyRoom& room) {
    XySeries series{
        text_below(child(&node, "tx")),
        read_numbers(child(&node, "xVal"), "x-value", room),
        read_numbers(child(&node, "yVal"), "y-value", room),
    };
    // Both lists get the length of the longer one, filled up with 0, so that each x has its y.
    const std::size_t count = std::max(series.x_values.size(), series.y_values.size());
    series.x_values.resize(count);
    series.y_values.resize(count);
    return series;
}

void read_series(const XmlNode& node, chart_data::Category& data, CopyRoom& room) {
    // The categories are shared by all series and come from the first series that has some. Later
    // series are then not asked, which also saves the room for reading them again.
    if (data.categories.empty()) {
        const auto labels = read_points(child(&node, "cat"), "category", room);
        data.categories.assign(labels.begin(), labels.end());
    }
    data.series.push_back({text_below(child(&node, "tx")), read_numbers(child(&node, "val"), "value", room)});
}

// ---- The whole

/// Takes over what an element says about the chart as a whole, wherever it stands.
void apply_chart_element_val(const XmlNode& node, control::Chart& chart) {
    // Called for each node of the chart in document order, so where an element occurs several
    // times, as in several series, the last one decides. An element without a value changes
    // nothing.
    const std::string value(chart_attr_val(&node));
    if (value.empty()) return;
    const auto is = [&](std::string_view name) { return node.local_name() == name; };
    const auto take = [&](std::string_view name, auto& option) {
        if (is(name)) FromWire{}(value, option);
    };
    take("shape", chart.bar_shape);
    take("grouping", chart.grouping);
    take("legendPos", chart.legend);
    take("ofPieType", chart.of_pie_type);
    take("radarStyle", chart.radar_style);
    // emplace would run before take compares the name, hence the test in front: without it, each
    // element with a value would give the chart a scatter style.
    if (is("scatterStyle")) take("scatterStyle", chart.scatter_style.emplace());
    if (is("explosion")) chart.explosion = parse_number<std::uint32_t>(value);
    if (is("wireframe")) chart.wireframe = value == "1";
    if (is("bubble3D")) chart.bubble_3d = value == "1";
    // Only a symbol directly inside a marker says whether markers show.
    if (is("symbol") && node.parent && node.parent->local_name() == "marker") chart.show_markers = value != "none";
}

// Null for elements that are no plot, such as axes, which read_plots skips. A direction other than
// "col", or none, counts as "bar"; kinds that list no direction match either way.
const ChartKind* chart_type_from_element(const XmlNode& node) {
    const std::string_view direction = chart_attr_val(child(&node, "barDir")) == "col" ? "col" : "bar";
    const auto found = std::ranges::find_if(chart_kinds, [&](const ChartKind& kind) {
        return kind.element == node.local_name() && (kind.direction.empty() || kind.direction == direction);
    });
    return found == std::end(chart_kinds) ? nullptr : found;
}

/// A stock chart has three or four prices in each place, and may have its volumes as bars before them.
StockVariant variant_of(std::size_t prices, bool has_volumes) {
    if (has_volumes) return prices < 4 ? StockVariant::Vhlc : StockVariant::Vohlc;
    return prices < 4 ? StockVariant::Hlc : StockVariant::Ohlc;
}

// Series of several plots are gathered in one list for each kind of data. The last plot of a known
// kind sets the chart's type and decides which of the two lists is kept.
void read_plots(const XmlNode* area, control::Chart& chart, CopyRoom& room) {
    chart_data::Category categories;
    chart_data::Xy points;
    bool is_xy = false;
    for (const XmlNode* plot = area ? area->first_child : nullptr; plot; plot = plot->next) {
        const ChartKind* kind = chart_type_from_element(*plot);
        if (!kind) continue;
        // Tells a stock plot's own series from those of earlier plots. After a bar plot with one
        // series, a stock plot with three has 4 - 1 = 3 prices and volumes before it: Vhlc.
        const std::size_t before = categories.series.size();
        chart.chart_type = kind->type;
        is_xy = kind->type == ChartType::Scatter || kind->type == ChartType::Bubble;
        for (const XmlNode* node = plot->first_child; node; node = node->next) {
            if (node->local_name() != "ser") continue;
            check_count(categories.series.size() + points.series.size() + 1, "series", max_series);
            if (is_xy) points.series.push_back(read_xy_series(*node, room));
            else read_series(*node, categories, room);
        }
        if (kind->type == ChartType::Stock)
            chart.stock_variant = variant_of(categories.series.size() - before, before != 0);
    }
    // A plot of another type may have followed the stock plot, whose variant then no longer fits.
    if (chart.chart_type != ChartType::Stock) chart.stock_variant.reset();
    if (is_xy) chart.data = std::move(points);
    else chart.data = std::move(categories);
}

}  // namespace

control::Chart decode_chart_part(const std::string& xml, CopyRoom& room) try {
    // Paid before parsing, so that a part too large for the room is not built into a tree first.
    room.spend(xml.size());
    const XmlDocument part(xml);
    const XmlNode* body = child(&part.root(), "chart");
    control::Chart chart;
    // No legend element means no legend. If there is one, the walk below finds its position.
    if (!child(body, "legend")) chart.legend = LegendPosition::None;
    for (const XmlNode* node = body; node; node = following(node, body)) apply_chart_element_val(*node, chart);
    // Only the title directly below the chart element counts; the axes have titles of their own.
    if (std::string title = text_below(child(body, "title")); !title.empty()) chart.title = std::move(title);
    read_plots(child(body, "plotArea"), chart, room);
    return chart;
} catch (const XmlError& error) {
    throw HwpxError(HwpxError::XmlParse, {"Chart/*.xml", error.what()});
}

}  // namespace quirebox
