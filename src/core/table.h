// Tables: rows of cells that hold paragraphs.
#pragma once

#include "core/image.h"

namespace quirebox {

// A new Table starts with Cell, so a table for which nothing is set may be split between its
// cells.
ENUMERATION_AS(TablePageBreak, (Cell, Table, None), (cell, table, none), "How a table may be split across pages.",
               {
                   "Split the table at cell boundaries.",
                   "Split the table as a whole unit.",
                   "Do not split the table across pages.",
               });

ENUMERATION_AS(TableVerticalAlign, (Top, Center, Bottom), (top, center, bottom),
               "Vertical alignment of content inside a cell.",
               {
                   "Align the content to the top edge.",
                   "Centre the content vertically.",
                   "Align the content to the bottom edge.",
               });

// Where a cell stands on the table's grid follows from the order of the cells and their spans.
struct TableCell {
    RECORD(TableCell, "One cell.");
    // A run can hold a table again, so cells nest, and core/paragraph.h is included at the end of
    // this header instead of the top. validate_document refuses a cell without paragraphs, so a
    // blank cell still needs one.
    FIELD(std::vector<Paragraph>, paragraphs, required, "The cell's rich content.");
    // The grid counts a span of 0 as 1, but validate_document throws InvalidSpan for it. A cell in
    // column 2 with a span of 3 covers columns 2 to 4.
    FIELD(std::uint16_t, col_span, required, "Number of columns this cell spans. Must be >= 1.") = 1;
    // A cell in row 1 with a span of 2 also covers row 2, whose own cells have to make room for
    // it. build_table_grid throws when the span reaches below the last row.
    FIELD(std::uint16_t, row_span, required, "Number of rows this cell spans. Must be >= 1.") = 1;
    FIELD(HwpUnit, width, required, "Cell width.");
    FIELD(std::optional<HwpUnit>, height, omitted, "Explicit cell height.");
    FIELD(std::optional<Color>, background, nullable, "Cell background colour.");
    FIELD(std::optional<std::uint32_t>, border_fill_id, omitted, "Border/fill reference of this cell.");
    FIELD(std::optional<TableMargin>, margin, omitted, "Cell-local margins, overriding the table's in_margin.");
    FIELD(std::optional<TableVerticalAlign>, vertical_align, omitted, "Vertical alignment of the cell's content box.");
    FIELD(TextLayout, text_layout, kept, "How the cell's lines run.");
    FIELD(bool, is_header, kept, "The cell is marked as header, be its row a header row or not.") = false;
};

struct TableRow {
    RECORD(TableRow, "One row.");
    // The index in this list is not the column: below a cell in column 0 that spans two rows, the
    // first cell here stands in column 1. The list may be empty when cells from above fill the
    // whole row.
    FIELD(std::vector<TableCell>, cells, required, "The cells of this row, left to right.");
    FIELD(std::optional<HwpUnit>, height, nullable, "Fixed row height; unset means auto-height.");
    // Header rows have to begin at row 0 and follow each other without a gap, or validate_document
    // throws HeaderRowOutsideBlock.
    FIELD(bool, is_header, defaulted, "Whether this row belongs to the table's leading header-row block.") = false;
};

struct TableLayoutCache {
    RECORD(TableLayoutCache, "Geometry that the word processor saved with the table.");
    FIELD(std::optional<HwpUnit>, saved_sz_height, nullable,
          "The saved height; of a table split across pages, that of its first fragment.");
    FIELD(bool, default_flow_pos, required, "Whether the saved position was the default inline flow.") = false;
};

/// A range of the grid, ends included, with a border around it and a fill behind its cells.
struct CellZone {
    // With both ends included, a range covers end - start + 1 rows or columns, so the default
    // values describe the one position (0, 0).
    std::uint32_t start_row = 0, start_col = 0, end_row = 0, end_col = 0;
    std::uint32_t border_fill_id = 0;
    bool operator==(const CellZone&) const = default;
};

struct Table {
    RECORD(Table, "A table.");
    // The index here is the row number on the grid. validate_document refuses a table without
    // rows.
    FIELD(std::vector<TableRow>, rows, required, "The rows, top to bottom.");
    FIELD(std::optional<HwpUnit>, width, nullable, "Explicit table width; unset means auto-width.");
    FIELD(std::optional<Caption>, caption, nullable, "The table's caption.");
    FIELD(TablePageBreak, page_break, defaulted, "How the table may be split across pages.") = TablePageBreak::Cell;
    FIELD(bool, repeat_header, defaulted,
          "Whether the leading header-row block repeats on every page the table continues on.") = true;
    FIELD(std::optional<HwpUnit>, cell_spacing, omitted, "Explicit spacing between cells.");
    FIELD(std::optional<std::uint32_t>, border_fill_id, omitted, "Table-level border/fill reference.");
    FIELD(std::optional<ObjectId>, inst_id, omitted, "The table's instance id, the target of cross-references.");
    FIELD(std::optional<TableMargin>, out_margin, omitted, "Outer margins around the table.");
    FIELD(std::optional<TableMargin>, in_margin, omitted, "Default inner margins of the cells.");
    FIELD(std::optional<TableLayoutCache>, layout_cache, omitted, "Saved geometry, filled only by readers.");
    FIELD(std::optional<ObjectPlacement>, placement, kept, "Placement and text flow, as read.");
    FIELD(SavedId, saved_id, kept, "");
    FIELD(std::vector<CellZone>, cell_zones, kept, "Borders and fills over ranges of cells, as read.");
};

}  // namespace quirebox

#include "core/paragraph.h"
