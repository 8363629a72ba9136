// Text art: words bent into a shape.
#include "hwpx/writer/shape_parts.h"

namespace quirebox {

HxTextArt encode_object(const control::TextArt& art, unsigned, EncodeContext& context) {
    constexpr std::int32_t drawn = 14173;  // all text art is drawn this large and scaled to the size it shows in
    HxTextArt wire;
    encode_geometry(wire, art.width, art.height);
    // Follows encode_geometry, which is given the shown size, so that the drawn size stands here
    // in the end.
    wire.orgSz = HxSizeAttr{drawn, drawn};
    // Scales across by e1 and down by e5: a width of 28346 gives the factor 2. The divisor is a
    // double to keep fractions.
    wire.renderingInfo->scaMatrix.e1 = decimal_text(art.width.value / double{drawn});
    wire.renderingInfo->scaMatrix.e5 = decimal_text(art.height.value / double{drawn});
    wire.lineShape = encode_no_line();
    wire.lineShape->outlineStyle = "INNER";
    const Color blue = Color::from_rgb(0, 0, 255);
    wire.fillBrush = {.winBrush = shape::HxWinBrush{write_color(art.fill_color.value_or(blue)), "#000000"}};
    wire.shadow = {"NONE", "#B2B2B2"};
    // The corners belong to the unscaled drawing, so they match orgSz and not the shown size.
    encode_corners(wire, drawn, drawn);
    wire.textartPr = {.fontType = "TTF", .shadow = shape::HxShadow{"NONE", "#000000"}};
    // Writes into the object made just above, so it must come after it.
    copy_text_art(ToWire{}, *wire.textartPr, art);
    encode_place(wire, "PICTURE", art.width, art.height, art.placement.value_or(beside_text_placement()),
                 {56, 56, 0, 0});
    wire.text = replace_line_ends(art.text, visible_line_end);
    encode_identity(wire, {}, art.inst_id, context);
    wire.shapeComment = HxShapeComment{"글맵시"};
    return wire;
}

}  // namespace quirebox
