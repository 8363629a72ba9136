// The words and signs that have a meaning in equation scripts.
#pragma once

#include <cstdint>
#include <string_view>

namespace quirebox::equation {

enum class Role : std::uint8_t {
    // What is no keyword.
    End,
    Word,  ///< letters of ASCII, or a number
    Text,  ///< in quotes, or of other letters
    // What stands for itself.
    Symbol,
    Function,
    Operator,  ///< takes limits with "from" and "to"
    // What takes the values beside it: they stand for #1, #2 and #3 in its LaTeX.
    Prefix,
    Infix,
    Root,
    Subscript,
    Superscript,
    Prime,
    Font,  ///< of the words from here to the end of the group
    Grid,
    // What divides the script.
    Open,
    Close,
    Left,
    Right,
    NextRow,
    NextColumn,
};

struct Keyword {
    std::string_view name;
    std::string_view latex;
    Role role = Role::Symbol;
};

/// Null when there is none. "TIMES" is "times", but "GAMMA" is "Gamma", and "SIN" is no function.
const Keyword* find_keyword(std::string_view word);

}  // namespace quirebox::equation
