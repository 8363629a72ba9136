/*
 * Inserts paragraphs into a section or deletes some from it, then reads the result back to verify
 * it. Each edit runs on two tracks that must agree: a PartEdit gathers the changes to the
 * section's XML, while the decoded model is changed into what the new file shall hold. Requests
 * are checked before the model changes. Page controls and paragraph ids then follow the new order,
 * and at the end the written package is decoded and compared with the model.
 */
#include "hwpx/edit/in_place/paragraphs.h"

#include <algorithm>
#include <iterator>
#include <set>
#include <utility>

#include "core/walk.h"
#include "hwpx/edit/admission.h"
#include "hwpx/edit/error.h"
#include "hwpx/edit/in_place/field_ends.h"
#include "hwpx/edit/package_difference.h"
#include "xml/walk.h"

namespace quirebox {
namespace {

using enum ErrorCode;

/// The paragraphs of one section, in the model and in the file. The model is changed into what the file shall hold.
class Body {
public:
    // Build this before the model changes: each paragraph must still have its source node, which
    // an added one lacks. The elements then keep the input's order, whatever happens to the model.
    // The decoded package is held by reference and must outlive the body.
    Body(HwpxDecoded& decoded, std::size_t index) : decoded_(decoded), index_(index) {
        if (index >= decoded.sources.size())
            throw EditError(SECTION_OUT_OF_RANGE, "section {} out of range ({} sections)", index,
                            decoded.sources.size());
        for (const Paragraph& paragraph : section().paragraphs)
            elements.push_back(part().nodes[paragraph.source.value]);
    }

    Section& section() const { return decoded_.document.sections[index_]; }
    const SourcePart& part() const { return decoded_.sources[index_]; }

    // The bound is the input's number of paragraphs but the result comes from the model, so this
    // holds only until the model changes.
    const Paragraph& at(std::size_t paragraph) const {
        if (paragraph >= elements.size())
            throw EditError(PARAGRAPH_OUT_OF_RANGE, "paragraph {} out of range in section {} ({} paragraphs)",
                            paragraph, index_, elements.size());
        return section().paragraphs[paragraph];
    }

    bool carries_section_properties(std::size_t paragraph) const {
        bool found = false;
        // Looks at every depth, so properties inside a run are found too.
        for_each_element(*elements[paragraph], [&](const XmlNode& inner) { found |= inner.local_name() == "secPr"; });
        return found;
    }

    std::vector<const XmlNode*> elements;  ///< of the input's paragraphs

private:
    HwpxDecoded& decoded_;
    std::size_t index_;
};

/// Lets headers, footers, page numbers and columns follow the paragraphs that hold them.
void move_page_controls(Section& section, auto new_index) {
    const auto move = [&](auto& control) {
        // A control without a paragraph stays without one. The callback gets the index before the
        // edit and gives the one after it.
        if (auto& index = control.body_paragraph) index = static_cast<std::uint32_t>(new_index(*index));
    };
    std::ranges::for_each(section.headers, move);
    std::ranges::for_each(section.footers, move);
    std::ranges::for_each(section.column_changes, move);
    if (section.column_settings) move(*section.column_settings);
    if (section.page_number) move(*section.page_number);
}

/// For the paragraphs that come from the file. The saved lines from `first_moved` on tell of places that are no more.
void renumber_paragraphs(const Body& body, std::size_t first_moved, PartEdit& edit) {
    const std::vector<Paragraph>& paragraphs = body.section().paragraphs;
    for (std::size_t i = 0; i < paragraphs.size(); ++i) {
        // Added paragraphs have no element in the input to edit, but they take up an index. With
        // two added at position 1 of three paragraphs, the old 1 and 2 get the ids 3 and 4 and
        // lose their saved lines, while paragraph 0 keeps its lines.
        if (paragraphs[i].source.value == SourceIndex::none) continue;
        const XmlNode& element = *body.part().nodes[paragraphs[i].source.value];
        if (const XmlAttribute* id = element.attribute("id")) edit.set_attribute(element, *id, std::to_string(i));
        if (i >= first_moved) edit.remove_saved_lines(element);
    }
}

// The model in `expected` must have its final state by now, since the bytes just written are
// decoded and compared with it.
EditedPackage write_and_verify(std::string_view package, const HwpxDecoded& expected, PartEdit edit) {
    EditedPackage edited = apply_edits(package, expected, {&edit, 1});
    if (const auto difference = compare_document_projections(decode_hwpx(edited.bytes, {.images = true}), expected))
        throw EditError(SELF_VERIFY_FAILED, "self-verify failed: {} diverges at {}", difference->part,
                        difference->path);
    return edited;
}

// Each text becomes a paragraph with a single run. It takes the character shape of the anchor's
// first run, so the anchor must have one.
std::vector<Paragraph> paragraphs_like(const Paragraph& anchor, const std::vector<std::string>& texts) {
    std::vector<Paragraph> paragraphs;
    for (const std::string& text : texts)
        paragraphs.push_back({.runs = {{{text}, anchor.runs.front().char_shape_id}},
                              .para_shape_id = anchor.para_shape_id,
                              .style_id = anchor.style_id});
    return paragraphs;
}

/// Refuses to delete what the rest of the document relies on. `named` are the paragraphs of the body once more, with
/// the ids of those objects that cross-references name.
std::vector<IndexMarkLoss> check_targets(const Body& body, const std::vector<Paragraph>& named, std::size_t section,
                                         const std::vector<std::uint64_t>& targets) {
    const std::set<std::size_t> all(targets.begin(), targets.end());
    std::set<std::size_t> seen, with_lone_ends;
    // Both ends must go or stay together. For a field from 2 to 5, deleting 5 alone puts both in
    // the set and is refused below; deleting 2 and 5 puts in neither.
    for (const auto& [begin, end] : find_fields_across(body.elements))
        if (all.contains(begin) != all.contains(end)) with_lone_ends.insert({begin, end});

    std::vector<IndexMarkLoss> losses;
    for (const std::size_t target : targets) {
        // Throws for a target out of range, and so must come before `named` is read at that index.
        const Paragraph& paragraph = body.at(target);
        if (!seen.insert(target).second)
            throw EditError(DUPLICATE_TARGET, "paragraph {}:{} targeted twice", section, target);
        const ReferenceMarkers markers = scan_reference_markers(named[target]);
        if (markers.has_reference || with_lone_ends.contains(target))
            throw EditError(REFERENCE_STRANDED,
                            "deleting paragraph {}:{} would strand a reference (bookmark/cross-ref/object)", section,
                            target);
        if (paragraph.page_break || paragraph.column_break)
            throw EditError(HARD_BREAK_LOSS, "deleting paragraph {}:{} would lose a hard page/column break", section,
                            target);
        // Index marks do not stop the deletion; the caller is told of their loss instead.
        if (markers.index_marks) losses.push_back({target, markers.index_marks});
    }
    // The loop has shown the targets to be distinct and in range, so equal sizes mean that every
    // paragraph would go.
    if (all.size() == body.elements.size())
        throw EditError(EMPTY_SECTION, "edit would leave section {} empty", section);
    // Kept apart from the first loop so that a request for the whole section is refused as
    // emptying it, not for its properties.
    for (const std::size_t target : targets)
        if (body.carries_section_properties(target))
            throw EditError(SECTION_PROPERTIES_PARAGRAPH,
                            "paragraph {}:{} carries the section properties (secPr) and cannot be deleted", section,
                            target);
    return losses;
}

/// `targets` ascend.
void erase_paragraphs(Section& section, const std::vector<std::uint64_t>& targets) {
    std::vector<Paragraph> all = std::exchange(section.paragraphs, {});
    for (std::size_t i = 0; i < all.size(); ++i)
        if (!std::ranges::binary_search(targets, i)) section.paragraphs.push_back(std::move(all[i]));
    // Each index drops by the number of targets before it: with 1 and 3 deleted, 4 becomes 2. A
    // target listed twice would count twice, which check_targets rules out.
    move_page_controls(section, [&](std::uint32_t index) {
        return index - std::distance(targets.begin(), std::ranges::lower_bound(targets, index));
    });
}

}  // namespace

EditedPackage insert_paragraphs(std::string_view package, std::size_t section, std::size_t anchor, bool after,
                                const std::vector<std::string>& texts) {
    for (const std::string& text : texts)
        if (text.find_first_of("\n\r") != text.npos)
            throw EditError(MULTI_PARAGRAPH_TEXT,
                            "insertion text spans multiple paragraphs; use one insertion per paragraph");
    HwpxDecoded decoded = check_round_trip_safe(package, CheckedEdit::Paragraphs).input;
    const Body body(decoded, section);
    std::vector<Paragraph> added = paragraphs_like(body.at(anchor), texts);
    if (!after && body.carries_section_properties(anchor))
        throw EditError(INSERT_BEFORE_SECTION_PROPERTIES,
                        "cannot insert before paragraph {}:{} — it carries the section properties (secPr)", section,
                        anchor);

    // The flag adds one: for anchor 4, the new paragraphs start at 4 when they go before it and at
    // 5 when they go after it.
    const std::size_t position = anchor + after;
    PartEdit edit(body.part());
    edit.insert_paragraphs(after ? body.elements[anchor]->end : body.elements[anchor]->begin, added, position);

    // The edit above took the texts as given. The model needs them as they are read back, or the
    // comparison at the end would find a difference.
    for (std::size_t i = 0; i < texts.size(); ++i) added[i].runs.front().content = {as_read_back(texts[i])};
    std::vector<Paragraph>& paragraphs = body.section().paragraphs;
    paragraphs.insert(paragraphs.begin() + static_cast<std::ptrdiff_t>(position), std::move_iterator(added.begin()),
                      std::move_iterator(added.end()));
    // What stood at the position moves as well: with position 5 and two texts, 4 stays and 5
    // becomes 7.
    move_page_controls(body.section(),
                       [&](std::size_t index) { return index < position ? index : index + texts.size(); });
    // Must follow the insertion into the model, whose order gives the ids.
    renumber_paragraphs(body, position, edit);
    return write_and_verify(package, decoded, std::move(edit));
}

Deletion delete_paragraphs(std::string_view package, std::size_t section, const std::vector<std::uint64_t>& targets) {
    auto [decoded, rewritten] = check_round_trip_safe(package, CheckedEdit::Paragraphs);
    const Body body(decoded, section);
    // Changes the rewritten copy only, as the decoded one is what the new file is compared with.
    name_reference_targets(rewritten.document);
    auto losses = check_targets(body, rewritten.document.sections[section].paragraphs, section, targets);

    // The checks ran in the order of the request, which the losses keep. Erasing needs the targets
    // sorted for its binary searches.
    std::vector<std::uint64_t> ascending = targets;
    std::ranges::sort(ascending);
    PartEdit edit(body.part());
    for (const std::size_t target : ascending) edit.remove(*body.elements[target]);
    erase_paragraphs(body.section(), ascending);
    // The lowest target is the first place where another paragraph now stands, so saved lines are
    // dropped from there on.
    renumber_paragraphs(body, ascending.front(), edit);
    return {write_and_verify(package, decoded, std::move(edit)), std::move(losses)};
}

}  // namespace quirebox
