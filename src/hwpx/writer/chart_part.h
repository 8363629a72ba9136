// Writes chart parts.
#pragma once

#include "core/control.h"
#include "xml/writer.h"

namespace quirebox {

/// Throws HwpxError for a stock chart with volumes whose data has no categories, and when the part grows too large.
void generate_chart_xml(const control::Chart& chart, XmlWriter& out);

}  // namespace quirebox
