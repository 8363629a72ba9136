#include "hwpx/writer/control.h"

#include "hwpx/mapping/control.h"

namespace quirebox {
namespace {

/// The number before the text of a note, with a blank unless the text has one: real notes begin with " ".
std::vector<HxRunContent> encode_number_head(NewNumberKind kind, std::uint32_t number, const Paragraph& first) {
    const auto text = first.runs.empty() ? std::nullopt : as_text(first.runs[0].content);
    const bool has_blank = text && text->size() > 1 && text->starts_with(' ');
    std::vector<HxRunContent> head;
    head.push_back(Box(encode_number(wire_name(kind), number, ")")));
    if (!has_blank) head.push_back(marked_text(" "));
    return head;
}

/// Takes the note's number before those of notes inside it.
HxFootNote encode_note(const auto& note, NewNumberKind kind, unsigned depth, EncodeContext& context) {
    const bool is_footnote = kind == NewNumberKind::Footnote;
    std::uint64_t& next = is_footnote ? context.next_footnote : context.next_endnote;
    if (next > UINT32_MAX)
        throw invalid_structure("{} counter overflow (u32::MAX exhausted)", {is_footnote ? "footnote" : "endnote"});
    const auto number = static_cast<std::uint32_t>(next++);

    const PathScope scope(context.path,
                          {is_footnote ? ParagraphPathSegment::Kind::Footnote : ParagraphPathSegment::Kind::Endnote});
    HxFootNote wire{.number = number, .suffixChar = "41"};  // the code of ")"
    if (note.inst_id) wire.instId = context.ids.claim(note.inst_id->value);
    if (!note.paragraphs.empty()) context.opening = encode_number_head(kind, number, note.paragraphs[0]);
    wire.subList = encode_sub_list(note.paragraphs, "TOP", depth, context);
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

std::optional<HxCtrl> encode_control(const control::InlinePageNumber& number, unsigned, EncodeContext&) {
    if (number.kind == InlinePageKind::Unknown) return {};
    return encode_number(wire_name(number.kind), 1);
}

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

HxCompose encode_characters(const control::Compose& compose) {
    HxCompose wire;
    copy_compose(ToWire{}, wire, compose);
    for (const std::uint32_t shape : compose.char_pr_ids) wire.charPr.push_back({shape});
    wire.charPr.resize(10, {UINT32_MAX});  // the format has this many; the largest number stands for none
    wire.charPrCnt = static_cast<std::uint32_t>(wire.charPr.size());
    return wire;
}

}  // namespace quirebox
