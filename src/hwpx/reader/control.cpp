// Controls: notes, bookmarks, marks, numbers, and characters set over or beside others.
#include <algorithm>

#include "hwpx/mapping/control.h"
#include "hwpx/reader/paragraph.h"
#include "xml/tree.h"

namespace quirebox {
namespace {

// ---- Notes

bool is_note_number(const HxAutoNum& number) { return number.numType == "FOOTNOTE" || number.numType == "ENDNOTE"; }

// The content of a run that holds exactly one thing, if that is of the wanted type; otherwise
// null.
template <class Content>
const Content* sole_content(const HxRun& run) {
    return run.content.size() == 1 ? std::get_if<Content>(&run.content[0]) : nullptr;
}

/// Whoever writes a note puts its number before the text, and a blank between them: no part of the text if both are
/// runs of their own.
const HxText* blank_behind_number(const HxSubList& note) {
    // Looks only at the first two runs of the first paragraph. The second must be exactly one
    // blank: with " Text" in it, the blank belongs to the text and the result is null.
    if (note.p.empty() || note.p[0].run.size() < 2) return nullptr;
    const auto* first = sole_content<Box<HxCtrl>>(note.p[0].run[0]);
    const auto* text = sole_content<HxText>(note.p[0].run[1]);
    const bool has_number = first && (*first)->autoNum && is_note_number(**(*first)->autoNum);
    return has_number && text && plain_text(*text) == " " ? text : nullptr;
}

// Footnotes and endnotes differ only in the control they become and in their step of the path.
// That step must be on the path while the paragraphs are decoded: is_in_note finds it there, and
// warnings from inside the note carry it.
template <class Note>
void decode_note(const HxFootNote& wire, ParagraphPathSegment::Kind step, TextFlow& flow) {
    const PathScope scope(flow.context.path, {step});
    Note note;
    if (wire.instId) note.inst_id = ObjectId{*wire.instId};
    // Set just for the paragraphs of this note and cleared behind them. It points into the note's
    // own content.
    flow.context.note_blank = blank_behind_number(wire.subList);
    note.paragraphs = decode_sublist(wire.subList, flow.nesting(), flow.context);
    flow.context.note_blank = nullptr;
    flow.add(std::move(note));
}

// Any step will do, so a text in a table inside a note is in the note, too.
bool is_in_note(const ParagraphPath& path) {
    return std::ranges::any_of(path, [](const ParagraphPathSegment& step) {
        return step.kind == ParagraphPathSegment::Kind::Footnote || step.kind == ParagraphPathSegment::Kind::Endnote;
    });
}

// ---- Numbers

/// The number of a picture, table or equation in its caption. It is part of what people read.
void decode_caption_number(const HxAutoNum& number, NewNumberKind kind, TextFlow& flow) {
    const HxAutoNumFormat format = number.autoNumFormat.value_or(HxAutoNumFormat{});
    flow.add(format.prefixChar + std::to_string(number.num) + format.suffixChar);
    // A run is marked as counted only when its text is the bare number. With "(" and ")" around a
    // 3 the run reads "(3)" and stays plain text. back() is the run just added, so this must
    // follow flow.add.
    if (format.prefixChar.empty() && format.suffixChar.empty()) flow.runs.back().counted = kind;
}

// Tries the kinds in turn: numbers of captions become text, page numbers become a control. A
// note's number inside a note is dropped without a warning, because the note stands for it;
// outside, like a number of unknown kind, it is reported as left out.
void decode_number(const HxAutoNum& number, TextFlow& flow) {
    const auto counted = find_spelling<NewNumberKind>(number.numType);
    if (counted == NewNumberKind::Picture || counted == NewNumberKind::Table || counted == NewNumberKind::Equation)
        return decode_caption_number(number, *counted, flow);
    if (const auto kind = find_spelling<InlinePageKind>(number.numType)) flow.add(control::InlinePageNumber{*kind});
    else if (!is_note_number(number) || !is_in_note(flow.context.path)) flow.context.leave_out("hp:autoNum");
}

// ---- What stands in one hp:ctrl

struct CountChildren {
    // A visitor for the field list of HxCtrl: it counts the members that are present and ignores
    // the source node.
    std::size_t count = 0;
    void child(std::string_view, const auto& member) { count += member.has_value(); }
    void source(SourceNode) {}
};

std::size_t count_children(const HxCtrl& wire) {
    CountChildren children;
    fields(const_cast<HxCtrl&>(wire), children);  // field lists serve readers, too; this one changes nothing
    return children.count;
}

// For a wrapper in which no known member was found: each element in it is reported under its own
// name. Without a source node there is nothing to name.
void leave_out_unknown(const HxCtrl& wire, TextFlow& flow) {
    const XmlNode* child = wire.source.node ? wire.source.node->first_child : nullptr;
    for (; child; child = child->next)
        if (!child->is_text()) flow.context.leave_out(child->name());
}

}  // namespace

// Columns, headers, footers and page numbers are the section's.
void decode_control(const HxCtrl& wire, TextFlow& flow) {
    // Anything but one child makes the lines of the paragraph doubtful, but what is known is still
    // decoded. An empty wrapper therefore gives warnings for its unknown elements and distrusted
    // lines as well.
    const std::size_t children = count_children(wire);
    if (children == 0) leave_out_unknown(wire, flow);
    if (children != 1)
        flow.distrust_lines("<hp:ctrl> wrapper with " + std::to_string(children) + " payloads (expected exactly 1)");
    // In nested text, such as a cell or a note, these three have no section to belong to and are
    // reported. At depth 0 they pass here in silence.
    if (flow.depth > 0 && wire.header) flow.context.leave_out("hp:header");
    if (flow.depth > 0 && wire.footer) flow.context.leave_out("hp:footer");
    if (flow.depth > 0 && wire.pageNum) flow.context.leave_out("hp:pageNum");

    const FromWire copy;
    // If a wrapper holds several controls, they are added in the order of these lines, not in that
    // of the XML.
    if (wire.footNote) decode_note<control::Footnote>(**wire.footNote, ParagraphPathSegment::Kind::Footnote, flow);
    if (wire.endNote) decode_note<control::Endnote>(**wire.endNote, ParagraphPathSegment::Kind::Endnote, flow);
    if (wire.bookmark) flow.add(control::Bookmark{(*wire.bookmark)->name});
    if (wire.indexmark) flow.add(control::IndexMark{(*wire.indexmark)->firstKey, (*wire.indexmark)->secondKey});
    if (wire.fieldBegin) begin_field(**wire.fieldBegin, flow);
    if (wire.fieldEnd) end_field(**wire.fieldEnd, flow);
    if (wire.autoNum) decode_number(**wire.autoNum, flow);
    if (wire.newNum) {
        control::NewNumber number{.kind = NewNumberKind::Unknown};
        copy_new_number(copy, **wire.newNum, number);
        flow.add(number);
    }
    if (wire.pageHiding) {
        control::PageHiding hiding;
        copy_page_hiding(copy, **wire.pageHiding, hiding);
        flow.add(hiding);
    }
}

control::Dutmal decode_dutmal(const HxDutmal& wire) {
    control::Dutmal dutmal;
    copy_dutmal(FromWire{}, wire, dutmal);
    return dutmal;
}

control::Compose decode_compose(const HxCompose& wire) {
    control::Compose compose;
    copy_compose(FromWire{}, wire, compose);
    // The ids of the character shapes are gathered here one by one, in their order and with
    // repeats, apart from what copy_compose takes over.
    for (const HxComposeCharPr& shape : wire.charPr) compose.char_pr_ids.push_back(shape.prIDRef);
    return compose;
}

}  // namespace quirebox
