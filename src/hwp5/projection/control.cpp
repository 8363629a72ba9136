// Which control becomes what; and the smaller ones: notes, bookmarks, marks, numbers, characters over or beside others.
#include <algorithm>

#include "foundation/text.h"
#include "hwp5/projection/section.h"
#include "hwp5/projection/text_flow.h"
#include "hwp5/records/text.h"

namespace quirebox::hwp5 {
namespace {

template <class Note>
void project_note(const Hwp5Control& control, TextFlow& flow) {
    const std::vector<ParagraphList> lists = lists_of(control.record);
    // Without a list there is no text to project, so the note is counted as unsupported. With
    // several, the first alone is used.
    if (lists.empty()) return flow.context.drop_unsupported(control);
    // A record too short to parse reads as zeros, and an instance id of 0 becomes none.
    Note note{.inst_id = unless_zero<ObjectId>(parse_leniently<record::Note>(control.data).instance_id),
              .paragraphs = project_paragraph_list(lists[0].paragraphs, flow.depth, flow.context)};
    if (note.paragraphs.empty()) note.paragraphs.push_back(empty_paragraph());  // it still takes a number
    flow.add(std::move(note));
}

void project_bookmark(const Hwp5Control& control, TextFlow& flow) {
    // A missing name and an empty one are treated alike: the bookmark is dropped with a warning.
    if (std::string name = name_of(control).value_or(""); !name.empty()) flow.add(control::Bookmark{std::move(name)});
    else flow.context.fall_back("field.bookmark_point", "bookmark point name unavailable; dropping bookmark control");
}

void project_index_mark(const Hwp5Control& control, TextFlow& flow) {
    const auto mark = parse_record<record::IndexMark>(control.data);
    // The primary text is required, while an empty secondary one just becomes none.
    if (!mark || mark->primary.empty())
        return flow.context.drop("indexmark", "malformed idxm CtrlHeader payload; dropping index mark");
    flow.add(
        control::IndexMark{mark->primary, mark->secondary.empty() ? std::nullopt : std::optional(mark->secondary)});
}

// ---- Numbers

/// It has a warning of its own, and counts among the unsupported ones as well.
void drop_malformed(const Hwp5Control& control, std::string_view name, std::string_view reason, TextFlow& flow) {
    flow.context.drop(name, reason);
    flow.context.drop_unsupported(control);
}

NewNumberKind kind_of(const record::NewNumber& number) {
    // The kind stands in the lowest four bits, and values past Unknown are clamped to it. Callers
    // that must tell such values apart, as for the total of pages, read the raw bits again.
    return std::min(static_cast<NewNumberKind>(bits(number.attribute, 0, 3)), NewNumberKind::Unknown);
}

void project_auto_number(const Hwp5Control& control, TextFlow& flow) {
    const auto number = parse_record<record::AutoNumber>(control.data);
    if (!number)
        return drop_malformed(control, "inline_page_number", "malformed atno CtrlHeader payload; dropping inline page",
                              flow);
    constexpr std::uint32_t total_pages = 6;
    switch (const NewNumberKind kind = kind_of(*number)) {
        using enum NewNumberKind;
        case Page: return flow.add(control::InlinePageNumber{InlinePageKind::CurrentPage});
        case Footnote:
        case Endnote:  // whoever writes a note puts its number before it
            // In the body such a number belongs to no note, so it is counted as unsupported.
            // Elsewhere it goes without a warning.
            if (flow.is_body) flow.context.drop_unsupported(control);
            return;
        case Unknown:
            // The total of pages has no kind of its own and arrives here as Unknown; the raw value
            // 6 singles it out.
            return flow.add(control::InlinePageNumber{
                bits(number->attribute, 0, 3) == total_pages ? InlinePageKind::TotalPages : InlinePageKind::Unknown});
        // The other kinds become plain text with the number stored in the record. The add must
        // come first, because the kind is then set on the run at the back, the one that holds this
        // text.
        default: flow.add(value_text(number->number)); flow.runs.back().counted = kind;
    }
}

void project_new_number(const Hwp5Control& control, TextFlow& flow) {
    const auto number = parse_record<record::NewNumber>(control.data);
    if (!number)
        return drop_malformed(control, "new_number", "malformed nwno CtrlHeader payload; dropping number restart",
                              flow);
    // An unknown kind gets a warning but is not dropped: the restart is still added below, with
    // its number.
    if (kind_of(*number) == NewNumberKind::Unknown)
        flow.context.fall_back("control.new_number", "nwno kind raw value {} is unmapped; carrying as Unknown",
                               bits(number->attribute, 0, 3));
    flow.add(control::NewNumber{kind_of(*number), number->number});
}

void project_page_hiding(const Hwp5Control& control, TextFlow& flow) {
    const auto hiding = parse_record<record::PageHiding>(control.data);
    if (!hiding)
        return drop_malformed(control, "page_hiding", "malformed pghd CtrlHeader payload; dropping page hiding", flow);
    const std::uint32_t mask = hiding->attribute;
    // A mask of 64 or more has a bit set above bit 5. For example, 0x41 brings the warning, and
    // then bit 0 alone is carried.
    if (mask >= 64)
        flow.context.fall_back("control.page_hiding",
                               "pghd mask {} has bits outside verified 0-5; carrying low bits only", hex_text(mask, 8));
    flow.add(control::PageHiding{bit(mask, 0), bit(mask, 1), bit(mask, 2), bit(mask, 3), bit(mask, 4), bit(mask, 5)});
}

// ---- Characters over and beside others

void project_dutmal(const Hwp5Control& control, TextFlow& flow) {
    const auto dutmal = parse_record<record::Dutmal>(control.data);
    // Without main text there is nothing to set the other text against, so the record is reported
    // like a damaged one and nothing is added.
    if (!dutmal || dutmal->main_text.empty()) return flow.context.skip(control.record);
    // The values 1 to 3 pass quietly. Others, 0 among them, bring a warning, and the control is
    // added all the same.
    if (dutmal->align < 1 || dutmal->align > 3)
        flow.context.fall_back("dutmal.align", "unknown dutmal align wire code {}; defaulting to CENTER",
                               dutmal->align);
    flow.add(control::Dutmal{
        .main_text = dutmal->main_text,
        .sub_text = dutmal->sub_text,
        .position = value_up_to(DutmalPosition::Left, dutmal->position),
        .sz_ratio = dutmal->size_ratio,
        .align = value_up_to(DutmalAlign::Right, dutmal->align),
        .metadata = {dutmal->option},
    });
}

void project_compose(const Hwp5Control& control, TextFlow& flow) {
    // clang-format off
    static constexpr const char* frames[] = {
        "CHAR", "SHAPE_CIRCLE", "SHAPE_REVERSAL_CIRCLE", "SHAPE_RECTANGLE", "SHAPE_REVERSAL_RECTANGLE",
        "SHAPE_TRIANGLE", "SHAPE_REVERSAL_TIRANGLE", "SHAPE_LIGHT", "SHAPE_RHOMBUS", "SHAPE_REVERSAL_RHOMBUS",
        "SHAPE_ROUNDED_RECTANGLE", "SHAPE_EMPTY_CIRCULATE_TRIANGLE", "SHAPE_THIN_CIRCULATE_TRIANGLE",
        "SHAPE_THICK_CIRCULATE_TRIANGLE"};
    // clang-format on
    const auto compose = parse_record<record::Compose>(control.data);
    if (!compose) return flow.context.skip(control.record);
    // A frame is one unit. The halves of numbers in boxes, which come without one, are two each.
    const char16_t first = read_little_endian<char16_t>(compose->units, 0).value_or(0);
    // With three units or more, a first unit that is no high surrogate is taken for the frame and
    // cut off as two bytes: a frame followed by "12" leaves "12". Two surrogate pairs make four
    // units but begin with a high surrogate, so they stay whole. One or two units are never cut.
    const bool begins_with_frame = compose->unit_count >= 3 && (first < 0xD800 || first > 0xDBFF);
    // An unknown circle type is left to meaning_of and brings no warning here. A compose type
    // other than 1 counts as SPREAD.
    flow.add(control::Compose{
        .compose_text = utf8_from_utf16le(compose->units.substr(begins_with_frame ? 2 : 0)),
        .circle_type = meaning_of(compose->circle_type, frames),
        .char_sz = compose->char_size,
        .compose_type = compose->compose_type == 1 ? "OVERLAP" : "SPREAD",
        .char_pr_ids = compose->char_shapes,
    });
}

// ---- Objects

template <auto project>
void project_object(const Hwp5Control& control, TextFlow& flow) {
    // Object projections know nothing of the flow. They append to a list of their own, which may
    // stay empty, and its contents then enter the flow in the same order.
    RunContents contents;
    project(control, flow.depth, flow.context, contents);
    for (RunContent& content : contents) flow.add(std::move(content));
}

/// What sets something for the pages counts in the body only.
template <auto project>
void project_in_body(const Hwp5Control& control, TextFlow& flow) {
    // The projections behind this adapter change the shared context rather than the flow, so one
    // that ran inside a cell or a note would alter the section around it.
    if (flow.is_body) project(control, flow.context);
    else if (control.id != id_of("cold")) flow.context.drop_unsupported(control);  // every list may begin with columns
}

// One row for each control id; a new kind of control needs just a row here. The adapters bring
// functions with different parameters to one pointer type. The row for "pgnp" does not pass
// through project_in_body, so it also takes effect inside nested lists.
constexpr struct {
    std::uint32_t id;
    void (*project)(const Hwp5Control&, TextFlow&);
} projections[] = {
    {id_of("tbl "), project_object<project_table>},
    {id_of("gso "), project_object<project_drawing>},
    {id_of("eqed"), project_object<project_equation>},
    {id_of("fn  "), project_note<control::Footnote>},
    {id_of("en  "), project_note<control::Endnote>},
    {id_of("bokm"), project_bookmark},
    {id_of("idxm"), project_index_mark},
    {id_of("atno"), project_auto_number},
    {id_of("nwno"), project_new_number},
    {id_of("pghd"), project_page_hiding},
    {id_of("tdut"), project_dutmal},
    {id_of("tcps"), project_compose},
    {id_of("secd"), project_in_body<project_section_def>},
    {id_of("cold"), project_in_body<project_columns>},
    {id_of("head"), project_in_body<project_header_footer>},
    {id_of("foot"), project_in_body<project_header_footer>},
    {id_of("pgnp"), [](const Hwp5Control& control, TextFlow& flow) { project_page_number(control, flow.context); }},
};

}  // namespace

void project_controls(const Hwp5Control& control, TextFlow& flow) {
    // Must come before the lookup, since projecting goes down into lists and groups, and this test
    // is what ends that descent. It has already warned and marked the record, so the control is
    // not counted as unsupported too.
    if (drops_for_depth(control.record, flow.depth, flow.context)) return;
    for (const auto& [id, project] : projections)
        if (id == control.id) return project(control, flow);
    flow.context.drop_unsupported(control);
}

}  // namespace quirebox::hwp5
