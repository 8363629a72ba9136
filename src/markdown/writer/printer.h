// Blocks as text. Markdown holds tables, tables hold HTML, and HTML holds Markdown again where a cell has a note.
#pragma once

#include "markdown/writer/blocks.h"

namespace quirebox::md {

struct Printer {
    bool uses_html;
    std::string out;
    std::vector<std::uint64_t> flattened;  ///< for each table that lost its spans, the number of its merged cells
};

/// With empty lines between the blocks, and no line break behind the last.
void print_markdown(const Blocks& blocks, Printer& printer);

/// What stands before the text of an item: "- [x] ", "3. ".
std::string item_marker(const TextBlock& item, char behind_number);

/// A table of GitHub's Markdown if that can say it or HTML is not wanted.
void print_table(const TableBlock& table, Printer& printer);

void print_html_table(const TableBlock& table, Printer& printer);

}  // namespace quirebox::md
