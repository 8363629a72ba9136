// The enumerations that model, wire and JSON form share.
#pragma once

#include "foundation/values.h"

namespace quirebox {

ENUMERATION(ArrowType, (None, Normal, Arrow, Concave, Diamond, Oval, Open));
ENUMERATION(ArrowSize, (Small, Medium, Large));
ENUMERATION(DropCapStyle, (None, DoubleLine, TripleLine, Margin));
ENUMERATION(Flip, (None, Horizontal, Vertical, Both));
ENUMERATION(GradientType, (Linear, Radial, Square, Conical));
ENUMERATION(ImageFillMode, (Tile, Center, Stretch, FitAll));
ENUMERATION(PatternType, (Horizontal, Vertical, BackSlash, Slash, Cross, CrossDiagonal));
ENUMERATION(RefType, (Bookmark, Table, Figure, Equation, Footnote, Endnote, Outline, Unknown));
ENUMERATION(VerticalAlign, (Top, Center, Bottom));

/// DropCapStyle alone is read from JSON by its text parser. Throws std::invalid_argument.
void parse_json_text(std::string_view text, DropCapStyle& value);

}  // namespace quirebox
