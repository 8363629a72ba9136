/*
 * Adds grid addresses to an exported JSON tree and checks those in a tree that is read back. Both
 * directions walk the tables of the model with for_each_table, and a visitor finds the matching
 * place in the tree by its path. Adding skips a table whose grid cannot be built and reports it.
 * Checking throws ExchangeShapeError at the first address that differs from the derived grid.
 */
#include "core/cell_address.h"

#include <algorithm>

#include "core/table_grid.h"
#include "core/table_list.h"
#include "foundation/message.h"

namespace quirebox {
namespace {

// These two overloads let `fail` take strings and numbers alike.
std::string text(std::string value) { return value; }
std::string text(std::uint64_t value) { return std::to_string(value); }

template <class... Values>
[[noreturn]] void fail(std::string_view message, const Values&... values) {
    throw ExchangeShapeError(fill_message(message, std::vector<std::string>{text(values)...}));
}

TreePath joined(TreePath path, const TreePath& more) {
    path.insert(path.end(), more.begin(), more.end());
    return path;
}

// An index beyond the array, or an index into something that is no array, gives null, so that
// `follow` can report the path.
template <class Tree>
Tree* child(Tree& tree, const TreeStep& step) {
    if (auto* array = tree.template get<Json::Array>(); array && !step.is_key())
        return step.index < array->size() ? &(*array)[step.index] : nullptr;
    return step.is_key() ? tree.find(step.key) : nullptr;
}

/// The value that `steps` lead to from `start`, which itself stands at `base`.
template <class Tree>
Tree& follow(Tree& start, const TreePath& base, const TreePath& steps) {
    Tree* value = &start;
    for (auto step = steps.begin(); step != steps.end(); ++step) {
        value = child(*value, *step);
        // The path in the message ends with the step that failed, so it names the first missing
        // place. Empty `steps` lead back to `start`.
        if (!value)
            fail("exported JSON does not match the document shape at {}",
                 path_text(joined(base, {steps.begin(), step + 1})));
    }
    return *value;
}

// check_table reads the row from step 1 and the cell from step 3, so this layout must stay as it
// is.
TreePath cell_steps(std::size_t row, std::size_t cell) { return {"rows", row, "cells", cell}; }

// ---- Adding

void add_to_table(Json& table, const TreePath& path, const TableGrid& grid) {
    // The path uses the cell's index within its row, the address its grid column. If the first
    // cell of row 0 spans two rows, the first cell of row 1 has index 0 but column 1.
    for (const GridAnchor& anchor : grid.anchors) {
        const TreePath steps = cell_steps(anchor.row, anchor.cell_index);
        auto* cell = follow(table, path, steps).get<Json::Object>();
        if (!cell) fail("exported JSON does not match the document shape at {}", path_text(joined(path, steps)));
        // Appends without looking for an existing "addr", so a tree should pass through here once.
        cell->push_back({"addr", Json::Object{{"row", std::uint64_t{anchor.row}}, {"col", std::uint64_t{anchor.col}}}});
    }
}

// ---- Checking

struct SuppliedAddress {
    std::uint64_t row, col;
    TreePath steps;  ///< to the cell, from its table
};

SuppliedAddress read_address(const Json& address, const TreePath& table_path, TreePath steps) {
    const auto* object = address.get<Json::Object>();
    // Gives null for a missing key, a value of another type or a number above UINT32_MAX.
    const auto number = [&](std::string_view key) {
        const Json* value = address.find(key);
        const auto* number = value ? value->get<std::uint64_t>() : nullptr;
        return number && *number <= UINT32_MAX ? number : nullptr;
    };
    const auto *row = number("row"), *col = number("col");
    // A size of 2 with both keys found leaves no room for further keys.
    if (!object || object->size() != 2 || !row || !col)
        fail("cell addr at {} is not a {row, col} integer object", path_text(joined(table_path, steps)));
    return {*row, *col, std::move(steps)};
}

// Walks the cells of the model, so a cell that the tree lacks fails in `follow`. An address is
// optional for each cell.
std::vector<SuppliedAddress> supplied_addresses(const Json& tree, const TreePath& path, const Table& table) {
    std::vector<SuppliedAddress> supplied;
    for (std::size_t row = 0; row < table.rows.size(); ++row) {
        for (std::size_t cell = 0; cell < table.rows[row].cells.size(); ++cell) {
            TreePath steps = cell_steps(row, cell);
            if (const Json* address = follow(tree, path, steps).find("addr"))
                supplied.push_back(read_address(*address, path, std::move(steps)));
        }
    }
    return supplied;
}

void check_table(const Json& tree, const TreePath& path, const Table& table) {
    const std::vector<SuppliedAddress> supplied = supplied_addresses(tree, path, table);
    // Without addresses the grid is not built, so a table that does not tile a grid still passes
    // if it claims none.
    if (supplied.empty()) return;
    TableGrid grid;
    try {
        grid = build_table_grid(table);
    } catch (const TableGridError& error) {
        fail("cell addr supplied at {} but the table grid cannot be derived: {}", path_text(path), error.what());
    }
    auto anchor = grid.anchors.begin();
    for (const SuppliedAddress& address : supplied) {
        // Both lists follow the order of the cells.
        anchor = std::find_if(anchor, grid.anchors.end(), [&](const GridAnchor& candidate) {
            return candidate.row == address.steps[1].index && candidate.cell_index == address.steps[3].index;
        });
        if (address.row != anchor->row || address.col != anchor->col)
            fail("cell addr at {} is ({}, {}) but the derived grid anchor is ({}, {})",
                 path_text(joined(path, address.steps)), address.row, address.col, anchor->row, anchor->col);
    }
}

// ---- Both, for documents and sections

TableVisitor adding_to(Json& tree, const auto& base_of, std::vector<SkippedTable>& skipped) {
    // base_of is copied into the visitor, while the tree and the list are held by reference and
    // must outlive it.
    return [&tree, base_of, &skipped](const TableEntry& entry, const TreePath& steps) {
        const TreePath path = joined(base_of(entry), steps);
        try {
            // The grid is complete before add_to_table starts, so a table that fails to tile gets
            // no addresses at all rather than some.
            add_to_table(follow(tree, {}, path), path, build_table_grid(*entry.table));
        } catch (const TableGridError& error) {
            skipped.push_back({error.what(), entry.section, entry.ordinal});
        }
    };
}

TableVisitor checking(const Json& tree, const auto& base_of) {
    return [&tree, base_of](const TableEntry& entry, const TreePath& steps) {
        if (table_grid_area(*entry.table) == 0) return;  // no cells
        const TreePath path = joined(base_of(entry), steps);
        check_table(follow(tree, {}, path), path, *entry.table);
    };
}

// The base differs with the tree: a whole document needs the section's index, a single section
// stands directly under its key.
TreePath in_document(const TableEntry& entry) { return {"document", "sections", entry.section}; }
TreePath in_section(const TableEntry&) { return {"section"}; }

}  // namespace

std::vector<SkippedTable> inject_grid_addr(Json& tree, const Document& document) {
    std::vector<SkippedTable> skipped;
    for_each_table(document, adding_to(tree, in_document, skipped));
    return skipped;
}

std::vector<SkippedTable> inject_grid_addr(Json& tree, const Section& section, std::size_t index) {
    std::vector<SkippedTable> skipped;
    for_each_table(section, index, adding_to(tree, in_section, skipped));
    return skipped;
}

void check_grid_addr(const Json& tree, const Document& document) {
    for_each_table(document, checking(tree, in_document));
}

void check_grid_addr(const Json& tree, const Section& section, std::size_t index) {
    for_each_table(section, index, checking(tree, in_section));
}

}  // namespace quirebox
