/*
 * Turns one section into the XML text of its part. The properties are built first, then the master
 * pages, which become parts of their own in the context, and then the page controls, sorted by
 * paragraph. Properties and controls are put into context.opening just before the paragraph they
 * belong to is encoded. All steps share the context with its path, ids, warnings and finished
 * master pages, so their order decides which ids and names are given out.
 */
#include "hwpx/writer/section.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <iterator>
#include <map>

#include "foundation/message.h"
#include "hwpx/mapping/section.h"
#include "hwpx/package_names.h"
#include "hwpx/writer/part.h"

namespace quirebox {
namespace {

/// "0.12 mm"
std::string encode_line_width(HwpUnit width) {
    char digits[32];
    // Rounding to hundredths comes first, because to_chars writes the shortest digits that read
    // back as the same number: 0.1199 becomes "0.12" and 1.0 becomes "1". That form fits well
    // within 32 characters.
    const auto end = std::to_chars(std::begin(digits), std::end(digits), std::round(width.to_mm() * 100) / 100).ptr;
    return std::string(digits, end) + " mm";
}

// ---- The properties of a section

HxPagePr encode_page(const PageSettings& page) {
    // Width and height are written as they are stored in both cases; they are not swapped for
    // landscape.
    HxPagePr wire{.landscape = page.landscape ? "NARROWLY" : "WIDELY",
                  .width = page.width.value,
                  .height = page.height.value,
                  .gutterType = std::string(wire_name(page.gutter_type))};
    copy_page_margins(ToWire(), wire.margin.emplace(), page);
    return wire;
}

HxLineNumberShape encode_line_numbers(const LineNumberShape& shape) {
    HxLineNumberShape wire{.restartType = std::to_string(shape.restart_type)};
    copy_line_numbers(ToWire(), wire, shape);
    return wire;
}

HxFootNotePr encode_notes(const NoteLayout& layout, std::uint32_t first_number, std::string place) {
    // Numbering is CONTINUOUS for every section, which is why warn_of_new_count reports later
    // sections that ask for a new start. A first number of 0 is raised to 1, while 5 stays 5.
    HxFootNotePr wire{.autoNumFormat = HxAutoNumFormat{"DIGIT", "", "", ")", "0"},
                      .noteLine = HxNoteLine{.width = encode_line_width(layout.line_width)},
                      .numbering = HxNoteNumberingPolicy{"CONTINUOUS", std::to_string(std::max(first_number, 1U))},
                      .placement = HxNotePlacement{.place = std::move(place)}};
    copy_note_line(ToWire(), *wire.noteLine, layout);
    copy_note_gaps(ToWire(), wire.noteSpacing.emplace(), layout);
    return wire;
}

HxPageBorderFill encode_border_fill(const PageBorderFillEntry& entry) {
    HxPageBorderFill wire{.textBorder = entry.text_border, .fillArea = entry.fill_area};
    copy_border_fill(ToWire(), wire, entry);
    copy_border_offset(ToWire(), wire.offset.emplace(), entry.offset);
    return wire;
}

std::vector<PageBorderFillEntry> default_border_fills() {
    return {{.apply_type = "BOTH"}, {.apply_type = "EVEN"}, {.apply_type = "ODD"}};
}

HxSecPr encode_sec_pr(const Section& section) {
    HxSecPr wire{.textDirection = std::string(wire_name(section.text_direction))};
    if (section.text_direction != TextDirection::Horizontal) wire.textVerticalWidthHead = "1";
    wire.outlineShapeIDRef = std::to_string(section.outline_numbering);
    wire.grid.emplace();
    // Without begin_num these four counts are 0 and the note numbers keep the defaults of
    // BeginNum. The same value feeds startNum here and the first numbers of both note layouts
    // below.
    const BeginNum numbers = section.begin_num.value_or(BeginNum{.page = 0, .pic = 0, .tbl = 0, .equation = 0});
    wire.startNum = HxStartNum{.pageStartsOn = std::string(wire_name(numbers.page_starts_on))};
    copy_first_numbers(ToWire(), *wire.startNum, numbers);
    // Like the line numbers below, visibility is written with its defaults when the section has
    // none, not left out.
    const Visibility visibility = section.visibility.value_or(Visibility{});
    copy_visibility(ToWire(), wire.visibility.emplace(), visibility);
    wire.lineNumberShape = encode_line_numbers(section.line_number_shape.value_or(LineNumberShape{}));
    wire.pagePr = encode_page(section.page_settings);
    wire.footNotePr = encode_notes(section.footnote_layout, numbers.footnote, "EACH_COLUMN");
    wire.endNotePr = encode_notes(section.endnote_layout, numbers.endnote, "END_OF_DOCUMENT");
    const auto& borders = section.page_border_fills;
    // A missing list and an empty one are treated alike and give the three default entries. The
    // chosen list is a temporary that lives until transform has returned, so nothing may keep a
    // reference into it.
    std::ranges::transform(borders && !borders->empty() ? *borders : default_border_fills(),
                           std::back_inserter(wire.pageBorderFill), encode_border_fill);
    return wire;
}

// ---- Columns

HxColPr encode_columns(const ColumnSettings& settings) {
    const auto& columns = settings.columns;
    const auto equals_first = [&](const ColumnDef& column) { return column.width == columns[0].width; };
    // The last column has no gap behind it. Gaps that differ can only be written column by column.
    const auto has_first_gap = [&](const ColumnDef& column) {
        // The last column is recognised by its address, so the lambda has to take the column by
        // reference; a copy would never match.
        return &column == &columns.back() || column.gap == columns[0].gap;
    };
    // Widths of 100, 100, 100 with gaps 10, 10, 0 count as the same and are written with one gap
    // of 10. Gaps of 10, 20, 0 do not, and each column is listed. With no columns neither lambda
    // is called, so columns[0] is not touched.
    const bool same = std::ranges::all_of(columns, equals_first) && std::ranges::all_of(columns, has_first_gap);

    HxColPr wire{.colCount = static_cast<std::uint32_t>(columns.size()), .sameSz = same};
    copy_columns(ToWire(), wire, settings);
    // A single column is the same as itself but has no neighbour, so no gap is written for it.
    if (same && columns.size() > 1) wire.sameGap = columns[0].gap.value;
    if (!same)
        for (const ColumnDef& column : columns) wire.col.push_back({column.width.value, column.gap.value});
    if (const auto& line = settings.col_line)
        wire.colLine =
            HxColLine{std::string(wire_name(line->line_type)), encode_line_width(line->width), line->color.lower_hex()};
    return wire;
}

// ---- What the controls of a paragraph set for the pages from there on

HxHeaderFooter encode_header_footer(const HeaderFooter& region, EncodeContext& context) {
    // The id is drawn before the paragraphs are encoded, so the region comes ahead of its contents
    // in the order of ids.
    HxHeaderFooter wire{.id = std::to_string(context.ids.next()),
                        .applyPageType = std::string(wire_name(region.apply_page_type))};
    wire.subList = encode_sub_list(region.paragraphs, wire_name(region.vert_align), 0, context);
    // A negative size is raised to 0 first, since the cast would turn -1 into 4294967295.
    wire.subList->textWidth = static_cast<std::uint32_t>(std::max(region.text_width.value, 0));
    wire.subList->textHeight = static_cast<std::uint32_t>(std::max(region.text_height.value, 0));
    return wire;
}

/// By paragraphs. What a reader kept stands where it stood, everything else in the first paragraph.
std::map<std::size_t, std::vector<HxRunContent>> encode_page_controls(const Section& section, EncodeContext& context) {
    // Controls of one paragraph keep the order in which they are added below: columns, headers,
    // footers, page number.
    std::map<std::size_t, std::vector<HxRunContent>> controls;
    const auto add = [&](const std::optional<std::uint32_t>& paragraph, HxCtrl control) {
        const std::size_t last = section.paragraphs.size() - 1;
        // A position past the end moves to the last paragraph: of three paragraphs, position 7
        // becomes 2. Without this the loop over paragraphs would never meet the control and it
        // would be lost.
        controls[std::min<std::size_t>(paragraph.value_or(0), last)].emplace_back(Box(std::move(control)));
    };

    for (const ColumnSettings& columns : section.column_changes)
        add(columns.body_paragraph, {.colPr = Box(encode_columns(columns))});
    // column_settings counts only when there are no column changes. With neither, a single default
    // column is written.
    if (section.column_changes.empty()) {
        const ColumnSettings columns = section.column_settings.value_or(ColumnSettings{.columns = {ColumnDef{}}});
        add(columns.body_paragraph, {.colPr = Box(encode_columns(columns))});
    }
    for (std::size_t i = 0; i < section.headers.size(); ++i) {
        // The path names this header while its paragraphs are encoded, so a warning that copies
        // context.path tells where it arose.
        const PathScope scope(context.path, {ParagraphPathSegment::Kind::Header, i});
        add(section.headers[i].body_paragraph, {.header = Box(encode_header_footer(section.headers[i], context))});
    }
    for (std::size_t i = 0; i < section.footers.size(); ++i) {
        const PathScope scope(context.path, {ParagraphPathSegment::Kind::Footer, i});
        add(section.footers[i].body_paragraph, {.footer = Box(encode_header_footer(section.footers[i], context))});
    }
    if (const auto& number = section.page_number)
        add(number->body_paragraph,
            {.pageNum = Box(HxPageNum{std::string(wire_name(number->position)),
                                      std::string(wire_name(number->number_format)), number->decoration})});
    return controls;
}

// ---- Master pages

void encode_master_page(const MasterPage& page, EncodeContext& context) {
    // The number counts the master pages of all sections so far, which keeps names apart within
    // the package: after two pages this one is masterpage2.
    const std::string id = "masterpage" + std::to_string(context.master_pages.size());
    XmlWriter out;
    open_part("masterPage", out);
    out.attribute("id", id);
    out.attribute("type", wire_name(page.apply_page_type));
    // These attributes belong to the start tag of the root, so they have to be written before the
    // list inside it.
    for (const std::string_view name : {"pageNumber", "pageDuplicate", "pageFront"}) out.attribute(name, 0);
    HxSubList list = encode_sub_list(page.paragraphs, "TOP", 0, context);
    list.textWidth = 42520;
    list.textHeight = 65762;
    write_element("hp:subList", list, out);
    out.close();
    std::string entry = "Contents/" + id + ".xml";
    std::string part = take_part(out, entry, context);
    context.master_pages.push_back({std::move(entry), std::move(part)});
}

void warn_of_new_count(const Section& section, std::size_t index, EncodeContext& context) {
    const auto& numbers = section.begin_num;
    // The first section may start its notes at any number. In a later one, a footnote or endnote
    // number other than 1 brings the warning, even a 0 that encode_notes then writes as 1.
    if (index == 0 || !numbers || (numbers->footnote == 1 && numbers->endnote == 1)) return;
    const std::string values[] = {std::to_string(index), std::to_string(numbers->footnote),
                                  std::to_string(numbers->endnote)};
    context.warnings.push_back(NoteRestartIgnored{
        context.path, fill_message("section {} begin_num (footnote={}, endnote={}) ignored: per-section note restart "
                                   "needs the ON_SECTION numbering policy (not yet carried)",
                                   values)});
}

}  // namespace

std::string encode_section_xml(const Section& section, std::size_t index, EncodeContext& context) {
    const PathScope scope(context.path, {ParagraphPathSegment::Kind::Section, index});
    warn_of_new_count(section, index, context);
    if (section.page_settings.mirror_margins) context.leave_out("the mirroring of margins");
    HxSecPr properties = encode_sec_pr(section);
    if (section.master_pages) {
        for (const MasterPage& page : *section.master_pages) {
            // The reference must be made before encode_master_page is called. Both take the number
            // from the length of the same list, which that call makes longer, so in the other
            // order the reference would point one page too far.
            properties.masterPage.push_back({"masterpage" + std::to_string(context.master_pages.size())});
            encode_master_page(page, context);
        }
        properties.masterPageCnt = static_cast<std::uint32_t>(section.master_pages->size());
    }

    XmlWriter out;
    open_part("hs:sec", out);
    auto page_controls = encode_page_controls(section, context);
    for (std::size_t i = 0; i < section.paragraphs.size(); ++i) {
        const PathScope paragraph(context.path, {ParagraphPathSegment::Kind::BodyParagraph, i});
        // The properties go in ahead of the controls of the first paragraph. They are moved out,
        // which is sound only because this happens for one value of i.
        if (i == 0) context.opening.emplace_back(Box(std::move(properties)));
        if (const auto controls = page_controls.find(i); controls != page_controls.end())
            std::ranges::move(controls->second, std::back_inserter(context.opening));
        write_element("hp:p", encode_paragraph(section.paragraphs[i], i, 0, context), out);
        // The paragraph is now in the writer, whose own node count covers it. Marks left in this
        // count would weigh on the next paragraph a second time.
        context.unwritten_marks = 0;
    }
    out.close();
    return take_part(out, section_entry(index), context);
}

}  // namespace quirebox
