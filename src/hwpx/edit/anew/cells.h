// Replaces the texts of table cells in a document.
#pragma once

#include <span>
#include <string>
#include <variant>
#include <vector>

#include "core/document.h"
#include "hwpx/edit/anew/cell_label.h"

namespace quirebox {

/// The cell next to the one that holds a label.
struct LabelTarget {
    enum Side : std::uint8_t { RightOf, Below } side;
    std::string label;
};
using CellTarget = std::variant<GridCoord, LabelTarget>;

struct CellEditSpec {
    std::uint64_t table = 0;  ///< its ordinal
    CellTarget target;
    std::string text;  ///< an empty one clears the cell
};

ENUMERATION_AS(CellResolution, (Exact, CoveredToAnchor), (exact, covered_to_anchor));

struct CellEditResult {
    RECORD(CellEditResult, "");
    FIELD(std::uint64_t, table, required, "") = 0;
    FIELD(GridCoord, requested, required, "");
    FIELD(GridCoord, anchor, required, "");  ///< where the cell begins, which is elsewhere within a merged one
    FIELD(CellResolution, resolution, required, "") = CellResolution::Exact;
    FIELD(bool, cleared, required, "") = false;
};

/// One result for each request. Throws EditError before it changes anything.
std::vector<CellEditResult> resolve_and_edit_cells(Document& document, std::span<const CellEditSpec> specs);

}  // namespace quirebox
