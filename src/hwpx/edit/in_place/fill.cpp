/*
 * Fills named click-here fields by editing their text elements in the XML of the sections. The
 * values are checked before the package is decoded, and the names before the first edit.
 * Candidates come from the decoded model, and the source indexes they carry lead back to the XML
 * nodes to change. The edits are gathered by section and applied together at the end.
 */
#include "hwpx/edit/in_place/fill.h"

#include <algorithm>
#include <set>
#include <utility>

#include "core/field_list.h"
#include "core/walk.h"
#include "hwpx/edit/error.h"
#include "hwpx/edit/text_slots.h"
#include "json/engines.h"

namespace quirebox {

EXCHANGE(FilledField);

namespace {

using enum ErrorCode;
using Values = std::map<std::string, std::string>;

/// A click-here field that has a name.
struct FillCandidate {
    std::string name, current;
    std::size_t section;
    // Both index the nodes of the section's source. A text of none means there is no element to
    // write to, which check_names refuses.
    SourceIndex text, paragraph;
    std::string path;  ///< of its slot
};

std::vector<FillCandidate> collect_candidates(const Document& document) {
    std::vector<FillCandidate> fields;
    for_each_run(document, [&](const Paragraph& paragraph, const Run& run, const RunPlace& place) {
        if (const control::Field* field = get_click_here(run.content); field && field->name)
            fields.push_back({*field->name, field->display_text, place.section, run.source, paragraph.source,
                              slot_path(run, place.path)});
    });
    return fields;
}

// Keeps the order of first appearance: date, name, date gives date, name. The set only views names
// held by the fields, which outlive it.
std::vector<std::string> distinct_names(const std::vector<FillCandidate>& fields) {
    std::vector<std::string> names;
    std::set<std::string_view> listed;
    for (const FillCandidate& field : fields)
        if (listed.insert(field.name).second) names.push_back(field.name);
    return names;
}

void check_values(const Values& values) {
    for (const auto& [name, text] : values)
        if (as_read_back(text).empty())
            throw EditError(EMPTY_FIELD_VALUE,
                            "field '{}': empty value is not fillable (빈 값 채우기 미지원 — 비우기는 별도 연산)", name);
}

void check_names(const Values& values, const std::vector<FillCandidate>& fields) {
    std::multimap<std::string_view, const FillCandidate*> by_name;
    for (const FillCandidate& field : fields) by_name.emplace(field.name, &field);
    for (const auto& [name, text] : values) {
        // Only names in the request are judged. Two fields called date stop a request that names
        // date, but not one that leaves it out.
        const std::size_t count = by_name.count(name);
        if (count == 0)
            throw EditError(FIELD_NOT_FOUND, "field '{}' not found; available: [{}]", name,
                            plain_list(distinct_names(fields)));
        if (count > 1)
            throw EditError(
                FIELD_NAME_AMBIGUOUS,
                "field '{}' appears {} times; ambiguous target (이름 중복 — 문서에서 이름을 유일하게 하세요)", name,
                count);
        // The count is exactly 1 here, so find gives the one field meant.
        if (const FillCandidate& field = *by_name.find(name)->second; field.text.value == SourceIndex::none)
            throw EditError(FIELD_NOT_FILLABLE,
                            "field '{}' in section {} has no patchable body (병합-run 모호 필드 또는 빈 본문 — 한컴 "
                            "재저장 또는 from-json --base 필요)",
                            name, field.section);
    }
}

/// Line breaks, tabs and special blanks are characters of the text and go with it. Other markup would be lost.
bool holds_only_characters(const XmlNode& text) {
    static constexpr std::string_view characters[] = {"lineBreak", "tab", "fwSpace", "nbSpace"};
    for (const XmlNode* child = text.first_child; child; child = child->next)
        if (!child->is_text() && std::ranges::count(characters, child->local_name()) == 0) return false;
    return true;
}

/// Where the field's text stands in several elements, the first takes the value and the others are emptied.
void write_value(const FillCandidate& field, std::string_view value, const SourceNodes& nodes, PartEdit& edit) {
    const auto set_text = [&](const XmlNode& element, std::string_view text) {
        // A later element of the same field may still refuse after the first was edited. The
        // exception then drops all edits, since they are applied only after the last field.
        if (!holds_only_characters(element)) throw inline_markup_refusal(field.path);
        edit.set_text(element, text);
    };
    set_text(*nodes[field.text.value], value);
    if (const auto further = nodes.further_texts.find(field.text.value); further != nodes.further_texts.end())
        for (const XmlNode* element : further->second) set_text(*element, "");
}

}  // namespace

FillOutcome fill_fields(std::string_view package, const Values& values) {
    check_values(values);
    const HwpxDecoded decoded = decode_hwpx(package, {.sources = true});
    std::vector<FillCandidate> fields = collect_candidates(decoded.document);
    check_names(values, fields);
    // This comes after check_names, so a name must be valid even where its value changes nothing.
    // A field that shows Kim and is to get Kim is dropped here, and so has no entry in the
    // outcome.
    std::erase_if(fields, [&](const FillCandidate& field) {
        const auto value = values.find(field.name);
        return value == values.end() || value->second == field.current;
    });
    // A request that changes nothing is not refused over the state of the document.
    if (!fields.empty()) require_valid(decoded.document);

    FillOutcome outcome;
    // One edit for each section in the same order, so a field's section number picks its edit.
    std::vector<PartEdit> edits(decoded.sources.begin(), decoded.sources.end());
    std::set<const XmlNode*> paragraphs;
    for (const FillCandidate& field : fields) {
        const SourceNodes& nodes = decoded.sources[field.section].nodes;
        outcome.filled.push_back({field.name, field.section, field.current});
        write_value(field, values.at(field.name), nodes, edits[field.section]);
        const XmlNode* paragraph = nodes[field.paragraph.value];
        // Two filled fields may stand in one paragraph, whose saved lines are to be removed once.
        if (paragraphs.insert(paragraph).second) edits[field.section].remove_saved_lines(*paragraph);
    }
    outcome.package = apply_edits(package, decoded, edits);
    return outcome;
}

}  // namespace quirebox
