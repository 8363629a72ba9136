// Tables. Unlike drawings they are read strictly: what does not fit together is an error.
#include <algorithm>

#include "foundation/text.h"
#include "hwpx/mapping/object.h"
#include "hwpx/mapping/table.h"
#include "hwpx/reader/shape_parts.h"

namespace quirebox {
namespace {

// The length comes in 64 bits, so a 32-bit value of either sign gets here unchanged and is tested
// before it becomes a HwpUnit. `what` only names the value in the error.
HwpUnit checked_length(std::int64_t length, std::string_view what) {
    if (HwpUnit::in_range(length)) return length;
    throw invalid_structure("invalid {}: {}", {std::string(what), std::to_string(length)});
}

/// None for 0 and less, which say that nothing was saved.
std::optional<HwpUnit> saved_length(std::int32_t length, std::string_view what) {
    // This test stands before the range check, so -5 gives none and not an error. Only a positive
    // length that is too large throws.
    if (length <= 0) return {};
    return checked_length(length, what);
}

// An absent margin gives none, but in one that is present a side of 0 stays a real 0, unlike in
// saved_length. One side out of range rejects the table.
std::optional<TableMargin> decode_table_margin(const std::optional<HxTableMargin>& wire) {
    if (!wire) return {};
    return TableMargin{
        checked_length(wire->left, "table margin left"),
        checked_length(wire->right, "table margin right"),
        checked_length(wire->top, "table margin top"),
        checked_length(wire->bottom, "table margin bottom"),
    };
}

/// None when the attribute is empty.
template <class Word>
std::optional<Word> decode_word(const std::string& text, std::string_view attribute) {
    if (text.empty()) return {};
    // A word without a known spelling is an error and never falls back to a default. Only the
    // empty text leaves that choice to the caller.
    if (const auto word = find_spelling<Word>(text)) return word;
    throw invalid_structure("unsupported {} value: {}", {std::string(attribute), text});
}

// For references to border fills, where 0 stands for no reference.
std::optional<std::uint32_t> unless_zero(std::uint32_t value) {
    if (value == 0) return {};
    return value;
}

TableCell decode_cell(const HxTableCell& wire, unsigned depth, DecodeContext& context) {
    TableCell cell;
    // Without a list of paragraphs the cell still gets one empty paragraph.
    if (wire.subList) cell.paragraphs = decode_sublist(*wire.subList, depth, context);
    else cell.paragraphs.emplace_back();
    if (wire.cellSpan) {
        cell.col_span = static_cast<std::uint16_t>(wire.cellSpan->colSpan);
        cell.row_span = static_cast<std::uint16_t>(wire.cellSpan->rowSpan);
    }
    // Width and height differ: a height of 0 or less becomes none through saved_length, while the
    // width goes through length_of.
    if (wire.cellSz) {
        cell.width = length_of(wire.cellSz->width);
        cell.height = saved_length(wire.cellSz->height, "table cell height");
    }
    // The flag decides. With hasMargin at 0 a margin in the file is ignored, and its sides are not
    // checked either.
    if (wire.hasMargin != 0) cell.margin = decode_table_margin(wire.cellMargin);
    if (wire.subList) {
        cell.vertical_align = decode_word<TableVerticalAlign>(wire.subList->vertAlign, "table cell vertAlign");
        copy_text_layout(FromWire{}, *wire.subList, cell.text_layout);
    }
    cell.border_fill_id = unless_zero(wire.borderFillIDRef);
    cell.is_header = wire.header != 0;
    return cell;
}

TableRow decode_row(const HxTableRow& wire, std::size_t index, unsigned depth, DecodeContext& context) {
    context.parts.copy_room.count_objects(wire.tc.size());
    TableRow row;
    for (const HxTableCell& cell : wire.tc) {
        // The size is read before the push, so the first cell has number 0. It counts the cells of
        // this row and not the columns, so a span does not move it.
        const PathScope scope(context.path, {ParagraphPathSegment::Kind::TableCell, index, row.cells.size()});
        row.cells.push_back(decode_cell(cell, depth, context));
        // An empty optional is less than any value, so cells without a height do not count: none,
        // 1200 and 900 give 1200. If no cell has a height, the row has none.
        row.height = std::max(row.height, row.cells.back().height);
    }
    return row;
}

// A table that declares 3 rows and holds 2 is refused. Only rows are compared here, not columns.
void check_row_count(const HxTable& wire, const std::vector<TableRow>& rows) {
    if (rows.size() != wire.rowCnt)
        throw invalid_structure("Table declared rowCnt={} but contains {} <tr> elements",
                                {std::to_string(wire.rowCnt), std::to_string(rows.size())});
}

// The file's number is unsigned, and the cast brings out a negative one: 4294967295 becomes -1 and
// throws. Without this test saved_length would quietly turn it into none. 0 does become none.
std::optional<HwpUnit> decode_spacing(std::uint32_t wire) {
    const auto spacing = static_cast<std::int32_t>(wire);
    if (spacing < 0) throw invalid_structure("table cellSpacing out of range: {}", {std::to_string(spacing)});
    return saved_length(spacing, "table cellSpacing");
}

/// Whether the table stands where a new one does: on lines of its own, at the left of the column.
bool has_usual_place(const std::optional<HxTablePos>& pos) {
    // A table without a position counts as usual. With one, all seven conditions must hold, so an
    // offset of 1 is enough for false.
    return !pos || (pos->treatAsChar == 0 && pos->flowWithText == 1 && pos->allowOverlap == 0 &&
                    equal_but_for_case(pos->vertRelTo, "PARA") && equal_but_for_case(pos->horzRelTo, "COLUMN") &&
                    pos->vertOffset == 0 && pos->horzOffset == 0);
}

}  // namespace

void decode_object(const HxTable& wire, unsigned depth, DecodeContext& context, RunContents& contents) {
    // Stands before the rows, because their cells hold paragraphs that are decoded in turn with
    // the same context.
    check_nesting("table", depth);
    Table table;
    for (const HxTableRow& row : wire.tr) table.rows.push_back(decode_row(row, table.rows.size(), depth, context));
    // Needs the complete list of rows, whose cells have their is_header by now.
    mark_header_rows(table.rows);
    check_row_count(wire, table.rows);

    const HxTableSz size = wire.sz.value_or(HxTableSz{});
    table.width = saved_length(size.width, "table width");
    if (wire.caption) table.caption = decode_caption(*wire.caption, depth, context);
    // Only an empty attribute becomes Cell. An unknown word has already thrown in decode_word.
    table.page_break = decode_word<TablePageBreak>(wire.pageBreak, "table pageBreak").value_or(TablePageBreak::Cell);
    table.repeat_header = wire.repeatHeader != 0;
    table.cell_spacing = decode_spacing(wire.cellSpacing);
    table.border_fill_id = unless_zero(wire.borderFillIDRef);
    table.out_margin = decode_table_margin(wire.outMargin);
    table.in_margin = decode_table_margin(wire.inMargin);
    table.layout_cache = TableLayoutCache{saved_length(size.height, "table sz height"), has_usual_place(wire.pos)};
    // The placement is made first and then filled where it stands. Without a position it stays
    // none.
    if (wire.pos) copy_placement(FromWire{}, wire, *wire.pos, table.placement.emplace());
    table.saved_id = decode_saved_id(wire.id);
    if (wire.cellzoneList)
        for (const HxCellZone& zone : wire.cellzoneList->cellzone)
            copy_cell_zone(FromWire{}, zone, table.cell_zones.emplace_back());
    // The table joins the contents last, so an error on the way leaves no half-read table there.
    contents.emplace_back(Box<Table>(std::move(table)));
}

}  // namespace quirebox
