/*
 * HTML is cut into pieces, which turn into calls on the Builder: text is decoded, a tag is looked
 * up in one table that says what to open and what to close before it, and a comment may become a
 * remark. The open elements live in the Builder, so one call of read_html can close what an
 * earlier one opened. The reader itself only remembers the start tag just before, by which a
 * remark knows whether it stands first in a span or div.
 */
#include "markdown/reader/html.h"

#include <algorithm>
#include <utility>

#include "foundation/text.h"
#include "markdown/reader/entities.h"
#include "markdown/reader/html_tags.h"
#include "markdown/signs.h"

namespace quirebox::md {
namespace {

using namespace element;

/// Within its bounds; `usual` where the attribute is missing or no number.
template <class Number>
Number number_of(const HtmlPiece& tag, std::string_view name, Number usual, Number least, Number most) {
    const std::string text = tag.attribute(name).value_or("");
    // "120px" is read as 120; without "px" the whole text is taken. Reading in 64 bits lets the
    // bounds act before the cast: a colspan of 5000 becomes 1000, and one of 0 becomes 1.
    const auto number = read_number<std::uint64_t>(std::string_view(text).substr(0, text.rfind("px")));
    return number ? static_cast<Number>(std::clamp<std::uint64_t>(*number, least, most)) : usual;
}

template <Marks marks>
Element marked(const HtmlPiece&) {
    return Marked{marks};
}
template <Role role>
Element block_of(const HtmlPiece&) {
    return Block{role};
}
template <class Kind>
Element plain(const HtmlPiece&) {
    return Kind();
}
// The second sign is the level, so "h2" gives the role with the value 2. This needs the roles of
// headings to have the values 1 to 6.
Element heading(const HtmlPiece& tag) { return Block{static_cast<Role>(tag.text[1] - '0')}; }
Element link(const HtmlPiece& tag) { return Link{tag.attribute("href").value_or("")}; }
Element numbered(const HtmlPiece& tag) { return List{number_of<std::uint32_t>(tag, "start", 1, 0, 999'999'999)}; }
Element cell(const HtmlPiece& tag) {
    constexpr std::uint16_t widest = 1000;  // as browsers have it
    return Cell{.is_header = equal_but_for_case(tag.text, "th"),
                .col_span = number_of<std::uint16_t>(tag, "colspan", 1, 1, widest),
                .row_span = number_of<std::uint16_t>(tag, "rowspan", 1, 1, UINT16_MAX)};
}

struct TagForm {
    std::string_view names;  ///< with blanks around each; the end tag of one ends any of them
    Element (*make)(const HtmlPiece&);
    std::string_view within = {};  ///< for one whose end tag may be missing: the next in this element ends it
};

constexpr std::string_view tables = " table ", cells = " td th ", lists = " ul ol ", spans = " span ", divs = " div ";

constexpr TagForm forms[] = {
    {cells, cell, tables},
    {" tr ", plain<Row>, tables},
    {tables, plain<Grid>},
    {" b strong ", marked<Bold>},
    {" i em ", marked<Italic>},
    {" del s strike ", marked<Struck>},
    {" u ins ", marked<Underlined>},
    {" sup ", marked<Superscript>},
    {" sub ", marked<Subscript>},
    {" code kbd ", marked<Code>},
    {spans, marked<0>},
    {" a ", link},
    {divs, plain<Block>},
    {" h1 h2 h3 h4 h5 h6 ", heading},
    {" pre ", block_of<Role::Code>},
    {" blockquote ", block_of<Role::Quote>},
    {" li ", plain<Item>, lists},
    {lists, [](const HtmlPiece& tag) { return equal_but_for_case(tag.text, "ol") ? numbered(tag) : List(); }},
};

/// Those that only keep their text apart from other text.
constexpr std::string_view paragraph_tags =
    " p address article aside caption center dd details dl dt figcaption figure footer header main nav section summary "
    "title ";

class HtmlReader {
public:
    explicit HtmlReader(Builder& builder) : builder_(builder) {}

    void read(const HtmlPiece& piece) {
        // Emptied with every piece, so even a blank between a start tag and a comment parts them.
        const std::string_view opened = std::exchange(just_opened_, {});
        if (piece.kind == HtmlPiece::Text) read_text(piece.text);
        else if (piece.kind == HtmlPiece::Comment) read_comment(piece.text, opened);
        else read_tag(piece, " " + lower_case(piece.text) + " ");
    }

private:
    /// The end of a line, with the blanks around it, is one blank.
    void read_text(std::string_view text) {
        // In code, line ends and blanks are part of the text and stay.
        if (builder_.is_in_code_block()) return builder_.text(decode_entities(text));
        for (std::size_t end; (end = text.find('\n')) != text.npos;) {
            const std::string_view line = text.substr(0, end);
            // "one  \n  two" gives "one " and then "two". In a line of blanks only, npos + 1 wraps
            // to 0 and leaves it empty. Blanks are cut before decoding, so those written as
            // entities stay.
            builder_.text(decode_entities(line.substr(0, line.find_last_not_of(blank_signs) + 1)) + ' ');
            // The rest begins with the line feed itself, so blank_signs must contain it or the
            // loop would not move on. Several line ends in a row go together.
            text.remove_prefix(end + count_leading(text.substr(end), blank_signs));
        }
        builder_.text(decode_entities(text));
    }

    /// A remark ends with the span or div that it stands first in. Elsewhere it has nothing in it.
    void read_comment(std::string_view comment, std::string_view opened) {
        std::optional<Remark> remark = read_remark(comment);
        if (!remark) return;
        constexpr Origin origin{Origin::Html, "remark"};
        // Only right behind a div is it a block. Behind a span it stays open like that one, but
        // within the line; anywhere else it is closed at once.
        builder_.open(Remarked{std::move(*remark), opened == divs, comment.size()}, origin);
        if (opened != divs && opened != spans) builder_.close(origin);
    }

    void read_tag(const HtmlPiece& tag, const std::string& name) {
        // The blanks around the name make it match whole names only: "a" would be found in
        // "table", " a " is not.
        const auto* form = std::ranges::find_if(forms, [&](const TagForm& form) { return form.names.contains(name); });
        if (form == std::end(forms)) {
            // Start and end tags both end the paragraph here. Of the other unknown tags only start
            // tags can do something.
            if (paragraph_tags.contains(name)) builder_.end_paragraph();
            else if (tag.kind == HtmlPiece::StartTag) read_empty_element(tag, name);
            return;
        }
        // The name comes from the constant table, so it lasts as Origin demands. Being the whole
        // list, it lets "</strong>" close what "<b>" opened.
        const Origin origin{Origin::Html, form->names};
        if (tag.kind == HtmlPiece::EndTag) return builder_.close(origin, form->within);
        // A new row or cell first ends a cell left open in this table, then its own kind below: in
        // "<tr><td>a<tr>" the cell ends before the row. A table has no `within`, so one in a cell
        // closes nothing.
        if (form->within == tables) builder_.close({Origin::Html, cells}, tables);
        if (!form->within.empty()) builder_.close(origin, form->within);
        builder_.open(form->make(tag), origin);
        just_opened_ = form->names;
    }

    void read_empty_element(const HtmlPiece& tag, std::string_view name) {
        constexpr std::int32_t per_pixel = 75;
        const auto length = [&](std::string_view side) {
            // The bound is divided first, so the product stays within HwpUnit::max: a width of 100
            // gives 7500, a missing one 0.
            return per_pixel * number_of(tag, side, 0, 0, HwpUnit::max / per_pixel);
        };
        if (name == " br ") builder_.text("\n");
        else if (name == " hr ") builder_.rule();
        else if (name == " input " && tag.attribute("type") == "checkbox")
            builder_.check_box(tag.attribute("checked").has_value());
        else if (name == " img ")
            builder_.picture(tag.attribute("src").value_or(""), tag.attribute("alt").value_or(""), length("width"),
                             length("height"));
    }

    Builder& builder_;
    std::string_view just_opened_;
};

}  // namespace

// Each piece takes at least one sign off the text, so the loop ends.
void read_html(std::string_view html, Builder& builder) {
    HtmlReader reader(builder);
    while (!html.empty()) reader.read(take_html_piece(html));
}

}  // namespace quirebox::md
