// The text of one block, as Markdown or as HTML.
#pragma once

#include "markdown/writer/blocks.h"
#include "markdown/writer/escaper.h"

namespace quirebox::md {

/// `indent` is that of the further lines of a paragraph.
void write_markdown_line(const Inlines& line, Escaper::Place place, std::size_t indent, std::string& out);

/// On one line of the output.
void write_html_line(const Inlines& line, std::string& out);

}  // namespace quirebox::md
