// The tables of a document by number, and edits of their cells.
#pragma once

#include <map>

#include "core/document.h"
#include "core/tree_path.h"

namespace quirebox {

struct TableEntry {
    const Table* table;
    TreePath path;  ///< in the section: "paragraphs[3].runs[1].content.Table"
    std::size_t section;
    std::size_t ordinal;

    /// The index of the body paragraph that holds the table, however deep.
    std::size_t body_paragraph() const { return path[1].index; }
};

/// The tables in the body of each section, with those nested in them, in notes, shapes and captions.
/// An outer table comes before the tables in its caption, and these before those in its cells.
std::vector<TableEntry> collect_tables(const Document& document);

/// The same for one section alone, numbered from 0.
std::vector<TableEntry> collect_tables(const Section& section, std::size_t index);

struct CellTextEdit {
    std::size_t row;
    std::size_t cell;  ///< index in its row
    std::string text;
};

/// Replaces the content of cells by one paragraph of text each, in the shape of the cell's first text.
/// The edits stand under the ordinal of their table.
void apply_cell_text_edits(Document& document, const std::map<std::size_t, std::vector<CellTextEdit>>& edits);

}  // namespace quirebox
