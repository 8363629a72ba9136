#include "markdown/equation/lexer.h"

#include <algorithm>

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

/// People leave out the blank behind a keyword: "rmkg", "barAB", "sinx", "sintheta". But "item" and "GeV" are words.
bool ends_keyword(std::string_view start, const Keyword& keyword, std::string_view rest) {
    const bool capitals = is_capital(start.front());
    const bool case_changes = is_capital(start.back()) == capitals && is_capital(rest.front()) != capitals;
    const bool is_function = keyword.role == Role::Function && start.size() > 2;
    return start == "rm" || start == "sqrt" || case_changes ||
           (is_function && (rest.size() == 1 || find_keyword(rest)));
}

Token word_at(std::string_view script) {
    // Only so much is looked at, or a long word would be read again behind each keyword that it starts with.
    constexpr std::size_t longest_keyword = 12;
    const std::string_view word = start_of(script.substr(0, 2 * longest_keyword), is_letter);
    for (std::size_t size = std::min(word.size(), longest_keyword); size >= 2; --size) {
        const std::string_view start = word.substr(0, size);
        const Keyword* keyword = find_keyword(start);
        if (keyword && (size == word.size() || ends_keyword(start, *keyword, word.substr(size))))
            return {keyword->role, start, keyword->latex};
    }
    return {Role::Word, start_of(script, is_letter)};
}

Token sign_at(std::string_view script) {
    for (const std::size_t size : {3, 2, 1})
        if (const Keyword* keyword = find_keyword(script.substr(0, size)))
            return {keyword->role, keyword->name, keyword->latex};
    return {Role::Symbol, script.substr(0, 1), script.substr(0, 1)};
}

Token token_at(std::string_view script) {
    if (is_letter(script[0])) return word_at(script);
    if (is_part_of_number(script[0])) return {Role::Word, start_of(script, is_part_of_number)};
    if (is_beyond_ascii(script[0])) return {Role::Text, start_of(script, is_beyond_ascii)};
    return sign_at(script);
}

}  // namespace

Token take_token(std::string_view& script) {
    const std::size_t blanks = start_of(script, is_blank).size();
    script.remove_prefix(blanks);
    if (script.empty()) return {};
    Token token;
    if (script.starts_with('"')) {
        script.remove_prefix(1);
        token = {Role::Text, take_until('"', script)};
    } else {
        token = token_at(script);
        script.remove_prefix(token.text.size());
    }
    token.spaced = blanks > 0;
    return token;
}

}  // namespace quirebox::equation
