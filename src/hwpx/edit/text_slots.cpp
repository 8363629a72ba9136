#include "hwpx/edit/text_slots.h"

#include "core/field_list.h"
#include "foundation/append.h"
#include "foundation/sha256.h"
#include "foundation/text.h"

namespace quirebox {
namespace {

/// The path of a slot names objects without the levels that the JSON tree puts around them: "control.textbox" is
/// "content.Control.TextBox" there.
std::string slot_path(const TreePath& steps, std::string_view slot) {
    constexpr std::size_t usual_step = 8;
    std::string path;
    path.reserve(steps.size() * usual_step + TextPiece::longest_number);
    for (const TreeStep& step : steps) {
        if (!step.is_key()) append(path, "[", step.index, "]");
        else if (step.key == "ConnectLine") path += ".connect_line";
        else if (step.key.front() < 'a') append(path, ".", lower_case(step.key));
        else if (step.key != "content") append(path, path.empty() ? "" : ".", step.key);
    }
    append(path, ".", slot);
    return path;
}

std::vector<InlineTabAttr> tabs_of(const RunContent& content) {
    std::vector<InlineTabAttr> tabs;
    if (const auto* text = std::get_if<InlineText>(&content))
        for (const InlineSegment& segment : text->segments)
            if (const auto* tab = std::get_if<InlineTabAttr>(&segment)) tabs.push_back(*tab);
    return tabs;
}

void visit_regions(const std::vector<HeaderFooter>& regions, std::string_view one, std::string_view several,
                   const ConstRunVisitor& visit) {
    for (std::size_t i = 0; i < regions.size(); ++i) {
        RunPlace place{.path = regions.size() == 1 ? TreePath{one, "paragraphs"} : TreePath{several, i, "paragraphs"}};
        for_each_run(regions[i].paragraphs, place, visit);
    }
}

TextLocator locate(const XmlNode& node) {
    if (node.local_name() == "run") return text_locator::EmptyRun{node.begin, node.end};
    return text_locator::TextElement{node.begin, node.end, node.content_begin, node.content_end};
}

void blank_paragraph_text(std::vector<Paragraph>& paragraphs) {
    RunPlace place;
    for_each_run(paragraphs, place, [](Paragraph&, Run& run, const RunPlace&) {
        if (is_text(run.content)) run.content = {std::string()};
        else if (get_click_here(run.content))
            std::get<control::Field>(*std::get<Box<Control>>(run.content)).display_text.clear();
    });
}

}  // namespace

void for_each_slot_run(const Section& section, const ConstRunVisitor& visit) {
    RunPlace body;
    for_each_run(section.paragraphs, body, visit);
    visit_regions(section.headers, "header", "headers", visit);
    visit_regions(section.footers, "footer", "footers", visit);
}

std::vector<TextSlot> list_semantic_text_slots(const Section& section) {
    std::vector<TextSlot> slots;
    for_each_slot_run(section, [&](const Paragraph&, const Run& run, const RunPlace& at) {
        if (auto text = as_text(run.content))
            slots.push_back({text_slot_path(at.path), std::move(*text), run.source, tabs_of(run.content)});
        else if (const control::Field* field = get_click_here(run.content); field && !field->display_text.empty())
            slots.push_back({field_slot_path(at.path), field->display_text, run.source});
    });
    return slots;
}

void blank_section_text(Section& section) {
    blank_paragraph_text(section.paragraphs);
    for (HeaderFooter& header : section.headers) blank_paragraph_text(header.paragraphs);
    for (HeaderFooter& footer : section.footers) blank_paragraph_text(footer.paragraphs);
}

std::string text_slot_path(const TreePath& run) { return slot_path(run, "text"); }
std::string field_slot_path(const TreePath& run) { return slot_path(run, "control.field"); }

const XmlNode* find_holder(const TextSlot& slot, const SourcePart& part) {
    const std::uint32_t index = slot.source.value;
    return index == SourceIndex::none || part.nodes.further_texts.contains(index) ? nullptr : part.nodes[index];
}

bool has_inline_markup(const XmlNode& holder) {
    const XmlNode* child = holder.first_child;
    while (child && child->is_text()) child = child->next;
    return child && holder.local_name() != "run";
}

HwpxError inline_markup_refusal(const std::string& slot_path) {
    return invalid_structure("preserving patch does not support editing text-slot '{}' with inline HWPX markup yet",
                             {slot_path});
}

bool are_preserved(const std::vector<TextSlot>& slots, const SourcePart& part,
                   const std::vector<PreservedTextSlot>& preserved) {
    auto next = preserved.begin();
    for (const TextSlot& slot : slots) {
        const XmlNode* holder = find_holder(slot, part);
        if (!holder) continue;
        if (next == preserved.end()) return false;
        const auto& [path, text, has_markup, locator] = *next++;
        if (path != slot.path || text != slot.text || has_markup != has_inline_markup(*holder) ||
            locator != locate(*holder))
            return false;
    }
    return next == preserved.end();
}

SectionPreservation build_preservation(std::vector<TextSlot> slots, const SourcePart& part) {
    SectionPreservation preservation{
        .preservation_version = SectionPreservation::current_version,
        .section_path = part.name,
        .section_sha256 = sha256_hex(part.xml.source()),
    };
    preservation.text_slots.reserve(slots.size());
    for (TextSlot& slot : slots)
        if (const XmlNode* holder = find_holder(slot, part))
            preservation.text_slots.push_back(
                {std::move(slot.path), std::move(slot.text), has_inline_markup(*holder), locate(*holder)});
    return preservation;
}

}  // namespace quirebox
