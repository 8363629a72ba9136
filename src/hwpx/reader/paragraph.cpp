/*
 * Reads paragraphs and whatever is nested in them. Each paragraph has a TextFlow, to which
 * ContentDecoder adds the contents of its runs one after the other, and which also holds the open
 * fields and where each content ended up. Sublists of objects and memos come back through
 * decode_sublist with a greater depth. Fields can reach over several runs, so they are given up
 * only behind the last one, and the lines are decoded after that, when the runs have their final
 * places.
 */
#include "hwpx/reader/paragraph.h"

#include <algorithm>

#include "hwpx/mapping/object.h"

namespace quirebox {
namespace {

// ---- Texts

InlineTabAttr decode_tab(const HxTab& tab) {
    return {length_of(tab.width.value_or(0)), tab.leader.value_or(0), tab.type.value_or(0)};
}

// A tab that decodes to the default value counts as plain, so that its text can remain a simple
// string.
bool has_look(const HxTextPart& part) {
    const auto* tab = std::get_if<HxTab>(&part);
    return tab && decode_tab(*tab) != InlineTabAttr{};
}

InlineText decode_segments(const HxText& wire) {
    InlineText text;
    for (const HxTextPart& part : wire.parts) {
        if (const auto* tab = std::get_if<HxTab>(&part)) {
            text.segments.push_back({decode_tab(*tab)});
        } else if (const std::string_view characters = plain_text(part); !characters.empty()) {
            // Neighboring characters are joined into one segment, and a tab ends it. The parts
            // "ab", tab, "c", "d" become the segments "ab", tab, "cd".
            const bool goes_on = !text.segments.empty() && std::holds_alternative<std::string>(text.segments.back());
            if (!goes_on) text.segments.push_back({std::string()});
            std::get<std::string>(text.segments.back()) += characters;
        }
    }
    return text;
}

// ---- What a run holds

struct ContentDecoder {
    TextFlow& flow;

    void operator()(const HxText& text) const {
        for (const HxTextPart& part : text.parts) {
            if (const auto* mark = std::get_if<HxTextTitleMark>(&part)) flow.is_heading |= !mark->ignore;
            if (const auto* element = std::get_if<UnknownElement>(&part)) {
                flow.context.leave_out(element->name);
                flow.distrust_lines("unknown inline element in <hp:t>");
            }
        }
        // Compares addresses, so it skips that one text and not others with the same words. Title
        // marks and unknown elements in it have been dealt with above.
        if (&text == flow.context.note_blank) return;
        if (std::ranges::any_of(text.parts, has_look)) return flow.add(decode_segments(text), source_of(text));
        // An empty text adds no run; decode_run then notes no_run for it.
        if (std::string plain = plain_text(text); !plain.empty()) flow.add(std::move(plain), source_of(text));
    }
    void operator()(const HxTitleMark& mark) const { flow.is_heading |= !mark.ignore; }
    void operator()(const Later<HxSecPr>&) const {}  // the section's
    void operator()(const Box<HxCtrl>& control) const { decode_control(*control, flow); }
    void operator()(Later<HxDutmal> dutmal) const { flow.add(decode_dutmal(*dutmal)); }
    void operator()(Later<HxCompose> compose) const { flow.add(decode_compose(*compose)); }

    void operator()(Later<HxRunSwitch> wire) const {
        // A switch whose case has a chart and names its namespace is a known one. Others are
        // decoded all the same, but the stored lines are no longer relied on.
        const bool has_chart = wire->case_ && wire->case_->chart && !wire->case_->requiredNamespace.empty();
        if (!has_chart) flow.distrust_lines("unknown <hp:switch> content");
        decode(*wire);
    }
    // Serves the objects without an overload of their own, because the compiler prefers a matching
    // function that is no template.
    template <class Object>
    void operator()(Later<Object> object) const {
        decode(*object);
    }

    void operator()(const UnknownElement& element) const {
        flow.context.leave_out(element.name);
        flow.distrust_lines("unknown run child element");
    }
    void operator()(const std::string&) const {
        flow.context.leave_out("loose text");
        flow.distrust_lines("stray run-level text");
    }

private:
    SourceIndex source_of(const HxText& text) const { return flow.context.source_index(text.source); }

    void decode(const auto& object) const {
        // Collected apart from the flow, because one object can give several contents, and each
        // has to pass through add to get the current shape and be counted.
        RunContents contents;
        decode_object(object, flow.nesting(), flow.context, contents);
        for (RunContent& content : contents) flow.add(std::move(content));
    }
};

void decode_run(const HxRun& run, TextFlow& flow) {
    check_reference("charPrIDRef", run.charPrIDRef);
    flow.shape = {run.charPrIDRef};
    for (const HxRunContent& content : run.content) {
        // Each content gets one entry in run_of_content, whether it became a run or not. With 3
        // runs before it, a content that adds two is noted as run 3, the first of them. The end of
        // a field can leave fewer runs than before, and then the entry is no_run.
        const std::size_t before = flow.runs.size();
        std::visit(ContentDecoder{flow}, content);
        const bool became_run = flow.runs.size() > before;
        flow.run_of_content.push_back(became_run ? static_cast<std::uint32_t>(before) : TextPositions::no_run);
    }
}

}  // namespace

void TextFlow::add(RunContent content, SourceIndex source) {
    // Adds one for a control and nothing for text.
    context.parts.copy_room.count_objects(!is_text(content));
    runs.push_back({std::move(content), shape, source});
}

void TextFlow::add(Control control) { add(Box<Control>(std::move(control))); }

void TextFlow::distrust_lines(std::string reason) {
    // The first reason is kept, and later ones are dropped.
    if (lines_fault.empty()) lines_fault = std::move(reason);
}

Paragraph decode_paragraph(const HxParagraph& wire, unsigned depth, DecodeContext& context) {
    check_reference("paraPrIDRef", wire.paraPrIDRef);
    const SourceIndex source = context.source_index(wire.source);
    TextFlow flow{depth, context};
    flow.runs.reserve(wire.run.size());
    for (std::size_t i = 0; i < wire.run.size(); ++i) {
        const PathScope scope(context.path, {ParagraphPathSegment::Kind::Run, i});
        decode_run(wire.run[i], flow);
    }
    // A memo that is still open takes the runs behind it into its anchor here, so this has to come
    // before the lines are decoded and the runs are moved out.
    leave_fields_open(flow);
    // A paragraph has at least one run. An empty one gets an empty text with the shape and source
    // of its first run, or with default values if it has no run at all.
    if (flow.runs.empty()) {
        const HxRun first = wire.run.empty() ? HxRun{} : HxRun{wire.run[0].charPrIDRef, {}, wire.run[0].source};
        flow.shape = {first.charPrIDRef};
        flow.add(std::string(), context.source_index(first.source));
    }

    Paragraph paragraph{
        .para_shape_id = {wire.paraPrIDRef}, .column_break = wire.columnBreak != 0, .page_break = wire.pageBreak != 0};
    if (flow.is_heading) paragraph.heading_level = 1;
    // Style 0 is not stored, so the paragraph's style stays unset.
    if (wire.styleIDRef != 0) paragraph.style_id = StyleIndex{wire.styleIDRef};
    // Reads the flow, and so has to stand before the runs are moved out of it.
    paragraph.layout_cache = decode_lines(wire, flow);
    paragraph.runs = std::move(flow.runs);
    paragraph.source = source;
    return paragraph;
}

std::vector<Paragraph> decode_sublist(const HxSubList& list, unsigned depth, DecodeContext& context) {
    // Comes before any paragraph is decoded. Their depth is one greater, so lists within lists
    // reach the limit instead of recursing on.
    check_nesting("sublist", depth);
    std::vector<Paragraph> paragraphs;
    paragraphs.reserve(list.p.size());
    for (const HxParagraph& paragraph : list.p) {
        const PathScope scope(context.path, {ParagraphPathSegment::Kind::NestedParagraph, paragraphs.size()});
        paragraphs.push_back(decode_paragraph(paragraph, depth + 1, context));
    }
    return paragraphs;
}

}  // namespace quirebox
