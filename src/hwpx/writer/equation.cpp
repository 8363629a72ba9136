// Equations.
#include "hwpx/mapping/words/style.h"
#include "hwpx/writer/shape_parts.h"
#include "xml/characters.h"

namespace quirebox {

HxEquation encode_object(const control::Equation& equation, unsigned, EncodeContext& context) {
    HxEquation wire;
    encode_place(wire, "EQUATION", equation.width, equation.height,
                 equation.placement.value_or(ObjectPlacement{.flow_with_text = true}), {56, 56, 0, 0});
    wire.id = inst_id_or_next_shape_id(own_id(equation), context);
    wire.version = "Equation Version 60";
    wire.baseLine = equation.base_line;
    wire.textColor = equation.text_color.fmt_hex();
    wire.baseUnit = equation.base_unit;
    wire.lineMode = "CHAR";
    wire.font = clean_name(equation.font);
    wire.shapeComment = HxShapeComment{"수식입니다."};
    // A script of blanks would be read as none, which no equation may have. Empty braces show as little.
    const bool looks_empty = !equation.script.empty() && leaves_only(xml_blanks, equation.script);
    wire.script = HxScript{looks_empty ? equation.script + "{}" : equation.script};
    return wire;
}

}  // namespace quirebox
