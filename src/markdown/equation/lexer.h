// An equation script as words and signs.
#pragma once

#include <string_view>
#include <vector>

#include "markdown/equation/keywords.h"

namespace quirebox::equation {

struct Token {
    Role role = Role::End;
    std::string_view text;   ///< as written, without quotes
    std::string_view latex;  ///< of a keyword or a sign
    bool spaced = false;     ///< white space stands before it
    bool is_rest = false;    ///< its word began with another token
};

class Lexer {
public:
    explicit Lexer(std::string_view script) : rest_(script) {}
    Token take();

private:
    Token next();
    Token next_of_word();
    void begin_word();

    std::string_view rest_;
    std::size_t letters_ = 0;  ///< that are left of the word, so that a long one is gone through once
    /// For each number of its last letters, whether these are keywords with at most one letter behind them.
    std::vector<bool> is_keywords_;
};

}  // namespace quirebox::equation
