// Text art: words bent into a shape.
#include "hwpx/reader/shape_parts.h"

namespace quirebox {
namespace {

/// None for the place that text art without a placement is written with. That is not in the line, as for other
/// drawings.
std::optional<ObjectPlacement> unless_usual(const std::optional<ObjectPlacement>& placement) {
    ObjectPlacement usual = beside_text_placement();
    if (placement) usual.z_order = placement->z_order;
    return placement == usual ? std::nullopt : placement;
}

}  // namespace

void decode_object(const HxTextArt& wire, unsigned depth, DecodeContext& context, RunContents& contents,
                   const ObjectScale* group) {
    const ObjectFrame frame = decode_frame(wire, group);
    control::TextArt art{
        .text = replace_line_ends(wire.text, "\r\n"),
        .width = frame.width,
        .height = frame.height,
        .placement = unless_usual(frame.placement),
    };
    if (wire.textartPr) copy_text_art(FromWire{}, *wire.textartPr, art);
    if (art.shape.empty()) art.shape = "RECTANGLE";
    if (art.align.empty()) art.align = "LEFT";
    if (wire.fillBrush && wire.fillBrush->winBrush) FromWire{}(wire.fillBrush->winBrush->faceColor, art.fill_color);
    art.inst_id = decode_id(wire.instid);
    add_control(contents, std::move(art));
    keep_caption(wire.caption, frame, contents.size() - 1, depth, context, contents);
}

}  // namespace quirebox
