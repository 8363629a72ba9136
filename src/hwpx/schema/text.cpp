/*
 * Turns the parts of a text into one string, with characters standing for marks, and cuts such a
 * string into parts again. One direction looks a mark up by the index of the part's kind, the
 * other scans for bytes that may begin a mark. The round trip loses the attributes of tabs and the
 * marks without a character.
 */
#include "hwpx/schema/text.h"

#include <algorithm>
#include <utility>

namespace quirebox {

// For characters the view points into the part, so it must not outlive it.
std::string_view plain_text(const HxTextPart& part) {
    static constexpr std::string_view marks[] = {"", "\n", "\t", "\x1F", "\u00A0", "", "", "", ""};  // by kind of part
    static_assert(std::size(marks) == std::variant_size_v<HxTextPart>);
    const auto* characters = std::get_if<std::string>(&part);
    return characters ? std::string_view(*characters) : marks[part.index()];
}

std::string plain_text(const HxText& text) {
    std::string plain;
    for (const HxTextPart& part : text.parts) plain += plain_text(part);
    return plain;
}

HxText marked_text(std::string_view plain) {
    // CR LF must stand before CR: the first match wins, and the pair would otherwise make two line
    // breaks.
    static const std::pair<std::string_view, HxTextPart> marks[] = {
        {"\r\n", HxLineBreak{}}, {"\r", HxLineBreak{}}, {"\n", HxLineBreak{}},
        {"\t", HxTab{}},         {"\x1F", HxFwSpace{}}, {"\u00A0", HxNbSpace{}},
    };
    const auto find_next = [plain](std::size_t from) {
        // 0xC2 begins U+00A0 in UTF-8 (C2 A0), but other characters too, such as C2 B7.
        const auto may_begin_mark = [](unsigned char byte) { return byte < ' ' || byte == 0xC2; };
        return static_cast<std::size_t>(std::find_if(plain.begin() + from, plain.end(), may_begin_mark) -
                                        plain.begin());
    };

    HxText text;
    std::size_t begin = 0;  // of the characters behind the last mark
    const auto add_characters = [&](std::size_t end) {
        if (begin < end) text.parts.emplace_back(std::string(plain.substr(begin, end - begin)));
    };
    for (std::size_t i = find_next(0); i < plain.size(); i = find_next(i)) {
        const auto is_here = [rest = plain.substr(i)](const auto& mark) { return rest.starts_with(mark.first); };
        const auto* mark = std::ranges::find_if(marks, is_here);
        // No mark after all: begin stays, so the byte remains among the characters.
        if (mark == std::end(marks)) {
            ++i;
            continue;
        }
        add_characters(i);
        text.parts.push_back(mark->second);
        begin = i += mark->first.size();
    }
    add_characters(plain.size());
    return text;
}

std::size_t count_marks(std::string_view plain) {
    // Counts bytes, so "a\r\nb" gives 2 although marked_text makes one mark of it.
    std::size_t count = std::ranges::count_if(plain, [](unsigned char byte) { return byte < ' '; });
    for (std::size_t place = 0; (place = plain.find("\u00A0", place)) != plain.npos; ++place) ++count;
    return count;
}

}  // namespace quirebox
