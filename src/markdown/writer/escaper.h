// Writes the texts of one block so that Markdown takes nothing in them for markup, with no more backslashes than that
// needs: people read the result.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace quirebox::md {

class Escaper {
public:
    enum class Place : std::uint8_t { Paragraph, Heading, Cell };

    /// `indent` is that of the further lines of a paragraph.
    Escaper(Place place, std::size_t indent, std::string& out);

    // Some signs only mean something in pairs, so all of the block must be announced before any is written.
    // No blank may stand beside a line break in a text.
    void announce_text(std::string_view text);
    void announce_markup(std::string_view signs);

    void text(std::string_view text, bool is_in_brackets);
    void markup(std::string_view signs);
    /// Markup that ends a word: a bare address before it stays one.
    void last_markup(std::string_view signs);
    void address(std::string_view address);

private:
    void line(std::string_view text, bool is_in_brackets);
    void break_line(std::size_t count);
    std::size_t sign(std::string_view text, std::size_t place, bool is_in_brackets);
    bool needs_escape(std::string_view text, std::size_t place) const;
    void escaped(char sign);
    void escape_last(char sign);
    void spoil_bare_address();
    unsigned& uses(char sign);

    Place place_;
    std::size_t indent_;
    std::string& out_;
    std::size_t begin_;                             ///< of the block in `out_`
    std::size_t line_;                              ///< of its last line
    std::size_t bare_address_ = std::string::npos;  ///< the sign that makes the last word an address, as ":" in "a://"
    std::size_t escaped_end_ = 0;                   ///< behind the last sign that was escaped
    static constexpr std::string_view paired = "*_~`$@";
    unsigned uses_[paired.size()] = {};
};

}  // namespace quirebox::md
