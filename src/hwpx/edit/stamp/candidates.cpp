/*
 * Lists the two kinds of places a document offers for stamping: markers in run texts, and blank
 * cells beside a labelled one. Both searches gather first and judge afterwards. A marker's guard
 * depends on all text of its paragraph and cell, and a label's duplicate count on the tables of
 * the whole document. Each public search keeps one ListRoom for its whole run, so the limit holds
 * across sections and tables.
 */
#include "hwpx/edit/stamp/candidates.h"

#include <algorithm>
#include <map>

#include "core/table_list.h"
#include "core/walk.h"
#include "foundation/text.h"
#include "hwpx/edit/text_slots.h"
#include "hwpx/error.h"
#include "json/engines.h"

namespace quirebox {

EXCHANGE(TextCandidate);
EXCHANGE(CandidateLabel);
EXCHANGE(CellCandidate);
EXCHANGE(GridlessTable);

namespace {

/// Each marker of a text repeats its path, and each cell below a wide one its label: a few kilobytes could ask for
/// all memory.
class ListRoom {
public:
    // Throws once the running sum passes the limit. Each entry costs 256 bytes besides its text,
    // so even entries without text run out: 524,288 of them fill 128 MiB exactly, and the next one
    // throws.
    void take_entry(std::size_t text_bytes) {
        static constexpr std::size_t entry_bytes = 256, limit = 128 * 1024 * 1024;
        used_ += entry_bytes + text_bytes;
        if (used_ > limit)
            throw invalid_structure("stamp candidates exceed limit of {} bytes", {std::to_string(limit)});
    }

private:
    std::size_t used_ = 0;
};

std::optional<Guard> guard_if(bool is_instruction) {
    return is_instruction ? std::optional(Guard::InstructionContext) : std::nullopt;
}

// ---- Markers

/// The text around markers: that of a paragraph, or of all paragraphs of a list.
struct Surroundings {
    std::string text;
    std::optional<bool> verdict;

    // Keeps its first answer, so it may be asked only once `text` is complete; text added later
    // would not change the verdict.
    bool is_instruction() {
        if (!verdict) verdict = is_instruction_text(text);
        return *verdict;
    }
};

/// The first of the list that the paragraph of a run stands in.
const Paragraph* first_of_list(const Paragraph& paragraph, const TreePath& run) {
    // The last "runs" step belongs to the innermost list, and the step before it carries the
    // paragraph's index there. Stepping back that far, by 2 for index 2, gives the same address
    // for every paragraph of one list, which serves as the key of a cell. This needs the
    // paragraphs to lie in one contiguous array.
    const auto runs = std::find(run.rbegin(), run.rend(), TreeStep("runs"));
    return &paragraph - std::next(runs)->index;
}

void detect_in_section(const Section& section, std::size_t index, ListRoom& room, std::vector<TextCandidate>& found) {
    // Map nodes stay where they are as the map grows, so the pointers kept in `around` remain
    // valid.
    std::map<const Paragraph*, Surroundings> paragraphs, cells;
    std::vector<std::pair<Surroundings*, Surroundings*>> around;  // each new candidate
    for_each_slot_run(section, [&](const Paragraph& paragraph, const Run& run, const RunPlace& at) {
        const auto text = as_text(run.content);
        if (!text) return;
        const bool in_cell = std::ranges::count(at.path, TreeStep("cells")) != 0;
        Surroundings *own = &paragraphs[&paragraph],
                     *cell = in_cell ? &cells[first_of_list(paragraph, at.path)] : nullptr;
        // Text is added before inline text is turned away below: such a run yields no candidates,
        // but its words still count towards the verdict.
        own->text += *text;
        if (cell) cell->text += *text;
        if (std::holds_alternative<InlineText>(run.content)) return;

        detect_markers(*text, [&](const MarkerMatch& match) {
            const auto [pattern, start, end] = match;
            // The candidate keeps a pointer to the run, so the document must outlive the list and
            // keep its runs in place.
            found.push_back(
                {index, slot_path(run, at.path), {start, end}, text->substr(start, end - start), pattern, {}, &run});
            room.take_entry(found.back().path.size());
            around.emplace_back(own, cell);
        });
    });

    // Guards wait until here because "(예시)" may stand in a run after the marker. `found` also
    // holds the candidates of earlier sections, so only its tail belongs to `around`: with 5 old
    // and 3 new ones, this starts at index 5.
    auto candidate = found.end() - std::ssize(around);
    for (const auto& [own, cell] : around)
        candidate++->guard = guard_if(own->is_instruction() || (cell && cell->is_instruction()));
}

// ---- Cells

struct LabelledTable {
    TableGrid grid;
    std::vector<CandidateLabel> labels;  ///< what each anchor of the grid would be as one
};

/// The text of a label as a name or hint can hold it: those have no blanks of fixed width.
std::string with_plain_blanks(std::string text) {
    std::ranges::replace(text, '\x1F', ' ');
    return text;
}

// The blanks are replaced in the raw text before normalizing, so that normalize_label sees plain
// spaces.
std::string name_of(const CandidateLabel& label) {
    return label.normalized.contains('\x1F') ? normalize_label(with_plain_blanks(label.raw)) : label.normalized;
}

// Labels are pushed in the order of the anchors, so both lists share their indexes; labels_of
// relies on that. Direction and duplicate count are still placeholders here.
LabelledTable read_labels(const Table& table) {
    LabelledTable labelled{build_table_grid(table)};
    for (const GridAnchor& anchor : labelled.grid.anchors) {
        const std::string text = plain_text(cell_at(table, anchor).paragraphs);
        labelled.labels.push_back(
            {{}, coord_of(anchor), text, normalize_label(text), guard_if(is_instruction_text(text))});
    }
    return labelled;
}

/// The cells with a text that touch this one on its left or its top.
std::vector<CandidateLabel> labels_of(const GridAnchor& cell, const LabelledTable& table, ListRoom& room) {
    std::vector<CandidateLabel> labels;
    const auto add = [&](LabelDirection direction, std::uint32_t row, std::uint32_t col) -> const GridAnchor& {
        const GridAnchor* neighbour = table.grid.anchor_at(row, col);
        // The distance of the neighbour from the first anchor is its index, and so that of its
        // label.
        const CandidateLabel& label = table.labels[static_cast<std::size_t>(neighbour - table.grid.anchors.data())];
        if (!label.normalized.empty()) {
            room.take_entry(label.raw.size() + label.normalized.size());
            labels.emplace_back(label).direction = direction;
        }
        // A neighbour without text adds no label, but the walks below still need its span to move
        // on.
        return *neighbour;
    };
    // Goes down the left edge by whole neighbours, so that a tall one is added once. For a cell at
    // row 2 with span 3, a neighbour from row 1 with span 3 covers rows 2 and 3, and the walk goes
    // on at row 4. In column 0 nothing is looked up, as `col - 1` would wrap around.
    for (std::uint32_t row = cell.row; cell.col > 0 && row < cell.row + cell.row_span;) {
        const GridAnchor& left = add(LabelDirection::Left, row, cell.col - 1);
        row = left.row + left.row_span;
    }
    for (std::uint32_t col = cell.col; cell.row > 0 && col < cell.col + cell.col_span;) {
        const GridAnchor& above = add(LabelDirection::Above, cell.row - 1, col);
        col = above.col + above.col_span;
    }
    // Left comes before Above in the enumeration, so suggest_field prefers a label on the left.
    std::ranges::sort(labels, {}, [](const CandidateLabel& label) { return std::pair(label.direction, label.at); });
    return labels;
}

// Needs the final duplicate counts and at least one label: without any, all_of would call the cell
// guarded.
void suggest_field(CellCandidate& cell) {
    cell.guarded = std::ranges::all_of(cell.labels, [](const CandidateLabel& it) { return it.guard.has_value(); });
    const auto label =
        std::ranges::find_if(cell.labels, [](const CandidateLabel& it) { return !it.guard && !name_of(it).empty(); });
    if (label == cell.labels.end()) return;
    cell.suggested_hint = with_plain_blanks(label->raw);
    // A count of 1 is the label itself. With a higher one the name would not be unique, so only
    // the hint is suggested.
    if (label->duplicate_count == 1) cell.suggested_name = name_of(*label);
}

}  // namespace

std::vector<TextCandidate> detect_stamp_candidates(const Document& document) {
    ListRoom room;
    std::vector<TextCandidate> found;
    for (std::size_t i = 0; i < document.sections.size(); ++i) detect_in_section(document.sections[i], i, room, found);
    return found;
}

CellCandidates collect_cell_candidates(const Document& document) {
    ListRoom room;
    CellCandidates found;
    std::map<std::string, std::uint64_t> counts;
    // A few bytes of spans make a large grid, so only one is held at a time.
    for_each_table(document, [&](const TableEntry& entry, const TreePath& path) {
        try {
            const LabelledTable table = read_labels(*entry.table);
            // Counts the cells of the table whether or not they touch a candidate, under the same
            // key that is looked up below.
            for (const CandidateLabel& label : table.labels) ++counts[name_of(label)];
            for (const GridAnchor& anchor : table.grid.anchors) {
                if (!is_stampable(cell_at(*entry.table, anchor))) continue;
                CellCandidate cell{entry.ordinal, entry.section, coord_of(anchor), labels_of(anchor, table, room)};
                if (!cell.labels.empty()) found.cells.push_back(std::move(cell));
            }
        } catch (const TableGridError& error) {
            const std::string section = "sections[" + std::to_string(entry.section) + "].";
            found.skipped_tables.push_back({entry.ordinal, section + path_text(path), error.what()});
            room.take_entry(found.skipped_tables.back().path.size());
        }
    });
    for (CellCandidate& cell : found.cells) {
        // Counts are complete only after the last table. Each label was counted when its table was
        // read, so the lookup gives at least 1.
        for (CandidateLabel& label : cell.labels) label.duplicate_count = counts[name_of(label)];
        suggest_field(cell);
    }
    return found;
}

// A cell without paragraphs does not qualify, nor does one with a paragraph of no run or of
// several, even blank ones. The single run must hold plain text, which may be empty.
bool is_stampable(const TableCell& cell) {
    return !cell.paragraphs.empty() && std::ranges::all_of(cell.paragraphs, [](const Paragraph& paragraph) {
        const auto* text = paragraph.runs.size() == 1 ? std::get_if<std::string>(&paragraph.runs[0].content) : nullptr;
        return text && trimmed(*text).empty();
    });
}

}  // namespace quirebox
