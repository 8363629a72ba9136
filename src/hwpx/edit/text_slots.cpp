/*
 * Walks the runs of a section in one fixed order, body, headers, footers, to give its texts and
 * click-here fields paths, to blank them, or to record where they stand in the XML.
 * build_preservation writes down path, text, markup flag and position of the slots that have a
 * holder; are_preserved repeats that walk and compares slot by slot. blank_section_text keeps the
 * same order, so slot_path can turn an index into its result into a path. The order, and which
 * runs count, must therefore change in both walks together.
 */
#include "hwpx/edit/text_slots.h"

#include "core/field_list.h"
#include "foundation/append.h"
#include "foundation/sha256.h"
#include "foundation/text.h"

namespace quirebox {
namespace {

/// The path of a slot names objects without the levels that the JSON tree puts around them: "control.textbox" is
/// "content.Control.TextBox" there.
void write_slot_path(const Run& run, const TreePath& place, std::string& path) {
    // The caller's string is reused from slot to slot, so what the last one left must go first.
    path.clear();
    for (const TreeStep& step : place) {
        // The steps paragraphs, 4, runs, 0, content, Control, TextBox become
        // "paragraphs[4].runs[0].control.textbox". Capitals sort before 'a', which is how the
        // names of variants are told from those of members. ConnectLine needs a case of its own,
        // as lower_case alone would lose the underscore.
        if (!step.is_key()) append(path, "[", step.index, "]");
        else if (step.key == "ConnectLine") path += ".connect_line";
        else if (step.key.front() < 'a') append(path, ".", lower_case(step.key));
        else if (step.key != "content") append(path, path.empty() ? "" : ".", step.key);
    }
    // What is not a text is taken for a field, so the run must be one that can_have_slot accepts.
    path += is_text(run.content) ? ".text" : ".control.field";
}

bool can_have_slot(const Run& run) { return is_text(run.content) || get_click_here(run.content); }

void visit_regions(const std::vector<HeaderFooter>& regions, std::string_view one, std::string_view several,
                   const ConstRunVisitor& visit) {
    for (std::size_t i = 0; i < regions.size(); ++i) {
        // A single header gives "header.paragraphs", the second of two "headers[1].paragraphs".
        RunPlace place{.path = regions.size() == 1 ? TreePath{one, "paragraphs"} : TreePath{several, i, "paragraphs"}};
        for_each_run(regions[i].paragraphs, place, visit);
    }
}

TextLocator locate(const XmlNode& node) {
    // A run without a text element has no content range to replace, so its outer bounds are all
    // there is to record.
    if (node.local_name() == "run") return text_locator::EmptyRun{node.begin, node.end};
    return text_locator::TextElement{node.begin, node.end, node.content_begin, node.content_end};
}

// The run must be one that can_have_slot accepts: the last branch takes a field for granted, and
// std::get throws on other content.
BlankedText blank_run(Run& run) {
    BlankedText blanked{.source = run.source};
    if (auto* plain = std::get_if<std::string>(&run.content)) {
        blanked.text.swap(*plain);
    } else if (const auto* text = std::get_if<InlineText>(&run.content)) {
        blanked.text = plain_text(*text);
        for (const InlineSegment& segment : text->segments)
            if (const auto* tab = std::get_if<InlineTabAttr>(&segment)) blanked.tabs.push_back(*tab);
        // An inline text becomes an empty plain one, so that the two forms compare as equal. This
        // comes last because `text` points into the content that is replaced here.
        run.content = {std::string()};
    } else {
        blanked.text.swap(std::get<control::Field>(*std::get<Box<Control>>(run.content)).display_text);
        // An empty field stays in the list, without a slot, so that the indexes agree with those
        // slot_path counts.
        blanked.has_slot = !blanked.text.empty();
    }
    return blanked;
}

void blank_paragraph_text(std::vector<Paragraph>& paragraphs, std::vector<BlankedText>& texts) {
    RunPlace place;
    for_each_run(paragraphs, place, [&](Paragraph&, Run& run, const RunPlace&) {
        if (can_have_slot(run)) texts.push_back(blank_run(run));
    });
}

}  // namespace

// The order is that of blank_section_text, and the two must stay alike. The callers test for
// themselves what a run holds.
void for_each_slot_run(const Section& section, const ConstRunVisitor& visit) {
    RunPlace body;
    for_each_run(section.paragraphs, body, visit);
    visit_regions(section.headers, "header", "headers", visit);
    visit_regions(section.footers, "footer", "footers", visit);
}

void list_semantic_text_slots(const Section& section, const std::function<void(const TextSlot&)>& visit) {
    // One buffer serves all slots, which is why a visitor has to copy a path that it wants to
    // keep.
    std::string path;
    for_each_slot_run(section, [&](const Paragraph&, const Run& run, const RunPlace& at) {
        const auto visit_text = [&](std::string_view text) {
            write_slot_path(run, at.path, path);
            visit({path, text, run.source});
        };
        if (const auto* plain = std::get_if<std::string>(&run.content)) visit_text(*plain);
        else if (const auto* text = std::get_if<InlineText>(&run.content)) visit_text(plain_text(*text));
        else if (const control::Field* field = get_click_here(run.content); field && !field->display_text.empty())
            visit_text(field->display_text);
    });
}

std::vector<BlankedText> blank_section_text(Section& section) {
    std::vector<BlankedText> texts;
    blank_paragraph_text(section.paragraphs, texts);
    for (HeaderFooter& header : section.headers) blank_paragraph_text(header.paragraphs, texts);
    for (HeaderFooter& footer : section.footers) blank_paragraph_text(footer.paragraphs, texts);
    return texts;
}

std::string slot_path(const Run& run, const TreePath& place) {
    std::string path;
    write_slot_path(run, place, path);
    return path;
}

std::string slot_path(const Section& section, std::size_t index) {
    std::string path;
    std::size_t next = 0;
    for_each_slot_run(section, [&](const Paragraph&, const Run& run, const RunPlace& at) {
        // The count moves on only at runs that can have a slot, empty fields included. An index
        // past the last one leaves the path empty.
        if (can_have_slot(run) && next++ == index) path = slot_path(run, at.path);
    });
    return path;
}

const XmlNode* find_holder(SourceIndex text, const SourcePart& part) {
    // The test for none stands first, since that value is no index into the nodes.
    if (text.value == SourceIndex::none || part.nodes.further_texts.contains(text.value)) return nullptr;
    return part.nodes[text.value];
}

bool has_inline_markup(const XmlNode& holder) {
    // Leading text nodes are skipped; whatever child is left after them is markup. A run as holder
    // stands for a paragraph without text, so its children do not count.
    const XmlNode* child = holder.first_child;
    while (child && child->is_text()) child = child->next;
    return child && holder.local_name() != "run";
}

HwpxError inline_markup_refusal(const std::string& slot_path) {
    return invalid_structure("preserving patch does not support editing text-slot '{}' with inline HWPX markup yet",
                             {slot_path});
}

bool are_preserved(const Section& section, const SourcePart& part, const std::vector<PreservedTextSlot>& preserved) {
    auto next = preserved.begin();
    bool same = true;
    list_semantic_text_slots(section, [&](const TextSlot& slot) {
        const XmlNode* holder = find_holder(slot.source, part);
        if (!holder) return;
        // Once a slot differs or `preserved` has run out, the walk goes on but nothing more is
        // compared, and `next` is not moved past the end.
        same = same && next != preserved.end();
        if (!same) return;
        const auto& [path, text, has_markup, locator] = *next++;
        same = path == slot.path && text == slot.text && has_markup == has_inline_markup(*holder) &&
               locator == locate(*holder);
    });
    // Entries left over also make a difference: three preserved slots against two in the section
    // give false.
    return same && next == preserved.end();
}

SectionPreservation build_preservation(const Section& section, const SourcePart& part) {
    // The positions in the locators hold for exactly this source, and the hash tells whether it is
    // still the same.
    SectionPreservation preservation{
        .preservation_version = SectionPreservation::current_version,
        .section_path = part.name,
        .section_sha256 = sha256_hex(part.xml.source()),
    };
    list_semantic_text_slots(section, [&](const TextSlot& slot) {
        if (const XmlNode* holder = find_holder(slot.source, part))
            preservation.text_slots.push_back(
                {std::string(slot.path), std::string(slot.text), has_inline_markup(*holder), locate(*holder)});
    });
    return preservation;
}

}  // namespace quirebox
