/*
 * Walks a document once, depth first, and turns paragraphs, tables, pictures, notes and controls
 * into the blocks that the printers write later. Each paragraph becomes a Line, which collects
 * inline pieces and hands finished blocks to the list it was opened on. Content that holds
 * paragraphs of its own comes back into the walk through blocks_of, with a fresh list. List
 * counts, notes, pictures and character shapes are kept for the whole walk, so cells and notes
 * share them with the body. Numbers are given out as paragraphs and notes are met, so the order of
 * the walk is part of the result.
 */
#include "markdown/writer/gather.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <utility>

#include "foundation/text.h"
#include "markdown/equation/latex.h"
#include "markdown/error.h"
#include "markdown/limits.h"
#include "markdown/remark.h"

namespace quirebox::md {
namespace {

// Copies the stretches between control bytes and decides on each such byte alone: line feed and
// tab stay, 0x1F becomes a space, the rest go. A carriage return before a line feed is dropped and
// a lone one becomes a line feed, so a, CR LF, b, CR, c comes out as three lines. Bytes are
// compared unsigned, or those of UTF-8 above 0x7F would count as control bytes where char is
// signed.
void append_printable(std::string_view text, std::string& out) {
    constexpr char fixed_space = '\x1F';
    const auto is_control = [](unsigned char byte) { return byte < ' '; };
    while (true) {
        const auto size = static_cast<std::size_t>(std::ranges::find_if(text, is_control) - text.begin());
        out += text.substr(0, size);
        if (size == text.size()) return;
        const char control = text[size];
        text.remove_prefix(size + 1);
        if (control == '\n' || control == '\t') out += control;
        else if (control == '\r' && !text.starts_with('\n')) out += '\n';
        else if (control == fixed_space) out += ' ';
    }
}

void move_to_end(Blocks blocks, Blocks& out) { std::ranges::move(blocks, std::back_inserter(out)); }

// An object without a placement counts as standing in the line.
bool floats(const auto& object) { return object.placement && !object.placement->treat_as_char; }

bool is_plain_text(const Paragraph& paragraph) { return std::ranges::all_of(paragraph.runs, is_text, &Run::content); }

/// One paragraph on its way into blocks. Markdown has no tables and boxes within a line: these end the line, or wait
/// for its end if they float, so that they cut no sentence in two.
class Line {
public:
    Line(TextBlock block, Blocks& out) : block_(std::move(block)), out_(out) {}

    // Whatever comes in here counts as shown, even the Begin of a remark, so a remark alone is
    // enough for the block to be written.
    void add(Inline piece) {
        shows_something_ = true;
        block_.line.push_back(std::move(piece));
    }

    void add_text(std::string_view text, Marks marks, std::string_view address = {}) {
        Inline piece{.marks = address.empty() ? marks : (marks | Linked) & ~Underlined, .address = address};
        append_printable(text, piece.text);
        // Blanks go into the line but do not count as shown: a paragraph of nothing else gives no
        // block, while blanks before a word are kept with it.
        shows_something_ = shows_something_ || !trimmed(piece.text).empty();
        block_.line.push_back(std::move(piece));
    }

    // A floating object with text before it waits for end(). Any other object with text before it
    // ends the line and follows it. With nothing shown yet, the object goes out at once and the
    // block keeps its role for the text to come. So a list item "ab", table, "cd" gives the item
    // "ab", the table and a plain paragraph "cd".
    void add_object(Blocks blocks, bool floats) {
        if (blocks.empty()) return;
        if (shows_something_ && floats) return move_to_end(std::move(blocks), waiting_);
        if (shows_something_) end();
        move_to_end(std::move(blocks), out_);
    }

    // Writes the block before the objects that waited for it, and leaves the line ready for more,
    // since add_object calls this in the middle of a paragraph. If nothing was shown, the block
    // stays as it is.
    void end() {
        if (block_.role && block_.role->kind == ListClass::Heading) drop_common_bold();
        if (std::exchange(shows_something_, false)) out_.push_back(std::exchange(block_, {}));
        move_to_end(std::exchange(waiting_, {}), out_);
    }

private:
    /// Headings are bold anyway.
    void drop_common_bold() {
        // Pictures, notes and blank pieces do not decide the matter. One plain word is enough to
        // keep the marks of the whole heading, as bold then still tells its words apart.
        const auto is_bold = [](const Inline& piece) {
            return piece.kind != Inline::Text || piece.marks & Bold || trimmed(piece.text).empty();
        };
        if (!std::ranges::all_of(block_.line, is_bold)) return;
        for (Inline& piece : block_.line) piece.marks &= ~Bold;
    }

    // Holds the role until it is written; what follows in the same paragraph starts from an empty
    // block, so one list item does not get two markers.
    TextBlock block_;
    bool shows_something_ = false;
    Blocks& out_;
    // Filled only while something is shown and emptied by end(), so floating objects keep their
    // order.
    Blocks waiting_;
};

class Gatherer {
public:
    Gatherer(const StyleLookup& styles, const ModeRules& rules) : styles_(styles), rules_(rules) {}

    // Uses the Gatherer up, as the result is moved out of it. Nothing is reset between sections,
    // so a numbering or the notes of one section go on in the next.
    Gathered gather(const Document& document) && {
        for (const Section& section : document.sections) {
            if (rules_.writes_remarks) add_page(section, result_.body);
            for (const Paragraph& paragraph : section.paragraphs) add(paragraph, result_.body);
        }
        // The map is sorted and the first of equals wins, so a tie goes to the lowest shape id. A
        // document without runs has no shape to name.
        const auto most = std::ranges::max_element(shapes_, {}, [](const auto& shape) { return shape.second.uses; });
        if (most != shapes_.end()) result_.most_used_shape = {most->first};
        return std::move(result_);
    }

private:
    // ---- Remarks

    std::string remark(Remark remark) {
        std::string comment = write_remark(std::move(remark));
        remark_bytes_ += comment.size();
        // Checked after each remark, so the walk stops at the one that passes the limit instead of
        // building the rest.
        check_text_size(remark_bytes_);
        return comment;
    }

    // With remarks off the blocks come back untouched, so a call without blocks adds nothing. With
    // remarks on the result is one block, even around nothing, and callers that test for emptiness
    // see the difference.
    template <Remark::Form form>
    Blocks remarked(const auto& object, Blocks blocks) {
        if (!rules_.writes_remarks) return blocks;
        Blocks around;
        around.push_back(RemarkBlock{remark(Remark(std::in_place_index<form>, object)), std::move(blocks)});
        return around;
    }

    // The content must stay inline. A block added between Begin and End would end the line and
    // leave the two in different blocks.
    template <Remark::Form form>
    void add_remarked(const auto& object, Line& line, auto add_content) {
        if (rules_.writes_remarks) line.add({Inline::Begin, remark(Remark(std::in_place_index<form>, object))});
        add_content();
        if (rules_.writes_remarks) line.add({Inline::End});
    }

    template <Remark::Form form>
    void add_regions(const auto& regions, Blocks& out) {
        for (const auto& region : regions) move_to_end(remarked<form>(region, blocks_of(region.paragraphs)), out);
    }

    void add_page(const Section& section, Blocks& out) {
        move_to_end(remarked<Remark::OfSection>(section.page_settings, {}), out);
        add_regions<Remark::OfHeader>(section.headers, out);
        add_regions<Remark::OfFooter>(section.footers, out);
        if (section.master_pages) add_regions<Remark::OfMasterPage>(*section.master_pages, out);
    }

    // ---- Paragraphs

    Blocks blocks_of(const std::vector<Paragraph>& paragraphs) {
        Blocks blocks;
        for (const Paragraph& paragraph : paragraphs) add(paragraph, blocks);
        return blocks;
    }

    void add(const Paragraph& paragraph, Blocks& out) {
        TextBlock block{.role = classify_list_paragraph(paragraph, styles_)};
        // Has to come before count(), which uses the level as an index into an array of
        // deepest_list_level + 1 places.
        if (block.role) block.role->level = std::min(block.role->level, deepest_list_level);
        if (block.role && block.role->kind == ListClass::Numbered) block.number = count(paragraph, block.role->level);
        const Break start{paragraph.page_break, paragraph.column_break};
        // The lists are compared by address: breaks count in the body alone, not in the lists that
        // blocks_of fills for cells, notes, captions or headers.
        const bool breaks = (start.page || start.column) && &out == &result_.body;
        const bool is_item = block.role && block.role->kind != ListClass::Heading;  // a block would end its list
        if (breaks && !is_item) move_to_end(remarked<Remark::OfBreak>(start, {}), out);
        Line line(std::move(block), out);
        if (breaks && is_item) add_remarked<Remark::OfBreak>(start, line, [] {});
        add(paragraph.runs, line);
        line.end();
    }

    /// A numbering goes on wherever its next paragraph stands, and begins its deeper levels anew.
    std::uint32_t count(const Paragraph& paragraph, std::uint8_t level) {
        constexpr std::uint64_t largest = 999'999'999;  // that Markdown takes for the number of an item
        const ListNumbering numbering = styles_.para_numbering(paragraph.para_shape_id).value_or(ListNumbering());
        // Kept by the id of the numbering, not by paragraph shape, so differing shapes with the
        // same numbering share one count. A new entry starts with zeros.
        auto& counts = counts_[numbering.id];
        // With a start of 1, paragraphs on the levels 0, 0, 1, 1, 0, 1 get the numbers 1, 2, 1, 2,
        // 3, 1.
        std::fill(counts.begin() + level + 1, counts.end(), 0);
        // Added up in 64 bits and capped before it is narrowed; past the cap, items repeat the
        // largest number.
        return static_cast<std::uint32_t>(std::min(numbering.start + counts[level]++, largest));
    }

    void add(const std::vector<Run>& runs, Line& line) {
        for (const Run& run : runs) {
            // The visit below may reach nested paragraphs that add shapes. The reference survives
            // this because entries of a std::map do not move.
            Shape& shape = shape_at(run.char_shape_id);
            if (const auto* text = std::get_if<std::string>(&run.content)) shape.uses += text->size();
            std::visit([&](const auto& content) { this->add(content, shape.marks, line); }, run.content);
        }
    }

    struct Shape {
        Marks marks = 0;
        std::uint64_t uses = 0;  ///< bytes of text
    };

    // Asks the styles once for each shape, at its first run; later runs get the stored marks.
    Shape& shape_at(CharShapeIndex index) {
        const auto [entry, is_new] = shapes_.try_emplace(index.value);
        if (!is_new) return entry->second;
        Marks& marks = entry->second.marks;
        if (styles_.char_bold(index) == true) marks |= Bold;
        if (styles_.char_italic(index) == true) marks |= Italic;
        if (styles_.char_strikeout(index) == true) marks |= Struck;
        if (styles_.char_underline_type(index) == UnderlineType::Bottom) marks |= Underlined;
        if (styles_.char_superscript(index) == true) marks |= Superscript;
        if (styles_.char_subscript(index) == true) marks |= Subscript;
        // The other marks have no Markdown delimiter and can only be written as tags.
        if (!rules_.uses_html) marks &= Bold | Italic | Struck;
        return entry->second;
    }

    // ---- What runs hold

    void add(const std::string& text, Marks marks, Line& line) { line.add_text(text, marks); }
    void add(const InlineText& text, Marks marks, Line& line) { line.add_text(plain_text(text), marks); }
    void add(const Box<Control>& control, Marks marks, Line& line) { add(*control, marks, line); }
    void add(const Control& control, Marks marks, Line& line) {
        std::visit([&](const auto& kind) { this->add_control(kind, marks, line); }, control);
    }

    void add(const Box<Table>& table, Marks, Line& line) {
        TableBlock block{&*table};
        // The cells of all rows go into one flat list. The table printers step through it in the
        // same order, so an empty cell needs its entry too, or later contents would slip into the
        // wrong cells.
        for (const TableRow& row : table->rows)
            for (const TableCell& cell : row.cells) block.cells.push_back(blocks_of(cell.paragraphs));
        Blocks blocks;
        blocks.push_back(std::move(block));
        line.add_object(with_caption(std::move(blocks), table->caption), floats(*table));
    }

    /// A caption that is more than text cannot stand in the picture's brackets.
    void add(const Box<Image>& image, Marks marks, Line& line) {
        const bool is_simple = !image->caption || std::ranges::all_of(image->caption->paragraphs, is_plain_text);
        Inline picture{Inline::Picture, {}, marks, address_of(*image)};
        if (image->caption && is_simple)
            append_printable(trimmed(plain_text(image->caption->paragraphs)), picture.text);
        // The text in the brackets has to stay on one line, so a caption of several lines is
        // joined with spaces.
        std::ranges::replace(picture.text, '\n', ' ');
        const auto add_to = [&](Line& own) {
            // This copy leaves out the caption, which is written as text and need not be repeated
            // in the remark.
            const Image size{image->path, image->width, image->height, image->format};
            add_remarked<Remark::OfImage>(size, own, [&] { own.add(std::move(picture)); });
        };
        if (is_simple && !floats(*image)) return add_to(line);

        Blocks blocks = in_own_line(add_to);
        if (!is_simple) move_to_end(blocks_of(image->caption->paragraphs), blocks);
        line.add_object(std::move(blocks), floats(*image));
    }

    // Gives the path when pictures are not handed out or the image has no name. Otherwise it also
    // lists the picture under its key; a picture used twice is listed once, as emplace keeps the
    // first entry. This relies on image_bytes knowing the path whenever image_name does.
    std::string_view address_of(const Image& image) {
        const auto key = rules_.gives_pictures ? styles_.image_name(image.path) : std::nullopt;
        if (!key) return image.path;
        result_.pictures.emplace(*key, *styles_.image_bytes(image.path));
        return *key;
    }

    // Gives no blocks if the content shows nothing.
    static Blocks in_own_line(auto add_content) {
        Blocks blocks;
        Line line({}, blocks);
        add_content(line);
        line.end();
        return blocks;
    }

    Blocks with_caption(Blocks object, const std::optional<Caption>& caption) {
        Blocks text = caption ? blocks_of(caption->paragraphs) : Blocks();
        if (text.empty()) return object;
        // After the swap, the append below puts the caption before the object; for the other sides
        // it comes after.
        if (caption->side == CaptionSide::Top) std::swap(object, text);
        move_to_end(std::move(text), object);
        return remarked<Remark::OfCaption>(*caption, std::move(object));
    }

    // ---- Controls

    void add_control(const control::Hyperlink& link, Marks marks, Line& line) {
        line.add_text(link.text, marks, link.url);
    }
    void add_control(const control::CrossRef& reference, Marks marks, Line& line) {
        line.add_text(reference.display_text, marks);
    }
    void add_control(const control::Footnote& note, Marks marks, Line& line) { add_note(note.paragraphs, marks, line); }
    /// It reads like a note on the words that it is attached to.
    void add_control(const control::Memo& memo, Marks marks, Line& line) {
        add(memo.anchor_runs, line);
        // The remark gets a memo with nothing but its metadata, because the content is written as
        // a note.
        add_remarked<Remark::OfControl>(control::Memo{.metadata = memo.metadata}, line,
                                        [&] { add_note(memo.content, marks, line); });
    }
    void add_control(const control::Unknown&, Marks, Line&) {}

    // The overloads above for single kinds win over this template. A kind with a caption or
    // children is tried as a block first; if that gives nothing, it is handled inline like the
    // others.
    template <class Kind>
    void add_control(const Kind& kind, Marks marks, Line& line) {
        if constexpr (
            requires { kind.caption; } || requires { kind.children; })
            if (Blocks blocks = blocks_of_drawing(kind); !blocks.empty())
                return line.add_object(std::move(blocks), floats(kind));
        add_remarked<Remark::OfControl>(kind, line, [&] { add_shown(kind, marks, line); });
    }

    /// None for a drawing without text.
    Blocks blocks_of_drawing(const auto& drawing) {
        const auto* paragraphs = held_paragraphs(drawing);
        Blocks blocks = paragraphs ? blocks_of(*paragraphs) : Blocks();
        // A drawing with a caption goes on even without text of its own, so that the caption is
        // not lost.
        if (blocks.empty() && !drawing.caption) return {};
        return with_caption(remarked<Remark::OfControl>(drawing, std::move(blocks)), drawing.caption);
    }

    // Each child gets a line of its own, so the texts of two shapes do not run together. A group
    // within a group comes back here through add().
    Blocks blocks_of_drawing(const control::Group& group) {
        Blocks blocks;
        for (const Control& child : group.children)
            move_to_end(in_own_line([&](Line& line) { add(child, 0, line); }), blocks);
        return remarked<Remark::OfControl>(group, std::move(blocks));
    }

    void add_shown(const auto& kind, Marks marks, Line& line) {
        if (const auto* text = shown_text(kind)) line.add_text(*text, marks);
    }
    void add_shown(const control::Endnote& note, Marks marks, Line& line) { add_note(note.paragraphs, marks, line); }
    void add_shown(const control::Dutmal& ruby, Marks marks, Line& line) {
        // A main text "A" with the sub text "b" is written as A(b).
        line.add_text(ruby.sub_text.empty() ? ruby.main_text : ruby.main_text + "(" + ruby.sub_text + ")", marks);
    }
    void add_shown(const control::Chart& chart, Marks marks, Line& line) {
        line.add_text(chart.title.value_or(""), marks);
    }
    void add_shown(const control::Equation& equation, Marks marks, Line& line) {
        // Counted before the conversion, so that the limit is met before the costly work is done.
        script_bytes_.add(equation.script.size());
        Inline piece{Inline::Equation, equation_to_latex(equation.script), marks};
        if (!piece.text.empty()) line.add(std::move(piece));
    }

    /// Takes the note's number before those of notes inside it.
    void add_note(const std::vector<Paragraph>& paragraphs, Marks marks, Line& line) {
        // The empty entry reserves the number: a note inside note 1 becomes 2, not the other way
        // round. The place is kept as an index because nested notes may make the vector grow and
        // move its entries. Footnotes, endnotes and memos share this one series.
        const std::size_t place = result_.notes.size();
        result_.notes.emplace_back();
        Blocks blocks = blocks_of(paragraphs);
        result_.notes[place] = std::move(blocks);
        line.add({Inline::Note, std::to_string(place + 1), marks});
    }

    const StyleLookup& styles_;
    ModeRules rules_;
    Gathered result_;
    std::map<std::uint64_t, Shape> shapes_;
    std::map<std::uint32_t, std::array<std::uint64_t, deepest_list_level + 1>> counts_;  ///< by numbering and level
    std::size_t remark_bytes_ = 0;
    Counter script_bytes_{"bytes in equations", 8 * 1024 * 1024};  ///< each can take a hundred times as long as text
};

}  // namespace

Gathered gather_blocks(const Document& document, const StyleLookup& styles, const ModeRules& rules) {
    return Gatherer(styles, rules).gather(document);
}

}  // namespace quirebox::md
