#include "hwpx/edit/text_slots.h"

#include "core/walk.h"
#include "foundation/sha256.h"
#include "foundation/text.h"

namespace quirebox {
namespace {

/// The path of a slot names objects without the levels that the JSON tree puts around them: "control.textbox" is
/// "content.Control.TextBox" there.
std::string slot_path(const TreePath& steps, std::string_view slot) {
    std::string path;
    for (const TreeStep& step : steps) {
        if (!step.is_key()) {
            path.append("[").append(std::to_string(step.index)).append("]");
        } else if (step.key == "ConnectLine") {
            path += ".connect_line";
        } else if (step.key != "content") {
            if (!path.empty()) path += '.';
            path += lower_case(step.key);
        }
    }
    return path.append(".").append(slot);
}

/// The text of a filled click-here field, or null.
const std::string* filled_text(const RunContent& content) {
    const auto* field = get_control<control::Field>(content);
    const bool is_filled = field && field->field_type == FieldType::ClickHere && !field->display_text.empty();
    return is_filled ? &field->display_text : nullptr;
}

void list_slots(const std::vector<Paragraph>& paragraphs, TreePath path, std::vector<TextSlot>& slots) {
    RunPlace place{.path = std::move(path)};
    for_each_run(paragraphs, place, [&](const Paragraph&, const Run& run, const RunPlace& at) {
        if (auto text = as_text(run.content))
            slots.push_back({slot_path(at.path, "text"), std::move(*text), run.source});
        else if (const std::string* field = filled_text(run.content))
            slots.push_back({slot_path(at.path, "control.field"), *field, run.source});
    });
}

void list_slots(const std::vector<HeaderFooter>& regions, std::string_view one, std::string_view several,
                std::vector<TextSlot>& slots) {
    for (std::size_t i = 0; i < regions.size(); ++i)
        list_slots(regions[i].paragraphs,
                   regions.size() == 1 ? TreePath{one, "paragraphs"} : TreePath{several, i, "paragraphs"}, slots);
}

TextLocator locate(const XmlNode& node) {
    if (node.local_name() == "run") return text_locator::EmptyRun{node.begin, node.end};
    return text_locator::TextElement{node.begin, node.end, node.content_begin, node.content_end};
}

bool has_element(const XmlNode& node) {
    const XmlNode* child = node.first_child;
    while (child && child->is_text()) child = child->next;
    return child;
}

}  // namespace

std::vector<TextSlot> list_semantic_text_slots(const Section& section) {
    std::vector<TextSlot> slots;
    list_slots(section.paragraphs, {"paragraphs"}, slots);
    list_slots(section.headers, "header", "headers", slots);
    list_slots(section.footers, "footer", "footers", slots);
    return slots;
}

SectionPreservation build_preservation(const Section& section, const SourcePart& part) {
    SectionPreservation preservation{
        .preservation_version = SectionPreservation::current_version,
        .section_path = part.name,
        .section_sha256 = sha256_hex(part.xml.source()),
    };
    for (TextSlot& slot : list_semantic_text_slots(section)) {
        if (slot.source.value == SourceIndex::none) continue;
        const XmlNode& node = *part.nodes[slot.source.value];
        const TextLocator locator = locate(node);
        const bool has_markup = std::holds_alternative<text_locator::TextElement>(locator) && has_element(node);
        preservation.text_slots.push_back({std::move(slot.path), std::move(slot.text), has_markup, locator});
    }
    return preservation;
}

}  // namespace quirebox
