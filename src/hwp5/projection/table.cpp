// Tables. Files list their cells with addresses; the model has rows, and a grid that follows from the spans.
#include <algorithm>

#include "core/table_grid.h"
#include "hwp5/projection/object.h"
#include "hwpx/mapping/table.h"

namespace quirebox::hwp5 {
namespace {

/// In a document. A few bytes can claim billions of them, and real documents have next to none.
constexpr std::size_t max_placeholders = 10'000;

struct CellRecords {
    record::Hwp5Cell cell;
    Siblings paragraphs;
};

/// Sorted by their addresses.
std::vector<CellRecords> parse_cells(const Hwp5Record& control, const Hwp5Record& body, ProjectionContext& context) {
    std::vector<CellRecords> cells;
    for (const auto& [header, paragraphs] : lists_of(control)) {
        // Address order stands for file order here: a list whose header lies before the Table
        // record is no cell.
        if (header < &body) continue;  // the caption
        // The fixed fields take 28 bytes after the number of paragraphs, so a record of 30 leaves
        // 2 for that number. Read with 4, it would end inside the margins.
        auto cell = context.parse(header, record::Hwp5Cell{.has_short_count = header->data.size() == 30});
        if (!cell) continue;
        cell->col_span = std::max<std::uint16_t>(cell->col_span, 1);
        // build_table_rows relies on this: with a span of 0, a cell at row 4 could leave measure
        // at 4 rows, and index 4 would be past the end.
        cell->row_span = std::max<std::uint16_t>(cell->row_span, 1);
        cells.push_back({*cell, paragraphs});
    }
    // measure finds new rows by comparing neighbours, and build_table_rows appends cells as they
    // come, so both need this order. Cells with the same address keep that of the file.
    std::ranges::stable_sort(cells, {}, [](const CellRecords& one) { return std::pair(one.cell.row, one.cell.col); });
    return cells;
}

std::optional<HwpUnit> unless_unset(std::int64_t length) {
    if (length <= 0 || !HwpUnit::in_range(length)) return {};
    return length;
}

// ---- Cells and rows

TableCell placeholder_cell() { return {.paragraphs = {empty_paragraph()}}; }

TableCell project_cell(const CellRecords& records, const Object& table) {
    const record::Hwp5Cell& record = records.cell;
    TableCell cell{
        .paragraphs = project_paragraph_list(records.paragraphs, table.depth, table.context),
        .col_span = record.col_span,
        .row_span = record.row_span,
        .width = length_of(record.width),
        .height = unless_unset(record.height),
        .border_fill_id = unless_zero<std::uint32_t>(record.border_fill),
        .text_layout = project_text_layout(record.attribute),
        .is_header = bit(record.attribute, 18),
    };
    if (cell.paragraphs.empty()) cell.paragraphs.push_back(empty_paragraph());
    if (bit(record.attribute, 16))
        cell.margin = project_margins(record.margins);  // else they are left over from before
    // Two bits give 0 to 3, and the cast needs the enumeration to follow codes 0 to 2. An
    // attribute of 0x40 gives 2; 0x60 gives 3, which is reported and leaves the default.
    if (const std::uint32_t align = bits(record.attribute, 5, 6); align < 3)
        cell.vertical_align = static_cast<TableVerticalAlign>(align);
    else
        table.context.fall_back("table.cell.vertical_align",
                                "row={} col={} unknown_hwp5_table_cell_vertical_align_raw={}; dropping_vertical_align",
                                record.row, record.col, align);
    return cell;
}

// Reads what mark_header_rows has set, so it must run after it, and it changes no row. A row with
// 1 of 3 cells marked is mixed; one with 3 of 3 is collected, and reported after the mixed ones.
void warn_of_marks_outside_header(const std::vector<TableRow>& rows, ProjectionContext& context) {
    std::vector<std::size_t> late;
    for (std::size_t i = 0; i < rows.size(); ++i) {
        const std::size_t cells = rows[i].cells.size(),
                          marked = std::ranges::count_if(rows[i].cells, &TableCell::is_header);
        if (marked == 0 || rows[i].is_header) continue;
        if (marked == cells) late.push_back(i);
        else
            context.fall_back(
                "table.header_row",
                "mixed_hwp5_table_header_cells row={} header_cells={} total_cells={}; defaulting_to=non_header_row", i,
                marked, cells);
    }
    for (const std::size_t row : late)
        context.fall_back("table.header_row",
                          "non_leading_hwp5_table_header_row row={}; demoting_to=non_header_row (HWPX "
                          "requires a single leading header block)",
                          row);
}

bool has_grid(const Table& table) try { return build_table_grid(table).cols > 0; } catch (const TableGridError&) {
    return false;
}

/// A row may be without cells only where those above reach into it. Returns the rows that it has filled.
std::vector<std::size_t> fill_uncovered_rows(Table& table) {
    std::vector<std::size_t> filled_rows;
    const auto is_empty = [](const TableRow& row) { return row.cells.empty(); };
    // The grid is built only if some row is empty, and it answers for the table as a whole: if it
    // holds, the empty rows stay as they are, otherwise each of them gets a cell.
    if (std::ranges::none_of(table.rows, is_empty) || has_grid(table)) return filled_rows;
    for (std::size_t i = 0; i < table.rows.size(); ++i) {
        if (!is_empty(table.rows[i])) continue;
        table.rows[i].cells.push_back(placeholder_cell());
        filled_rows.push_back(i);
    }
    return filled_rows;
}

/// How many rows a table has, and how many cells or rows of them the file has no record of.
struct Extent {
    std::size_t rows, placeholders;
};

// Without cells the record decides: 3 rows and 4 columns need 12 placeholders, and a count of 0 is
// taken as 1. With cells, 2 rows in the record and a cell at row 3 that spans 2 give 5 rows. The
// placeholders are then an upper bound, since a row under a span may stay empty.
Extent measure(const record::TableRecord& record, const std::vector<CellRecords>& cells) {
    std::size_t rows = std::max<std::size_t>(record.rows, 1), rows_with_cells = 0;
    if (cells.empty()) return {rows, rows * std::max<std::size_t>(record.cols, 1)};
    for (std::size_t i = 0; i < cells.size(); ++i) {
        rows = std::max<std::size_t>(rows, cells[i].cell.row + cells[i].cell.row_span);
        rows_with_cells += i == 0 || cells[i].cell.row != cells[i - 1].cell.row;
    }
    return {rows, rows - rows_with_cells};
}

void build_table_rows(const std::vector<CellRecords>& cells, const Object& object, Table& table) {
    for (const CellRecords& records : cells) {
        TableRow& row = table.rows[records.cell.row];
        row.cells.push_back(project_cell(records, object));
        // An empty optional is less than any value, so cells without a height do not undo that of
        // others.
        row.height = std::max(row.height, row.cells.back().height);
    }
    // Filling comes before the marking of header rows, so that the placeholders are in place for
    // it.
    const std::vector<std::size_t> filled_rows = fill_uncovered_rows(table);
    mark_header_rows(table.rows);
    warn_of_marks_outside_header(table.rows, object.context);
    for (const std::size_t row : filled_rows)
        object.context.fall_back(
            "table.covered_row",
            "uncovered_empty_hwp5_table_row row={}; inserting_placeholder_cell (row has no cells and is "
            "not covered by row spans)",
            row);
}

// ---- The table as a whole

/// The height that a cell needs for its saved lines.
std::int64_t needed_height(const TableCell& cell, const Table& table) {
    // Saved lines at 0 and 1600, each 1000 high, give a bottom of 2600; with margins of 141 above
    // and below, the cell needs 2882, or its own height if that is larger. The sums have 64 bits,
    // so extreme positions do not overflow.
    std::int64_t bottom = 0;
    for (const Paragraph& paragraph : cell.paragraphs)
        if (paragraph.layout_cache)
            for (const LineSeg& line : paragraph.layout_cache->lines)
                bottom = std::max(bottom, std::int64_t{line.vertpos} + line.vertsize);
    // The dereference needs in_margin, so apply_table_properties must have run before any height
    // is computed.
    const TableMargin margin = cell.margin.value_or(*table.in_margin);
    return std::max<std::int64_t>(bottom + margin.top.value + margin.bottom.value, cell.height.value_or(0).value);
}

/// That of all rows together; none when cells reach over several.
std::optional<HwpUnit> height_of_rows(const Table& table) {
    std::int64_t height = table.cell_spacing.value_or(0).value * (std::ssize(table.rows) - 1);
    for (const TableRow& row : table.rows) {
        std::int64_t highest = 0;
        for (const TableCell& cell : row.cells) {
            if (cell.row_span != 1) return {};
            highest = std::max(highest, needed_height(cell, table));
        }
        height += highest;
    }
    return unless_unset(height);
}

// `code` indexes an array of four without a check, so it must be at most 3; the caller takes it
// from two bits.
TablePageBreak project_page_break(std::uint32_t code, ProjectionContext& context) {
    using enum TablePageBreak;
    if (code == 3)
        context.fall_back("table.page_break", "unknown_hwp5_table_page_break_raw={}; defaulting_to=cell", code);
    return std::array{None, Table, Cell, Cell}[code];
}

void apply_table_properties(const record::TableRecord& record, Object& object, Table& table) {
    table.width = unless_unset(object.header.width);
    table.caption = object.take_caption();
    table.page_break = project_page_break(bits(record.attribute, 0, 1), object.context);
    table.repeat_header = bit(record.attribute, 2);
    table.cell_spacing = unless_unset(record.cell_spacing);
    table.border_fill_id = unless_zero<std::uint32_t>(record.border_fill);
    table.inst_id = object.id();
    table.out_margin = project_margins(object.header.margins);
    table.in_margin = project_margins(record.margins);
    table.placement = object.placement;
    for (const record::CellZone& zone : record.zones)
        table.cell_zones.push_back({zone.start_row, zone.start_col, zone.end_row, zone.end_col, zone.border_fill});
}

/// The rows do not tell how far floating objects have stretched them, nor where a table was cut with the cell around
/// it.
std::optional<HwpUnit> saved_height(const Table& table, const Object& object, bool holds_floating_objects) {
    const std::optional<HwpUnit> own = unless_unset(object.header.height), of_rows = height_of_rows(table);
    const bool may_be_cut_in_cell =
        object.depth > 0 && !object.placement.treat_as_char && table.page_break != TablePageBreak::None;
    // With 5000 in the file and 7000 from the rows, a table at depth 0 gets 7000, but 5000 if it
    // holds floating objects. The file also decides when the rows give no height.
    return !of_rows || (own && (holds_floating_objects || may_be_cut_in_cell)) ? own : of_rows;
}

}  // namespace

void project_table(const Hwp5Control& control, unsigned depth, ProjectionContext& context, RunContents& contents) {
    const Hwp5Record* body = control.record.child(RecordKind::Table);
    if (!body) return context.drop_unsupported(control);
    const auto record = parse_leniently<record::TableRecord>(body->data);
    const std::vector<CellRecords> cells = parse_cells(control.record, *body, context);
    const Extent extent = measure(record, cells);
    // The subtraction cannot wrap as long as each addition to the sum passes this test first. With
    // 9,990 used, a table that needs 10 fits, and one that needs 11 is dropped before its rows are
    // allocated.
    if (extent.placeholders > max_placeholders - context.placeholders) {
        control.record.fate = Hwp5Record::Dropped;
        return context.drop("table", "table needs {} placeholder cells, and a document may have {}; dropping table",
                            extent.placeholders, max_placeholders);
    }
    context.placeholders += extent.placeholders;

    Object object(control, body, depth, context, contents);
    Box<Table> table;
    table->rows.resize(extent.rows);
    // The quotient is the number of columns, at least 1: 12 placeholders in 3 rows give 4 each. No
    // row is left empty, so fill_uncovered_rows adds nothing.
    if (cells.empty())
        for (TableRow& row : table->rows) row.cells.assign(extent.placeholders / extent.rows, placeholder_cell());
    // Must be read before the cells are projected; the difference afterwards tells whether they
    // brought floating objects.
    const std::size_t floating_before = context.floating_objects;
    build_table_rows(cells, object, *table);
    apply_table_properties(record, object, *table);
    table->layout_cache = TableLayoutCache{saved_height(*table, object, context.floating_objects > floating_before)};
    contents.emplace_back(std::move(table));
}

}  // namespace quirebox::hwp5
