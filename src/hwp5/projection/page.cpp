// What controls set for the pages of their section: size, borders, master pages, columns, headers and numbers.
#include <algorithm>
#include <utility>

#include "hwp5/projection/looks.h"
#include "hwp5/projection/section.h"
#include "hwp5/records/text.h"
#include "hwpx/mapping/copy.h"
#include "hwpx/mapping/words/style.h"

namespace quirebox::hwp5 {
namespace {

// The index that the next paragraph added to the section will get: after paragraphs 0 to 4 this is
// 5.
std::uint32_t body_paragraph(const ProjectionContext& context) {
    return static_cast<std::uint32_t>(context.current.section.paragraphs.size());
}

ColumnLine project_line(const record::BorderLine& line) {
    // value() throws for a width that parse_line_width does not know, so every spelling in the
    // table of line_width has to be one that it reads.
    return {line_kind<BorderLineType>(line.kind), parse_line_width(line_width(line.width)).value(),
            color_of(line.color)};
}

// ---- The definition of a section, and the records below it

PageSettings project_page(const record::PageDef& page) {
    // Width and height go over as they are stored; they are not swapped for a landscape page.
    return {
        .width = length_of(page.width),
        .height = length_of(page.height),
        .margin_left = length_of(page.left),
        .margin_right = length_of(page.right),
        .margin_top = length_of(page.top),
        .margin_bottom = length_of(page.bottom),
        .header_margin = length_of(page.header),
        .footer_margin = length_of(page.footer),
        .gutter = length_of(page.gutter),
        .landscape = bit(page.attribute, 0),
    };
}

Visibility project_visibility(std::uint32_t attribute) {
    return {
        .hide_first_header = bit(attribute, 0),
        .hide_first_footer = bit(attribute, 1),
        .hide_first_master_page = bit(attribute, 2),
        .hide_first_page_num = bit(attribute, 5),
        .hide_first_empty_line = bit(attribute, 19),
    };
}

/// A 0 goes on from the section before.
std::optional<BeginNum> project_first_numbers(const record::SectionDef& definition, ProjectionContext& context) {
    constexpr std::string_view subject = "section.begin_num";
    // A truncated record counts as four zeros, so it is reported below and then gives no start
    // numbers.
    const auto [page, picture, table, equation] = definition.first_numbers.value_or(std::array<std::uint16_t, 4>{});
    if (!definition.first_numbers)
        context.fall_back(subject, "secd start-number payload [20..28] truncated; start numbers not captured");
    // These bits lead to a warning and nothing else. The numbers themselves are kept whatever the
    // bits say.
    if (const std::uint32_t start = bits(definition.attribute, 20, 21); start != 0)
        context.fall_back(subject,
                          "secd property bits 20-21 = {} are unverified (reference implementations disagree); "
                          "continuing page numbering instead of restarting ({})",
                          start,
                          definition.first_numbers
                              ? filled("raw starts page={} pic={} tbl={} equation={}", page, picture, table, equation)
                              : "start-number payload truncated");
    // One number is enough for an entry: a page of 3 with three zeros restarts the pages and lets
    // the rest go on.
    if (page == 0 && picture == 0 && table == 0 && equation == 0) return {};
    return BeginNum{.page = page, .pic = picture, .tbl = table, .equation = equation};
}

NoteLayout project_note_layout(const record::FootnoteShape& notes) {
    const auto [type, width, color] = project_line(notes.line);
    // The members are filled by position, so this order has to stay that of NoteLayout.
    return {notes.line_length, type, width, color, notes.above_line, notes.below_line, notes.between_notes};
}

std::optional<std::vector<PageBorderFillEntry>> project_borders(const std::vector<record::PageBorderFill>& borders,
                                                                ProjectionContext& context) {
    constexpr const char* pages[] = {"BOTH", "EVEN", "ODD"};
    if (borders.empty()) return {};
    // The place in the list decides the kind of page. Two records give BOTH and EVEN, and a fourth
    // is left out. A section with no record at all has returned above without a warning.
    if (borders.size() != std::size(pages))
        context.fall_back(
            "page_border_fill.count",
            "expected 3 page border fill records ([BOTH, EVEN, ODD]); found {}. apply_type is positional, "
            "so mapping the first 3 by index",
            borders.size());
    std::vector<PageBorderFillEntry> entries;
    for (std::size_t i = 0; i < std::min(borders.size(), std::size(pages)); ++i) {
        const auto& [attribute, offsets, border_fill] = borders[i];
        entries.push_back({
            .apply_type = pages[i],
            .border_fill_id = border_fill,
            .text_border = bit(attribute, 0) ? "PAPER" : "CONTENT",
            .header_inside = bit(attribute, 1),
            .footer_inside = bit(attribute, 2),
            .fill_area = bit(attribute, 3) ? "PAGE" : "PAPER",
            .offset = {offsets[0], offsets[1], offsets[2], offsets[3]},
        });
    }
    return entries;
}

void project_page_records(const Hwp5Record& definition, Section& section, ProjectionContext& context) {
    std::vector<record::PageBorderFill> borders;
    NoteLayout* note_layout = &section.footnote_layout;  // that of endnotes follows
    for (const Hwp5Record& child : definition.children()) {
        if (child.kind == RecordKind::PageDef) {
            if (const auto page = context.parse<record::PageDef>(&child)) section.page_settings = project_page(*page);
        } else if (child.kind == RecordKind::PageBorderFill) {
            if (const auto border = context.parse<record::PageBorderFill>(&child)) borders.push_back(*border);
        } else if (child.kind == RecordKind::FootnoteShape) {
            if (const auto notes = context.parse<record::FootnoteShape>(&child))
                *note_layout = project_note_layout(*notes);
            // Moves on even when the record could not be read, so that the settings of endnotes
            // are not taken for those of footnotes.
            note_layout = &section.endnote_layout;
        }
    }
    // Waits for the end of the loop, because both the count and the positions of all the records
    // matter.
    section.page_border_fills = project_borders(borders, context);
}

/// There is a list for each kind of page whose bit is set.
std::optional<std::vector<MasterPage>> project_master_pages(const Hwp5Record& definition, std::uint32_t attribute,
                                                            ProjectionContext& context) {
    const std::vector<ParagraphList> lists = lists_of(definition);
    std::vector<MasterPage> pages;
    // The number of pages made so far is also the index of the next list. With the bits for Both
    // and Odd set and two lists, Both gets the first and Odd the second. A bit for which no list
    // is left is passed over.
    for (const ApplyPageType type : {ApplyPageType::Both, ApplyPageType::Even, ApplyPageType::Odd})
        if (bit(attribute, 29 + std::to_underlying(type)) && pages.size() < lists.size())
            pages.push_back({type, project_paragraph_list(lists[pages.size()].paragraphs, 0, context)});
    if (pages.empty()) return {};
    return pages;
}

}  // namespace

void project_section_def(const Hwp5Control& control, ProjectionContext& context) {
    const auto definition = parse_record<record::SectionDef>(control.data);
    // The flag is set by the first definition that can be read, and any later one is dropped. An
    // unreadable one does not reach the exchange, so it does not keep a good one from being used.
    if (!definition || std::exchange(context.current.has_definition, true)) return context.drop_unsupported(control);
    Section& section = context.current.section;
    section.visibility = project_visibility(definition->attribute);
    section.begin_num = project_first_numbers(*definition, context);
    section.outline_numbering = definition->outline_numbering;
    project_page_records(control.record, section, context);
    section.master_pages = project_master_pages(control.record, definition->attribute, context);
}

void project_columns(const Hwp5Control& control, ProjectionContext& context) {
    const auto columns = parse_record<record::Hwp5ColumnDef>(control.data);
    if (!columns) return context.drop_unsupported(control);
    // The count comes from the file, so its memory is charged before the columns are allocated.
    context.budget.charge("/BodyText", columns->count() * sizeof(ColumnDef));
    ColumnSettings settings{.body_paragraph = body_paragraph(context)};
    // A count of 0 still makes one column, which the call of back() needs. The gap lies behind a
    // column, so the last has none: three columns with a gap of 500 get 500, 500 and none.
    settings.columns.assign(std::max(columns->count(), 1U), {.gap = columns->gap});
    settings.columns.back().gap = {};
    Section& section = context.current.section;
    if (settings.columns.size() > 1) {
        if (columns->line && columns->line->kind != 0) settings.col_line = project_line(*columns->line);
        // The first layout with several columns becomes that of the section. It is copied, because
        // the settings are moved away below.
        if (!section.column_settings) section.column_settings = settings;
    }
    // A single column is recorded too, since it may end a layout with several.
    section.column_changes.push_back(std::move(settings));
}

void project_header_footer(const Hwp5Control& control, ProjectionContext& context) {
    const std::vector<ParagraphList> lists = lists_of(control.record);
    // Without a list there is no text to show. Of several lists the first is used.
    if (lists.empty()) return context.drop_unsupported(control);
    const auto list = parse_leniently<record::RegionHeader>(lists[0].header->data);
    const std::uint32_t attribute = parse_leniently<record::HeaderFooter>(control.data).attribute;
    Section& section = context.current.section;
    (control.id == id_of("head") ? section.headers : section.footers)
        .push_back({
            .paragraphs = project_paragraph_list(lists[0].paragraphs, 0, context),
            .apply_page_type = value_up_to(ApplyPageType::Odd, bits(attribute, 0, 1)),
            .vert_align = value_up_to(VerticalAlign::Bottom, bits(list.attribute, 5, 6)),
            .text_width = length_of(list.width),
            .text_height = length_of(list.height),
            .body_paragraph = body_paragraph(context),
        });
}

void project_page_number(const Hwp5Control& control, ProjectionContext& context) {
    using enum PageNumberPosition;
    PageNumber number{.position = BottomCenter};
    if (const auto record = parse_record<record::PageNumber>(control.data)) {
        // Checked before the conversion, so a position past the last one leaves BottomCenter in
        // place.
        if (record->position <= std::to_underlying(InsideBottom))
            number.position = PageNumberPosition{record->position};
        number.number_format = value_up_to(NumberFormatType::CircledLatinSmall, record->format);
        // The last character that is not 0 decides. The comparison serves as the count for assign:
        // a visible ASCII character such as '-' is stored once, while any other is stored zero
        // times and so clears the decoration.
        for (const char16_t character : record->characters)
            if (character != 0)
                number.decoration.assign(character > u' ' && character <= u'~', static_cast<char>(character));
    } else {
        context.fall_back("field.page_number", "falling back to BOTTOM_CENTER digit page number");
    }

    // A section of the model has one. Documents often repeat it, which changes nothing.
    std::optional<PageNumber>& first = context.current.section.page_number;
    // Taking over the paragraph of the first one keeps it out of the comparison below. A repeated
    // number that looks the same is then passed over in silence, and one that differs is dropped
    // with a report.
    number.body_paragraph = first ? first->body_paragraph : body_paragraph(context);
    if (!first) first = number;
    else if (number != *first) context.drop_unsupported(control);
}

}  // namespace quirebox::hwp5
