// How characters stand in XML: white space, references, line ends, and what no part may hold.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

namespace quirebox {

inline constexpr std::string_view xml_blanks = " \t\r\n";

inline bool is_blank(std::string_view text) { return text.find_first_not_of(xml_blanks) == text.npos; }

/// Appends what the first character, reference or line end of `raw` stands for. Returns its size in
/// `raw`, or 0 when it is a reference to no character.
std::size_t decode_character(std::string_view raw, std::string& text);

/// The first byte that is no UTF-8; npos when there is none.
std::size_t find_broken_utf8(std::string_view text);

/// The text without the characters that XML does not allow. Other programs write them, so they are read like all
/// others.
std::string strip_xml_invalid_chars(std::string_view text);

/// Appends `text` as it must stand between tags, or in the quotes of an attribute's value, where line
/// ends and tabs become blanks. Characters that XML does not allow are left out; returns how many.
std::size_t escape_xml_text(std::string_view text, std::string& out);
std::size_t escape_value(std::string_view value, std::string& out);

/// Whether nothing but these characters would be left of a text once it is written.
bool leaves_only(std::string_view characters, std::string_view text);

}  // namespace quirebox
