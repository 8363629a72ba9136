/*
 * Reads a section part one paragraph at a time. Each is decoded as text first; then its runs are
 * searched again for what they set for the section: properties, columns, headers, footers and page
 * numbers. Settings that start at a certain place keep the index of their paragraph. The columns
 * that stand for the whole section and the numbers of the document come last, since they depend on
 * what all paragraphs have set.
 */
#include "hwpx/reader/section.h"

#include <algorithm>

#include "foundation/text.h"
#include "hwpx/mapping/section.h"
#include "hwpx/mapping/words/style.h"
#include "xml/tree.h"

namespace quirebox {
namespace {

// ---- Words that are worth a warning when nobody knows them

template <class Word>
Word decode_word(const std::string& text, std::string_view attribute, Word fallback, DecodeContext& context) {
    if (const auto word = find_spelling<Word>(text)) return *word;
    // An empty word takes the fallback silently; only a word that is there and unknown gives a
    // warning.
    if (!text.empty()) context.warnings.add(UnknownEnumValue{attribute, text, wire_name(fallback)});
    return fallback;
}

// ---- The properties of a section

PageSettings decode_page(const HxPagePr& wire) {
    PageSettings page;
    // Each side falls back on its own: a width out of range gets the default width and leaves a
    // good height alone.
    page.width = HwpUnit::in_range(wire.width) ? HwpUnit(wire.width) : HwpUnit(59528);
    page.height = HwpUnit::in_range(wire.height) ? HwpUnit(wire.height) : HwpUnit(84188);
    const HxPageMargin margin = wire.margin.value_or(HxPageMargin{});
    copy_page_margins(FromWire(), margin, page);
    FromWire()(wire.gutterType, page.gutter_type);
    // Only this exact word sets the flag; other words and an empty attribute leave it false.
    page.landscape = wire.landscape == "NARROWLY";
    return page;
}

// Takes the word or its number: "PAGE" and "1" give 1, "SECTION" and "2" give 2, and anything
// else, empty text too, gives 0.
std::uint8_t decode_restart(const std::string& text) {
    if (text == "PAGE" || text == "1") return 1;
    return text == "SECTION" || text == "2" ? 2 : 0;
}

PageBorderFillEntry decode_border_fill(const HxPageBorderFill& wire) {
    PageBorderFillEntry entry;
    copy_border_fill(FromWire(), wire, entry);
    // An empty attribute must not overwrite the default that the entry starts with.
    if (!wire.textBorder.empty()) entry.text_border = wire.textBorder;
    if (!wire.fillArea.empty()) entry.fill_area = wire.fillArea;
    if (wire.offset) copy_border_offset(FromWire(), *wire.offset, entry.offset);
    return entry;
}

// Writes into the layout in place, so whatever is absent from the notes keeps the value it had
// before the call.
void decode_note_layout(const std::optional<HxFootNotePr>& notes, NoteLayout& layout) {
    if (!notes) return;
    if (notes->noteSpacing) copy_note_gaps(FromWire(), *notes->noteSpacing, layout);
    if (!notes->noteLine) return;
    copy_note_line(FromWire(), *notes->noteLine, layout);
    // A width that cannot be parsed leaves the old one.
    layout.line_width = parse_line_width(notes->noteLine->width).value_or(layout.line_width);
}

/// The model counts notes through; numbers that start anew are lost.
void check_numbering(const std::optional<HxFootNotePr>& notes, std::string_view attribute, DecodeContext& context) {
    if (!notes || !notes->numbering) return;
    // A missing type counts as continuous and gives no warning.
    const std::string type = notes->numbering->type.value_or("CONTINUOUS");
    if (type != "CONTINUOUS") context.warnings.add(UnknownEnumValue{attribute, type, "CONTINUOUS"});
}

/// Each of several section properties adds what those before it lack.
void decode_properties(const HxSecPr& wire, Section& section, DecodeContext& context) {
    // The first properties that carry a group of settings fill it. The optional in the section
    // doubles as the mark that this has happened, so the same group in later properties is passed
    // over as a whole and not merged value by value.
    if (wire.visibility && !section.visibility)
        copy_visibility(FromWire(), *wire.visibility, section.visibility.emplace());
    if (wire.lineNumberShape && !section.line_number_shape) {
        auto& shape = section.line_number_shape.emplace();
        copy_line_numbers(FromWire(), *wire.lineNumberShape, shape);
        shape.restart_type = decode_restart(wire.lineNumberShape->restartType);
    }
    if (!wire.pageBorderFill.empty() && !section.page_border_fills) {
        auto& entries = section.page_border_fills.emplace();
        std::ranges::transform(wire.pageBorderFill, std::back_inserter(entries), decode_border_fill);
    }
    if (wire.startNum && !section.begin_num) {
        auto& numbers = section.begin_num.emplace();
        copy_first_numbers(FromWire(), *wire.startNum, numbers);
        numbers.page_starts_on =
            decode_word(wire.startNum->pageStartsOn, "hp:startNum@pageStartsOn", PageStartsOn::Both, context);
    }
    decode_note_layout(wire.footNotePr, section.footnote_layout);
    decode_note_layout(wire.endNotePr, section.endnote_layout);
    check_numbering(wire.footNotePr, "hp:footNotePr/hp:numbering@type", context);
    check_numbering(wire.endNotePr, "hp:endNotePr/hp:numbering@type", context);
    // A reference that is not a number leaves the numbering as it was.
    section.outline_numbering = read_number<std::uint32_t>(wire.outlineShapeIDRef).value_or(section.outline_numbering);
    section.text_direction = find_spelling<TextDirection>(wire.textDirection).value_or(TextDirection::Horizontal);
}

// ---- Columns

ColumnLine decode_column_line(const HxColLine& wire) {
    // Type, width and colour fall back separately and without a warning, so a line with one bad
    // value is still drawn with the others.
    return {.line_type = find_spelling<BorderLineType>(wire.type).value_or(BorderLineType::Solid),
            .width = parse_line_width(wire.width).value_or(HwpUnit()),
            .color = parse_hwpx_color(wire.color).value_or(Color())};
}

/// More than a page can show. Columns of the same size are not listed, so their count alone decides on memory.
constexpr std::uint32_t max_columns = 255;

// Columns come in two forms: a count with one common gap, or a list with a width and a gap for
// each. The first form also serves when the list is empty.
ColumnSettings decode_columns(const HxColPr& wire, std::size_t paragraph) {
    ColumnSettings settings;
    copy_columns(FromWire(), wire, settings);
    if (wire.sameSz == 1 || wire.col.empty()) {
        // The clamp keeps at least one column, which back() below relies on: a count of 0 gives 1,
        // and 1000 gives 255.
        settings.columns.assign(std::clamp(wire.colCount, 1u, max_columns), {.gap = length_of(wire.sameGap)});
        // The gap belongs to the space after a column, so the last has none: three columns with a
        // gap of 500 get 500, 500 and nothing.
        settings.columns.back().gap = {};
    } else {
        for (const HxCol& column : wire.col)
            settings.columns.push_back({.width = length_of(column.width), .gap = length_of(column.gap)});
    }
    if (wire.colLine) settings.col_line = decode_column_line(*wire.colLine);
    settings.body_paragraph = static_cast<std::uint32_t>(paragraph);
    return settings;
}

// ---- Headers, footers and page numbers

HeaderFooter decode_header_footer(const HxHeaderFooter& wire, std::string_view attribute, std::size_t paragraph,
                                  DecodeContext& context) {
    HeaderFooter result;
    result.apply_page_type = decode_word(wire.applyPageType, attribute, ApplyPageType::Both, context);
    result.body_paragraph = static_cast<std::uint32_t>(paragraph);
    // Without a text list the header or footer is still kept, empty, with its page type and
    // paragraph.
    if (!wire.subList) return result;
    result.paragraphs = decode_sublist(*wire.subList, 0, context);
    result.vert_align = decode_word(wire.subList->vertAlign, "hp:subList@vertAlign", VerticalAlign::Top, context);
    result.text_width = length_of(wire.subList->textWidth);
    result.text_height = length_of(wire.subList->textHeight);
    return result;
}

PageNumber decode_page_number(const HxPageNum& wire, std::size_t paragraph, DecodeContext& context) {
    return {.position = decode_word(wire.pos, "hp:pageNum@pos", PageNumberPosition::TopCenter, context),
            .number_format = decode_word(wire.formatType, "hp:pageNum@formatType", NumberFormatType::Digit, context),
            .decoration = wire.sideChar,
            .body_paragraph = static_cast<std::uint32_t>(paragraph)};
}

/// What a control of the body sets for the pages from its paragraph on.
void decode_page_control(const HxCtrl& control, std::size_t paragraph, Section& section, DecodeContext& context) {
    if (control.colPr) {
        section.column_changes.push_back(decode_columns(**control.colPr, paragraph));
        // Spent after decoding, when the number of columns is known: one short element can ask for
        // 255 of them.
        context.parts.copy_room.spend(section.column_changes.back().columns.size() * sizeof(ColumnDef));
    }
    if (control.header) {
        // The size before push_back is the index that the new header will have, so the path must
        // be set up first.
        const PathScope scope(context.path, {ParagraphPathSegment::Kind::Header, section.headers.size()});
        section.headers.push_back(
            decode_header_footer(**control.header, "hp:header@applyPageType", paragraph, context));
    }
    if (control.footer) {
        const PathScope scope(context.path, {ParagraphPathSegment::Kind::Footer, section.footers.size()});
        section.footers.push_back(
            decode_header_footer(**control.footer, "hp:footer@applyPageType", paragraph, context));
    }
    // A section holds one page number. The first one stays, and each later one is reported as left
    // out.
    if (control.pageNum && section.page_number) context.leave_out("hp:pageNum");
    else if (control.pageNum) section.page_number = decode_page_number(**control.pageNum, paragraph, context);
}

/// What a paragraph sets for its section. The properties of a section stand in its first paragraph.
void decode_settings(const HxParagraph& wire, std::size_t paragraph, DecodedSection& decoded, DecodeContext& context) {
    Section& section = decoded.section;
    bool has_page = false;
    for (const HxRun& run : wire.run) {
        // Controls count in every paragraph, section properties only in the paragraph with index
        // 0.
        for (const HxRunContent& content : run.content) {
            if (const auto* control = std::get_if<Box<HxCtrl>>(&content))
                decode_page_control(**control, paragraph, section, context);
            const auto* found = std::get_if<Later<HxSecPr>>(&content);
            if (!found || paragraph != 0) continue;
            const Later<HxSecPr> properties = *found;
            decode_properties(*properties, section, context);
            // Where several properties give a count, the largest stands.
            decoded.master_page_count = std::max<std::size_t>(decoded.master_page_count, properties->masterPageCnt);
            // The first page properties win. The exchange runs only when pagePr is there, so
            // properties without it do not use up the chance. A local flag is enough, as
            // properties are taken from a single paragraph.
            if (properties->pagePr && !std::exchange(has_page, true))
                section.page_settings = decode_page(*properties->pagePr);
        }
    }
}

/// The first section counts from the document's numbers where its own say nothing.
void add_first_numbers(const HxBeginNum& document, std::optional<BeginNum>& numbers) {
    // The other numbers come from the document only if the section has none at all; those of
    // footnotes and endnotes are set from it in either case.
    if (!numbers) copy_first_numbers(FromWire(), document, numbers.emplace());
    numbers->footnote = document.footnote;
    numbers->endnote = document.endnote;
}

}  // namespace

DecodedSection decode_hx_section(const XmlNode& root, const std::optional<HxBeginNum>& first_numbers,
                                 DecodeContext& context) {
    DecodedSection decoded;
    Section& section = decoded.section;
    for (const XmlNode* node = root.first_child; node; node = node->next) {
        if (node->local_name() != "p") continue;
        // A paragraph of the wire lives only as long as it takes to decode it: a section can be large.
        const auto wire = read_element<HxParagraph>(*node);
        // Counts decoded paragraphs, not child nodes: other elements between them do not shift the
        // index.
        const std::size_t index = section.paragraphs.size();
        {
            const PathScope scope(context.path, {ParagraphPathSegment::Kind::BodyParagraph, index});
            section.paragraphs.push_back(decode_paragraph(wire, 0, context));
        }
        // Stands outside the scope above, so that the paths of headers and footers do not run
        // through the body paragraph.
        decode_settings(wire, index, decoded, context);
    }
    // The first change to more than one column speaks for the section: of changes to 1, 2 and 3
    // columns, the one to 2 is taken. If there is none, column_settings keeps its default.
    const auto columns = std::ranges::find_if(section.column_changes,
                                              [](const ColumnSettings& change) { return change.columns.size() > 1; });
    if (columns != section.column_changes.end()) section.column_settings = *columns;
    if (first_numbers) add_first_numbers(*first_numbers, section.begin_num);
    return decoded;
}

// The text starts at depth 0, like that of a header. A master page without a text list has no
// paragraphs.
MasterPage decode_master_page(const XmlNode& root, DecodeContext& context) {
    const auto wire = read_element<HxMasterPage>(root);
    MasterPage page;
    page.apply_page_type = decode_word(wire.type, "masterPage@type", ApplyPageType::Both, context);
    if (wire.subList) page.paragraphs = decode_sublist(*wire.subList, 0, context);
    return page;
}

}  // namespace quirebox
