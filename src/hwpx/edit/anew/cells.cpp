/*
 * Replaces the text of cells that a batch names by their place or by a label beside them. Targets
 * are resolved against the document as it was before the batch, through one finder per table that
 * keeps its grid and, once a label is asked for, an index of the labels. The edits are gathered by
 * table and applied only when every target is found and no two coincide, so a refusal up to then
 * leaves the document untouched.
 */
#include "hwpx/edit/anew/cells.h"

#include <algorithm>
#include <map>
#include <set>

#include "core/table_list.h"
#include "hwpx/edit/error.h"
#include "json/engines.h"

namespace quirebox {

EXCHANGE(CellEditResult);

namespace {

using enum ErrorCode;

// Takes off one colon at most, plain or full width: "Name::" becomes "Name:".
std::string without_colon(std::string_view label) {
    for (const std::string_view colon : {":", "："})
        if (label.ends_with(colon)) return std::string(label.substr(0, label.size() - colon.size()));
    return std::string(label);
}

/// The cells of a table by their texts, so that a batch need not search the table for each of its labels.
struct LabelIndex {
    using Cells = std::map<std::string, std::vector<const GridAnchor*>>;
    // The pointers lead into the anchors of the grid, which must outlive the index and stay
    // unchanged.
    Cells exact, but_for_colon;
    std::vector<std::string> first_labels;  ///< for a caller who named none of them

    LabelIndex(const Table& table, const TableGrid& grid) {
        static constexpr std::size_t most_listed = 20;
        for (const GridAnchor& anchor : grid.anchors) {
            const std::string label = normalize_label(plain_text(cell_at(table, anchor).paragraphs));
            if (label.empty()) continue;
            // Has to run before the label goes into exact, or contains would be true each time and
            // nothing would be listed.
            if (first_labels.size() < most_listed && !exact.contains(label)) first_labels.push_back(label);
            exact[label].push_back(&anchor);
            but_for_colon[without_colon(label)].push_back(&anchor);
        }
    }

    // An exact match wins, and `label` must be normalized like the keys. With cells "Name" and
    // "Name:", asking for "Name" finds the first alone. Asking with a full-width colon matches
    // neither exactly, falls back to "Name" and finds both.
    std::span<const GridAnchor* const> matches(const std::string& label) const {
        if (const auto found = exact.find(label); found != exact.end()) return found->second;
        if (const auto found = but_for_colon.find(without_colon(label)); found != but_for_colon.end())
            return found->second;
        return {};
    }
};

// A cell without paragraphs or runs passes, since all_of holds for an empty range.
bool holds_only_text(const TableCell& cell) {
    return std::ranges::all_of(cell.paragraphs, [](const Paragraph& paragraph) {
        return std::ranges::all_of(paragraph.runs, is_text, &Run::content);
    });
}

struct ResolvedCell {
    GridCoord requested;
    GridAnchor anchor;
};

/// Finds the cells that requests name in one table.
class CellFinder {
public:
    // The table is held by reference, so the document must not change while the finder is in use.
    explicit CellFinder(const TableEntry& entry) : table_(*entry.table), ordinal_(entry.ordinal) {
        try {
            grid_ = build_table_grid(table_);
        } catch (const TableGridError& error) {
            throw EditError(TABLE_GRID_INVALID, "table #{} does not tile a well-formed grid: {}", ordinal_,
                            error.what());
        }
    }

    ResolvedCell resolve(const CellTarget& target) {
        // The form of the target picks the overload of find, so a new form in CellTarget needs one
        // of its own.
        const ResolvedCell cell = std::visit([this](const auto& form) { return find(form); }, target);
        if (!holds_only_text(cell_at(table_, cell.anchor)))
            throw EditError(CELL_HAS_NON_TEXT_CONTENT,
                            "table #{}: cell ({}, {}) contains non-text content (table/image/control)", ordinal_,
                            cell.anchor.row, cell.anchor.col);
        return cell;
    }

private:
    ResolvedCell find(GridCoord at) const {
        // A place covered by a merged cell gives the anchor of that cell, so the anchor may differ
        // from `at`.
        if (const GridAnchor* anchor = grid_.anchor_at(at.row, at.col)) return {at, *anchor};
        throw EditError(CELL_NOT_FOUND, "table #{}: ({}, {}) is outside the {}x{} grid", ordinal_, at.row, at.col,
                        grid_.rows, grid_.cols);
    }

    ResolvedCell find(const LabelTarget& target) {
        const GridAnchor& label = find_label_cell(target.label);
        const bool is_right = target.side == LabelTarget::RightOf;
        // Steps over the whole span from the top left place of the label. A label at (1, 0), two
        // columns wide and three rows high, leads to (1, 2) on its right and to (4, 0) below.
        const GridCoord at = is_right ? GridCoord{label.row, label.col + label.col_span}
                                      : GridCoord{label.row + label.row_span, label.col};
        if (const GridAnchor* anchor = grid_.anchor_at(at.row, at.col)) return {at, *anchor};
        throw EditError(CELL_NOT_FOUND, "table #{}: no cell {} label '{}'", ordinal_, is_right ? "right of" : "below",
                        target.label);
    }

    const GridAnchor& find_label_cell(const std::string& given) {
        // Built at the first label, so a batch that names only places does not pay for it.
        if (!labels_) labels_.emplace(table_, grid_);
        const std::string label = normalize_label(given);
        const auto matches = labels_->matches(label);
        if (matches.size() == 1) return *matches[0];
        if (!matches.empty())
            throw EditError(CELL_LABEL_AMBIGUOUS, "table #{}: label '{}' matches {} cells", ordinal_, label,
                            matches.size());
        const auto& others = labels_->first_labels;
        throw EditError(CELL_NOT_FOUND, "table #{}: label '{}' not found{}", ordinal_, given,
                        others.empty() ? "" : " (available labels: " + quoted_list(others) + ")");
    }

    const Table& table_;
    std::size_t ordinal_;
    TableGrid grid_;
    std::optional<LabelIndex> labels_;
};

// Compares anchors, not what was requested. If one cell covers (0, 0) and (0, 1), edits for these
// two places both have the anchor (0, 0) and are refused.
void refuse_duplicates(const std::vector<CellEditResult>& results) {
    std::set<std::pair<std::uint64_t, GridCoord>> taken;
    for (const CellEditResult& result : results)
        if (!taken.emplace(result.table, result.anchor).second)
            throw EditError(CELL_TARGET_DUPLICATE, "table #{}: two edits resolve to the same cell ({}, {})",
                            result.table, result.anchor.row, result.anchor.col);
}

}  // namespace

std::vector<CellEditResult> resolve_and_edit_cells(Document& document, std::span<const CellEditSpec> specs) {
    const std::vector<TableEntry> tables = collect_tables(document);
    std::map<std::size_t, CellFinder> finders;
    std::map<std::size_t, std::vector<CellTextEdit>> edits;
    std::vector<CellEditResult> results;
    for (const auto& [table, target, text] : specs) {
        if (table >= tables.size())
            throw EditError(TABLE_NOT_FOUND, "table #{} does not exist (document has {} tables)", table, tables.size());
        // The finder is built inside its map node and stays there, so the pointers of its index
        // hold. Later edits of the same table use it again.
        const auto [requested, anchor] = finders.try_emplace(table, tables[table]).first->second.resolve(target);
        const auto resolution = requested == coord_of(anchor) ? CellResolution::Exact : CellResolution::CoveredToAnchor;
        results.push_back({table, requested, coord_of(anchor), resolution, text.empty()});
        // cell_index is the place in the list of the row's cells, which can differ from the column
        // where cells are merged.
        edits[table].push_back({anchor.row, anchor.cell_index, text});
    }
    refuse_duplicates(results);
    apply_cell_text_edits(document, edits);
    return results;
}

}  // namespace quirebox
