/*
 * Pieces are cut off the front of the text as views into it, so they own nothing and must not
 * outlive it. The first signs decide between comment, tag and text, and what has no end becomes
 * text up to the very end. The attributes of a tag are only stepped over to find its end; they are
 * taken apart again when one is asked for.
 */
#include "markdown/reader/html_tags.h"

#include <algorithm>

#include "foundation/text.h"
#include "markdown/reader/entities.h"
#include "markdown/signs.h"

namespace quirebox::md {
namespace {

// A size past the end, such as npos from a search, takes all there is.
std::string_view take(std::size_t size, std::string_view& text) {
    const std::string_view taken = text.substr(0, size);
    text.remove_prefix(taken.size());
    return taken;
}

void skip_blanks(std::string_view& text) { take(count_leading(text, blank_signs), text); }

/// Takes `name`, `name=value` or `name="value"` off the text, and always something.
std::pair<std::string_view, std::string_view> take_attribute(std::string_view& text) {
    // The search starts at 1, so a stray "/" or "=" is taken as a name and the loops over
    // attributes move on.
    const std::string_view name = take(text.find_first_of("=/> \t\r\n", 1), text);
    skip_blanks(text);
    if (!text.starts_with('=')) return {name, {}};
    take(1, text);
    skip_blanks(text);
    // Quoted values are taken whole, so a ">" in one does not end the tag.
    if (text.starts_with('"') || text.starts_with('\'')) return {name, take_until(take(1, text)[0], text)};
    return {name, take(text.find_first_of("> \t\r\n"), text)};
}

/// One without an end takes all the rest for text, so that nothing is searched twice.
HtmlPiece take_comment(std::string_view begin, std::string_view end, std::string_view& html) {
    const std::size_t place = html.find(end, std::min<std::size_t>(begin.size(), 2));  // "<!-->" is complete
    if (place == html.npos) return {HtmlPiece::Text, take(html.size(), html)};
    const std::string_view comment = take(place + end.size(), html).substr(0, place);
    // For "<!-->" the end is found at 2; what stands before it is "<!", and cutting min(4, 2)
    // signs leaves nothing.
    return {HtmlPiece::Comment, comment.substr(std::min(begin.size(), place))};
}

HtmlPiece take_tag(std::string_view& html) {
    const bool is_end = html[1] == '/';
    std::string_view rest = html.substr(1 + is_end);
    const std::string_view name = take(rest.find_first_of("/> \t\r\n"), rest), attributes = rest;
    for (skip_blanks(rest); !rest.empty() && rest[0] != '>'; skip_blanks(rest)) take_attribute(rest);
    // `html` is still untouched here, so the text includes the "<" and the name.
    if (rest.empty()) return {HtmlPiece::Text, take(html.size(), html)};
    html = rest.substr(1);
    return {is_end ? HtmlPiece::EndTag : HtmlPiece::StartTag, name,
            attributes.substr(0, attributes.size() - rest.size())};
}

}  // namespace

std::optional<std::string> HtmlPiece::attribute(std::string_view name) const {
    // Of two attributes with the same name the first counts. One without a value gives an empty
    // string.
    for (std::string_view rest = attributes; skip_blanks(rest), !rest.empty();)
        if (const auto [found, value] = take_attribute(rest); equal_but_for_case(found, name))
            return decode_entities(value);
    return {};
}

HtmlPiece take_html_piece(std::string_view& html) {
    if (html.starts_with("<!--")) return take_comment("<!--", "-->", html);
    if (html.starts_with("<![CDATA[")) return take_comment("<![CDATA[", "]]>", html);
    if (html.starts_with("<?")) return take_comment("<?", "?>", html);
    // This must come after the longer openings, which also begin with "<!".
    if (html.starts_with("<!")) return take_comment("<!", ">", html);
    if (html.starts_with('<') && is_letter(sign_at(html, html.starts_with("</") ? 2 : 1))) return take_tag(html);
    // Searching from 1 takes along a "<" that begins no tag, as in "< 3".
    return {HtmlPiece::Text, take(html.find('<', 1), html)};
}

}  // namespace quirebox::md
