/*
 * Walks the runs of a document, picks out those that hold a table, and hands each table to a
 * visitor with its ordinal, section and path. Both forms of for_each_table go through
 * visit_tables; collect_tables and number_tables turn the walk into a list and a lookup by
 * address. apply_cell_text_edits makes a walk of its own and finds its edits by ordinal.
 */
#include "core/table_list.h"

#include "core/walk.h"

namespace quirebox {
namespace {

void visit_tables(const Section& section, RunPlace& place, const TableVisitor& visit) {
    for_each_run(section.paragraphs, place, [&](const Paragraph&, const Run& run, const RunPlace& at) {
        const auto* table = std::get_if<Box<Table>>(&run.content);
        if (!table) return;
        TreePath path = at.path;
        path.insert(path.end(), {"content", "Table"});
        // The path begins with "paragraphs" and an index, so step 1 is the body paragraph even for
        // a nested table: 3 for "paragraphs[3].runs[1].content.Table".
        visit({&**table, at.section, at.next_table, path[1].index}, path);
    });
}

Paragraph with_text(std::string text, const Paragraph& model, CharShapeIndex char_shape) {
    return {.runs = {Run{.content = std::move(text), .char_shape_id = char_shape}},
            .para_shape_id = model.para_shape_id};
}

/// A paragraph that looks like the first text of the cell.
Paragraph paragraph_for(const TableCell& cell, std::string text) {
    for (const Paragraph& paragraph : cell.paragraphs)
        for (const Run& run : paragraph.runs)
            if (is_text(run.content)) return with_text(std::move(text), paragraph, run.char_shape_id);
    // Without any text, the shapes come from the first paragraph and its first run, and in a cell
    // without these from default values.
    static const Paragraph none;
    const Paragraph& first = cell.paragraphs.empty() ? none : cell.paragraphs.front();
    return with_text(std::move(text), first, first.runs.empty() ? CharShapeIndex{} : first.runs.front().char_shape_id);
}

}  // namespace

void for_each_table(const Document& document, const TableVisitor& visit) {
    // One place serves all sections, so the table count runs on from one to the next; the section
    // index is stepped by hand.
    RunPlace place;
    for (const Section& section : document.sections) {
        visit_tables(section, place, visit);
        ++place.section;
    }
}

void for_each_table(const Section& section, std::size_t index, const TableVisitor& visit) {
    RunPlace place{.section = index};
    visit_tables(section, place, visit);
}

// The entries point into the document, so they hold only as long as it lives and its tables stay
// where they are.
std::vector<TableEntry> collect_tables(const Document& document) {
    std::vector<TableEntry> tables;
    for_each_table(document, [&](const TableEntry& table, const TreePath&) { tables.push_back(table); });
    return tables;
}

TableNumbers number_tables(const std::vector<TableEntry>& tables) {
    TableNumbers numbers;
    numbers.reserve(tables.size());
    for (const TableEntry& entry : tables) numbers.emplace(entry.table, entry.ordinal);
    return numbers;
}

void apply_cell_text_edits(Document& document, const std::map<std::size_t, std::vector<CellTextEdit>>& edits) {
    for_each_run(document, [&](Paragraph&, Run& run, const RunPlace& at) {
        auto* table = std::get_if<Box<Table>>(&run.content);
        const auto wanted = table ? edits.find(at.next_table) : edits.end();
        if (wanted == edits.end()) return;
        for (const CellTextEdit& edit : wanted->second) {
            // An index outside the table throws std::out_of_range, and edits made before it stay
            // in place.
            TableCell& cell = (*table)->rows.at(edit.row).cells.at(edit.cell);
            // The new paragraph is built in full before the assignment drops the old ones, from
            // which it takes its shapes.
            cell.paragraphs = {paragraph_for(cell, edit.text)};
        }
    });
}

}  // namespace quirebox
