// Equations.
#include "hwpx/mapping/words/style.h"
#include "hwpx/reader/shape_parts.h"

namespace quirebox {

void decode_object(const HxEquation& wire, unsigned depth, DecodeContext& context, RunContents& contents,
                   const ObjectScale* group) {
    const ObjectFrame frame = decode_frame(wire, {}, wire, group);
    // A color that cannot be parsed becomes the default Color, and a missing script an empty one.
    control::Equation equation{
        .script = wire.script ? wire.script->text : "",
        .width = frame.width,
        .height = frame.height,
        .base_line = wire.baseLine,
        .text_color = parse_hwpx_color(wire.textColor).value_or(Color()),
        .font = trim_control_chars(wire.font),
        .placement = frame.placement,
        .saved_id = decode_saved_id(wire.id),
    };
    // Zero counts as not given and leaves the equation its default base unit.
    if (wire.baseUnit != 0) equation.base_unit = wire.baseUnit;
    add_control(contents, std::move(equation));
    // The index is that of the equation just added, so this has to follow add_control.
    keep_caption(wire.caption, frame, contents.size() - 1, depth, context, contents);
}

}  // namespace quirebox
