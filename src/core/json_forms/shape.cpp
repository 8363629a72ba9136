/*
 * The JSON form of shape points, arrows, fills and styles, and of chart data.
 */
#include "core/shape.h"
#include "core/chart.h"
#include "json/engines.h"

namespace quirebox {

EXCHANGE(ShapePoint);
EXCHANGE(ArrowStyle);
EXCHANGE(Fill);
EXCHANGE(ShapeStyle);
EXCHANGE(ChartSeries);
EXCHANGE(XySeries);
EXCHANGE(ChartData);

}  // namespace quirebox
