// Charts: their kind, data and display options.
#pragma once

#include <string>
#include <variant>
#include <vector>

#include "foundation/values.h"

namespace quirebox {

// The kind and the data are separate types, and nothing here ties them together. Scatter and
// Bubble go with chart_data::Xy, while kinds such as Bar, Line, Pie, Area and Radar go with
// chart_data::Category. The texts follow the order of the names, one for each, so a new kind needs
// its text at the same position.
ENUMERATION(ChartType,
            (Bar, Column, Bar3D, Column3D, Line, Line3D, Pie, Pie3D, Doughnut, OfPie, Area, Area3D, Scatter, Bubble,
             Radar, Surface, Surface3D, Stock),
            "The kind of a chart.",
            {
                "Horizontal bar chart.",
                "Vertical bar chart.",
                "3D horizontal bar chart.",
                "3D vertical bar chart.",
                "Line chart.",
                "3D line chart.",
                "Pie chart.",
                "3D pie chart.",
                "Doughnut chart.",
                "Pie-of-pie or bar-of-pie chart.",
                "Area chart.",
                "3D area chart.",
                "Scatter (XY) chart.",
                "Bubble chart.",
                "Radar chart.",
                "Surface chart.",
                "3D surface chart.",
                "Stock chart.",
            });

// Has a meaning only beside Bar3D and Column3D.
ENUMERATION(BarShape, (Box, Cylinder, Cone, Pyramid), "Shape of the bars in 3D bar and column charts.",
            {
                "Standard rectangular box (default).",
                "Cylindrical column.",
                "Conical column.",
                "Pyramid-shaped column.",
            });

// Belongs to ChartType::OfPie, which covers both forms and needs this to tell them apart.
ENUMERATION(OfPieType, (Pie, Bar), "Whether the secondary chart of a pie-of-pie chart is a pie or a bar.",
            {
                "Pie-of-pie chart.",
                "Bar-of-pie chart.",
            });

ENUMERATION(RadarStyle, (Standard, Marker, Filled), "How the area of a radar chart is drawn.",
            {
                "Lines only.",
                "With data point markers.",
                "Filled, shaded area.",
            });

// Lines can be absent, straight or smooth, with or without markers. The sixth combination, neither
// lines nor markers, has no name because it would show nothing.
ENUMERATION(ScatterStyle, (Dots, LineMarker, SmoothMarker, Line, Smooth),
            "How the points of a scatter chart are connected and shown.",
            {
                "Points only, no lines.",
                "Straight lines with markers.",
                "Smooth curves with markers.",
                "Straight lines without markers.",
                "Smooth curves without markers.",
            });

// The variant fixes how many series the data needs: 3 for Hlc, 4 for Ohlc and Vhlc, 5 for Vohlc.
// Since two variants need 4, the count alone cannot tell which one is meant.
ENUMERATION(StockVariant, (Hlc, Ohlc, Vhlc, Vohlc), "Series composition of a stock chart.",
            {
                "High-low-close: 3 price series (default).",
                "Open-high-low-close: 4 price series.",
                "Volume-high-low-close: 1 volume series, drawn as bars, and 3 price series.",
                "Volume-open-high-low-close: 1 volume series, drawn as bars, and 4 price series.",
            });

// With the values 30 and 10 in one category, Stacked reaches 40, while PercentStacked shows 75 %
// and 25 %.
ENUMERATION(ChartGrouping, (Clustered, Stacked, PercentStacked, Standard), "How multiple series are arranged visually.",
            {
                "Side by side (default).",
                "Stacked on top of each other.",
                "Stacked to 100 %.",
                "Standard grouping, used by line and scatter charts.",
            });

// None is a position like the others, so hiding the legend needs no flag of its own.
ENUMERATION(LegendPosition, (Right, Bottom, Top, Left, None), "Legend position relative to the chart area.",
            {
                "Legend on the right (default).",
                "Legend at the bottom.",
                "Legend at the top.",
                "Legend on the left.",
                "No legend.",
            });

struct ChartSeries {
    RECORD(ChartSeries, "A named data series with values aligned to the categories.");
    FIELD(std::string, name, required, "Series name, shown in the legend.");
    // The position links a value to its category: with three categories each series needs three
    // values, and the second belongs to the second label. The type itself does not enforce this.
    FIELD(std::vector<double>, values, required, "Numeric values, one per category.");
};

// Each series has its own x values, so two series may have different numbers of points. A
// ChartSeries instead shares the categories of its chart.
struct XySeries {
    RECORD(XySeries, "A named XY data series, for scatter and bubble charts.");
    FIELD(std::string, name, required, "Series name, shown in the legend.");
    // The points are pairs by position: x values 1 and 2 with y values 5 and 7 give (1, 5) and (2,
    // 7).
    FIELD(std::vector<double>, x_values, required, "X-axis values.");
    FIELD(std::vector<double>, y_values, required, "Y-axis values; as many as x_values.");
};

namespace chart_data {

struct Category {
    ALTERNATIVE(Category, "Category-based data (bar, line, pie, area, radar and the like).");
    FIELD(std::vector<std::string>, categories, required, "Category labels (X axis).");
    FIELD(std::vector<ChartSeries>, series, required, "Data series, each with a name and values.");
};

struct Xy {
    ALTERNATIVE(Xy, "XY-based data (scatter, bubble).");
    FIELD(std::vector<XySeries>, series, required, "XY series, each with a name and x and y values.");
};

}  // namespace chart_data

// Holds one form at a time. Category stands first, and a std::variant made without a value holds
// its first alternative, so changing the order would change that default.
struct ChartData : std::variant<chart_data::Category, chart_data::Xy> {
    UNION(ChartData, "Chart data, either category-based or XY-based.");
};

}  // namespace quirebox
