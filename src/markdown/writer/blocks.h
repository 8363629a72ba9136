// A document as Markdown sees it: blocks of text and tables, one below the other. Nothing is escaped yet.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "core/style_lookup.h"
#include "markdown/marks.h"

namespace quirebox::md {

/// One piece of a line.
struct Inline {
    enum Kind : std::uint8_t {  // with what `text` is
        Text,                   ///< has no control characters but tabs and line feeds
        Equation,               ///< its LaTeX
        Picture,                ///< its caption
        Note,                   ///< its number
        Begin,                  ///< the remark on what stands from here to the End
        End,
    };

    Kind kind = Text;
    std::string text;
    Marks marks = 0;
    std::string_view address;  ///< of a link or a picture
};
using Inlines = std::vector<Inline>;

struct Block;
using Blocks = std::vector<Block>;

struct TextBlock {
    Inlines line;
    std::optional<ListClass> role;  ///< none for body text
    std::uint32_t number = 0;       ///< of a numbered item
};

struct TableBlock {
    const Table* table;
    std::vector<Blocks> cells;  ///< row by row
};

/// Blocks and the remark that says what they are.
struct RemarkBlock {
    std::string remark;
    Blocks content;
};

struct Block : std::variant<TextBlock, TableBlock, RemarkBlock> {
    using variant::variant;
};

}  // namespace quirebox::md
