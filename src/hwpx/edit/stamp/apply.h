// Checks the specs of a stamp map against the candidates of a document, and turns the approved ones into click-here
// fields. What throws EditError does so before it changes anything.
#pragma once

#include <span>

#include "hwpx/edit/stamp/map.h"

namespace quirebox {

template <class Stamped>
struct StampOutcome {
    std::vector<Stamped> stamped;
    std::uint64_t ignored = 0;
    std::uint64_t skipped_guarded = 0;  ///< guarded candidates that no spec names
};

/// The names of the fields of all types in the bodies of the sections, in reading order.
std::vector<std::string> collect_field_names(const Document& document);

/// What a run holds in place of a marker or of the blanks of a cell.
inline RunContent click_here(const std::string& name, const std::string& hint, const std::string& text) {
    return Box<Control>(control::Field{.hint_text = hint, .name = name, .display_text = text});
}

// ---- Markers in texts

struct StampedText {
    RECORD(StampedText, "");
    FIELD(std::string, name, required, "");
    FIELD(std::uint64_t, section, required, "") = 0;
    FIELD(std::string, path, required, "");
    FIELD(TextSpan, span, required, "");
    FIELD(std::string, marker, required, "");
    FIELD(MarkerPattern, pattern, required, "") = MarkerPattern::Checkbox;
};

/// The stamps stand in the order of the specs.
StampOutcome<StampedText> apply_text_specs(Document& document, std::span<const StampSpec> specs);

// ---- Empty cells

struct StampedCell {
    RECORD(StampedCell, "");
    FIELD(std::string, name, required, "");
    FIELD(std::uint64_t, table, required, "") = 0;
    FIELD(GridCoord, at, required, "");
    FIELD(std::optional<CellLabelClaim>, label, omitted, "");
    FIELD(std::string, hint, required, "");
    FIELD(std::string, original_text, required, "");
    FIELD(std::size_t, cell_index, kept, "") = 0;  ///< in its row
};

/// Only checks. The stamps are sorted by table and place.
StampOutcome<StampedCell> check_cell_specs(const Document& document, const StampRequest& map);

void apply_cell_stamps(Document& document, std::span<const StampedCell> stamps);

/// Gives the cells of a stamped document their original texts back. Throws EditError where it finds no stamp.
void revert_cell_stamps(Document& document, std::span<const StampedCell> stamps);

}  // namespace quirebox
