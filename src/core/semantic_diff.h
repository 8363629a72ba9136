// What changed from one document to another.
#pragma once

#include "core/document.h"
#include "core/paragraph_at.h"

namespace quirebox {

ENUMERATION_AS(FieldChangeKind, (Added, Removed, ValueChanged), (added, removed, value_changed));
ENUMERATION_AS(ParagraphChangeKind, (Changed, Added, Removed), (changed, added, removed));

// Texts of the document are cut to a preview. Those that a side does not have are none.

struct FieldValueChange {
    RECORD(FieldValueChange, "");
    FIELD(std::string, name, required, "");
    FIELD(FieldChangeKind, kind, required, "") = FieldChangeKind::ValueChanged;
    FIELD(std::optional<std::string>, before, nullable, "");
    FIELD(std::optional<std::string>, after, nullable, "");
};

struct CellChange {
    RECORD(CellChange, "");
    FIELD(std::uint64_t, table, required, "") = 0;  ///< its number in the base document
    FIELD(std::uint32_t, row, required, "") = 0;
    FIELD(std::uint32_t, col, required, "") = 0;
    FIELD(std::string, before, required, "");
    FIELD(std::string, after, required, "");
};

struct ParagraphChange {
    RECORD(ParagraphChange, "");
    FIELD(ParagraphAt, at, required, "");  ///< in the revised document if that has the paragraph
    FIELD(ParagraphChangeKind, kind, required, "") = ParagraphChangeKind::Changed;
    FIELD(std::optional<std::string>, before, nullable, "");
    FIELD(std::optional<std::string>, after, nullable, "");
};

struct StructureCount {
    RECORD(StructureCount, "");
    FIELD(std::string, scope, required, "");
    FIELD(std::uint64_t, before, required, "") = 0;
    FIELD(std::uint64_t, after, required, "") = 0;
};

/// A difference that only its place describes.
struct RawDifference {
    RECORD(RawDifference, "");
    FIELD(std::string, path, required, "");    ///< of the value
    FIELD(std::string, detail, required, "");  ///< of the first difference within it
};

struct SemanticDiff {
    RECORD(SemanticDiff, "");
    FIELD(std::vector<FieldValueChange>, field_values, required, "");
    FIELD(std::vector<CellChange>, cells, required, "");
    FIELD(std::vector<ParagraphChange>, paragraphs, required, "");
    FIELD(std::vector<StructureCount>, structure, required, "");
    FIELD(std::vector<RawDifference>, raw, required, "");
    FIELD(std::uint64_t, raw_dropped, required, "") = 0;  ///< how many more there are than `raw` lists
};

/// Compares metadata and bodies. `others` are raw differences found elsewhere, such as those of the styles.
SemanticDiff diff_semantic(Document base, Document revised, std::vector<RawDifference> others = {});

}  // namespace quirebox
