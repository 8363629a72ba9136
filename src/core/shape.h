// What drawing objects share: points, strokes, arrowheads and fills.
#pragma once

#include <optional>
#include <string>
#include <utility>
#include <variant>
#include <vector>

#include "foundation/enumerations.h"
#include "foundation/values.h"

namespace quirebox {

// Plain signed integers, so nothing in the type stops a mix with other units. An inch has 7200
// HWPUNIT, which makes 283 about 1 mm.
struct ShapePoint {
    RECORD(ShapePoint,
           "A point in raw HWPUNIT coordinates within a shape's bounding box, not a document-level measurement.");
    FIELD(std::int32_t, x, required, "X coordinate in HWPUNIT.") = 0;
    FIELD(std::int32_t, y, required, "Y coordinate in HWPUNIT.") = 0;
};

// The texts below follow the order of the enumerators, so a new one needs its text at the same
// position. None is a choice of its own: it asks for no line, while an unset line_style in
// ShapeStyle leaves the encoder's default.
ENUMERATION(LineStyle, (Solid, Dash, Dot, DashDot, DashDotDot, None), "How the stroke of a shape is drawn.",
            {
                "Continuous solid line (default).",
                "Dashed line.",
                "Dotted line.",
                "Alternating dash and dot.",
                "Alternating dash, dot, dot.",
                "No visible line.",
            });

// A default one has the type None, so an arrow that is set in ShapeStyle can still stand for no
// arrowhead.
struct ArrowStyle {
    RECORD(ArrowStyle, "An arrowhead at one end of a line.");
    FIELD(ArrowType, arrow_type, required, "Shape of the arrowhead.") = ArrowType::None;
    FIELD(ArrowSize, size, required, "Size of the arrowhead.") = ArrowSize::Small;
    FIELD(bool, filled, required, "Filled (true) or outlined (false).") = false;
};

/// Colour and position, from 0 to 100.
using GradientStop = std::pair<Color, std::uint32_t>;

namespace fill {

struct Solid {
    ALTERNATIVE(Solid, "Solid colour fill.");
    FIELD(Color, color, required, "Fill colour.");
};

struct Gradient {
    ALTERNATIVE(Gradient, "Gradient fill.");
    FIELD(GradientType, gradient_type, required, "Direction type of the gradient.") = GradientType::Linear;
    FIELD(std::int32_t, angle, required, "Angle in degrees.") = 0;
    // Kept in the order given; nothing here sorts the stops by position. Two colours from end to
    // end are one stop at 0 and one at 100.
    FIELD(std::vector<GradientStop>, colors, required, "Colour stops, each a colour and a position from 0 to 100.");
};

struct Pattern {
    ALTERNATIVE(Pattern, "Hatch pattern fill.");
    FIELD(PatternType, pattern_type, required, "Kind of hatching.") = PatternType::Horizontal;
    FIELD(Color, fg_color, required, "Foreground pattern colour.");
    FIELD(Color, bg_color, required, "Background colour.");
};

// Holds the reference only, not the picture's bytes, so a fill taken into another document needs
// its data item there too.
struct Image {
    ALTERNATIVE(Image, "Image fill.");
    FIELD(std::string, image_id, required, "Reference ID of the image's data item in the document.");
    FIELD(ImageFillMode, mode, required, "How the image covers the shape.") = ImageFillMode::Tile;
};

}  // namespace fill

// Holds one alternative at a time. A default one is Solid because that comes first in the list; a
// new order would change this and each alternative's index.
struct Fill : std::variant<fill::Solid, fill::Gradient, fill::Pattern, fill::Image> {
    UNION(Fill, "An advanced fill for shapes that need more than a plain fill colour.");
};

struct ShapeStyle {
    RECORD(ShapeStyle,
           "Visual overrides of one drawing shape. All fields are optional; an unset one means the encoder's default, "
           "typically a black solid border, white fill and a stroke of 0.12 mm.");
    FIELD(std::optional<Color>, line_color, nullable, "Stroke or border colour.");
    // The value for none has all 32 bits set (0xFFFFFFFF). It differs from an unset field, which
    // leaves the encoder's default fill.
    FIELD(std::optional<Color>, fill_color, nullable,
          "Plain fill colour, 4294967295 for none; gradients, patterns and images go in fill.");
    // From 7200 units to the inch: 33 / 7200 * 25.4 is about 0.116 mm.
    FIELD(std::optional<std::uint32_t>, line_width, nullable,
          "Stroke width in HWPUNIT (33 is about 0.12 mm, 100 about 0.35 mm).");
    FIELD(std::optional<LineStyle>, line_style, nullable, "Stroke style.");
    FIELD(std::optional<float>, rotation, nullable, "Rotation angle in degrees, 0 to 360; unset means no rotation.");
    FIELD(std::optional<Flip>, flip, nullable, "Flip or mirror state; unset means no flip.");
    FIELD(std::optional<ArrowStyle>, head_arrow, nullable, "Arrowhead at the start of a line; only for Line controls.");
    FIELD(std::optional<ArrowStyle>, tail_arrow, nullable, "Arrowhead at the end of a line; only for Line controls.");
    FIELD(std::optional<Fill>, fill, nullable, "Advanced fill; when present it overrides fill_color.");
    // Unlike the fields above, this and transparency are plain values, so an explicit default
    // looks the same as one never set.
    FIELD(DropCapStyle, drop_cap_style, defaulted,
          "Whether the shape takes part in a drop-cap layout.") = DropCapStyle::None;
    // Runs opposite to alpha: the default of 0 leaves the fill opaque.
    FIELD(std::uint8_t, transparency, kept, "Of the fill; with 255 nothing of it shows.") = 0;
};

}  // namespace quirebox
