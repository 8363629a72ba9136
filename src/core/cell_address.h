// The grid address that exported trees show with each table cell: "addr": {"row": 1, "col": 0}.
// It is no part of the model: writing adds it to the finished tree, reading compares it with the model's own grid.
#pragma once

#include "core/document.h"
#include "json/value.h"

namespace quirebox {

/// A table whose cells got no addresses because they do not tile a grid.
struct SkippedTable {
    std::string message;
    std::size_t section;
    std::size_t ordinal;
};

/// An address in a tree is wrong, or the tree has another shape than the model.
struct ExchangeShapeError : Failure {
    using Failure::Failure;
};

/// `tree` is {"document": ...}.
std::vector<SkippedTable> inject_grid_addr(Json& tree, const Document& document);
void check_grid_addr(const Json& tree, const Document& document);

/// `tree` is {"section": ...}.
std::vector<SkippedTable> inject_grid_addr(Json& tree, const Section& section, std::size_t index);
void check_grid_addr(const Json& tree, const Section& section, std::size_t index);

}  // namespace quirebox
