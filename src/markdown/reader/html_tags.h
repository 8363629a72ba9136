// Cuts HTML into texts, tags and comments. What is no complete tag is text.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace quirebox::md {

struct HtmlPiece {
    enum Kind : std::uint8_t { Text, StartTag, EndTag, Comment };

    Kind kind;
    std::string_view text;        ///< as it is written; of a tag the name, of a comment what stands in it
    std::string_view attributes;  ///< all that follows the name of a tag

    /// With its entities decoded.
    std::optional<std::string> attribute(std::string_view name) const;
};

/// Takes the first piece off a text that is not empty.
HtmlPiece take_html_piece(std::string_view& html);

}  // namespace quirebox::md
