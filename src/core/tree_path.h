// Paths through the JSON tree of a document: "paragraphs[3].runs[1].content.Table".
#pragma once

#include <concepts>
#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

namespace quirebox {

/// A key of an object or a position in an array.
struct TreeStep {
    TreeStep() = default;
    TreeStep(const char* key) : key(key) {}
    TreeStep(std::string_view key) : key(key) {}
    TreeStep(std::integral auto index) : index(static_cast<std::size_t>(index)) {}
    bool is_key() const { return !key.empty(); }
    bool operator==(const TreeStep&) const = default;

    std::string_view key;  ///< of a text that lives on
    std::size_t index = 0;
};

using TreePath = std::vector<TreeStep>;

std::string path_text(const TreePath& path);

}  // namespace quirebox
