// An equation script as words and signs.
#pragma once

#include <string_view>

#include "markdown/equation/keywords.h"

namespace quirebox::equation {

struct Token {
    Role role = Role::End;
    std::string_view text;   ///< as written, without quotes
    std::string_view latex;  ///< of a keyword or a sign
    bool spaced = false;     ///< white space stands before it
};

/// Takes the next token off the script.
Token take_token(std::string_view& script);

}  // namespace quirebox::equation
