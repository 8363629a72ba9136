// What stands in a line beside text: objects, notes, numbers, and characters set over others.
#pragma once

#include <optional>
#include <string_view>

#include "pdf/layout/line.h"

namespace quirebox::pdf {

/// The text of a link or a field; none for all else.
std::optional<std::string_view> shown_text(const RunContent& content);

/// Adds what shows of it to the line, and what it has to tell its page to `block`.
void add_content(const RunContent& content, CharShapeIndex shape, Line& line, Block& block, Context& context);

}  // namespace quirebox::pdf
