// Tells what a line of Markdown, or a part of one, looks like before it is parsed.
#pragma once

#include <cstddef>
#include <string_view>

namespace quirebox::md {

/// Without the signs of the quotes and items that the line stands in. A date is no item.
std::string_view content_of(std::string_view line);

/// An item that begins in this line stands in no more lists than that; 0 if none begins.
std::size_t most_list_levels(std::string_view line);

/// "2026. 3. 1.", which Markdown takes for three lists in one another.
bool starts_with_date(std::string_view text);

/// The "```" or "~~~" that begins fenced code in this line; empty for none.
std::string_view opening_fence(std::string_view line);

/// Whether a line below such a fence ends its code.
bool ends_fence(std::string_view line, std::string_view fence);

/// "|:-|-:|", perhaps in a quote or a list.
bool is_delimiter_row(std::string_view line);

/// Whether a line below a table is none of its rows.
bool ends_table(std::string_view line, std::string_view delimiter_row);

/// Up to the last one that is not empty. A bar in code ends no cell. In doubt it counts too many.
std::size_t count_cells(std::string_view row);

/// The label of the "[^label]" that the text begins with; empty without one.
std::string_view note_label(std::string_view text);

/// The size of the "$x$" or "$$ x $$" that the text begins with; 0 for none. "$5 and $10" is none, and nor is what runs
/// into another cell, or into or out of a remark.
std::size_t dollar_pair_size(std::string_view text);

/// Whether such a pair has a sign of LaTeX in it. The others may be prices: "**5$** or **6$**".
bool is_latex(std::string_view pair, char behind);

/// The size of the "<https://example.org/>" or "<kim@example.org>" that the text begins with; 0 for none.
std::size_t autolink_size(std::string_view text);

/// Whether the address of a link may follow: "[a](" or "[a]:", but no reference to a note.
bool ends_before_address(std::string_view text);

/// Whether the "<" that the text begins with may begin HTML or an address that has one of these signs in it.
bool may_hide(std::string_view signs, std::string_view text);

/// Whether the first word of the text could name a page or a file.
bool starts_with_address(std::string_view text);

}  // namespace quirebox::md
