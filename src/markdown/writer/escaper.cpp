/*
 * Writes text into Markdown so that it reads as itself, with backslashes where a sign could mean
 * something. Texts and markup have to be announced before they are written, because a paired sign
 * is escaped once more than one use of it was counted. text() splits at line feeds, line() looks
 * for block signs, and sign() decides on the rest, partly by what out_ ends with. Places in out_
 * are kept for the start of the line, the end of the last escape and a bare address, which is
 * rewritten if an escape or markup lands in it.
 */
#include "markdown/writer/escaper.h"

#include <algorithm>
#include <array>
#include <utility>

#include "foundation/text.h"
#include "markdown/signs.h"

namespace quirebox::md {
namespace {

constexpr std::size_t nowhere = std::string::npos;

/// Of signs that are not first in their line, only these can mean something.
std::size_t find_sign(std::string_view text, std::size_t from) {
    // Signs that matter just at the start of a line, such as "-" and "+", are left to
    // find_block_sign.
    static constexpr auto is_sign = [] {
        std::array<bool, 256> table{};
        for (const unsigned char sign : std::string_view("*_~`$@\\[]()<&|:.^#")) table[sign] = true;
        return table;
    }();
    while (from < text.size() && !is_sign[static_cast<unsigned char>(text[from])]) ++from;
    return from;
}

bool is_delimiter(char sign) { return sign == '*' || sign == '_' || sign == '~'; }

/// How often the sign at a place stands there in a row, if it is one that counts by rows.
std::size_t row_length(std::string_view text, std::size_t place) {
    return is_delimiter(text[place]) ? count_leading(text.substr(place), text.substr(place, 1)) : 1;
}

/// Delimiters between blanks neither begin nor end anything, nor do underscores within a word.
bool is_idle(std::string_view text, std::size_t place, std::size_t length) {
    if (!is_delimiter(text[place])) return false;
    // At the start of the text place - 1 wraps round and sign_at gives NUL, so a delimiter at
    // either end is not idle: markup or another text may stand next to it.
    if (sign_at(text, place - 1) == ' ' && sign_at(text, place + length) == ' ') return true;
    return text[place] == '_' && last_character(text.substr(0, place)) == Neighbour::Letter &&
           first_character(text.substr(place + length)) == Neighbour::Letter;
}

/// `rest` follows an "&".
bool is_reference(std::string_view rest) {
    constexpr std::size_t longest_name = 48;
    // "amp;" passes, but the "T" after the sign in "AT&T" lacks its semicolon.
    const std::size_t name = count_leading(rest.substr(0, longest_name), is_letter_or_digit);
    return rest.starts_with('#') || (name > 0 && sign_at(rest, name) == ';');
}

/// The place of the sign that would make a line a heading, an item, a rule or another block.
std::size_t find_block_sign(std::string_view line) {
    // The line must not be empty, as its first sign is read below.
    const auto ends_word = [line](std::size_t place) { return place == line.size() || is_blank_sign(line[place]); };
    if (const std::size_t digits = count_leading(line, is_digit)) {
        const char behind = sign_at(line, digits);
        // The sign behind the digits is the one to escape: "12. a" gives 2 and comes out as "12\.
        // a". A backslash before a digit would show.
        return digits <= 9 && (behind == '.' || behind == ')') && ends_word(digits + 1) ? digits : nowhere;
    }
    const auto has_only = [line](std::string_view signs) { return count_leading(line, signs) == line.size(); };
    const auto is_task = [line] { return line.starts_with("[ ]") || equal_but_for_case(line.substr(0, 3), "[x]"); };
    const bool is_sign = [&] {
        switch (line[0]) {
            case '>': return true;
            case '#': return ends_word(count_leading(line, "#"));
            case '+': return ends_word(1);
            case '*': return ends_word(1) || has_only("* \t");
            case '-': return ends_word(1) || has_only("-:| \t");
            case ':':
            case '|': return line.contains('-') && has_only("-:| \t");
            case '_': return has_only("_ \t");
            case '=': return has_only("= \t");
            case '~': return line.starts_with("~~~");
            case '[': return is_task();
            default: return false;
        }
    }();
    return is_sign ? 0 : nowhere;
}

}  // namespace

Escaper::Escaper(Place place, std::size_t indent, std::string& out)
    : place_(place), indent_(indent), out_(out), begin_(out.size()), line_(out.size()) {
    // This counts as one use, so that a single backquote in the cell makes two and is escaped.
    if (place == Place::Cell) announce_markup("`");  // some readers look for code before they look for cells
}

// The sign must be a paired one: for others find gives npos, which is no index of uses_.
unsigned& Escaper::uses(char sign) { return uses_[paired.find(sign)]; }

void Escaper::announce_text(std::string_view text) {
    for (std::size_t place = find_sign(text, 0), length; place < text.size(); place = find_sign(text, place + length)) {
        length = row_length(text, place);
        // A row counts once, and an idle one not at all, by the same test that sign() applies when
        // it writes.
        if (paired.contains(text[place]) && !is_idle(text, place, length)) ++uses(text[place]);
    }
}

void Escaper::announce_markup(std::string_view signs) {
    for (const char sign : signs)
        if (paired.contains(sign)) ++uses(sign);
}

void Escaper::text(std::string_view text, bool is_in_brackets) {
    for (std::size_t end; (end = text.find('\n')) != nowhere;) {
        line(text.substr(0, end), is_in_brackets);
        const std::size_t breaks = count_leading(text.substr(end), "\n");
        break_line(breaks);
        text.remove_prefix(end + breaks);
    }
    line(text, is_in_brackets);
}

/// An empty line would end the paragraph.
void Escaper::break_line(std::size_t count) {
    const bool has_lines = place_ == Place::Paragraph;
    // In a paragraph the line end below serves as one of the breaks, so three line feeds give two
    // tags and a line end. Elsewhere each gives a tag.
    for (std::size_t i = has_lines; i < count; ++i) out_ += "<br>";
    bare_address_ = nowhere;
    if (!has_lines) return;
    // The two blanks make it a hard break. line_ is set behind the indent, so that the next text
    // still counts as first in its line.
    out_.append("  \n").append(indent_, ' ');
    line_ = out_.size();
}

void Escaper::line(std::string_view text, bool is_in_brackets) {
    if (text.empty()) return;
    std::size_t place = 0;
    // Block signs matter just while nothing is written on this line; markup in front takes that
    // meaning from them.
    if (place_ == Place::Paragraph && out_.size() == line_) {
        if (const std::size_t found = find_block_sign(text); found != nowhere) {
            out_ += text.substr(0, found);
            escaped(text[found]);
            place = found + 1;
        }
    }
    while (place < text.size()) {
        const std::size_t next = find_sign(text, place);
        const std::string_view words = text.substr(place, next - place);
        if (bare_address_ != nowhere && words.contains(' ')) bare_address_ = nowhere;
        out_ += words;
        place = next < text.size() ? next + sign(text, next, is_in_brackets) : next;
    }
}

/// Writes the sign at a place, or the row of them. Returns how many.
std::size_t Escaper::sign(std::string_view text, std::size_t place, bool is_in_brackets) {
    const char sign = text[place];
    // A "[" already written would now begin a reference to a note.
    if (sign == '^' && !is_in_brackets) escape_last('[');
    const bool begins_address = (sign == ':' && text.substr(place).starts_with("://")) ||
                                (sign == '.' && text.substr(0, place).ends_with("www"));
    // Marks the colon or the dot, not the start of the address, since a backslash there is what
    // breaks it.
    if (begins_address && bare_address_ == nowhere && !is_in_brackets) bare_address_ = out_.size();

    const std::size_t length = row_length(text, place);
    // A sign used once has no partner. "@" is counted for the sake of "<" in needs_escape and is
    // not escaped itself.
    const bool is_paired = sign != '@' && paired.contains(sign) && uses(sign) > 1 && !is_idle(text, place, length);
    const bool is_bracket = is_in_brackets && (sign == '[' || sign == ']' || (sign == '^' && place == 0));
    if (!is_paired && !is_bracket && !needs_escape(text, place)) out_.append(length, sign);
    else
        for (std::size_t i = 0; i < length; ++i) escaped(sign);
    return length;
}

bool Escaper::needs_escape(std::string_view text, std::size_t place) const {
    const char next = sign_at(text, place + 1);
    // A bracket that was escaped closes nothing. The size test keeps back() to what this object
    // wrote.
    const bool follows_bracket = out_.size() > begin_ && out_.back() == ']' && escaped_end_ != out_.size();
    switch (text[place]) {
        // Before a letter a backslash is plain text; at the end of the text the sign to come is
        // unknown.
        case '\\': return next == '\0' || is_punctuation(next);
        case '&': return is_reference(text.substr(place + 1));
        case '|': return place_ == Place::Cell;
        // No links are defined, so brackets only matter for what follows them.
        case '(': return follows_bracket;
        case ':': return follows_bracket && place_ == Place::Paragraph && (out_[begin_] == '[' || out_[line_] == '[');
        case '<':
            // With an "@" announced, "<" may begin a mail address, so "<3" is escaped then and
            // otherwise left.
            if (uses_[paired.find('@')] > 0 && (next == '\0' || is_digit(next) || is_punctuation(next))) return true;
            return is_letter(next) || next == '/' || next == '!' || next == '?' ||
                   is_like_scheme(text.substr(place + 1));
        case '#':  // those at the end of a heading are taken for its frame
            // Escapes the last sign of "a #", but not that of "C#", which has no blank before it.
            return place_ == Place::Heading && (place == 0 || is_blank_sign(text[place - 1])) &&
                   count_leading(text.substr(place), "#") == text.size() - place;
        default: return false;
    }
}

void Escaper::escaped(char sign) {
    // Must come first, while out_ still ends with the address and no backslash has got into it.
    spoil_bare_address();
    out_ += {'\\', sign};
    escaped_end_ = out_.size();
}

/// For a sign that only turns out to mean something by what follows it.
void Escaper::escape_last(char sign) {
    // A second backslash would show itself and give the sign its meaning back.
    if (out_.size() == begin_ || out_.back() != sign || escaped_end_ == out_.size()) return;
    out_.pop_back();
    escaped(sign);
}

/// GitHub takes all up to the next blank for a part of an address, backslashes and markup included.
void Escaper::spoil_bare_address() {
    if (bare_address_ == nowhere) return;
    std::string word = out_.substr(bare_address_);
    out_.resize(std::exchange(bare_address_, nowhere));
    for (const char sign : word) {
        if (sign == ':' || (sign == '.' && out_.ends_with("www"))) out_ += '\\';
        out_ += sign;
    }
}

void Escaper::markup(std::string_view signs) {
    // A "!" right before the bracket would turn the link into a picture.
    if (signs.starts_with('[')) escape_last('!');
    // A "<" ends the address for its reader, so it can stay as written.
    if (signs.starts_with('<')) bare_address_ = nowhere;
    spoil_bare_address();
    out_ += signs;
}

void Escaper::last_markup(std::string_view signs) {
    // Unlike markup(), leaves the address before it as it stands.
    bare_address_ = nowhere;
    out_ += signs;
}

void Escaper::address(std::string_view address) {
    const bool has_blanks = address.contains(' ');
    // Without angle brackets the target would end at its first blank. "a b(1)" comes out as "<a
    // b\(1\)>" within the parentheses.
    out_ += has_blanks ? "](<" : "](";
    for (std::size_t i = 0; i < address.size(); ++i) {
        const char sign = address[i];
        // Control characters are dropped, as a line feed would break the target.
        if (static_cast<unsigned char>(sign) < ' ') continue;
        if (sign == '&' && is_reference(address.substr(i + 1))) out_ += "&amp;";
        else if (std::string_view("\\<>()|`$[").contains(sign)) out_ += {'\\', sign};
        else out_ += sign;
    }
    out_ += has_blanks ? ">)" : ")";
}

}  // namespace quirebox::md
