/*
 * Makes the text of a document: gather_blocks sorts it into a body, notes and pictures, and one
 * Printer then takes the front matter, the body and the notes in that order. The printer also
 * collects what it flattened, which goes out with the text and the pictures.
 */
#include "markdown/writer/encode.h"

#include <charconv>
#include <utility>

#include "foundation/append.h"
#include "foundation/text.h"
#include "markdown/front_matter.h"
#include "markdown/writer/gather.h"
#include "markdown/writer/printer.h"

namespace quirebox {
namespace {

using namespace md;

Properties style_keys(std::optional<CharShapeIndex> shape, const StyleLookup& styles) {
    Properties keys;
    if (!shape) return keys;
    if (const auto font = styles.char_font_name(*shape)) keys["font"] = *font;
    if (const auto height = styles.char_height(*shape)) {
        char digits[32];
        keys["size"] = std::string(digits, std::to_chars(digits, std::end(digits), height->to_pt()).ptr) + "pt";
    }
    return keys;
}

std::string front_matter(FrontMatterKind kind, const Metadata& metadata, Properties style) {
    if (kind == FrontMatterKind::None) return {};
    return write_front_matter(kind == FrontMatterKind::WithStyle ? styled_metadata(metadata, std::move(style))
                                                                 : metadata);
}

void begin_block(std::string& out) {
    // The body and the notes end in a line feed, so one more makes a blank line between them.
    if (!out.empty()) out += '\n';
}

void print_note(std::size_t number, const Blocks& note, Printer& printer) {
    // The note goes into an empty buffer first, because its lines still need an indent; the swap
    // then puts the text so far back.
    std::string text = std::exchange(printer.out, {});
    print_markdown(note, printer);
    std::swap(text, printer.out);

    append(printer.out, "[^", number, "]:");
    std::string_view indent = " ", rest = text;
    // Runs once even for an empty note. The first line follows the label after one blank; later
    // ones need four to stay in the note, but empty lines get none.
    do {
        const std::string_view line = take_until('\n', rest);
        append(printer.out, line.empty() ? "" : indent, line, "\n");
        indent = "    ";
    } while (!rest.empty());
}

}  // namespace

MdEncoded md_encode(const Document& document, const StyleLookup& styles, MarkdownMode mode) {
    const ModeRules rules = rules_of(mode);
    const Gathered gathered = gather_blocks(document, styles, rules);

    Printer printer{rules.uses_html,
                    front_matter(rules.front_matter, document.metadata, style_keys(gathered.most_used_shape, styles))};
    if (!gathered.body.empty()) {
        begin_block(printer.out);
        print_markdown(gathered.body, printer);
        printer.out += '\n';
    }
    for (std::size_t i = 0; i < gathered.notes.size(); ++i) {
        begin_block(printer.out);
        print_note(i + 1, gathered.notes[i], printer);
    }

    MdEncoded encoded{std::move(printer.out), {}, std::move(printer.flattened)};
    for (const auto& [key, bytes] : gathered.pictures) encoded.images.emplace(key, bytes);
    return encoded;
}

}  // namespace quirebox
