// Tables.
#include <algorithm>

#include "core/table_grid.h"
#include "hwpx/mapping/table.h"
#include "hwpx/writer/shape_parts.h"

namespace quirebox {
namespace {

constexpr std::uint32_t default_border_fill = 3;
constexpr HwpUnit default_width = 42520;      // of the text on an A4 page
constexpr HwpUnit default_row_height = 1282;  // a line of 10 point between the usual margins

// Finds the first body row and then any header row after it. Header, body, header throws with
// index 2; a table of header rows alone passes, as does an empty one.
void check_header_rows(const std::vector<TableRow>& rows) {
    const auto body = std::ranges::find(rows, false, &TableRow::is_header);
    const auto late = std::find_if(body, rows.end(), [](const TableRow& row) { return row.is_header; });
    if (late != rows.end())
        throw invalid_structure("non-leading table header row at index {}; header rows must form a leading block",
                                {std::to_string(late - rows.begin())});
}

HxCellZoneList encode_zones(const std::vector<CellZone>& zones) {
    HxCellZoneList wire;
    for (const CellZone& zone : zones) copy_cell_zone(ToWire{}, wire.cellzone.emplace_back(), zone);
    return wire;
}

HxTableMargin encode_margin(const std::optional<TableMargin>& margin, const HxTableMargin& usual) {
    HxTableMargin wire = usual;
    if (margin) copy_margin(ToWire{}, wire, *margin);
    return wire;
}

/// Border fills count from 1.
std::uint32_t border_fill_or(std::uint32_t usual, std::optional<std::uint32_t> own) { return own > 0U ? *own : usual; }

// The table's own width counts if it is positive; a missing one compares as less than zero and
// falls through. Otherwise the cells of the first row are added up, since no span from above can
// take room in that row: 10000 and 20000 give 30000. The sum is kept in 64 bits so that many wide
// cells cannot overflow it.
HwpUnit width_of(const Table& table) {
    if (table.width > HwpUnit()) return *table.width;
    if (table.rows.empty()) return default_width;
    std::int64_t width = 0;
    for (const TableCell& cell : table.rows[0].cells) width += cell.width.value;
    return length_of(width);
}

/// What cells without a height of their own take: the row's, unless another cell of it has one.
std::int32_t common_height(const TableRow& row) {
    // With a row height of 2000 and no cell heights, each cell gets 2000. If one cell has 1500 of
    // its own, the others get 0.
    const bool is_set = std::ranges::any_of(row.cells, [](const TableCell& cell) { return cell.height.has_value(); });
    return is_set ? 0 : row.height.value_or(0).value;
}

/// What a row says of itself alone. Readers give it the height of its highest cell, which may be that of several rows.
HwpUnit own_height(const TableRow& row) {
    // A row height of 3000 that equals the height of a cell spanning two rows is taken to be that
    // of both rows, so the row itself counts as having none.
    const auto explains = [&](const TableCell& cell) { return cell.row_span > 1 && cell.height == row.height; };
    return std::ranges::any_of(row.cells, explains) ? HwpUnit() : row.height.value_or(0);
}

/// The least height in which each cell finds room within the rows that it spans.
std::int64_t height_of(const std::vector<TableRow>& rows) {
    // Edges only move down, and rows are handled from the top, so edges[i] is final when row i is
    // reached. Take two rows without heights, the first with a plain cell and one of 3000 that
    // spans both: the edges become 0, 1282 and 3000, and the plain cell of the second row needs
    // just 2564, so the result is 3000.
    std::vector<std::int64_t> edges(rows.size() + 1);  // above each row and below the last
    for (std::size_t i = 0; i < rows.size(); ++i) {
        const std::int32_t own = std::max(own_height(rows[i]).value, 0);
        // Carries the edge down even for a row without cells, whose room is taken by spans from
        // above.
        edges[i + 1] = std::max(edges[i + 1], edges[i] + own);
        const std::int32_t usual = own > 0 ? own : default_row_height.value;
        for (const TableCell& cell : rows[i].cells) {
            const std::int32_t needed = cell.height > HwpUnit() ? cell.height->value : usual;
            // A span of 0 counts as 1, and one that reaches past the table ends at its last edge:
            // in the last of three rows, a span of 5 gives edge 3.
            std::int64_t& bottom = edges[std::clamp(i + cell.row_span, i + 1, rows.size())];
            bottom = std::max(bottom, edges[i] + needed);
        }
    }
    return edges.back();
}

/// The saved height, or else that of the rows.
HwpUnit height_of(const Table& table) {
    if (table.layout_cache && table.layout_cache->saved_sz_height > HwpUnit())
        return *table.layout_cache->saved_sz_height;
    const std::int64_t height = height_of(table.rows);
    // A table without rows has the height 0 and takes the default. The cap comes before the
    // narrowing to HwpUnit.
    return height > 0 ? HwpUnit(std::min<std::int64_t>(height, HwpUnit::max)) : default_row_height;
}

// Reads the border fill and inner margin of the table as fallbacks, so both must be set before any
// cell is encoded. The header flag, address and height are left for encode_rows to fill in.
HxTableCell encode_table_cell(const TableCell& cell, const HxTable& table, unsigned depth, EncodeContext& context) {
    context.copy_room.count_objects(1);
    if (cell.background) context.leave_out("the background colour of a cell");
    const std::string_view alignment = wire_name(cell.vertical_align.value_or(TableVerticalAlign::Top));
    HxSubList text = encode_sub_list(cell.paragraphs, alignment, depth, context);
    copy_text_layout(ToWire{}, text, cell.text_layout);
    return {
        .hasMargin = cell.margin.has_value(),
        .borderFillIDRef = border_fill_or(table.borderFillIDRef, cell.border_fill_id),
        .subList = std::move(text),
        .cellSpan = HxCellSpan{cell.row_span, cell.col_span},
        .cellSz = HxCellSz{.width = cell.width.value},
        .cellMargin = encode_margin(cell.margin, *table.inMargin),
    };
}

void encode_rows(const Table& table, HxTable& wire, unsigned depth, EncodeContext& context) {
    const TableGrid grid = compute_cell_addresses(table);
    wire.rowCnt = static_cast<std::uint32_t>(table.rows.size());
    wire.colCnt = grid.cols;
    wire.tr.reserve(table.rows.size());
    // The grid's anchors are read in step with the cells, row by row, so the iterator must advance
    // exactly once for each cell.
    auto address = grid.anchors.begin();
    for (const TableRow& row : table.rows) {
        const std::int32_t height = common_height(row);
        auto& cells = wire.tr.emplace_back().tc;
        cells.reserve(row.cells.size());
        for (const TableCell& cell : row.cells) {
            // The size is still the index of this cell, because the cell is added in the next
            // statement.
            const PathScope scope(context.path, {ParagraphPathSegment::Kind::TableCell, address->row, cells.size()});
            HxTableCell& written = cells.emplace_back(encode_table_cell(cell, wire, depth, context));
            written.header = row.is_header || cell.is_header;
            written.cellAddr = HxCellAddr{address->col, address->row};
            written.cellSz->height = cell.height ? cell.height->value : height;
            ++address;
        }
    }
}

}  // namespace

HxTable encode_object(const Table& table, unsigned depth, EncodeContext& context) {
    check_nesting("table", depth);
    check_header_rows(table.rows);
    // Checked before encode_rows computes the grid, so that an oversized table is turned down
    // first.
    if (const std::uint64_t area = table_grid_area(table); area > grid_position_limit)
        throw invalid_structure("table covered area {} exceeds the {}-position placement cap",
                                {std::to_string(area), std::to_string(grid_position_limit)});
    const std::int32_t spacing = table.cell_spacing.value_or(0).value;
    // A negative value would wrap in the unsigned field: -1 would become 4294967295.
    if (spacing < 0) throw invalid_structure("table cell_spacing out of HWPX u32 range: {}", {std::to_string(spacing)});

    HxTable wire;
    wire.pageBreak = wire_name(table.page_break);
    wire.repeatHeader = table.repeat_header;
    wire.cellSpacing = static_cast<std::uint32_t>(spacing);
    wire.borderFillIDRef = border_fill_or(default_border_fill, table.border_fill_id);
    wire.inMargin = encode_margin(table.in_margin, {510, 510, 141, 141});
    if (!table.cell_zones.empty()) wire.cellzoneList = encode_zones(table.cell_zones);
    encode_rows(table, wire, depth, context);
    const HwpUnit width = width_of(table);
    encode_place(wire, "TABLE", width, height_of(table), table.placement.value_or(block_placement()),
                 encode_margin(table.out_margin, {283, 283, 283, 283}));
    wire.id = inst_id_or_next_shape_id(own_id(table), context);
    if (table.caption) wire.caption = encode_caption(*table.caption, width, depth, context);
    return wire;
}

}  // namespace quirebox
