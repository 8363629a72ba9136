/*
 * Turns notes, index marks, inline page numbers, number restarts and page hiding into hp:ctrl
 * elements, and characters set over or beside others into elements of their own. The run encoder
 * in paragraph.cpp picks an overload by the type of the control, and an empty result tells it to
 * warn that something was left out. Notes take their numbers from counters in the shared context,
 * which a restart sets anew, so controls must be encoded in document order. The text of a note
 * goes back through encode_sub_list, which may meet further notes.
 */
#include "hwpx/writer/control.h"

#include <algorithm>
#include <iterator>

#include "hwpx/mapping/control.h"

namespace quirebox {
namespace {

// Runs with empty text are passed over. An object has no text at all, which differs from "", so
// the search stops at it and the answer is false.
bool begins_with_blank(const Paragraph& paragraph) {
    const auto shown = std::ranges::find_if(paragraph.runs, [](const Run& run) { return as_text(run.content) != ""; });
    return shown != paragraph.runs.end() && as_text(shown->content).value_or("").starts_with(' ');
}

/// The text of a note behind its number and one blank. Readers drop a blank that is a run of its own there, so one that
/// is added becomes such a run, and a text that has its blank, as in real notes, goes on in the run of the number.
HxSubList encode_numbered_text(const std::vector<Paragraph>& text, HxCtrl number, unsigned depth,
                               EncodeContext& context) {
    // Without a paragraph nothing would take up `opening`, and the number would end up in the next
    // paragraph that is encoded elsewhere.
    if (text.empty()) return encode_sub_list(text, "TOP", depth, context);
    const bool has_blank = begins_with_blank(text[0]);
    // encode_paragraph empties `opening` into a run before the paragraph's own. The added blank
    // goes along for now, so that saved lines are counted with it in place.
    context.opening.emplace_back(Box(std::move(number)));
    if (!has_blank) context.opening.emplace_back(marked_text(" "));
    HxSubList list = encode_sub_list(text, "TOP", depth, context);

    // Run 0 is the opening, run 1 the first of the paragraph itself, which has at least one run
    // even when it is empty.
    std::vector<HxRun>& runs = list.p[0].run;
    if (has_blank) {
        std::ranges::move(runs[1].content, std::back_inserter(runs[0].content));
        runs.erase(runs.begin() + 1);
    } else {
        // The blank is still the last content of the opening run, since a heading's title mark
        // goes into the run behind it. It moves to a run of its own with the same look.
        runs[0].content.pop_back();
        runs.insert(runs.begin() + 1, {runs[0].charPrIDRef, {marked_text(" ")}});
    }
    return list;
}

/// Takes the note's number before those of notes inside it.
HxFootNote encode_note(const auto& note, NewNumberKind kind, unsigned depth, EncodeContext& context) {
    const bool is_footnote = kind == NewNumberKind::Footnote;
    std::uint64_t& next = is_footnote ? context.next_footnote : context.next_endnote;
    // The counter has 64 bits, so it can stand one past the largest 32-bit number and be refused
    // here instead of wrapping to 0.
    if (next > UINT32_MAX)
        throw invalid_structure("{} counter overflow (u32::MAX exhausted)", {is_footnote ? "footnote" : "endnote"});
    const auto number = static_cast<std::uint32_t>(next++);

    const PathScope scope(context.path,
                          {is_footnote ? ParagraphPathSegment::Kind::Footnote : ParagraphPathSegment::Kind::Endnote});
    HxFootNote wire{.number = number, .suffixChar = "41"};  // the code of ")"
    // A copied note brings the same id again; `claim` gives the id to the first and a fresh one to
    // the copy.
    if (note.inst_id) wire.instId = context.ids.claim(note.inst_id->value);
    wire.subList = encode_numbered_text(note.paragraphs, encode_number(wire_name(kind), number, ")"), depth, context);
    return wire;
}

}  // namespace

HxCtrl encode_number(std::string_view type, std::uint32_t number, std::string_view behind) {
    const HxAutoNumFormat format{.type = "DIGIT", .suffixChar = std::string(behind), .supscript = "0"};
    return {.autoNum = Box(HxAutoNum{number, std::string(type), format})};
}

std::optional<HxCtrl> encode_control(const control::Footnote& note, unsigned depth, EncodeContext& context) {
    return HxCtrl{.footNote = Box(encode_note(note, NewNumberKind::Footnote, depth, context))};
}

std::optional<HxCtrl> encode_control(const control::Endnote& note, unsigned depth, EncodeContext& context) {
    return HxCtrl{.endNote = Box(encode_note(note, NewNumberKind::Endnote, depth, context))};
}

std::optional<HxCtrl> encode_control(const control::IndexMark& mark, unsigned, EncodeContext&) {
    return HxCtrl{.indexmark = Box(HxIndexMark{mark.primary, mark.secondary})};
}

// The written count is 1 for both known kinds of use; only the kind comes from the model.
std::optional<HxCtrl> encode_control(const control::InlinePageNumber& number, unsigned, EncodeContext&) {
    if (number.kind == InlinePageKind::Unknown) return {};
    return encode_number(wire_name(number.kind), 1);
}

// Sets the counters before later notes are reached: after a restart at 5 the next footnote is 5
// and the one behind it 6. Other kinds leave the counters alone.
std::optional<HxCtrl> encode_control(const control::NewNumber& number, unsigned, EncodeContext& context) {
    if (number.kind == NewNumberKind::Unknown) return {};
    if (number.kind == NewNumberKind::Footnote) context.next_footnote = number.number;
    if (number.kind == NewNumberKind::Endnote) context.next_endnote = number.number;
    HxNewNum wire;
    copy_new_number(ToWire{}, wire, number);
    return HxCtrl{.newNum = Box(std::move(wire))};
}

std::optional<HxCtrl> encode_control(const control::PageHiding& hiding, unsigned, EncodeContext&) {
    HxPageHiding wire;
    copy_page_hiding(ToWire{}, wire, hiding);
    return HxCtrl{.pageHiding = Box(wire)};
}

HxDutmal encode_characters(const control::Dutmal& dutmal) {
    HxDutmal wire;
    copy_dutmal(ToWire{}, wire, dutmal);
    return wire;
}

// Three shapes give three entries and seven that stand for none, so the count written is 10. A
// longer list is cut to ten.
HxCompose encode_characters(const control::Compose& compose) {
    HxCompose wire;
    copy_compose(ToWire{}, wire, compose);
    for (const std::uint32_t shape : compose.char_pr_ids) wire.charPr.push_back({shape});
    wire.charPr.resize(10, {UINT32_MAX});  // the format has this many; the largest number stands for none
    wire.charPrCnt = static_cast<std::uint32_t>(wire.charPr.size());
    return wire;
}

}  // namespace quirebox
