/*
 * Writes the inline pieces of one block, either as Markdown or as HTML. Both ways begin with
 * nest_marks, which turns the pieces into a row of opening, closing, text and object tokens. HTML
 * is then written token by token. Markdown needs more passes over the tokens, as its signs depend
 * on their neighbours and partners: blanks at line breaks go first, then delimiters are chosen,
 * then everything is announced to the Escaper, and only then is it written.
 */
#include "markdown/writer/line.h"

#include "foundation/append.h"
#include "markdown/signs.h"
#include "markdown/writer/tokens.h"

namespace quirebox::md {
namespace {

/// Of any mark but a link.
std::string tag_of(const Token& token) {
    constexpr std::pair<Mark, std::string_view> names[] = {{Bold, "b"},       {Italic, "i"},        {Struck, "del"},
                                                           {Underlined, "u"}, {Superscript, "sup"}, {Subscript, "sub"}};
    std::string tag = token.kind == Token::Open ? "<" : "</";
    for (const auto& [mark, name] : names)
        if (mark == token.mark) tag += name;
    return tag + '>';
}

// The text of a Begin piece is the remark, which goes right behind the opening tag and unescaped.
std::string span_tag(const Inline& piece) { return piece.kind == Inline::Begin ? "<span>" + piece.text : "</span>"; }

/// Readers take the percent signs of an address for escapes.
std::string picture_address(std::string_view name) {
    std::string address;
    // A file named 50%.png is written as 50%25.png, which readers turn back into the name.
    for (const char sign : name) address += sign == '%' ? "%25" : std::string_view(&sign, 1);
    return address;
}

// ---- Markdown

/// Markdown does not keep them. What a sign means depends on its neighbours, so they go before anything is decided.
void drop_blanks_at_breaks(std::string& text) {
    if (!text.contains('\n')) return;
    std::string kept;
    for (const char sign : text) {
        // If nothing but blanks came before, the search finds nothing and its result plus one
        // wraps to 0, which clears the string. Blanks behind a break are skipped by the next line,
        // so "a ", break, " b" becomes "a", break, "b".
        if (sign == '\n') kept.erase(kept.find_last_not_of(" \t") + 1);
        if (sign == '\n' || !is_blank_sign(sign) || !kept.ends_with('\n')) kept += sign;
    }
    text = std::move(kept);
}

// Has to name the signs that writing the same token will put out. If the two drift apart, the
// Escaper judges pairs by wrong counts. Tokens other than text must carry their piece.
void announce(const Token& token, Escaper& out) {
    if (token.kind == Token::Text) return out.announce_text(token.text);
    out.announce_markup(token.delimiter);
    if (token.piece->address.contains('`')) out.announce_markup("`");
    if (token.kind != Token::Object) return;
    if (token.piece->kind == Inline::Picture) out.announce_text(token.piece->text);
    if (token.piece->kind == Inline::Equation) out.announce_markup("$_");
}

void write_object(const Inline& piece, Escaper& out) {
    if (piece.kind == Inline::Equation) return out.markup("$" + piece.text + "$");
    if (piece.kind == Inline::Note) return out.markup("[^" + piece.text + "]");
    if (piece.kind != Inline::Picture) return out.markup(span_tag(piece));
    out.markup("![");
    // Told to be in brackets, as the caption must not close them early.
    out.text(piece.text, true);
    out.address(picture_address(piece.address));
}

/// Whether nothing but the ends of marks stands between a place and the next blank.
bool ends_word(const std::vector<Token>& tokens, std::size_t place) {
    while (place < tokens.size() && tokens[place].kind == Token::Close) ++place;
    return place == tokens.size() || sign_at(tokens[place].text, 0) == ' ';
}

// ---- HTML

void write_html_text(std::string_view text, bool is_value, std::string& out) {
    // In an attribute, quotes are escaped and line breaks dropped. In running text a break becomes
    // a tag, so no bare line break gets into the HTML from here.
    for (const char sign : text) {
        if (sign == '&') out += "&amp;";
        else if (sign == '<') out += "&lt;";
        else if (sign == '>') out += "&gt;";
        else if (sign == '"' && is_value) out += "&quot;";
        else if (sign == '\n' || sign == '\r') out += is_value ? "" : "<br>";
        else out += sign;
    }
}

void write_attribute(std::string_view name, std::string_view value, std::string& out) {
    append(out, " ", name, "=\"");
    write_html_text(value, true, out);
    out += '"';
}

void write_html_object(const Inline& piece, std::string& out) {
    // LaTeX may hold ampersands and angle brackets, so the formula is escaped like text.
    if (piece.kind == Inline::Equation) return write_html_text("$" + piece.text + "$", false, out);
    if (piece.kind != Inline::Picture) return void(out += span_tag(piece));
    out += "<img";
    write_attribute("src", picture_address(piece.address), out);
    write_attribute("alt", piece.text, out);
    out += '>';
}

void write_html_mark(const Token& token, std::string& out) {
    if (token.mark != Linked) return void(out += tag_of(token));
    if (token.kind == Token::Close) return void(out += "</a>");
    out += "<a";
    // Unlike the source of a picture, the address keeps its percent signs as they are.
    write_attribute("href", token.piece->address, out);
    out += '>';
}

}  // namespace

void write_markdown_line(const Inlines& line, Escaper::Place place, std::size_t indent, std::string& text) {
    std::vector<Token> tokens = nest_marks(line);
    // Must come before choose_delimiters, which would otherwise judge by blanks that are not going
    // to be written.
    for (Token& token : tokens) drop_blanks_at_breaks(token.text);
    choose_delimiters(tokens);
    Escaper out(place, indent, text);
    // A loop of its own: the first sign may need a backslash because of a partner in the last
    // token.
    for (const Token& token : tokens) announce(token, out);

    bool is_in_link = false;
    for (std::size_t i = 0; i < tokens.size(); ++i) {
        const Token& token = tokens[i];
        // An opening link sets this and a closing one clears it, so further down it also tells
        // whether to write the bracket or the address.
        if (token.mark == Linked) is_in_link = token.kind == Token::Open;
        if (token.kind == Token::Text) out.text(token.text, is_in_link);
        else if (token.kind == Token::Object) write_object(*token.piece, out);
        else if (token.mark == Linked) is_in_link ? out.markup("[") : out.address(token.piece->address);
        else if (token.delimiter.empty()) out.markup(tag_of(token));
        else if (ends_word(tokens, i)) out.last_markup(token.delimiter);
        else out.markup(token.delimiter);
    }
}

void write_html_line(const Inlines& line, std::string& out) {
    // Tags mean the same beside any neighbour, so no delimiters are chosen and nothing is
    // announced.
    for (const Token& token : nest_marks(line)) {
        if (token.kind == Token::Text) write_html_text(token.text, false, out);
        else if (token.kind == Token::Object) write_html_object(*token.piece, out);
        else write_html_mark(token, out);
    }
}

}  // namespace quirebox::md
