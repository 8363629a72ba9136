/*
 * Makes a document of a text: after the size check, front matter is split off, lone carriage
 * returns become line feeds and the source is mended; then the parser reports to a Reader, which
 * turns its events into calls of a Builder. The Reader holds two things back: HTML until another
 * event comes, and the alternative text of a picture until that picture ends. Later steps use
 * views of what earlier ones made, so those strings must outlive the parse. The shapes come back
 * in a registry beside the document.
 */
#include "markdown/reader/decode.h"

#include <utility>

#include "blueprint/builtin.h"
#include "blueprint/error.h"
#include "blueprint/registry.h"
#include "markdown/error.h"
#include "markdown/front_matter.h"
#include "markdown/reader/entities.h"
#include "markdown/reader/events.h"
#include "markdown/reader/html.h"
#include "markdown/reader/source.h"
#include "markdown/signs.h"

namespace quirebox {
namespace {

using namespace md;

template <class Detail>
const Detail& as(const void* detail) {
    // Nothing checks this cast: Detail must be the type that the parser pairs with the kind of
    // block or span.
    return *static_cast<const Detail*>(detail);
}

std::string text_of(MD_TEXTTYPE type, std::string_view text) {
    switch (type) {
        case MD_TEXT_ENTITY: return decode_entities(text);
        case MD_TEXT_NULLCHAR: return "\uFFFD";
        case MD_TEXT_SOFTBR: return " ";
        default: return without_stand_ins(text);
    }
}

std::string text_of(const MD_ATTRIBUTE& attribute) {
    std::string text;
    // The last offset equals the size, so offset[1] can be read in each round. One letter, an
    // entity of five bytes and another letter have the offsets 0, 1, 6, 7 and so make three
    // pieces.
    for (const MD_OFFSET* offset = attribute.substr_offsets; attribute.size > 0 && *offset < attribute.size; ++offset)
        text += text_of(attribute.substr_types[offset - attribute.substr_offsets],
                        {attribute.text + offset[0], attribute.text + offset[1]});
    return text;
}

element::Cell cell_of(bool is_header, MD_ALIGN align) {
    constexpr std::optional<Alignment> alignments[] = {{}, Alignment::Left, Alignment::Center, Alignment::Right};
    return {is_header, alignments[align]};
}

Element element_of(MD_BLOCKTYPE type, const void* detail) {
    using namespace element;
    switch (type) {
        case MD_BLOCK_QUOTE: return Block{Role::Quote};
        case MD_BLOCK_CODE: return Block{Role::Code};
        // The level, 1 to 6, becomes the Role by its number, so those values of Role must remain
        // the headings.
        case MD_BLOCK_H: return Block{static_cast<Role>(as<MD_BLOCK_H_DETAIL>(detail).level)};
        case MD_BLOCK_UL: return List();
        case MD_BLOCK_OL: return List{as<MD_BLOCK_OL_DETAIL>(detail).start};
        case MD_BLOCK_LI: {
            const auto& item = as<MD_BLOCK_LI_DETAIL>(detail);
            return item.is_task ? Item{item.task_mark != ' '} : Item();
        }
        case MD_BLOCK_TABLE: return Grid();
        case MD_BLOCK_TR: return Row();
        case MD_BLOCK_TH:
        case MD_BLOCK_TD: return cell_of(type == MD_BLOCK_TH, as<MD_BLOCK_TD_DETAIL>(detail).align);
        default: return Block();
    }
}

Element element_of(MD_SPANTYPE type, const void* detail) {
    if (type == MD_SPAN_A) return element::Link{text_of(as<MD_SPAN_A_DETAIL>(detail).href)};
    return element::Marked{type == MD_SPAN_STRONG ? Bold
                           : type == MD_SPAN_EM   ? Italic
                           : type == MD_SPAN_DEL  ? Struck
                                                  : Code};
}

/// Tells the builder what the parser finds.
class Reader : public Listener {
public:
    Reader(const Source& source, const Notes& notes, Builder& builder)
        : source_(source), notes_(notes), builder_(builder) {}

    // A block of HTML is no element: its tags may end in another.
    void enter(MD_BLOCKTYPE type, const void* detail) override {
        // HTML gathered so far stands earlier in the text, so it must reach the builder before
        // this block opens.
        flush_html();
        if (type == MD_BLOCK_TABLE) is_in_table_ = true;
        if (type == MD_BLOCK_HTML) builder_.end_paragraph();
        else builder_.open(element_of(type, detail), {Origin::MarkdownBlock});
        if (type == MD_BLOCK_HR) builder_.rule();
    }

    void leave(MD_BLOCKTYPE type) override {
        flush_html();
        if (type == MD_BLOCK_TABLE) is_in_table_ = false;
        if (type == MD_BLOCK_HTML) builder_.end_paragraph();
        else builder_.close({Origin::MarkdownBlock});
    }

    void enter(MD_SPANTYPE type, const void* detail) override {
        flush_html();
        // Only the outermost picture sets the target. With a picture "b" inside the alternative
        // text "a b c", the count goes 1, 2, 1, 0, and one picture comes out, with the outer
        // target and all of "a b c".
        if (type == MD_SPAN_IMG && pictures_++ == 0) target_ = text_of(as<MD_SPAN_IMG_DETAIL>(detail).src);
        if (pictures_ == 0) builder_.open(element_of(type, detail), {Origin::MarkdownSpan});
    }

    void leave(MD_SPANTYPE type) override {
        flush_html();
        // Spans in a picture were not opened, so they are not closed either; the count is tested
        // before the end of a picture lowers it.
        if (pictures_ == 0) builder_.close({Origin::MarkdownSpan});
        else if (type == MD_SPAN_IMG && --pictures_ == 0)
            builder_.picture(std::move(target_), std::exchange(alternative_, {}));
    }

    void text(MD_TEXTTYPE type, std::string_view text) override {
        if (type == MD_TEXT_HTML && pictures_ == 0) return void(html_ += text);
        flush_html();
        // A note sign comes as an entity, so it is looked for before the entity is decoded as a
        // character.
        if (type == MD_TEXT_ENTITY)
            if (const auto sign = read_note_sign(text, source_)) return read(*sign);
        if (pictures_ > 0) alternative_ += text_of(type, text);
        else if (type == MD_TEXT_CODE && is_in_table_) read_code_in_cell(text);
        else builder_.text(text_of(type, text));
    }

private:
    /// The parser hands it over line by line.
    void flush_html() {
        // Read as a whole, so that a tag may span lines; the exchange leaves html_ empty for the
        // next piece.
        if (!html_.empty()) read_html(std::exchange(html_, {}), builder_);
    }

    void read(NoteSign sign) {
        if (pictures_ > 0) alternative_ += notes_.reference_text(sign.note);
        else if (sign.is_definition) builder_.define_note(sign.note);
        else builder_.note_reference(sign.note);
    }

    /// There, even code needs a backslash before a bar.
    void read_code_in_cell(std::string_view code) {
        // The backslash is cut and the bar kept: a\|b gives the texts a and |b.
        for (std::size_t place; (place = code.find("\\|")) != code.npos; code.remove_prefix(place + 1))
            builder_.text(code.substr(0, place));
        builder_.text(code);
    }

    const Source& source_;
    const Notes& notes_;
    Builder& builder_;
    std::string html_;
    std::size_t pictures_ = 0;  ///< open ones: all in the first is its alternative text
    std::string target_, alternative_;
    bool is_in_table_ = false;
};

/// A carriage return alone ends a line too, which only the parser knows. None if the text has no such line.
std::optional<std::string> with_line_feeds(std::string_view text) {
    std::optional<std::string> copy;
    // In a, CR, b, CR, LF only the first CR is changed, as the second belongs to the LF behind it.
    // One byte replaces another, so the size stays the same.
    for (std::size_t place = 0; (place = text.find('\r', place)) != text.npos; ++place)
        if (sign_at(text, place + 1) != '\n') (copy ? *copy : copy.emplace(text))[place] = '\n';
    return copy;
}

Template resolved(const Template& styles) {
    return styles.meta.extends ? resolve_template_inheritance(styles, BuiltinTemplateResolver()) : styles;
}

}  // namespace

MdDecoded md_decode(std::string_view text, const Template& given, bool (*admits_link)(const std::string&)) try {
    check_text_size(text.size());
    FrontMatter front = read_front_matter(text);
    const std::optional<std::string> body = with_line_feeds(front.body);
    if (body) front.body = *body;
    const Source source = mend_source(front.body);

    const Template styles = resolved(given);
    Shapes shapes(build_style_registry(styles), styles.markdown_mapping.value_or(MarkdownMapping()));
    Notes notes(source.labels);
    // One budget serves the whole text: parser, builder and notes add to the same count of copied
    // bytes.
    Budget budget;
    Builder builder(styles.page ? styles.page->to_page_settings() : PageSettings(), admits_link, shapes, notes, budget);
    Reader reader(source, notes, builder);
    parse_markdown(source.text ? *source.text : front.body, reader, budget.copied_bytes);

    // Must come before take_registry(), since closing what is open can still ask for shapes.
    Document document = std::move(builder).finish();
    document.metadata = std::move(front.metadata);
    return {std::move(document), shapes.take_registry()};
} catch (const BlueprintError& error) {
    throw MdError(MdError::InvalidTemplate, {error.message});
}

}  // namespace quirebox
