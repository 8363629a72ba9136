// The words and texts with which header.xml names values of the style store. The enumerations of the store have their
// spellings here; find_spelling and wire_name serve them like all others.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/style_store.h"

namespace quirebox {

/// The colour of an attribute: "#RRGGBB", also without "#" or with blanks around it. None for "none" and whatever is
/// no colour.
std::optional<Color> parse_hwpx_color(std::string_view text);

/// The width of a line: "0.12 mm". None for whatever is no length.
std::optional<HwpUnit> parse_line_width(std::string_view text);

/// A name without blanks and control characters around it and without control characters inside.
std::string trim_control_chars(std::string_view name);
/// The same, but those that XML cannot hold are left for its writer to drop and count.
std::string clean_name(std::string_view name);

}  // namespace quirebox
