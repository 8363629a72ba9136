#include "markdown/reader/effort.h"

#include <algorithm>
#include <vector>

#include "foundation/text.h"
#include "markdown/limits.h"
#include "markdown/reader/syntax.h"
#include "markdown/signs.h"

namespace quirebox::md {
namespace {

/// For each empty line, also in a quote, the parser goes through all open lists.
void check_lists(std::string_view text) {
    Counter steps("steps through nested lists", 1'000'000'000);
    for (std::size_t levels = 0; !text.empty();) {
        const std::string_view line = take_until('\n', text);
        levels = std::max(levels, most_list_levels(line));
        if (count_leading(line, "> \t\r") == line.size()) steps.add(levels);
    }
}

/// What it does within a paragraph. All lines may be one, up to a line that surely begins something else.
class ParagraphCheck {
public:
    explicit ParagraphCheck(std::string_view text) : text_(text), steps_to_look_up_(text.contains("]:") ? 20 : 0) {}

    void run() && {
        for (std::size_t place = 0; place < text_.size(); ++place) {
            switch (text_[place]) {
                case '\n': begin_line(place + 1); continue;
                case '\\': place += std::string_view("\\[]").contains(sign_at(text_, place + 1)); break;
                case '[': open_.push_back({place, is_in_code_}); break;
                case ']': close_bracket(place); break;
                case '`':
                    is_in_code_ = !is_in_code_;
                    if (const char before = sign_at(text_, place - 1); before == '`' || before == '\\') doubt_ = place;
                    break;
                case '<':
                    if (may_hide("[]`", text_.substr(place))) doubt_ = place, may_be_in_html_ = true;
                    break;
                case '>':
                    if (may_be_in_html_) doubt_ = place;
                    break;
                case '~': strikes_ += leaves_strike_open(place); break;
                case '*':
                case '_':
                case '&':
                case '\0': break;
                default: continue;
            }
            steps_.add(strikes_ * 8);  // tildes that pile up are ended one by one, each through all signs behind it
        }
    }

private:
    bool begins_word(std::size_t place) const {
        const unsigned char before = sign_at(text_, place - 1);
        return before < ' ' || before == '>' || last_character(text_.substr(0, place)) == Neighbour::Blank;
    }

    /// Tildes that cannot end a strike, and whose own end may be missing or hidden.
    bool leaves_strike_open(std::size_t place) const {
        if (!begins_word(place) || is_blank_sign(sign_at(text_, place + 1))) return false;
        const auto tildes = [&](std::size_t from) { return count_leading(text_.substr(from), "~"); };
        const std::size_t end = text_.find_first_of("~`<>[]\\\n", place + tildes(place));
        return end == text_.npos || tildes(end) != tildes(place) || begins_word(end);
    }

    void begin_line(std::size_t place) {
        line_ = place;
        ++lines_;
        const std::string_view rest = text_.substr(place);
        const bool is_empty = sign_at(rest, count_leading(rest, " \t\r")) == '\n';
        if (!is_empty && !rest.starts_with("- ") && !rest.starts_with("<tr>")) return;
        lines_ = strikes_ = 0;
        may_be_in_html_ = false;
        open_.clear();
    }

    /// For a pair of brackets it goes through all earlier lines. It copies what the pair holds if that has several
    /// lines, and looks it up if any link is defined.
    ///
    /// Code and HTML hide brackets. Two are surely a pair if no more than simple code and tags stand between
    /// them; otherwise this one may end any that is open.
    void close_bracket(std::size_t place) {
        if (open_.empty()) return;
        const bool is_sure = open_.back().place >= doubt_ && open_.back().is_in_code == is_in_code_;
        const std::size_t begin = (is_sure ? open_.back() : open_.front()).place;
        if (is_sure) open_.pop_back();
        const std::uint64_t steps_to_copy = begin < line_ ? 3 : 0;
        steps_.add(lines_ + (place - begin) * (steps_to_look_up_ + steps_to_copy));
    }

    struct Open {
        std::size_t place;
        bool is_in_code;
    };

    std::string_view text_;
    std::uint64_t steps_to_look_up_;  ///< for each byte
    Counter steps_{"steps to match brackets and tildes; empty lines would help", 10'000'000'000};
    std::vector<Open> open_;
    std::size_t line_ = 0, lines_ = 0;  ///< where this one begins, and how many came before it
    std::size_t strikes_ = 0;           ///< that may be open
    std::size_t doubt_ = 0;             ///< the last sign that may begin or end HTML or code that is not simple
    bool is_in_code_ = false, may_be_in_html_ = false;
};

}  // namespace

void check_effort(std::string_view text) {
    check_lists(text);
    ParagraphCheck(text).run();
}

}  // namespace quirebox::md
