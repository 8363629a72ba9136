#include "markdown/reader/effort.h"

#include <algorithm>
#include <vector>

#include "foundation/text.h"
#include "markdown/limits.h"
#include "markdown/reader/events.h"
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

constexpr std::uint64_t most_steps = 10'000'000'000;

/// What it does within a paragraph. All lines may be one, up to a line that surely begins something else.
class ParagraphCount {
public:
    explicit ParagraphCount(std::string_view text) : text_(text), steps_to_look_up_(text.contains("]:") ? 20 : 0) {}

    std::uint64_t count() && {
        for (std::size_t place = 0; place < text_.size() && steps_ <= most_steps; ++place) {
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
            steps_ += strikes_ * 8;  // tildes that pile up are ended one by one, each through all signs behind it
        }
        return steps_;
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
        steps_ += lines_ + (place - begin) * (steps_to_look_up_ + steps_to_copy);
    }

    struct Open {
        std::size_t place;
        bool is_in_code;
    };

    std::string_view text_;
    std::uint64_t steps_to_look_up_;  ///< for each byte
    std::uint64_t steps_ = 0;
    std::vector<Open> open_;
    std::size_t line_ = 0, lines_ = 0;  ///< where this one begins, and how many came before it
    std::size_t strikes_ = 0;           ///< that may be open
    std::size_t doubt_ = 0;             ///< the last sign that may begin or end HTML or code that is not simple
    bool is_in_code_ = false, may_be_in_html_ = false;
};

std::uint64_t count_steps(std::string_view text) { return ParagraphCount(text).count(); }

// ---- In code it matches nothing, and it reads each row of a table on its own.

/// Of the same size, without brackets and tildes in what looks like fenced code or the rows of a table.
std::string without_pairs(std::string_view text) {
    std::string copy(text);
    const auto hide_pairs = [&](std::string_view line) {
        if (line.contains("<![CDATA[") || line.contains("]]>")) return;
        for (std::size_t place = 0, size; (place = line.find_first_of("[]~", place)) != line.npos; place += size) {
            size = std::max<std::size_t>(count_leading(line.substr(place), "~"), 1);
            if (size < 3) copy.replace(place_in(text, line) + place, size, size, '$');  // more may be a fence
        }
    };
    std::string_view fence, delimiter_row;  // of what is open
    for (std::string_view rest = text; !rest.empty();) {
        const std::string_view line = take_until('\n', rest);
        if (!delimiter_row.empty() && ends_table(line, delimiter_row)) delimiter_row = {};
        if (!delimiter_row.empty() || (!fence.empty() && !ends_fence(line, fence))) hide_pairs(line);
        else if (!fence.empty()) fence = {};
        else if (is_delimiter_row(line)) delimiter_row = line;
        else fence = opening_fence(line);
    }
    return copy;
}

struct BlockFinder : Listener {
    explicit BlockFinder(std::string_view text) : all(text), found(text.size(), ' ') {}

    void enter(MD_BLOCKTYPE type, const void*) override {
        open = type == MD_BLOCK_CODE ? 'c' : type == MD_BLOCK_TD ? 'r' : ' ';
    }
    void leave(MD_BLOCKTYPE) override { open = ' '; }
    void text(MD_TEXTTYPE, std::string_view part) override {
        if (const std::size_t place = place_in(all, part); place != all.npos) found[place] = open;
    }

    std::string_view all;
    std::string found;  ///< a "c" where a piece of code begins, and an "r" for one of a row below the first
    char open = ' ';
};

/// Without the lines that are surely code, and with an empty line behind each that is surely a row.
///
/// The parser tells them in the `copy` without pairs. Those decide nothing about a line that goes on with code or a
/// table, so it is the same in the text, up to the first changed line that turns out to be neither.
std::string with_blocks_apart(std::string_view text, std::string_view copy) {
    BlockFinder finder(copy);
    Budget budget;
    parse_markdown(copy, finder, budget.copied_bytes);

    std::string apart;
    bool is_sure = true;
    for (std::string_view rest = text; !rest.empty();) {
        const std::string_view line = take_until('\n', rest);
        const std::size_t place = place_in(text, line);
        const std::string_view found = std::string_view(finder.found).substr(place, line.size());
        const bool is_code = found.contains('c'), is_row = found.contains('r');
        is_sure = is_sure && (is_code || is_row || line == copy.substr(place, line.size()));
        if (!is_sure || !is_code) apart += line;
        apart += is_sure && is_row ? "\n\n" : "\n";
    }
    return apart;
}

}  // namespace

void check_effort(std::string_view text) {
    check_lists(text);
    std::uint64_t steps = count_steps(text);
    if (steps > most_steps) {
        const std::string copy = without_pairs(text);
        steps = count_steps(copy);  // the closer look takes them too
        if (steps <= most_steps) steps += count_steps(with_blocks_apart(text, copy));
    }
    check_limit(steps, most_steps, "steps to match brackets and tildes; empty lines would help");
}

std::string with_less_effort(std::string text) {
    return count_steps(text) > most_steps ? without_pairs(text) : std::move(text);
}

}  // namespace quirebox::md
