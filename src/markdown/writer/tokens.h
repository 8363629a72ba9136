// A line with its marks as pairs that enclose one another, and the choice of their signs.
#pragma once

#include "markdown/writer/blocks.h"

namespace quirebox::md {

struct Token {
    enum Kind : std::uint8_t { Text, Object, Open, Close };

    Kind kind;
    std::string text;               ///< of a Text, which never stands beside another
    const Inline* piece = nullptr;  ///< the Object, or the first one that the mark encloses
    Marks mark = 0;                 ///< just one
    std::string_view delimiter;     ///< such as "**"; empty where the mark needs a tag
    std::size_t partner = 0;        ///< of an Open, the place of its Close
};

/// No white space stands at the ends of the line, nor right inside a mark.
std::vector<Token> nest_marks(const Inlines& line);

/// Gives marks their delimiters where every reader of Markdown takes these for what they are meant to be.
void choose_delimiters(std::vector<Token>& tokens);

}  // namespace quirebox::md
