/*
 * Puts the changed texts of an exported section back where they stand in the package. The metadata
 * is checked first, as that needs no decoding. Then the package is decoded and the texts of both
 * sections are blanked, which leaves two structures to compare and two lists of texts. Only when
 * structure, digest and slots agree do the texts that differ go into a PartEdit, and apply_edits
 * builds the new package from it.
 */
#include "hwpx/edit/in_place/patch.h"

#include <algorithm>

#include "foundation/sha256.h"
#include "hwpx/edit/text_slots.h"
#include "hwpx/package_names.h"
#include "json/shown.h"

namespace quirebox {
namespace {

using std::to_string;
using Texts = std::vector<BlankedText>;

HwpxError outdated(const std::string& what) {
    return invalid_structure("{}; re-export the section with the current to-json command", {what});
}

/// What can be told without the package.
void check_heading(const std::optional<SectionPreservation>& given, const std::string& part) {
    // This test must stay first, since the ones below read through the optional.
    if (!given) throw outdated("missing preservation metadata");
    if (given->section_path != part)
        throw invalid_structure("preservation metadata targets '{}' but patch requested '{}'",
                                {given->section_path, part});
    if (given->preservation_version != SectionPreservation::current_version)
        throw outdated("preservation metadata version " + to_string(given->preservation_version) + " is unsupported");
}

void check_digest(const SectionPreservation& given, const SourcePart& part) {
    // The hash covers the raw XML of the whole part, so one changed byte is enough to fail, even
    // where the decoded section would be the same.
    if (const std::string digest = sha256_hex(part.xml.source()); given.section_sha256 != digest)
        throw invalid_structure("preservation metadata hash mismatch for '{}': expected {} actual {}",
                                {part.name, given.section_sha256, digest});
}

/// Of two sections whose texts are blanked.
void check_structure(const Section& before, const Section& after) {
    const auto &pages = before.master_pages, &new_pages = after.master_pages;
    // Two lists are compared page by page. If only one section has a list that is a difference,
    // and if neither has one the test passes.
    if (pages && new_pages ? !std::ranges::equal(*pages, *new_pages, show_the_same<MasterPage>) : pages || new_pages)
        throw invalid_structure(
            "preserving patch does not support master page edits yet; master pages live outside section XML");
    // With the texts blanked on both sides, whatever still differs is more than a text.
    if (!show_the_same(before, after))
        throw invalid_structure(
            "preserving patch currently supports text-only section edits; structural change detected");
}

/// The indexes of the texts that have a slot.
std::vector<std::size_t> find_slots(const Texts& texts) {
    std::vector<std::size_t> slots;
    for (std::size_t i = 0; i < texts.size(); ++i)
        if (texts[i].has_slot) slots.push_back(i);
    return slots;
}

/// A click-here field has a slot only while it has a text, so the same structure may have other slots.
void check_slots(const Section& section, const Texts& before, const Texts& after) {
    const std::vector<std::size_t> expected = find_slots(before), actual = find_slots(after);
    if (expected.size() != actual.size())
        throw invalid_structure("replacement semantic text-slot count mismatch: expected {} actual {}",
                                {to_string(expected.size()), to_string(actual.size())});
    // With slots 0 and 2 before and 0 and 3 after, the counts agree but the pair at index 1 does
    // not. Both paths can be looked up in the same section because the structures were found equal
    // before.
    for (std::size_t i = 0; i < expected.size(); ++i)
        if (expected[i] != actual[i])
            throw invalid_structure("replacement text-slot path mismatch at index {}: expected '{}' actual '{}'",
                                    {to_string(i), slot_path(section, expected[i]), slot_path(section, actual[i])});
}

/// Whether a tab is to have a width, a leader or an alignment that the file does not give it.
bool changes_tabs(const BlankedText& before, const BlankedText& after) {
    if (after.tabs.empty()) return false;
    // Where the file gives no tab attributes, the new ones are compared with as many default ones.
    // Two default tabs are then no change, but one with a width of its own is.
    return after.tabs != (before.tabs.empty() ? std::vector<InlineTabAttr>(after.tabs.size()) : before.tabs);
}

PartEdit rewrite_text_slots(const Section& section, const SourcePart& part, const Texts& before, const Texts& after) {
    PartEdit edit(part);
    // One index serves both lists, so they must be equally long; the caller has compared the
    // structures before. The walk goes backwards, so of several texts that cannot be changed the
    // last one is reported. The order of the splices does not matter, as apply_splices sorts them.
    for (std::size_t i = before.size(); i--;) {
        // Tabs are checked before the texts are compared, since their attributes can change while
        // the text stays the same.
        if (changes_tabs(before[i], after[i])) throw inline_markup_refusal(slot_path(section, i));
        if (before[i].text == after[i].text) continue;
        const XmlNode* holder = find_holder(before[i].source, part);
        // set_text replaces the whole content of an element, so markup between the characters
        // would be lost.
        if (!holder || has_inline_markup(*holder)) throw inline_markup_refusal(slot_path(section, i));
        edit.set_text(*holder, after[i].text);
    }
    return edit;
}

}  // namespace

EditedPackage apply_preserving_patch(std::string_view package, ExportedSection edited) {
    const std::size_t index = edited.section_index;
    check_heading(edited.preservation, section_entry(index));
    HwpxDecoded decoded = decode_hwpx(package, {.sources = true});
    if (index >= decoded.sources.size())
        throw invalid_structure("section {} out of range (document has {} sections)",
                                {to_string(index), to_string(decoded.sources.size())});
    // An export without styles passes; one that brings them must match the package.
    if (edited.styles && !show_the_same(*edited.styles, decoded.style_store))
        throw invalid_structure("preserving patch does not support style-store changes yet");

    // The edited section comes from an export, so the decoded document gets the same preparation
    // before the two are compared.
    prepare_for_export(decoded.document);
    Section& section = decoded.document.sections[index];
    const SourcePart& part = decoded.sources[index];
    // Other faults are told first, but the texts are gone by then.
    const bool is_stale = !are_preserved(section, part, edited.preservation->text_slots);
    const Texts before = blank_section_text(section), after = blank_section_text(edited.section);
    check_structure(section, edited.section);
    // Changed texts leave the structure alone, so checking the blanked input also covers the
    // structure of the result.
    require_valid(decoded.document);
    // This comes after the structure check, so that a structural edit is reported as such even if
    // the hash is wrong too.
    check_digest(*edited.preservation, part);
    if (is_stale) throw outdated("stale or tampered preservation metadata");
    check_slots(section, before, after);

    PartEdit edit = rewrite_text_slots(section, part, before, after);
    return apply_edits(package, decoded, {&edit, 1});
}

}  // namespace quirebox
