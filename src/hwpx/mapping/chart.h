// The kinds of charts as chart parts name them.
#pragma once

#include <cstddef>
#include <string_view>

#include "core/chart.h"

namespace quirebox {

// One row describes one ChartType. kind_of takes the number of the type as the index and checks
// nothing, so a new type needs its row at the very same place. The element alone does not identify
// a kind: "barChart" is Bar with the direction "bar" and Column with "col", and "bar3DChart"
// splits in the same way. The other kinds have an empty direction and an element of their own. No
// round kind has a grouping, but scatter, bubble and stock charts have none either, so neither
// flag can be derived from the other.
struct ChartKind {
    ChartType type;
    std::string_view element;    ///< without its prefix
    std::string_view direction;  ///< of bars, whose element has two types
    bool is_3d, has_grouping, is_round;
};

// clang-format off
inline constexpr ChartKind chart_kinds[] = {  // in the order of ChartType
    {ChartType::Bar,       "barChart",       "bar", false, true,  false},
    {ChartType::Column,    "barChart",       "col", false, true,  false},
    {ChartType::Bar3D,     "bar3DChart",     "bar", true,  true,  false},
    {ChartType::Column3D,  "bar3DChart",     "col", true,  true,  false},
    {ChartType::Line,      "lineChart",      "",    false, true,  false},
    {ChartType::Line3D,    "line3DChart",    "",    true,  true,  false},
    {ChartType::Pie,       "pieChart",       "",    false, false, true},
    {ChartType::Pie3D,     "pie3DChart",     "",    true,  false, true},
    {ChartType::Doughnut,  "doughnutChart",  "",    false, false, true},
    {ChartType::OfPie,     "ofPieChart",     "",    false, false, true},
    {ChartType::Area,      "areaChart",      "",    false, true,  false},
    {ChartType::Area3D,    "area3DChart",    "",    true,  true,  false},
    {ChartType::Scatter,   "scatterChart",   "",    false, false, false},
    {ChartType::Bubble,    "bubbleChart",    "",    false, false, false},
    {ChartType::Radar,     "radarChart",     "",    false, true,  false},
    {ChartType::Surface,   "surfaceChart",   "",    false, true,  false},
    {ChartType::Surface3D, "surface3DChart", "",    true,  true,  false},
    {ChartType::Stock,     "stockChart",     "",    false, false, false},
};
// clang-format on

constexpr const ChartKind& kind_of(ChartType type) { return chart_kinds[static_cast<std::size_t>(type)]; }

}  // namespace quirebox
