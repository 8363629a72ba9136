// Charts: their place in the text, and the part that holds them.
#include "hwpx/namespaces.h"
#include "hwpx/reader/chart_part.h"
#include "hwpx/writer/chart_part.h"
#include "hwpx/writer/part.h"
#include "hwpx/writer/shape_parts.h"
#include "xml/error.h"
#include "xml/tree.h"

namespace quirebox {
namespace {

std::string next_entry(const EncodeContext& context) {
    return "Chart/chart" + std::to_string(context.charts.size() + 1) + ".xml";
}

/// Chart XML from elsewhere. A part that is none would keep the whole package from being read.
void check_chart_xml(const std::string& xml) try { const XmlDocument part(xml); } catch (const XmlError& error) {
    throw invalid_structure("chart_xml of an embedded chart: {}", {error.what()});
}

/// Adds the part that holds the chart, and refers to it.
HxRunSwitch encode_chart_switch(const auto& chart, PackagePart part, const ObjectPlacement& placement,
                                EncodeContext& context) {
    decode_chart_part(part.content, context.copy_room);  // refuses here what would be refused when the package is read
    HxChart wire;
    encode_place(wire, "PICTURE", chart.width, chart.height, placement);
    wire.id = inst_id_or_next_shape_id({}, context);
    wire.chartIDRef = part.name;
    context.charts.push_back(std::move(part));
    return {.case_ = HxRunCase{std::string(chart_namespace), std::move(wire)}};
}

/// What programs show that do not know charts.
HxOle encode_fallback(const control::EmbeddedChart& chart, const HxChart& place, EncodeContext& context) {
    const std::string name = "ole" + std::to_string(context.ole_objects.size() + 1);
    context.ole_objects.push_back({"BinData/" + name + ".ole", {chart.ole_bytes.begin(), chart.ole_bytes.end()}});
    HxOle ole;
    encode_identity(ole, {}, {}, context);
    encode_geometry(ole, 0, 0);
    static_cast<HxObject&>(ole) = place;
    static_cast<HxObjectPlace&>(ole) = place;
    ole.orgSz = HxSizeAttr{7200, 7200};
    ole.extent = HxPoint{7200, 7200};
    ole.instid = "0";
    ole.objectType = "UNKNOWN";
    ole.binaryItemIDRef = name;
    ole.hasMoniker = "0";
    ole.drawAspect = "CONTENT";
    ole.eqBaseLine = "0";
    ole.lineShape = encode_no_line();
    return ole;
}

}  // namespace

HxRunSwitch encode_object(const control::Chart& chart, unsigned, EncodeContext& context) {
    const bool plots_points = chart.chart_type == ChartType::Scatter || chart.chart_type == ChartType::Bubble;
    if (!plots_points && std::holds_alternative<chart_data::Xy>(chart.data))
        throw invalid_structure("a {} chart needs categories, not Xy data",
                                {std::string(describe::name_of(chart.chart_type))});
    XmlWriter out;
    generate_chart_xml(chart, out);
    const std::string entry = next_entry(context);
    return encode_chart_switch(chart, {entry, take_part(out, entry, context)},
                               chart.placement.value_or(block_placement()), context);
}

HxRunSwitch encode_object(const control::EmbeddedChart& chart, unsigned, EncodeContext& context) {
    check_chart_xml(chart.chart_xml);
    HxRunSwitch wire = encode_chart_switch(chart, {next_entry(context), chart.chart_xml},
                                           chart.placement.value_or(beside_text_placement()), context);
    wire.default_ = Box(HxRunDefault{encode_fallback(chart, *wire.case_->chart, context)});
    return wire;
}

}  // namespace quirebox
