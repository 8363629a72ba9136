// The geometry of a section's pages and columns.
#pragma once

#include <optional>
#include <vector>

#include "foundation/enumerations.h"

namespace quirebox {

/// A new value is an A4 page in portrait orientation with margins of 20 mm.
struct PageSettings {
    RECORD(PageSettings, "Page dimensions and margins of a section.");
    // In units of 1/7200 inch: 210 mm / 25.4 * 7200 = 59527.6, rounded to 59528. The height of 297
    // mm gives 84189 in the same way.
    FIELD(HwpUnit, width, required, "Page width.") = {59528};
    FIELD(HwpUnit, height, required, "Page height.") = {84189};
    // 20 mm are 5669.3 units, rounded down. Between both side margins a new page leaves 59528 - 2
    // * 5669 = 48190 units for text.
    FIELD(HwpUnit, margin_left, required, "Left margin.") = {5669};
    FIELD(HwpUnit, margin_right, required, "Right margin.") = {5669};
    FIELD(HwpUnit, margin_top, required, "Top margin.") = {5669};
    FIELD(HwpUnit, margin_bottom, required, "Bottom margin.") = {5669};
    // 10 mm, half of the top margin, so that the header starts inside that margin.
    FIELD(HwpUnit, header_margin, required, "Distance from the page top to the header baseline.") = {2835};
    FIELD(HwpUnit, footer_margin, required, "Distance from the page bottom to the footer baseline.") = {2835};
    FIELD(HwpUnit, gutter, omitted, "Binding gutter width; 0 means no gutter.");
    FIELD(GutterType, gutter_type, defaulted, "Where the gutter lies.") = GutterType::LeftOnly;
    FIELD(bool, mirror_margins, defaulted, "Mirror the left and right margins on even pages.") = false;
    // A landscape A4 page still has width 59528 and height 84189, so code that needs the real
    // extent must swap the two when this is set.
    FIELD(bool, landscape, defaulted,
          "Landscape orientation; width and height stay in portrait order even then.") = false;
};

ENUMERATION(ColumnType, (Newspaper, Parallel), "How text flows between columns.",
            {
                "Text flows from one column to the next; the most common kind.",
                "Each column is independent, for side-by-side texts.",
            });

ENUMERATION(ColumnLayoutMode, (Left, Right, Mirror), "How columns are balanced.",
            {
                "Balance towards the left column; the most common mode.",
                "Balance towards the right column.",
                "Symmetric balance, mirrored on odd and even pages.",
            });

// As the last gap is 0, the widths and gaps of all columns add up to the full width: two columns
// of 23595 with a gap of 1000 fill 48190.
struct ColumnDef {
    RECORD(ColumnDef, "One column.");
    FIELD(HwpUnit, width, required, "Column width.");
    FIELD(HwpUnit, gap, required, "Space after this column; 0 for the last one.");
};

struct ColumnLine {
    RECORD(ColumnLine, "The separator line between columns.");
    FIELD(BorderLineType, line_type, required, "Line style.") = BorderLineType::Solid;
    FIELD(HwpUnit, width, required, "Line thickness.");
    FIELD(Color, color, required, "Line colour.");
};

// A new value has an empty list of columns, so the columns must be added before it describes a
// layout.
struct ColumnSettings {
    RECORD(ColumnSettings, "A multi-column layout.");
    FIELD(ColumnType, column_type, required, "How text flows between the columns.") = ColumnType::Newspaper;
    FIELD(ColumnLayoutMode, layout_mode, required, "How the columns are balanced.") = ColumnLayoutMode::Left;
    FIELD(std::vector<ColumnDef>, columns, required, "The columns, left to right.");
    // Absent means that no line is drawn.
    FIELD(std::optional<ColumnLine>, col_line, omitted, "Separator line drawn between the columns.");
    // With 3, the paragraphs 0 to 2 come before the setting. Inserting or removing paragraphs
    // ahead of it makes the index stale.
    FIELD(std::optional<std::uint32_t>, body_paragraph, kept,
          "Index of the body paragraph that held the setting; it applies from there on.");
};

}  // namespace quirebox
