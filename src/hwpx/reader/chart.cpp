// Charts, where they stand in the text.
#include "hwpx/reader/chart_part.h"
#include "hwpx/reader/shape_parts.h"

namespace quirebox {

void decode_object(const HxRunSwitch& wire, unsigned depth, DecodeContext& context, RunContents& contents,
                   const ObjectScale* group) {
    const HxChart place = wire.case_ && wire.case_->chart ? *wire.case_->chart : HxChart{};
    const auto part = context.parts.charts.find(place.chartIDRef);
    if (part == context.parts.charts.end()) {
        context.leave_out("hp:switch");
        return;
    }
    control::Chart chart = decode_chart_part(part->second, context.parts.copy_room);
    ObjectFrame frame = decode_frame(place, {}, place, group);
    chart.width = frame.width;
    chart.height = frame.height;
    chart.placement = std::move(frame.placement);
    add_control(contents, std::move(chart));
    if (place.caption) add_text_box("hp:caption", place.caption->subList, frame, depth, context, contents);
}

}  // namespace quirebox
