// The Markdown parser, md4c, behind limits. Exceptions of a listener pass through it.
#pragma once

#include <string_view>

#include <md4c.h>

#include "markdown/limits.h"

namespace quirebox::md {

/// `detail` is the structure that md4c has for the type.
class Listener {
public:
    virtual ~Listener() = default;
    virtual void enter(MD_BLOCKTYPE, const void* /*detail*/) {}
    virtual void leave(MD_BLOCKTYPE) {}
    virtual void enter(MD_SPANTYPE, const void* /*detail*/) {}
    virtual void leave(MD_SPANTYPE) {}
    /// Mostly a part of the parsed text.
    virtual void text(MD_TEXTTYPE type, std::string_view text) = 0;
};

/// Where a part of a text begins; `npos` for what is none, such as a line break that the parser made itself.
std::size_t place_in(std::string_view text, std::string_view part);

/// CommonMark with GitHub's tables, struck text and tasks. Lines end in LF or CR LF. Throws MdError.
void parse_markdown(std::string_view text, Listener& listener, Counter& copied_bytes);

}  // namespace quirebox::md
