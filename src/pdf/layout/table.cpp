#include "pdf/layout/table.h"

#include <algorithm>
#include <functional>

#include "core/table_grid.h"
#include "pdf/layout/flow.h"

namespace quirebox::pdf {
namespace {

/// By how much our sums may differ from the word processor's: for whole rows, and for those that it has cut.
constexpr double rounding = 10, slack = 150;

/// One line of usual text with the margins of its cell.
constexpr double lowest_row = 1282;

/// One marked cell is enough to make the word processor repeat a row.
std::size_t count_header_rows(const Table& table) {
    const auto is_header = [](const TableRow& row) {
        return row.is_header || std::ranges::any_of(row.cells, &TableCell::is_header);
    };
    return table.repeat_header ? std::ranges::find_if_not(table.rows, is_header) - table.rows.begin() : 0;
}

}  // namespace

// ---- Measuring

TableLayout::TableLayout(const Table& table, Context& context)
    : table_(table),
      context_(context),
      spacing_(table.cell_spacing.value_or(HwpUnit()).value),
      ending_(table.rows.size()),
      header_rows_(count_header_rows(table)) {
    if (table_grid_area(table) > grid_position_limit)
        context.faults.fail(RenderFault::INVALID_CACHE, "the cells of a table span too many rows and columns");
    add_cells();
    for (Cell& cell : cells_) ending_[cell.end_row - 1].push_back(&cell);
    find_column_edges();
    find_row_edges();
    make_room_for_objects();
    make_up_for_lost_lines();
    find_seams();
}

void TableLayout::add_cells() {
    const TableGrid grid = compute_cell_addresses(table_);
    context_.budget.spend(price::thing * (grid.anchors.size() + table_.cell_zones.size()) + price::point * grid.rows +
                          price::step * table_grid_area(table_));
    cells_.reserve(grid.anchors.size());
    for (const GridAnchor& anchor : grid.anchors) {
        const PathScope scope(context_.faults.path, {Step::TableCell, anchor.row, anchor.cell_index});
        const TableCell& model = table_.rows[anchor.row].cells[anchor.cell_index];
        Cell& cell = cells_.emplace_back(&model, anchor.row, std::min(anchor.row + anchor.row_span, grid.rows),
                                         anchor.col, anchor.col + anchor.col_span);
        cell.margin = margins_of(model, table_);
        cell.border = context_.styles.border_fill(model.border_fill_id);
        if (model.border_fill_id && !cell.border)
            context_.faults.fail(RenderFault::STYLE_UNAVAILABLE,
                                 "border fill " + std::to_string(*model.border_fill_id));
        refuse_vertical_text(model.text_layout.direction, model.paragraphs, context_);
        cell.parts = lay_out_list(model.paragraphs, model.width.value - cell.margin.width(), context_);
        double content = cell.margin.height();
        for (const Block& part : cell.parts) content += part.height;
        cell.height = std::max<double>(model.height.value_or(HwpUnit()).value, content);
        if (cell.first_row < header_rows_) header_rows_ = std::max(header_rows_, cell.end_row);
    }
}

/// Of the cells that end at an edge, the widest of those with the smallest span says where that is.
void TableLayout::find_column_edges() {
    std::vector<const Cell*> order;
    for (const Cell& cell : cells_) order.push_back(&cell);
    std::ranges::stable_sort(order, {}, [](const Cell* cell) {
        return std::tuple(cell->end_column, cell->end_column - cell->first_column, -cell->model->width.value);
    });
    for (const Cell* cell : order) {
        const double start = std::prev(column_edges_.upper_bound(cell->first_column))->second;
        column_edges_.try_emplace(cell->end_column, start + spacing_ + std::max(cell->model->width.value, 0));
    }
}

/// What a cell needs beyond the rows above goes to its last row.
void TableLayout::find_row_edges() {
    for (const std::vector<Cell*>& cells : ending_) {
        double edge = row_edges_.back();
        for (const Cell* cell : cells) edge = std::max(edge, row_edges_[cell->first_row] + spacing_ + cell->height);
        row_edges_.push_back(edge);
    }
}

/// Objects that go with the text make their cell grow, even if they lie over it. Our idea of their place can be off, so
/// the saved height is the limit, unless it is so much less that it must be that of a first piece.
void TableLayout::make_room_for_objects() {
    std::vector<double> growths;
    double wanted = height();
    for (const std::vector<Cell*>& cells : ending_) {
        double lack = 0;
        for (const Cell* cell : cells) {
            double bottom = row_edges_[cell->first_row] + spacing_ + cell->margin.height();
            for (const Block& part : cell->parts) bottom += std::max(part.height, part.reach);
            lack = std::max(lack, bottom - row_edges_[cell->end_row]);
        }
        wanted += growths.emplace_back(lack);
    }
    const bool floats = !table_.placement || !table_.placement->treat_as_char;
    const bool was_cut = floats && can_be_split() && saved_height() < wanted - lowest_row;
    double spare = was_cut || saved_height() == 0 ? endless : std::max(saved_height() - height(), 0.0);
    for (double& growth : growths) spare -= growth = std::min(growth, spare);
    grow_rows(growths);
}

/// A paragraph that was edited has no saved lines, but the table still has the height that they gave it. What is
/// missing of that goes to the rows of such paragraphs, to the lowest first.
void TableLayout::make_up_for_lost_lines() {
    const auto has_lost_lines = [&](std::size_t row) {
        return std::ranges::any_of(ending_[row], [](const Cell* cell) {
            return !std::ranges::all_of(cell->model->paragraphs, has_saved_lines);
        });
    };
    if (saved_height() <= height()) return;
    std::vector<double> heights, short_rows;
    for (std::size_t row = 0; row < ending_.size(); ++row) {
        heights.push_back(row_edges_[row + 1] - row_edges_[row]);
        if (has_lost_lines(row)) short_rows.push_back(heights.back());
    }
    std::ranges::sort(short_rows);
    double shared = saved_height() - height(), level = endless;
    for (std::size_t i = 0; i < short_rows.size() && short_rows[i] < level; ++i)
        level = (shared += short_rows[i]) / static_cast<double>(i + 1);
    std::vector<double> growths;
    for (std::size_t row = 0; row < heights.size(); ++row)
        growths.push_back(has_lost_lines(row) ? std::max(level - heights[row], 0.0) : 0);
    grow_rows(growths);
}

void TableLayout::grow_rows(const std::vector<double>& growths) {
    double shift = 0;
    for (std::size_t row = 0; row < growths.size(); ++row) {
        row_edges_[row + 1] += shift += growths[row];
        if (growths[row] == 0) continue;
        for (Cell* cell : ending_[row]) cell->height = row_edges_[row + 1] - row_edges_[cell->first_row] - spacing_;
    }
}

/// A cell whose own lines are split is known to have been cut, merged or not.
void TableLayout::find_seams() {
    std::vector<int> changes(row_edges_.size());  // in the number of cells that span an edge
    for (const Cell& cell : cells_) {
        if (cell.parts.size() > 1) continue;
        ++changes[cell.first_row + 1];
        --changes[cell.end_row];
    }
    for (int spanning = 0; const int change : changes)
        seams_.push_back((spanning += change) == 0 ? seams_.size() : seams_.back());
}

/// Objects count as far as the cell has grown for them.
double TableLayout::Cell::next_need() const {
    if (!parts_left()) return 0;
    const Block& part = parts[next_part];
    return std::max(part.height + margin.height(), std::min(part.reach + margin.height(), height));
}

bool TableLayout::has_split_cells() const {
    return std::ranges::any_of(cells_, [](const Cell& cell) { return cell.parts.size() > 1; });
}

double saved_height(const Table& table) {
    return table.layout_cache ? table.layout_cache->saved_sz_height.value_or(HwpUnit()).value : 0;
}

bool TableLayout::was_saved_in_pieces() const { return saved_height() > 0 && saved_height() < height() - slack; }

std::optional<double> TableLayout::first_piece() const {
    if (was_saved_in_pieces() && saved_height() <= context_.body.height) return saved_height();
    const auto split = std::ranges::find_if(cells_, [](const Cell& cell) { return cell.parts.size() > 1; });
    if (split == cells_.end()) return {};
    return row_edges_[split->first_row] + spacing_ + split->next_need();
}

double TableLayout::least_piece() const {
    const std::size_t row = std::min(header_rows_, ending_.size() - 1);
    const bool is_cut = std::ranges::any_of(ending_[row], [](const Cell* cell) { return cell->parts.size() > 1; });
    if (!is_cut && table_.page_break != TablePageBreak::Cell) return row_edges_[row + 1];
    double least = row_edges_[row];
    for (const Cell* cell : ending_[row]) least = std::max(least, row_edges_[cell->first_row] + cell->next_need());
    return least;
}

// ---- Cutting

Block TableLayout::take_all() {
    std::vector<Cell*> all;
    for (Cell& cell : cells_) all.push_back(&cell);
    return draw({0, row_edges_}, all);
}

/// Draws the header rows from copies, before the first piece takes their content.
void TableLayout::keep_header() {
    std::vector<Cell> copies(cells_.begin(), std::ranges::lower_bound(cells_, header_rows_, {}, &Cell::first_row));
    std::vector<Cell*> cells;
    for (Cell& copy : copies) cells.push_back(&copy);
    header_ = draw({0, {row_edges_.begin(), row_edges_.begin() + header_rows_ + 1}}, cells);
    header_->footnotes.clear();
    header_->hidings.clear();
}

Block TableLayout::take(double room) {
    Block piece;
    if (!header_) {
        keep_header();
    } else if (header_rows_ > 0 && next_row_ >= header_rows_ && header_->height < room / 2) {
        header_->pay_for_copy(context_.budget);
        piece = *header_;
        piece.height -= spacing_;
    }
    context_.budget.spend(price::thing * (1 + open_cells_.size() + table_.cell_zones.size()));

    room -= piece.height + spacing_;
    Rows rows = choose_rows(room);
    for (; next_cell_ < cells_.size() && cells_[next_cell_].first_row < rows.end(); ++next_cell_)
        open_cells_.push_back(&cells_[next_cell_]);
    const auto goes_on = [&](const Cell* cell) { return cell->end_row > next_row_; };
    // A merged cell that is cut reaches down to the foot, and the last row with it.
    if (table_.page_break == TablePageBreak::Cell && std::ranges::any_of(open_cells_, goes_on))
        rows.edges.back() = std::max(rows.edges.back(), room);
    Block body = draw(rows, open_cells_);
    std::erase_if(open_cells_, std::not_fn(goes_on));
    const double top = std::exchange(piece.height, piece.height + body.height);
    piece.merge(std::move(body), {0, top});
    return piece;
}

/// Takes rows while they fit. A row is cut where the lines of one of its cells go on at the top again, or where only
/// its empty height is too much.
TableLayout::Rows TableLayout::choose_rows(double room) {
    Rows rows{next_row_, {0}};
    for (; !is_taken(); ++next_row_, is_in_row_ = false) {
        const double top = rows.edges.back(), free = room - top;
        double need = 0, height = 0;
        bool has_more = false;
        for (const Cell* cell : ending_[next_row_]) {
            const double start = rows.edge(cell->first_row) + spacing_ - top;
            need = std::max(need, start + cell->next_need());
            height = std::max({height, need, start + cell->height});
            has_more |= cell->parts_left() > 1;
        }
        if (!has_more && height <= free + rounding) {
            rows.edges.push_back(top + height);
            continue;
        }
        const bool is_first = next_row_ == rows.first;
        const bool fits_in_part = need <= free + (has_more ? slack : rounding) && free > slack;
        if (!is_first && !(fits_in_part && (has_more || table_.page_break == TablePageBreak::Cell))) break;
        const double taken = std::max({free, need, slack});
        rows.edges.push_back(top + taken);
        // The empty end of a row is dropped if no line would fit into it. Saved heights of rows that run over pages are
        // a little off, and no page is begun for nothing but that.
        rows.is_last_cut = is_in_row_ = has_more || (!is_in_row_ && height - taken > lowest_row);
        if (!is_in_row_) ++next_row_;
        break;
    }
    if (table_.page_break != TablePageBreak::Cell && !rows.is_last_cut) give_back_merged(rows);
    return rows;
}

/// Leaves the rows of merged cells together for the next piece, unless that would leave too little of this one.
void TableLayout::give_back_merged(Rows& rows) {
    const std::size_t seam = seams_[next_row_];
    if (seam <= std::max(rows.first, header_rows_)) return;
    rows.edges.resize(seam - rows.first + 1);
    next_row_ = seam;
}

// ---- Drawing

/// The cell that begins there. Zones name their last cell by that place, however far it reaches.
const TableLayout::Cell* TableLayout::cell_at(std::size_t row, std::uint32_t column) const {
    const auto start_of = [](const Cell& cell) { return std::pair(cell.first_row, cell.first_column); };
    const auto found = std::ranges::lower_bound(cells_, std::pair(row, column), {}, start_of);
    return found != cells_.end() && start_of(*found) == std::pair(row, column) ? &*found : nullptr;
}

Rect TableLayout::box_of(const Rows& rows, std::size_t first_row, std::size_t end_row, std::uint32_t first_column,
                         std::uint32_t end_column) const {
    const auto x = [&](std::uint32_t column) { return std::prev(column_edges_.upper_bound(column))->second; };
    const Rect with_spacing{x(first_column), rows.edge(first_row), x(end_column) - x(first_column),
                            rows.edge(end_row) - rows.edge(first_row)};
    return with_spacing.inside({.left = spacing_, .top = spacing_});
}

Block TableLayout::draw(const Rows& rows, const std::vector<Cell*>& cells) {
    Block piece{.height = rows.edges.back() + spacing_};
    Marks lines;
    const auto draw_box = [&](const Rect& box, const BorderFill* border, bool with_lines = true) {
        if (border) context_.styles.draw_fill(box, *border, piece.grounds);
        if (border && with_lines) context_.styles.draw_borders(box, *border, lines);
    };
    // Without spacing, the cells' borders lie where the table's own would.
    draw_box({0, 0, width(), piece.height}, context_.styles.border_fill(table_.border_fill_id), spacing_ > 0);
    for (const CellZone& zone : table_.cell_zones) {
        const Cell* last = cell_at(zone.end_row, zone.end_col);
        const std::size_t end_row = last ? last->end_row : zone.end_row + 1ul;
        if (zone.start_row < rows.end() && end_row > rows.first)
            draw_box(box_of(rows, zone.start_row, end_row, zone.start_col, last ? last->end_column : zone.end_col + 1),
                     context_.styles.border_fill(zone.border_fill_id));
    }

    for (Cell* cell : cells) {
        const Rect box = box_of(rows, cell->first_row, cell->end_row, cell->first_column, cell->end_column);
        draw_box(box, cell->border);
        const bool goes_on = cell->end_row > rows.end() - rows.is_last_cut;
        const bool waits = goes_on && cell->parts_left() == 1 && cell->next_need() > box.height + slack;
        const std::size_t count = waits     ? 0
                                  : goes_on ? std::min<std::size_t>(cell->parts_left(), 1)
                                            : cell->parts_left();
        cell->height -= box.height;
        const auto first =
            std::move_iterator(cell->parts.begin() + std::exchange(cell->next_part, cell->next_part + count));
        Block content = stack({first, first + count});
        const Rect area = box.inside(cell->margin);
        const auto alignment = cell->model->vertical_align.value_or(TableVerticalAlign::Top);
        const double top = area.y + alignment_offset(alignment, area.height - std::max(content.height, content.reach));
        piece.add(std::move(content), {area.x, top});
    }
    piece.add({.marks = std::move(lines)});
    return piece;
}

}  // namespace quirebox::pdf
