// Charts, where they stand in the text.
#include "hwpx/package_names.h"
#include "hwpx/reader/chart_part.h"
#include "hwpx/reader/shape_parts.h"
#include "xml/tree.h"

namespace quirebox {
namespace {

/// The entry of the OLE object that stands in for the chart; empty when there is none.
std::string fallback_entry(const HxRunSwitch& wire, const ReferredParts& parts) {
    // Each step down may be missing. A null is passed along to the end, where it gives an empty
    // name.
    const XmlNode* fallback = wire.source.node ? wire.source.node->child("default") : nullptr;
    const XmlNode* ole = fallback ? fallback->child("ole") : nullptr;
    const XmlAttribute* item = ole ? ole->attribute("binaryItemIDRef") : nullptr;
    const auto found = item ? parts.pictures.find(item->value()) : parts.pictures.end();
    // The manifest may name the entry with or without the folder. picture_name takes it off and it
    // is put back, so "ole1.ole" and "BinData/ole1.ole" give the same result.
    return found == parts.pictures.end() ? "" : std::string(binary_folder) + picture_name(found->second);
}

}  // namespace

// The chart's reference is looked up among the chart parts by entry name. If there is no such
// part, the switch is reported as left out and nothing is appended.
void decode_object(const HxRunSwitch& wire, unsigned depth, DecodeContext& context, RunContents& contents,
                   const ObjectScale* group) {
    const HxChart place = wire.case_ && wire.case_->chart ? *wire.case_->chart : HxChart{};
    const auto part = context.parts.charts.find(place.chartIDRef);
    if (part == context.parts.charts.end()) {
        context.leave_out("hp:switch");
        return;
    }
    control::Chart chart = decode_chart_part(part->second, context.parts.copy_room);
    chart.part = part->second;
    chart.fallback = fallback_entry(wire, context.parts);
    // decode_chart_part has already paid for the copy of the part, but knows nothing of this name.
    context.parts.copy_room.spend(chart.fallback.size());
    const ObjectFrame frame = decode_frame(place, {}, place, group);
    chart.width = frame.width;
    chart.height = frame.height;
    chart.placement = frame.placement;
    add_control(contents, std::move(chart));
    // Must follow add_control: only then is the chart the last of the contents, at the index
    // passed here.
    keep_caption(place.caption, frame, contents.size() - 1, depth, context, contents);
}

}  // namespace quirebox
