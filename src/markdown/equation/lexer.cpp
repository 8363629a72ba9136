#include "markdown/equation/lexer.h"

#include <algorithm>
#include <utility>

#include "foundation/text.h"

namespace quirebox::equation {
namespace {

bool is_capital(char c) { return c >= 'A' && c <= 'Z'; }
bool is_letter(char c) { return is_capital(c) || (c >= 'a' && c <= 'z'); }
bool is_part_of_number(char c) { return (c >= '0' && c <= '9') || c == '.'; }
bool is_beyond_ascii(char c) { return c & 0x80; }
bool is_blank(char c) { return !is_beyond_ascii(c) && (c <= ' ' || c == '\x7F'); }

std::string_view start_of(std::string_view text, bool (*belongs)(char)) {
    return {text.begin(), std::ranges::find_if_not(text, belongs)};
}

constexpr std::size_t longest_keyword = 12;

/// People leave out the blank behind a keyword: "rmkg", "barAB". But "item" and "GeV" are words.
bool ends_keyword(std::string_view start, char next) {
    const bool capitals = is_capital(start.front());
    const bool case_changes = is_capital(start.back()) == capitals && is_capital(next) != capitals;
    return start == "rm" || start == "sqrt" || case_changes;
}

/// "ge", "GE" and "Gamma" are, but "Ge" only when it stands alone. A font at the end would show nothing, and "it" is
/// the usual one: "limits" is a word.
bool is_keyword_in_word(std::string_view letters, bool is_end) {
    const Keyword* keyword = find_keyword(letters);
    if (!keyword || keyword->name == "it" || (is_end && keyword->role == Role::Font)) return false;
    return keyword->name == letters || std::ranges::all_of(letters, is_capital);
}

Token sign_at(std::string_view script) {
    for (const std::size_t size : {3, 2, 1})
        if (const Keyword* keyword = find_keyword(script.substr(0, size)))
            return {keyword->role, keyword->name, keyword->latex};
    return {Role::Symbol, script.substr(0, 1), script.substr(0, 1)};
}

}  // namespace

void Lexer::begin_word() {
    letters_ = start_of(rest_, is_letter).size();
    is_keywords_.assign(letters_ + 1, false);
    is_keywords_[0] = is_keywords_[1] = true;
    for (std::size_t count = 2; count <= letters_; ++count)
        for (std::size_t size = 2; size <= std::min(count, longest_keyword) && !is_keywords_[count]; ++size)
            is_keywords_[count] =
                is_keywords_[count - size] && is_keyword_in_word(rest_.substr(letters_ - count, size), size == count);
}

/// "overpartialx" is three tokens, "index" one.
Token Lexer::next_of_word() {
    const bool is_rest = letters_ > 0;
    if (!is_rest) begin_word();
    for (std::size_t size = std::min(letters_, longest_keyword); size >= 2; --size) {
        const std::string_view start = rest_.substr(0, size);
        const Keyword* keyword = find_keyword(start);
        if (!keyword || (is_rest && size == letters_ && keyword->role == Role::Font && is_capital(start[0]))) continue;
        if (size == letters_ || ends_keyword(start, rest_[size]) ||
            (is_keywords_[letters_ - size] && is_keyword_in_word(start, false))) {
            letters_ -= size;
            return {keyword->role, start, keyword->latex, false, is_rest};
        }
    }
    return {Role::Word, rest_.substr(0, std::exchange(letters_, 0)), {}, false, is_rest};
}

Token Lexer::next() {
    if (is_letter(rest_[0])) return next_of_word();
    if (is_part_of_number(rest_[0])) return {Role::Word, start_of(rest_, is_part_of_number)};
    if (is_beyond_ascii(rest_[0])) return {Role::Text, start_of(rest_, is_beyond_ascii)};
    return sign_at(rest_);
}

Token Lexer::take() {
    const std::size_t blanks = start_of(rest_, is_blank).size();
    rest_.remove_prefix(blanks);
    if (rest_.empty()) return {};
    Token token;
    if (rest_.starts_with('"')) {
        rest_.remove_prefix(1);
        token = {Role::Text, take_until('"', rest_)};
    } else {
        token = next();
        rest_.remove_prefix(token.text.size());
    }
    token.spaced = blanks > 0;
    return token;
}

}  // namespace quirebox::equation
