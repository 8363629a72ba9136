// The envelopes of the JSON exchange: a whole document, or one section with what patching it needs.
#pragma once

#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "core/document.h"
#include "core/style_store.h"

namespace quirebox {

// Pairs a document with the style store that its indices refer to.
struct ExportedDocument {
    RECORD(ExportedDocument,
           "Full document export for JSON round-trip.\n"
           "\n"
           "Produced by `to-json` (without `--section`) and consumed by `from-json`.");
    FIELD(Document, document, required, "The Core document in Draft state.");
    // The shape and style indices in the document's paragraphs and runs point into this store;
    // without it they are bare numbers.
    FIELD(std::optional<HwpxStyleStore>, styles, unlisted, "");
};

namespace text_locator {

// Offsets count bytes, not characters, and hold only for the exact XML that they were taken from.
// With an opening tag of 6 bytes at offset 100, element_start is 100 and content_start is 106.
struct TextElement {
    ALTERNATIVE(TextElement, "Existing `<hp:t>` element inside the raw section XML.");
    FIELD(std::uint64_t, element_start, required, "Start byte offset of the full `<hp:t...>` element.") = 0;
    FIELD(std::uint64_t, element_end, required, "End byte offset of the full `<hp:t...>` element.") = 0;
    // A self-closing element has no inner range, so both content offsets are then unset, and text
    // can only get in by rewriting the element itself.
    FIELD(std::optional<std::uint64_t>, content_start, nullable,
          "Start byte offset of the element's inner text content, if the\nelement is not self-closing.");
    FIELD(std::optional<std::uint64_t>, content_end, nullable,
          "End byte offset of the element's inner text content, if the\nelement is not self-closing.");
};

// Such a run has no text element to point at, so the offsets span the run as a whole.
struct EmptyRun {
    ALTERNATIVE(EmptyRun, "Empty `<hp:run>` placeholder that Core normalized into an empty text run.");
    FIELD(std::uint64_t, run_start, required, "Start byte offset of the `<hp:run...>` element.") = 0;
    FIELD(std::uint64_t, run_end, required, "End byte offset of the `<hp:run...>` element.") = 0;
};

}  // namespace text_locator

// As it derives from the variant, the standard variant functions work on it. A new value holds a
// TextElement with zero offsets, which points at nothing useful until it is filled.
struct TextLocator : std::variant<text_locator::TextElement, text_locator::EmptyRun> {
    UNION(TextLocator, "Raw XML locator for a patchable text slot.");
};

// Ties one text of the exported section to its bytes in the source XML, together with the text
// that stood there.
struct PreservedTextSlot {
    RECORD(PreservedTextSlot, "One patchable text slot inside a section export.");
    FIELD(std::string, path, required, "Stable semantic path (for debugging and validation).");
    FIELD(std::string, original_text, required, "Original decoded text content for this slot.");
    // The decoded text alone does not tell which of its characters came from child elements, so
    // this is recorded apart.
    FIELD(bool, has_inline_markup, defaulted,
          "Whether the original `<hp:t>` contained inline HWPX child markup such\nas `<hp:tab/>` or `<hp:fwSpace/>`.") =
        false;
    FIELD(TextLocator, locator, required, "Raw XML locator used to apply the patch without regenerating the section.");
};

// The digest and the slots belong together: the byte offsets in text_slots mean something only for
// XML with this digest.
struct SectionPreservation {
    static constexpr std::uint32_t current_version = 2;

    RECORD(SectionPreservation,
           "Preservation metadata required for byte-preserving section patching.\n"
           "\n"
           "This payload is intentionally opaque to end users: `to-json --section`\n"
           "produces it, and `patch` consumes it to update only the touched `<hp:t>`\n"
           "payloads inside the original `sectionN.xml`.");
    // A new value starts at 0, which differs from current_version, so whoever fills in the
    // metadata must set it.
    FIELD(std::uint32_t, preservation_version, defaulted, "Version of the preservation metadata contract.") = 0;
    FIELD(std::string, section_path, required,
          "Archive path of the source section entry (for example `Contents/section0.xml`).");
    // Taken of the raw bytes, so even a changed space between two elements gives another digest.
    // The case of the hex digits matters when digests are compared as strings.
    FIELD(std::string, section_sha256, required, "SHA-256 digest of the original section XML bytes in lowercase hex.");
    FIELD(std::vector<PreservedTextSlot>, text_slots, required,
          "Text slots, in semantic traversal order, that can be safely rewritten.");
};

// Holds the section twice over, in a way: as editable data, and through preservation as places in
// the original XML.
struct ExportedSection {
    RECORD(ExportedSection,
           "Section-only export for targeted editing.\n"
           "\n"
           "Produced by `to-json --section N` and consumed by `patch`.");
    FIELD(std::uint64_t, section_index, required, "Which section index this was extracted from.") = 0;
    FIELD(Section, section, required, "The section data.");
    FIELD(std::optional<HwpxStyleStore>, styles, unlisted, "");
    // Without it there are no offsets and no digest, so the section can still be read but not
    // traced back to its bytes.
    FIELD(std::optional<SectionPreservation>, preservation, enclosed,
          "Optional preservation metadata for byte-preserving section patching.");
};

/// Keeps what the trees would lose: the ids that cross-references name, and the proportions of turned pictures.
void prepare_for_export(Document& document);

}  // namespace quirebox
