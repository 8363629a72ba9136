// What can stand around text, whether Markdown says it or HTML.
#pragma once

#include <optional>
#include <string>
#include <variant>

#include "core/style_store.h"
#include "markdown/marks.h"
#include "markdown/reader/shapes.h"
#include "markdown/remark.h"

namespace quirebox::md {
namespace element {

// Within a line:
struct Marked {
    Marks marks = 0;
};
struct Link {
    std::string address;
};

// On lines of their own:
struct Block {
    std::optional<Role> role;  ///< none for that of what stands around it
};
struct List {
    std::optional<std::uint32_t> start;  ///< none for bullets
};
struct Item {
    std::optional<bool> is_checked;
};
struct Grid {};
struct Row {};
struct Cell {
    bool is_header = false;
    std::optional<Alignment> alignment;
    std::uint16_t col_span = 1, row_span = 1;
};
struct NoteText {
    std::size_t note;
};

// Either:
struct Remarked {
    Box<Remark> remark;
    bool is_block;
    std::size_t bytes;     ///< of its comment
    bool has_end = false;  ///< of its own, and did not just end with what stands around it
};

}  // namespace element

using Element = std::variant<element::Marked, element::Link, element::Block, element::List, element::Item,
                             element::Grid, element::Row, element::Cell, element::NoteText, element::Remarked>;

/// What an element was written as. Its end also ends all in it, but only those of no higher rank may stand between.
struct Origin {
    enum Rank : std::uint8_t { Html, MarkdownSpan, MarkdownBlock };

    Rank rank;
    std::string_view name;  ///< in HTML; it must last
    bool operator==(const Origin&) const = default;
};

}  // namespace quirebox::md
