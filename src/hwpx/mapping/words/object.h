// The words with which packages name the values of tables, pictures, drawings, charts and controls. The enumerations of
// these have their spellings here; find_spelling and wire_name serve them like all others.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/table.h"

namespace quirebox {

/// Throws CoreError, unlike the others.
template <>
LineStyle parse_spelling<LineStyle>(std::string_view text);

/// A colour of a drawing; "none" is no_color. None for whatever is no colour.
std::optional<Color> read_color(std::string_view text);
std::string write_color(Color color);

/// What text art has in its attribute for a line end, which an attribute cannot hold: "␍␊".
inline constexpr std::string_view visible_line_end = "\u240D\u240A";
/// The text with `line_end` for each line end, visible ones included.
std::string replace_line_ends(std::string_view text, std::string_view line_end);

}  // namespace quirebox
