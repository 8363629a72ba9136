// The enumerations that model, wire and JSON form share.
#pragma once

#include "foundation/values.h"

namespace quirebox {

ENUMERATION(ApplyPageType, (Both, Even, Odd));
ENUMERATION(ArcType, (Normal, Pie, Chord));
ENUMERATION(ArrowSize, (Small, Medium, Large));
ENUMERATION(ArrowType, (None, Normal, Arrow, Concave, Diamond, Oval, Open));
ENUMERATION(BookmarkType, (Point, SpanStart, SpanEnd));
ENUMERATION(BorderLineType,
            (None, Solid, Dash, Dot, DashDot, DashDotDot, LongDash, TripleDot, Double, DoubleSlim, ThickBetweenSlim));
ENUMERATION(CurveSegmentType, (Line, Curve));
ENUMERATION(DropCapStyle, (None, DoubleLine, TripleLine, Margin));
ENUMERATION(FieldType, (ClickHere, Author, LastSavedBy, CreatedTime, ModifiedTime, Title));
ENUMERATION(Flip, (None, Horizontal, Vertical, Both));
ENUMERATION(GradientType, (Linear, Radial, Square, Conical));
ENUMERATION(GutterType, (LeftOnly, LeftRight, TopOnly, TopBottom));
ENUMERATION(ImageFillMode, (Tile, Center, Stretch, FitAll));
ENUMERATION(NumberFormatType, (Digit, CircledDigit, RomanCapital, RomanSmall, LatinCapital, LatinSmall, HangulSyllable,
                               HangulJamo, HanjaDigit, CircledHangulSyllable, CircledLatinSmall));
ENUMERATION(PageNumberPosition, (None, TopLeft, TopCenter, TopRight, BottomLeft, BottomCenter, BottomRight, OutsideTop,
                                 OutsideBottom, InsideTop, InsideBottom));
ENUMERATION(PatternType, (Horizontal, Vertical, BackSlash, Slash, Cross, CrossDiagonal));
ENUMERATION(RefContentType, (Page, Number, Contents, UpDownPos, Unknown));
ENUMERATION(RefType, (Bookmark, Table, Figure, Equation, Footnote, Endnote, Outline, Unknown));
ENUMERATION(ShowMode, (ShowAll, HideAll, ShowOdd, ShowEven));
ENUMERATION(TextDirection, (Horizontal, Vertical, VerticalAll));
ENUMERATION(VerticalAlign, (Top, Center, Bottom));

/// DropCapStyle alone is read from JSON by its text parser. Throws std::invalid_argument.
void parse_json_text(std::string_view text, DropCapStyle& value);

}  // namespace quirebox
