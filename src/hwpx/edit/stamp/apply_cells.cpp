// Stamps in empty cells.
#include <algorithm>
#include <map>
#include <set>

#include "core/table_list.h"
#include "core/walk.h"
#include "foundation/text.h"
#include "hwpx/edit/error.h"
#include "hwpx/edit/stamp/apply.h"
#include "json/engines.h"

namespace quirebox {

EXCHANGE(StampedCell);

namespace {

using enum ErrorCode;

// As it never returns, functions with a result can end in a call to it.
[[noreturn]] void refuse(ErrorCode code, const std::string& message, const auto&... values) {
    throw EditError(code, "cell stamp preflight: " + message, values...);
}

/// Of a spec, a candidate or a stamp.
using CellKey = std::pair<std::uint64_t, GridCoord>;
// The pair sorts by table first and then by place. The search for candidates and the sort of the
// stamps both use this order.
constexpr auto key_of = [](const auto& cell) { return CellKey(cell.table, cell.at); };

// Needs a spec with a label. Returns only if the candidate has a label at the claimed place with
// the same normalized text. Otherwise it throws, and the message lists the labels found, joined by
// ` | `, or says `None` when the cell is no candidate.
void check_claim(const CellStampSpec& spec, const CellCandidate* candidate) {
    std::string found = "None";
    if (candidate) {
        const std::string claimed = normalize_label(spec.label->text);
        std::string labels;
        for (const CandidateLabel& label : candidate->labels) {
            if (label.at == spec.label->at && label.normalized == claimed) return;
            labels.append(labels.empty() ? "" : " | ").append(label.normalized);
        }
        found = "Some(" + quirebox::quoted(labels) + ")";
    }
    refuse(STAMP_LABEL_DRIFT, "table {}: label claim {} for ({},{}) no longer matches (found {})", spec.table,
           spec.label->text, spec.at.row, spec.at.col, found);
}

/// Checks one spec after the other, and keeps what they have taken.
class CellPreflight {
public:
    CellPreflight(const Document& document, std::span<const StampSpec> text_specs)
        : tables_(collect_tables(document)), candidates_(collect_cell_candidates(document).cells) {
        for (std::string& name : collect_field_names(document)) existing_names_.insert(std::move(name));
        // Names that the text specs are about to use count as taken, so a cell cannot get the name
        // of a marker stamped by the same map.
        for (const StampSpec& spec : text_specs)
            if (spec.action.field) new_names_.insert(spec.action.field->name);
    }

    /// Nothing for a cell that is to be ignored.
    std::optional<StampedCell> check(const CellStampSpec& spec) {
        const auto [row, col] = spec.at;
        // This goes first because it also proves that the table exists, which the access to
        // `tables_` below relies on.
        const GridAnchor& anchor = find_anchor(spec);
        // A spec that ignores its cell takes it too. Naming and ignoring the same cell is
        // therefore a duplicate, and count_skipped passes over both kinds.
        if (!taken_.insert(key_of(spec)).second)
            refuse(STAMP_CELL_TARGET_DUPLICATE, "table {}: cell ({},{}) targeted twice", spec.table, row, col);
        const CellCandidate* candidate = find_candidate(key_of(spec));
        if (spec.label) check_claim(spec, candidate);

        const auto& field = spec.action.field;
        // Only a live candidate can be ignored. A field needs no candidate unless the spec claims
        // a label; without one, any stampable cell will do.
        if (!field && !candidate)
            refuse(STAMP_CELL_NOT_CANDIDATE, "table {}: ({},{}) is not a live candidate", spec.table, row, col);
        if (!field) return {};
        const TableCell& cell = cell_at(*tables_[spec.table].table, anchor);
        if (!is_stampable(cell))
            refuse(STAMP_CELL_NOT_EMPTY, "table {}: cell ({},{}) is not a stampable empty cell", spec.table, row, col);
        take_name(field->name);
        // The text is kept for revert_cell_stamps. The cell index is a position in the row's list,
        // not a column: after a first cell that spans two columns, the cell at column 2 has index
        // 1.
        return StampedCell{field->name,      spec.table,  spec.at,
                           spec.label,       field->hint, plain_text(cell.paragraphs[0]),
                           anchor.cell_index};
    }

    /// How many candidates no spec has taken. They must be guarded.
    std::uint64_t count_skipped() const {
        // Call this after all specs are checked, or the candidates of later specs would look
        // uncovered.
        std::uint64_t count = 0;
        for (const CellCandidate& cell : candidates_) {
            if (taken_.contains(key_of(cell))) continue;
            if (!cell.guarded)
                refuse(STAMP_CANDIDATE_UNCOVERED,
                       "unguarded candidate at table {} ({},{}) has no spec — name it or ignore it", cell.table,
                       cell.at.row, cell.at.col);
            ++count;
        }
        return count;
    }

private:
    // A grid that cannot be built becomes an EditError that names the table.
    TableGrid grid_of(std::uint64_t table) const try {
        if (table >= tables_.size()) refuse(TABLE_NOT_FOUND, "table ordinal {} does not exist", table);
        return build_table_grid(*tables_[table].table);
    } catch (const TableGridError& error) {
        refuse(TABLE_GRID_INVALID, "table {}: grid invalid: {}", table, error.what());
    }

    const GridAnchor& find_anchor(const CellStampSpec& spec) {
        const auto [row, col] = spec.at;
        // The grid of a table is built once for its valid targets, and only its anchors are kept.
        // If grid_of throws, no entry is left behind.
        if (!anchors_.contains(spec.table)) anchors_.emplace(spec.table, grid_of(spec.table).anchors);
        const std::vector<GridAnchor>& anchors = anchors_[spec.table];
        // The binary search needs the anchors in the order of their places.
        const auto found = std::ranges::lower_bound(anchors, spec.at, {}, coord_of);
        if (found != anchors.end() && coord_of(*found) == spec.at) return *found;

        // Only a failing spec gets here, so the grid is built again just for the message. With a
        // merge at (0,0) over two columns, (0,1) is not an anchor and the message points to (0,0);
        // a place without any anchor is outside the grid.
        const TableGrid grid = grid_of(spec.table);
        const GridAnchor* anchor = grid.anchor_at(row, col);
        if (!anchor)
            refuse(STAMP_CELL_NOT_ANCHOR, "table {}: ({},{}) is outside the logical grid", spec.table, row, col);
        refuse(STAMP_CELL_NOT_ANCHOR,
               "table {}: ({},{}) is covered by the merge anchored at ({},{}) — specs must target the anchor",
               spec.table, row, col, anchor->row, anchor->col);
    }

    const CellCandidate* find_candidate(const CellKey& key) const {
        // Relies on the candidates being sorted by table and place. The result points into
        // `candidates_`, or is null if the cell is none.
        const auto found = std::ranges::lower_bound(candidates_, key, {}, key_of);
        return found != candidates_.end() && key_of(*found) == key ? &*found : nullptr;
    }

    void take_name(const std::string& name) {
        // Trimming serves only this test; the name itself is compared and stored with its blanks.
        if (trimmed(name).empty()) refuse(STAMP_NAME_EMPTY, "field name must not be empty");
        if (!new_names_.insert(name).second) refuse(STAMP_NAME_DUPLICATE, "duplicate field name {}", name);
        if (existing_names_.contains(name))
            refuse(STAMP_NAME_COLLISION, "field name {} already exists in the document", name);
    }

    std::vector<TableEntry> tables_;
    std::vector<CellCandidate> candidates_;
    std::map<std::uint64_t, std::vector<GridAnchor>> anchors_;  ///< of the tables so far; whole grids can be far larger
    std::set<std::string> existing_names_, new_names_;
    std::set<CellKey> taken_;
};

/// Visits each stamp with the table that it names.
void for_each_stamp(Document& document, std::span<const StampedCell> stamps, const auto& visit) {
    // The stamps must be sorted by table for equal_range to work. `next_table` is matched against
    // the table numbers of the specs, so the walk has to count tables in the order of
    // collect_tables.
    for_each_run(document, [&](Paragraph&, Run& run, const RunPlace& at) {
        if (auto* table = std::get_if<Box<Table>>(&run.content))
            for (const StampedCell& stamp : std::ranges::equal_range(stamps, at.next_table, {}, &StampedCell::table))
                visit(stamp, **table);
    });
}

/// The run of a written table that must hold the stamp's field.
Run& stamped_run(const StampedCell& stamp, Table& table) {
    const std::size_t row = stamp.at.row;
    // Each test guards the access that follows it, so the order of the calls must stay.
    const auto require = [&](bool holds, std::string_view fault) {
        if (!holds)
            throw EditError(STAMP_DELTA_MISMATCH,
                            "post-encode verification failed at stamped_cell: table {} ({},{}) field {}: {}",
                            stamp.table, stamp.at.row, stamp.at.col, stamp.name, fault);
    };
    require(row < table.rows.size() && stamp.cell_index < table.rows[row].cells.size(),
            "cell missing from output grid");
    std::vector<Paragraph>& paragraphs = table.rows[row].cells[stamp.cell_index].paragraphs;
    require(!paragraphs.empty() && !paragraphs[0].runs.empty(), "cell has no runs in output");
    const auto* field = get_control<control::Field>(paragraphs[0].runs[0].content);
    // The pointer is null when the run holds something other than a field, so it is tested before
    // the name is read.
    require(field && field->name == stamp.name, "expected named ClickHere not found");
    return paragraphs[0].runs[0];
}

}  // namespace

StampOutcome<StampedCell> check_cell_specs(const Document& document, const StampRequest& map) {
    CellPreflight preflight(document, map.text);
    StampOutcome<StampedCell> outcome;
    for (const CellStampSpec& spec : map.cells) {
        if (auto stamp = preflight.check(spec)) outcome.stamped.push_back(std::move(*stamp));
        else ++outcome.ignored;
    }
    // Comes after the loop because it needs to know every cell that the specs have taken.
    outcome.skipped_guarded = preflight.count_skipped();
    // for_each_stamp finds the stamps of a table by binary search, so it depends on this sort.
    std::ranges::sort(outcome.stamped, {}, key_of);
    return outcome;
}

void apply_cell_stamps(Document& document, std::span<const StampedCell> stamps) {
    for_each_stamp(document, stamps, [](const StampedCell& stamp, Table& table) {
        // Nothing is checked here: the stamps must come from check_cell_specs for this same
        // document, with its tables unchanged since.
        TableCell& cell = table.rows[stamp.at.row].cells[stamp.cell_index];
        // The hint is passed twice, as the hint and as the text shown. Only the content is
        // replaced, so the run keeps its character shape.
        cell.paragraphs[0].runs[0].content = click_here(stamp.name, stamp.hint, stamp.hint);
    });
}

void revert_cell_stamps(Document& document, std::span<const StampedCell> stamps) {
    for_each_stamp(document, stamps, [](const StampedCell& stamp, Table& table) {
        // stamped_run throws unless the field with the stamp's name is there, so other content is
        // not overwritten.
        stamped_run(stamp, table).content = {stamp.original_text};
    });
}

}  // namespace quirebox
