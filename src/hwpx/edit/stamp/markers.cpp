/*
 * Finds fill-in markers by trying a fixed set of forms at the start of each character. A form is a
 * function that moves a Cursor over what it recognises, and the place where the cursor ends is the
 * end of the match. Offsets are in bytes throughout, while steps go by whole characters. The test
 * for instructions is separate and looks at a text as a whole.
 */
#include "hwpx/edit/stamp/markers.h"

#include <algorithm>
#include <initializer_list>

#include "foundation/text.h"
#include "hwpx/edit/anew/cell_label.h"

namespace quirebox {
namespace {

/// A place in a text. What takes something moves it on if that is there, and says whether it was.
struct Cursor {
    std::string_view text;
    std::size_t place;

    std::string_view rest() const { return text.substr(place); }

    // Leaves the place alone on failure. Forms made of several takes do not, so a cursor is of no
    // use after a form has failed.
    bool take(std::string_view word) {
        if (!rest().starts_with(word)) return false;
        place += word.size();
        return true;
    }
    bool take_one_of(std::initializer_list<std::string_view> words) {
        return std::ranges::any_of(words, [this](std::string_view word) { return take(word); });
    }
    bool take_blanks(bool within_line) {
        const std::size_t start = place;
        while (const std::size_t size = white_space_size(rest())) {
            // White space may include line ends, so a form that must stay within its line stops
            // here.
            if (within_line && text[place] == '\n') break;
            place += size;
        }
        return place > start;
    }
    // Needs at least one blank, so "년월일" is no date; the blanks may run over a line end.
    bool expect_blank_then(std::string_view word) { return take_blanks(false) && take(word); }

    /// The character before the place; empty at the beginning.
    std::string_view previous() const {
        std::size_t start = place;
        // Steps back over continuation bytes: after "□", which takes three, it goes from place 3
        // to 0.
        while (start > 0 && !starts_character(text[--start])) {
        }
        return text.substr(start, place - start);
    }
};

bool is_digit(char byte) { return byte >= '0' && byte <= '9'; }
bool is_blank_or_end(std::string_view text) { return text.empty() || white_space_size(text) != 0; }

bool take_check_box(Cursor& at) { return at.take_one_of({"□", "☑"}); }

bool take_seal(Cursor& at) { return at.take_one_of({"(서명 또는 인)", "(인/서명)", "(서명)", "(직인)", "(인)"}); }

// "()" does not match, as take_blanks must move, and neither do parentheses closed on another
// line.
bool take_parentheses(Cursor& at) { return at.take("(") && at.take_blanks(true) && at.take(")"); }

bool take_worded_date(Cursor& at) { return at.take("년") && at.expect_blank_then("월") && at.expect_blank_then("일"); }

/// "2026.   .   ."
bool take_dotted_date(Cursor& at) {
    const std::string_view year = at.rest().substr(0, 4);
    // A digit before the year means a longer number, so "12026." has no year at its second digit.
    // Near the end of the text `year` may be shorter than four; taking it then uses up the text,
    // and the "." after it fails.
    if (!std::ranges::all_of(year, is_digit) || std::ranges::any_of(at.previous(), is_digit)) return false;
    return at.take(year) && at.take(".") && at.expect_blank_then(".") && at.expect_blank_then(".");
}

bool take_lone_at_sign(Cursor& at) {
    // The copy keeps the place of the sign, since taking it moves `at`. In "a@b" both sides fail
    // the test.
    const Cursor before = at;
    return at.take("@") && is_blank_or_end(before.previous()) && is_blank_or_end(at.rest());
}

constexpr struct {
    MarkerPattern pattern;
    bool (*take)(Cursor&);
} forms[] = {
    {MarkerPattern::Checkbox, take_check_box},     {MarkerPattern::SealSign, take_seal},
    {MarkerPattern::ParenBlank, take_parentheses}, {MarkerPattern::DateBlank, take_worded_date},
    {MarkerPattern::DateBlank, take_dotted_date},  {MarkerPattern::EmailAt, take_lone_at_sign},
};

}  // namespace

void detect_markers(std::string_view text, const std::function<void(const MarkerMatch&)>& visit) {
    for (std::size_t start = 0; start < text.size(); ++start) {
        if (!starts_character(text[start])) continue;
        // Each form gets a fresh cursor. The scan goes on inside a match, but no form can begin
        // within another, so nothing is found twice. In "□ 동의 ☑" the matches are [0, 3) and [11,
        // 14).
        for (const auto& [pattern, take] : forms)
            if (Cursor at{text, start}; take(at)) visit({pattern, start, at.place});
    }
}

bool is_instruction_text(std::string_view text) {
    // "※" counts only at the beginning, after blanks; the other two count anywhere.
    return trimmed(text).starts_with("※") || text.contains("【작성방법】") || text.contains("(예시)");
}

}  // namespace quirebox
