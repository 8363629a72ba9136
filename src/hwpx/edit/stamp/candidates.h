// The places where a form expects to be filled in: markers in its texts, and empty cells next to a label.
//
// A candidate that stands in an instruction or an example is guarded: a stamp map need not say what becomes of it.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/document.h"
#include "hwpx/edit/anew/cell_label.h"
#include "hwpx/edit/stamp/markers.h"

namespace quirebox {

ENUMERATION_AS(Guard, (InstructionContext), (instruction_context));

/// The bytes [start, end) of a run's text.
struct TextSpan {
    RECORD(TextSpan, "");
    static constexpr std::string_view name_in_errors = "Range";
    FIELD(std::uint64_t, start, required, "") = 0;
    FIELD(std::uint64_t, end, required, "") = 0;
};

struct TextCandidate {
    RECORD(TextCandidate, "");
    FIELD(std::uint64_t, section, required, "") = 0;
    FIELD(std::string, path, required, "");  ///< of the text's slot
    FIELD(TextSpan, span, required, "");
    FIELD(std::string, marker, required, "");
    FIELD(MarkerPattern, pattern, required, "") = MarkerPattern::Checkbox;
    FIELD(std::optional<Guard>, guard, nullable, "");
    FIELD(const Run*, run, kept, "") = nullptr;
};

ENUMERATION_AS(LabelDirection, (Left, Above), (left, above));

struct CandidateLabel {
    RECORD(CandidateLabel, "");
    FIELD(LabelDirection, direction, required, "") = LabelDirection::Left;
    FIELD(GridCoord, at, required, "");
    FIELD(std::string, raw, required, "");
    FIELD(std::string, normalized, required, "");
    FIELD(std::optional<Guard>, guard, nullable, "");
    FIELD(std::uint64_t, duplicate_count, required, "") = 0;  ///< cells of the document with this text
};

struct CellCandidate {
    RECORD(CellCandidate, "");
    FIELD(std::uint64_t, table, required, "") = 0;
    FIELD(std::uint64_t, section, required, "") = 0;
    FIELD(GridCoord, at, required, "");
    FIELD(std::vector<CandidateLabel>, labels, required, "");  ///< those on the left, then those above
    FIELD(bool, guarded, required, "") = false;                ///< all of its labels are
    FIELD(std::optional<std::string>, suggested_name, omitted, "");
    FIELD(std::optional<std::string>, suggested_hint, omitted, "");
};

/// A table without candidates, because its cells do not tile a grid.
struct GridlessTable {
    RECORD(GridlessTable, "");
    FIELD(std::uint64_t, table, required, "") = 0;
    FIELD(std::string, path, required, "");
    FIELD(std::string, error, required, "");
};

struct CellCandidates {
    std::vector<CellCandidate> cells;  ///< sorted by table and place
    std::vector<GridlessTable> skipped_tables;
};

// Both throw HwpxError when the list would be larger than that of any form.

/// Those of each section's body, headers and footers, in the order of their slots.
std::vector<TextCandidate> detect_stamp_candidates(const Document& document);
CellCandidates collect_cell_candidates(const Document& document);

/// Whether each paragraph of the cell is one run of white space at most.
bool is_stampable(const TableCell& cell);

}  // namespace quirebox
