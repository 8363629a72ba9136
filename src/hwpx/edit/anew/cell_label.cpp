#include "hwpx/edit/anew/cell_label.h"

#include <utf8proc.h>

#include <algorithm>
#include <vector>

#include "foundation/text.h"
#include "json/engines.h"

namespace quirebox {

EXCHANGE(GridCoord);

namespace {

using Code = utf8proc_int32_t;

/// Takes the first character off a text that is not empty.
Code take_character(std::string_view& text) {
    Code code;
    const auto size = utf8proc_iterate(reinterpret_cast<const utf8proc_uint8_t*>(text.data()), std::ssize(text), &code);
    text.remove_prefix(size > 0 ? static_cast<std::size_t>(size) : 1);
    return size > 0 ? code : 0xFFFD;
}

/// The words with their characters taken apart, and one blank between them.
std::vector<Code> decompose_words(std::string_view text) {
    std::vector<Code> codes;
    for (text = trimmed(text); !text.empty();) {
        const bool is_blank = white_space_size(text) != 0;
        if (const Code code = take_character(text); !is_blank) {
            Code parts[4];  // no character has more
            const auto count = utf8proc_decompose_char(code, parts, std::size(parts), UTF8PROC_DECOMPOSE, nullptr);
            codes.insert(codes.end(), parts, parts + std::clamp<std::ptrdiff_t>(count, 0, std::size(parts)));
        } else if (!codes.empty() && codes.back() != ' ') {
            codes.push_back(' ');
        }
    }
    return codes;
}

/// utf8proc would do this by swapping neighbours, which takes hours for a million marks on one letter.
void sort_combining_marks(std::vector<Code>& codes) {
    const auto mark_class = [](Code code) { return utf8proc_get_property(code)->combining_class; };
    for (auto marks = codes.begin(); marks != codes.end();) {
        marks = std::find_if(marks, codes.end(), mark_class);
        const auto end = std::find_if_not(marks, codes.end(), mark_class);
        std::ranges::stable_sort(marks, end, {}, mark_class);
        marks = end;
    }
}

}  // namespace

std::size_t white_space_size(std::string_view text) {
    const std::string_view first = text.substr(0, character_size(text));
    return trimmed(first).empty() ? first.size() : 0;
}

std::string normalize_label(std::string_view text) {
    std::vector<Code> codes = decompose_words(text);
    sort_combining_marks(codes);
    const auto options = static_cast<utf8proc_option_t>(UTF8PROC_COMPOSE | UTF8PROC_STABLE);
    codes.resize(static_cast<std::size_t>(utf8proc_normalize_utf32(codes.data(), std::ssize(codes), options)));
    std::string label;
    for (const Code code : codes) append_utf8(static_cast<char32_t>(code), label);
    return label;
}

}  // namespace quirebox
