// Reads a script from the left and writes LaTeX as it goes:
//
//     rows     = sequence { ("#" | "&") sequence }
//     sequence = { scripted { infix scripted } }
//     scripted = value { ("_" | "^") value | "'" }
//     value    = "{" rows "}" | LEFT sign rows RIGHT sign | keyword { value } | symbol | words without a blank
#include <algorithm>
#include <span>
#include <utility>
#include <vector>

#include "foundation/text.h"
#include "markdown/equation/latex.h"
#include "markdown/equation/lexer.h"

namespace quirebox::equation {
namespace {

// Beyond these, words stay and structure goes. They bound the stack, and how often a text is copied.
constexpr int max_depth(std::string_view script) { return script.size() <= 16'384 ? 24 : 4; }
constexpr int max_infixes_in_a_row = 3;

// ---- LaTeX

std::string filled(std::string_view form, std::span<const std::string> values) {
    std::string latex(take_until('#', form));
    while (!form.empty()) {
        const std::string_view piece = take_until('#', form);
        latex.append(values[piece[0] - '1']).append(piece.substr(1));
    }
    return latex;
}

std::string filled(std::string_view form, std::initializer_list<std::string> values) {
    return filled(form, std::span(values));
}

bool ends_with_command(std::string_view latex) {
    const auto last =
        std::find_if(latex.rbegin(), latex.rend(), [](char c) { return (c | 32) < 'a' || (c | 32) > 'z'; });
    return last != latex.rbegin() && last != latex.rend() && *last == '\\';
}

/// Blanks mean nothing to LaTeX but that they end commands. They also keep "<b>", "a@b>" and "[a](b)" from being
/// markup.
void append(std::string& latex, std::string_view more, bool spaced) {
    if (more.empty()) return;
    constexpr std::size_t longest_command = 24;
    const std::string_view end = std::string_view(latex).substr(latex.size() - std::min(latex.size(), longest_command));
    const bool may_be_markup = end.ends_with('<') || end.ends_with('@') || (end.ends_with(']') && more[0] == '(');
    if (!end.empty() && (spaced || may_be_markup || ends_with_command(end))) latex += ' ';
    latex += more;
}

std::string text_latex(std::string_view text) {
    static constexpr std::pair<char, std::string_view> named[] = {
        {'\\', "\\textbackslash{}"}, {'^', "\\textasciicircum{}"},
        {'~', "\\textasciitilde{}"}, {'$', "\\textdollar{}"},
        {'|', "\\textbar{}"},        {'<', "\\textless{}"},
        {'`', "\\textquoteleft{}"},  {'*', "\\textasteriskcentered{}"}};
    std::string latex = "\\text{";
    for (const char c : text) {
        if (c == '(' && latex.ends_with(']')) latex += "{}";
        const auto* name = std::ranges::find(named, c, &std::pair<char, std::string_view>::first);
        if (name != std::end(named)) latex += name->second;
        else if (std::string_view("{}%#&_").contains(c)) latex += {'\\', c};
        else latex += static_cast<unsigned char>(c) < ' ' || c == '\x7F' ? ' ' : c;
    }
    return latex + '}';
}

/// What \left and \right take; empty for what they do not.
std::string_view delimiter_of(const Token& token) {
    static constexpr std::string_view delimiters[] = {"(",           ")",        "[",        "]",         "/",
                                                      "\\lbrace",    "\\rbrace", "\\vert",   "\\Vert",    "\\lceil",
                                                      "\\rceil",     "\\lfloor", "\\rfloor", "\\uparrow", "\\downarrow",
                                                      "\\backslash", "\\langle", "\\rangle"};
    if (token.role == Role::Text) return {};
    if (token.text == ".") return ".";
    if (token.text == "<") return "\\langle";
    if (token.text == ">") return "\\rangle";
    return std::ranges::count(delimiters, token.latex) ? token.latex : "";
}

struct Rows {
    std::string latex;
    std::size_t count = 1, columns = 1;

    /// `grid` is an environment, or the letter that aligns the columns of an array.
    std::string in(std::string_view grid) const {
        if (grid.size() > 1) return filled("\\begin{#1} #2 \\end{#1}", {std::string(grid), latex});
        return filled("\\begin{array}{#1} #2 \\end{array}", {std::string(columns, grid[0]), latex});
    }
    std::string alone() && { return columns > 1 ? in("aligned") : count > 1 ? in("l") : std::move(latex); }
};

// ---- The script

class Parser {
public:
    explicit Parser(std::string_view script) : lexer_(script), levels_left_(max_depth(script)) { take(); }

    Rows rows() {
        Rows rows;
        for (std::size_t column = 1;;) {
            const std::string cell = sequence();
            const bool is_in_grid = !rows.latex.empty() || at(Role::NextRow) || at(Role::NextColumn) || scope_.is_grid;
            // A bracket would be taken for an option of the row.
            append(rows.latex, is_in_grid && cell.starts_with('[') ? "{}" + cell : cell, true);
            if (!at(Role::NextRow) && !at(Role::NextColumn)) return rows;
            const bool ends_row = take().role == Role::NextRow;
            append(rows.latex, ends_row ? "\\\\" : "&", true);
            rows.count += ends_row;
            column = ends_row ? 1 : column + 1;
            rows.columns = std::max(rows.columns, column);
        }
    }

private:
    /// What ends with a group.
    struct Scope {
        std::string_view font = "#1";
        bool in_group = false, in_fence = false, is_grid = false;
    };

    bool at(Role role) const { return next_.role == role; }
    bool at_word(std::string_view word) const { return at(Role::Word) && equal_but_for_case(next_.text, word); }
    bool at_end() const {
        return at(Role::End) || at(Role::NextRow) || at(Role::NextColumn) || (at(Role::Close) && scope_.in_group) ||
               (at(Role::Right) && scope_.in_fence);
    }
    bool at_script() const { return at(Role::Subscript) || at(Role::Superscript); }
    bool at_value() const { return !at_end() && !at_script() && !at(Role::Infix); }

    Token take() { return std::exchange(next_, lexer_.take()); }

    std::string sequence() {
        std::string latex;
        while (!at_end()) {
            const bool spaced = next_.spaced;
            std::string item = scripted();
            for (int count = 0; at(Role::Infix); ++count) {
                const Token infix = take();
                if (count < max_infixes_in_a_row) item = filled(infix.latex, {std::move(item), below()});
                else {
                    append(item, plain(infix), true);
                    append(item, scripted(), true);
                }
            }
            append(latex, item, spaced);
        }
        return latex;
    }

    /// In "overpartialx", all that stands in the word of the infix.
    std::string below() {
        const bool is_in_word = next_.is_rest;
        std::string latex = scripted();
        while (is_in_word && next_.is_rest && at_value()) append(latex, scripted(), false);
        return latex;
    }

    std::string scripted() {
        const bool is_group = at(Role::Open), takes_limits = at(Role::Operator);
        std::string latex = argument();
        bool has_lower = false, has_upper = false;
        while (true) {
            const bool is_lower = at(Role::Subscript) || (takes_limits && at_word("from"));
            const bool is_upper = at(Role::Superscript) || at(Role::Prime) || (takes_limits && at_word("to"));
            if (!is_lower && !is_upper) return latex;
            if (!has_lower && !has_upper && (is_group || latex.empty())) latex = '{' + latex + '}';
            if (is_lower ? has_lower : has_upper) {  // LaTeX allows one of each
                latex += "{}";
                has_lower = has_upper = false;
            }
            (is_lower ? has_lower : has_upper) = true;
            if (at(Role::Prime)) {
                for (; at(Role::Prime); take()) latex += '\'';
            } else {
                take();
                latex += (is_lower ? "_{" : "^{") + signed_argument() + '}';
            }
        }
    }

    /// The sign in "x^-1" belongs to the number.
    std::string signed_argument() {
        if (!at(Role::Symbol) || (next_.text != "-" && next_.text != "+")) return argument();
        const std::string sign(take().text);
        return at(Role::Word) && !next_.spaced ? sign + argument() : sign;
    }

    /// Empty where the script has none.
    std::string argument() {
        while (at(Role::Font)) scope_.font = take().latex;
        if (!at_value()) return {};
        if (levels_left_ == 0) return flattened();
        --levels_left_;
        std::string latex = value();
        ++levels_left_;
        return latex;
    }

    std::string value() {
        const Token token = take();
        switch (token.role) {
            case Role::Word:
            case Role::Text: return term(token);
            case Role::Open: return group(false).alone();
            case Role::Close: return {};  // of no group
            case Role::Left: return fence(token);
            case Role::Right: return stray_right(token);
            case Role::Prefix: return at_value() ? with_arguments(token.latex) : plain(token);
            case Role::Root: return at_value() ? root() : plain(token);
            case Role::Grid:
                if (!at(Role::Open)) return plain(token);
                take();
                return group(true).in(token.latex);
            default: return plain(token);
        }
    }

    /// "2a" is one value, "2 a" are two.
    std::string term(const Token& first) {
        std::string latex = plain(first);
        while ((at(Role::Word) || at(Role::Text)) && !next_.spaced) latex += plain(take());
        return latex;
    }

    Rows group(bool is_grid) {
        const Scope outer = std::exchange(scope_, {.font = scope_.font, .in_group = true, .is_grid = is_grid});
        Rows inner = rows();
        scope_ = outer;
        take();  // the brace, or the end
        return inner;
    }

    std::string_view take_delimiter() {
        const std::string_view delimiter = delimiter_of(next_);
        if (!delimiter.empty()) take();
        return delimiter;
    }

    std::string fence(const Token& left) {
        const std::string_view opening = take_delimiter();
        if (opening.empty()) return plain(left);
        const bool was_in_fence = std::exchange(scope_.in_fence, true);
        std::string latex = "\\left" + std::string(opening);
        append(latex, rows().alone(), true);
        scope_.in_fence = was_in_fence;
        std::string_view closing;
        if (at(Role::Right)) {
            take();
            closing = take_delimiter();
        }
        return latex.append(" \\right").append(closing.empty() ? "." : closing);
    }

    std::string stray_right(const Token& right) {
        const std::string_view closing = take_delimiter();
        return closing.empty() ? plain(right) : std::string(closing == "." ? "" : closing);
    }

    std::string with_arguments(std::string_view form) {
        std::vector<std::string> values(std::ranges::count(form, '#'));
        for (std::string& one : values) one = argument();
        return filled(form, values);
    }

    /// "sqrt x", "root 3 of x"
    std::string root() {
        const std::string first = signed_argument();
        if (!at_word("of")) return filled("\\sqrt{#1}", {first});
        take();
        return filled(first.contains(']') ? "\\sqrt[{#1}]{#2}" : "\\sqrt[#1]{#2}", {first, signed_argument()});
    }

    /// The next token, or all of the next group, one token after the other.
    std::string flattened() {
        std::string latex;
        std::size_t open = 0;
        do {
            const Token token = take();
            if (token.role == Role::Open) ++open;
            else if (token.role == Role::Close) open -= open > 0;
            else append(latex, plain(token), token.spaced);
        } while (open > 0 && !at(Role::End));
        return latex;
    }

    /// The token by itself. One that would need others is shown as it is written.
    std::string plain(const Token& token) const {
        switch (token.role) {
            case Role::Word:
                return token.text[0] <= '9' ? std::string(token.text) : filled(scope_.font, {std::string(token.text)});
            case Role::Symbol:
            case Role::Function:
            case Role::Operator:
            case Role::Prime: return std::string(token.latex);
            default: return token.text.empty() ? "" : text_latex(token.text);
        }
    }

    Lexer lexer_;
    Token next_;
    Scope scope_;
    int levels_left_;
};

}  // namespace
}  // namespace quirebox::equation

namespace quirebox {

std::string equation_to_latex(std::string_view script) { return equation::Parser(script).rows().alone(); }

}  // namespace quirebox
