#include "markdown/writer/tokens.h"

#include <algorithm>
#include <utility>

#include "foundation/text.h"
#include "markdown/signs.h"

namespace quirebox::md {
namespace {

class Nester {
public:
    std::vector<Token> nest(const Inlines& line) && {
        for (const Inline& piece : line) {
            if (piece.kind == Inline::Text) add_text(piece);
            else add_object(piece);
        }
        close_all_but(0, {});
        return std::move(tokens_);
    }

private:
    void add_text(const Inline& piece) {
        const std::string_view all = piece.text, words = trimmed(all);
        if (words.empty()) return void(blanks_ += all);
        const auto begin = static_cast<std::size_t>(words.data() - all.data());
        blanks_ += all.substr(0, begin);
        const Marks open = close_all_but(piece.marks, piece.address);
        put_blanks();
        for (Marks mark = Linked; mark <= piece.marks; mark <<= 1) {
            if (!(piece.marks & mark & ~open)) continue;
            open_.push_back(tokens_.size());
            tokens_.push_back({Token::Open, {}, &piece, mark});
        }
        put_text(words);
        blanks_ = all.substr(begin + words.size());
    }

    /// It ends no mark that it has itself, and begins none.
    void add_object(const Inline& piece) {
        close_all_but(piece.marks, {});
        put_blanks();
        tokens_.push_back({Token::Object, {}, &piece});
    }

    /// Returns the marks that stay open.
    Marks close_all_but(Marks marks, std::string_view address) {
        Marks kept = 0;
        std::size_t count = 0;
        for (; count < open_.size(); ++count) {
            const Token& open = tokens_[open_[count]];
            if (!(open.mark & marks) || (open.mark == Linked && open.piece->address != address)) break;
            kept |= open.mark;
        }
        for (; open_.size() > count; open_.pop_back()) {
            Token& open = tokens_[open_.back()];
            open.partner = tokens_.size();
            tokens_.push_back({Token::Close, {}, open.piece, open.mark});
        }
        return kept;
    }

    void put_blanks() {
        if (!tokens_.empty() && !blanks_.empty()) put_text(blanks_);
        blanks_.clear();
    }

    void put_text(std::string_view text) {
        if (tokens_.empty() || tokens_.back().kind != Token::Text) tokens_.push_back({Token::Text});
        tokens_.back().text += text;
    }

    std::vector<Token> tokens_;
    std::vector<std::size_t> open_;  ///< places of the marks that have no end yet
    std::string blanks_;             ///< which go between the marks that end and those that begin
};

/// What stands beside a delimiter, on its one side.
struct Side {
    Neighbour character = Neighbour::Blank;
    bool is_tilde = false;  ///< GitHub's reader looks past these
    bool is_star = false;   ///< would make one delimiter with ours
};

Side side_of(const Token& token, bool is_before) {
    if (token.kind != Token::Text)
        return {Neighbour::Punctuation, token.delimiter.starts_with('~'), token.delimiter.starts_with('*')};
    if ((is_before ? token.text.back() : token.text.front()) == '\n') return {Neighbour::Punctuation};  // as "<br>"
    if (is_before) return {last_character(token.text), token.text.ends_with('~')};
    return {first_character(token.text), token.text.starts_with('~')};
}

/// Beside punctuation, a delimiter only works with a blank or more punctuation on its outside: not in "**(가)**나".
/// Readers differ about stars within stars that could as well end something as begin it.
bool works_between(Side inside, Side outside, Marks mark, bool is_within_stars) {
    using enum Neighbour;
    if (inside.is_tilde || (mark == Struck ? outside.is_tilde : inside.is_star || outside.is_star)) return false;
    const Neighbour outer = outside.is_tilde ? Letter : outside.character;
    if (is_within_stars && mark != Struck)
        return outer == Blank || (outer == Punctuation && inside.character == Letter);
    return inside.character == Letter || outer == Blank || outer == Punctuation;
}

std::string_view delimiter_of(Marks mark) {
    if (mark == (Bold | Italic)) return "***";
    return mark == Bold ? "**" : mark == Italic ? "*" : mark == Struck ? "~~" : "";
}

/// Tries the pair that begins at a place, and with it the pairs right inside it, `count` in all.
bool try_delimiter(std::vector<Token>& tokens, std::size_t first, std::size_t count, Marks mark, bool is_within_stars) {
    const std::size_t last = tokens[first].partner;
    const std::string_view delimiter = delimiter_of(mark);
    if (delimiter.empty()) return false;
    const Side before = first > 0 ? side_of(tokens[first - 1], true) : Side();
    const Side behind = last + 1 < tokens.size() ? side_of(tokens[last + 1], false) : Side();
    // Stars that end before it were chosen without knowing of a tilde.
    if (before.is_star && tokens[first - 1].kind == Token::Close) return false;
    if (!works_between(side_of(tokens[first + count], false), before, mark, is_within_stars) ||
        !works_between(side_of(tokens[last - count], true), behind, mark, is_within_stars))
        return false;
    for (std::size_t i = 0; i < count; ++i)
        tokens[first + i].delimiter = tokens[last - i].delimiter = delimiter_of(tokens[first + i].mark);
    return true;
}

}  // namespace

std::vector<Token> nest_marks(const Inlines& line) { return Nester().nest(line); }

void choose_delimiters(std::vector<Token>& tokens) {
    std::size_t stars_end = 0;
    for (std::size_t i = 0; i < tokens.size(); ++i) {
        if (tokens[i].kind != Token::Open) continue;
        const Token& next = tokens[i + 1];
        const bool is_both = (tokens[i].mark | next.mark) == (Bold | Italic) && next.partner + 1 == tokens[i].partner;
        if (is_both && try_delimiter(tokens, i, 2, Bold | Italic, i < stars_end)) ++i;
        else try_delimiter(tokens, i, 1, tokens[i].mark, i < stars_end);
        if (tokens[i].delimiter.starts_with('*')) stars_end = std::max(stars_end, tokens[i].partner);
    }
}

}  // namespace quirebox::md
