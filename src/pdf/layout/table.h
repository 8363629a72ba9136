// A table: the edges of its rows and columns, and the pieces that pages get of it.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "pdf/layout/context.h"

namespace quirebox::pdf {

/// 0 if it is not known.
double saved_height(const Table& table);

/// Between the edges of a cell and its text.
inline Margins margins_of(const TableCell& cell, const Table& table) {
    return Margins::of(cell.margin.value_or(table.in_margin.value_or(TableMargin{})));
}

class TableLayout {
public:
    TableLayout(const Table& table, Context& context);

    double width() const { return column_edges_.rbegin()->second + spacing_; }
    double height() const { return row_edges_.back() + spacing_; }

    bool can_be_split() const { return table_.page_break != TablePageBreak::None && !cells_.empty(); }
    bool has_split_cells() const;
    double saved_height() const { return pdf::saved_height(table_); }
    /// Whether the saved height is only that of a first piece.
    bool was_saved_in_pieces() const;
    /// The saved height of that, or how far the first cell that was split reaches in it.
    std::optional<double> first_piece() const;
    /// The header rows and the row below them, as far as its text reaches on its first page.
    double least_piece() const;

    Block take_all();
    /// The next piece. It is higher than `room` only where nothing less can be cut off.
    Block take(double room);
    bool is_taken() const { return next_row_ + 1 == row_edges_.size(); }

private:
    struct Cell {
        const TableCell* model;
        std::size_t first_row, end_row;
        std::uint32_t first_column, end_column;
        Margins margin;
        const BorderFill* border = nullptr;
        Parts parts;
        std::size_t next_part = 0;
        double height = 0;  ///< the least that it has, less what the pieces so far have given it

        std::size_t parts_left() const { return parts.size() - next_part; }
        double next_need() const;
    };
    /// The rows of one piece, of which the first and the last may be cut.
    struct Rows {
        std::size_t first = 0;
        std::vector<double> edges;
        bool is_last_cut = false;

        std::size_t end() const { return first + edges.size() - 1; }
        double edge(std::size_t row) const { return edges[std::clamp(row, first, end()) - first]; }
    };

    void add_cells();
    void find_column_edges();
    void find_row_edges();
    void make_room_for_objects();
    void make_up_for_lost_lines();
    void find_seams();
    void grow_rows(const std::vector<double>& growths);
    void keep_header();
    Rows choose_rows(double room);
    void give_back_merged(Rows& rows);
    const Cell* cell_at(std::size_t row, std::uint32_t column) const;
    Rect box_of(const Rows& rows, std::size_t first_row, std::size_t end_row, std::uint32_t first_column,
                std::uint32_t end_column) const;
    Block draw(const Rows& rows, const std::vector<Cell*>& cells);

    const Table& table_;
    Context& context_;
    double spacing_;
    std::vector<Cell> cells_;                 ///< by their first row
    std::vector<std::vector<Cell*>> ending_;  ///< by their last row
    std::map<std::uint32_t, double> column_edges_{{0, 0}};
    std::vector<double> row_edges_{0};
    std::vector<std::size_t> seams_;  ///< for each edge, the last one down to it that no merged cell spans
    std::size_t header_rows_ = 0;

    // What the pieces so far have taken.
    std::optional<Block> header_;
    std::size_t next_row_ = 0, next_cell_ = 0;
    bool is_in_row_ = false;
    std::vector<Cell*> open_cells_;
};

}  // namespace quirebox::pdf
