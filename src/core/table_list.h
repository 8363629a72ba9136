// The tables of a document by number, and edits of their cells.
#pragma once

#include <functional>
#include <map>
#include <unordered_map>

#include "core/document.h"
#include "core/tree_path.h"

namespace quirebox {

struct TableEntry {
    const Table* table;
    std::size_t section;
    std::size_t ordinal;
    std::size_t body_paragraph;  ///< the index of the one that holds the table, however deep
};

/// The tables in the body of each section, with those nested in them, in notes, shapes and captions.
/// An outer table comes before the tables in its caption, and these before those in its cells.
std::vector<TableEntry> collect_tables(const Document& document);

using TableNumbers = std::unordered_map<const Table*, std::size_t>;
TableNumbers number_tables(const std::vector<TableEntry>& tables);

/// `path` leads to the table in its section: "paragraphs[3].runs[1].content.Table". A list of tables that are nested
/// deeply could not hold the paths of all.
using TableVisitor = std::function<void(const TableEntry& table, const TreePath& path)>;
void for_each_table(const Document& document, const TableVisitor& visit);

/// The same for one section alone, numbered from 0.
void for_each_table(const Section& section, std::size_t index, const TableVisitor& visit);

struct CellTextEdit {
    std::size_t row;
    std::size_t cell;  ///< index in its row
    std::string text;
};

/// Replaces the content of cells by one paragraph of text each, in the shape of the cell's first text.
/// The edits stand under the ordinal of their table.
void apply_cell_text_edits(Document& document, const std::map<std::size_t, std::vector<CellTextEdit>>& edits);

}  // namespace quirebox
