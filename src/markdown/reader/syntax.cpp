/*
 * Judges lines and fragments of Markdown by a short scan, keeping no state between calls. The line
 * tests strip quote and item signs through unquoted, marker_size and content_of; opening_fence,
 * ends_table and count_cells build on that. Most tests within a line expect a text that begins at
 * the sign in question, and answer with a size, a view or a yes or no. The views point into the
 * caller's text, which has to outlive them.
 */
#include "markdown/reader/syntax.h"

#include <algorithm>

#include "foundation/text.h"
#include "markdown/signs.h"

namespace quirebox::md {
namespace {

std::string_view unquoted(std::string_view line) { return line.substr(count_leading(line, "> \t\r")); }

bool ends_word(std::string_view text, std::size_t place) { return place >= text.size() || is_blank_sign(text[place]); }

/// Of the "-" or "12." that begins an item; 0 for none.
std::size_t marker_size(std::string_view text) {
    const std::size_t digits = count_leading(text, is_digit);
    // The digits choose which signs may follow: "12. a" has two digits, then "." and a blank, so
    // its size is 3. Past the end sign_at gives NUL, which is in neither set.
    const bool has_sign = std::string_view(digits > 0 ? ".)" : "-+*").contains(sign_at(text, digits));
    return has_sign && digits <= 9 && ends_word(text, digits + 1) ? digits + 1 : 0;
}

bool starts_item(std::string_view text) { return marker_size(text) > 0 && !starts_with_date(text); }

bool is_heading_line(std::string_view line) {
    line = unquoted(line);
    const std::size_t level = count_leading(line, "#");
    // "# | name" is the row of a table that numbers its rows.
    return level >= 1 && level <= 6 && ends_word(line, level) && !unquoted(line.substr(level)).starts_with('|');
}

auto count_quotes(std::string_view line) { return std::count(line.begin(), unquoted(line).begin(), '>'); }

/// Of the code that the text begins with, backquotes included; 0 if it has no end.
std::size_t code_size(std::string_view text) {
    constexpr std::size_t most_quotes = 32;  // that the parser takes
    const std::size_t quotes = count_leading(text, "`");
    if (quotes > most_quotes) return 0;
    // Rows of another length belong to the code: in "``a`b``" the single backquote at 3 is passed
    // over, and the pair at 5 gives 5 + 2 = 7.
    for (std::size_t place = quotes, found; (place = text.find('`', place)) != text.npos; place += found)
        if ((found = count_leading(text.substr(place), "`")) == quotes) return place + quotes;
    return 0;
}

}  // namespace

// ---- Lines

std::string_view content_of(std::string_view line) {
    line = unquoted(line);
    while (starts_item(line)) line = unquoted(line.substr(marker_size(line)));
    return line;
}

std::size_t most_list_levels(std::string_view line) {
    std::string_view rest = line;
    while (const std::size_t size = marker_size(unquoted(rest))) rest = unquoted(rest).substr(size);
    // A bound, not a count, as if each sign up to the last marker were an indent: "- 1. a" leaves
    // " a", so 2 * (6 - 2) = 8. Dates count here too, since marker_size does not except them.
    return 2 * (line.size() - rest.size());  // a tab is the indent of two
}

bool starts_with_date(std::string_view text) {
    const std::size_t year = count_leading(text, is_digit);
    if ((year != 2 && year != 4) || !text.substr(year).starts_with(". ")) return false;
    // Of "2026. 3. 1." six signs go, and "3." with a blank behind it decides; the day is not
    // looked at.
    text.remove_prefix(year + 2);
    const std::size_t month = count_leading(text, is_digit);
    return (month == 1 || month == 2) && sign_at(text, month) == '.' && ends_word(text, month + 1);
}

std::string_view opening_fence(std::string_view line) {
    line = content_of(line);
    const std::size_t size = count_leading(line, line.starts_with('~') ? "~" : "`");
    return size < 3 || line.substr(size).contains('`') ? std::string_view() : line.substr(0, size);
}

bool ends_fence(std::string_view line, std::string_view fence) {
    line = trimmed(unquoted(line));
    // A longer row of the same sign ends the code too, but "```cpp" does not. The fence must not
    // be empty.
    return line.starts_with(fence) && count_leading(line, fence.substr(0, 1)) == line.size();
}

// ---- Tables

bool is_delimiter_row(std::string_view line) {
    line.remove_prefix(count_leading(line, "> \t"));
    return count_leading(line, "|:- \t\r\f\v") == line.size() && line.contains('|') && line.contains('-') &&
           !line.starts_with("- ");
}

bool ends_table(std::string_view line, std::string_view delimiter_row) {
    return unquoted(line).empty() || starts_item(unquoted(line)) || is_heading_line(line) ||
           count_quotes(line) != count_quotes(delimiter_row);
}

std::size_t count_cells(std::string_view row) {
    row = content_of(row);
    std::size_t cells = 0, bars = 0;
    bool may_hold_code = true;  // while that is sure, and so that nothing is searched twice
    for (std::size_t place = row.starts_with('|'); place < row.size(); ++place) {
        // Bars number the cells, and a sign that is not blank makes its cell the last so far: "|a|
        // |b|" gives 3, and the bar at its end adds none.
        if (row[place] == '|') ++bars;
        else if (!is_blank_sign(row[place])) cells = bars + 1;

        if (row[place] == '\\') {
            ++place;
        } else if (row[place] == '<') {
            // A tag may contain the backquote that would seem to open code, so from here on bars
            // count even within code.
            may_hold_code = may_hold_code && !may_hide("`", row.substr(place));
        } else if (row[place] == '`' && may_hold_code) {
            const std::size_t size = code_size(row.substr(place));
            may_hold_code = size > 0;
            if (may_hold_code) place += size - 1;
        }
    }
    return cells;
}

// ---- Within a line

std::string_view note_label(std::string_view text) {
    constexpr std::size_t longest = 256;
    if (!text.starts_with("[^")) return {};
    text = text.substr(2, longest);
    const std::size_t end = text.find_first_of("[] \t\r\n");
    // Without a stop sign `end` is npos and sign_at gives NUL, so an unclosed label, or one of
    // more than 255 signs, yields none.
    return sign_at(text, end) == ']' ? text.substr(0, end) : std::string_view();
}

std::size_t dollar_pair_size(std::string_view text) {
    const std::size_t dollars = text.starts_with("$$") ? 2 : 1;
    std::size_t end = dollars;
    while (end < text.size() && text[end] != '$') end += text[end] == '\\' ? 2 : 1;
    if (end >= text.size()) return 0;
    const std::string_view inside = text.substr(dollars, end - dollars);
    if (inside.contains("<!--") || inside.contains("</span>")) return 0;
    if (dollars == 2) return sign_at(text, end + 1) == '$' ? end + 2 : 0;
    // Had a second dollar followed the first, `dollars` would be 2, so `inside` is not empty here
    // and has a front and a back.
    return is_blank_sign(inside.front()) || is_blank_sign(inside.back()) || inside.contains(" | ") ? 0 : end + 1;
}

bool is_latex(std::string_view pair, char behind) {
    const bool may_be_prices = is_digit(behind) && !pair.starts_with("$$");
    return pair.find_first_of(may_be_prices ? "\\{" : "\\^_{") != pair.npos;
}

std::size_t autolink_size(std::string_view text) {
    const std::size_t end = text.find_first_of("<> \t", 1);
    if (sign_at(text, end) != '>' || !is_letter_or_digit(text[1])) return 0;
    const std::string_view inside = text.substr(1, end - 1);
    const bool is_like_mail = inside.contains('@') && !inside.contains('[');
    return is_like_scheme(inside) || is_like_mail ? end + 1 : 0;
}

bool ends_before_address(std::string_view text) {
    text = text.substr(0, text.find_last_not_of("> \t\r\n") + 1);  // it may stand in the next line
    if (!text.ends_with("](")) return text.ends_with("]:");
    // Looks back from before the "](" for the bracket or blank that begins the word: "[^1](" is a
    // reference with a parenthesis behind it.
    const std::size_t word = text.find_last_of("[] \t\r\n", text.size() - 3);
    return word == text.npos || !text.substr(word).starts_with("[^");
}

bool may_hide(std::string_view signs, std::string_view text) {
    if (ends_word(text, 1)) return false;
    const std::string_view inside = text.substr(1, text.find_first_of("<>", 1) - 1);
    // The first ">" need not be the end: it may stand in a comment or in a quoted value. An odd
    // number of double quotes before it leaves one open. What lies beyond is not searched, so the
    // answer is then yes whatever the signs.
    const bool may_go_on = text[1] == '!' || text[1] == '?' || inside.find_first_of("'\n") != inside.npos ||
                           std::ranges::count(inside, '"') % 2 != 0;
    return may_go_on || inside.find_first_of(signs) != inside.npos;
}

bool starts_with_address(std::string_view text) {
    constexpr std::size_t longest_name = 256;
    const std::string_view start = text.substr(0, longest_name);
    const std::string_view word = start.substr(0, start.find_first_of(blank_signs));
    const std::size_t dot = word.rfind('.');
    // The last dot decides: "notes.md" counts, but "3.14" and a word with a full stop at its end
    // do not.
    return word.find_first_of("/#<") != word.npos || (dot != word.npos && is_letter(sign_at(word, dot + 1)));
}

}  // namespace quirebox::md
