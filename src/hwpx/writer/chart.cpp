// Charts: their place in the text, and the part that holds them.
#include "hwpx/namespaces.h"
#include "hwpx/package_names.h"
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
HxRunSwitch encode_chart_switch(const auto& chart, std::string xml, const ObjectPlacement& placement,
                                EncodeContext& context) {
    decode_chart_part(xml, context.copy_room);  // refuses here what would be refused when the package is read
    HxChart wire;
    encode_place(wire, "PICTURE", chart.width, chart.height, placement);
    wire.id = inst_id_or_next_shape_id({}, context);
    wire.chartIDRef = next_entry(context);
    context.charts.push_back({wire.chartIDRef, std::move(xml)});
    return {.case_ = HxRunCase{std::string(chart_namespace), std::move(wire)}};
}

/// Adds the file of an OLE object, under a name that no picture has. Returns the manifest's id.
std::string add_ole_object(const std::vector<std::uint8_t>& bytes, EncodeContext& context) {
    for (;;) {
        const std::string id = "ole" + std::to_string(context.next_ole_object++);
        const std::string path = std::string(binary_folder) + id;
        if (context.picture_ids.contains(path) || context.picture_ids.contains(path + ".ole")) continue;
        context.ole_objects.push_back({path + ".ole", {bytes.begin(), bytes.end()}});
        return id;
    }
}

/// What programs show that do not know charts. `item` is the manifest's id of its file.
Box<HxRunDefault> encode_fallback(const std::string& item, const HxChart& place, EncodeContext& context) {
    HxOle ole;
    encode_identity(ole, {}, {}, context);
    encode_geometry(ole, 0, 0);
    static_cast<HxObject&>(ole) = place;
    static_cast<HxObjectPlace&>(ole) = place;
    ole.orgSz = HxSizeAttr{7200, 7200};
    ole.extent = HxPoint{7200, 7200};
    ole.instid = "0";
    ole.objectType = "UNKNOWN";
    ole.binaryItemIDRef = item;
    ole.hasMoniker = "0";
    ole.drawAspect = "CONTENT";
    ole.eqBaseLine = "0";
    ole.lineShape = encode_no_line();
    return HxRunDefault{std::move(ole)};
}

std::string make_part(const control::Chart& chart, EncodeContext& context) {
    const bool plots_points = chart.chart_type == ChartType::Scatter || chart.chart_type == ChartType::Bubble;
    if (plots_points != std::holds_alternative<chart_data::Xy>(chart.data))
        throw invalid_structure("a {} chart needs {}",
                                {std::string(describe::name_of(chart.chart_type)),
                                 plots_points ? "Xy data, not categories" : "categories, not Xy data"});
    XmlWriter out;
    generate_chart_xml(chart, out);
    return take_part(out, next_entry(context), context);
}

}  // namespace

HxRunSwitch encode_object(const control::Chart& chart, unsigned, EncodeContext& context) {
    HxRunSwitch wire = encode_chart_switch(chart, chart.part.empty() ? make_part(chart, context) : chart.part,
                                           chart.placement.value_or(block_placement()), context);
    if (const auto item = context.picture_ids.find(chart.fallback); item != context.picture_ids.end())
        wire.default_ = encode_fallback(item->second, *wire.case_->chart, context);
    return wire;
}

HxRunSwitch encode_object(const control::EmbeddedChart& chart, unsigned, EncodeContext& context) {
    check_chart_xml(chart.chart_xml);
    HxRunSwitch wire =
        encode_chart_switch(chart, chart.chart_xml, chart.placement.value_or(beside_text_placement()), context);
    wire.default_ = encode_fallback(add_ole_object(chart.ole_bytes, context), *wire.case_->chart, context);
    return wire;
}

}  // namespace quirebox
