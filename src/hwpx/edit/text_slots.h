// The texts of a section that can change where they stand in the file, without a word of the rest being written anew.
#pragma once

#include <string>
#include <vector>

#include "core/exchange.h"
#include "core/walk.h"
#include "hwpx/reader/decode.h"

namespace quirebox {

struct TextSlot {
    std::string path;  ///< "paragraphs[4].runs[0].table.rows[1].cells[0].paragraphs[0].runs[0].text"
    std::string text;
    SourceIndex source;                    ///< of the element that holds the text
    std::vector<InlineTabAttr> tabs = {};  ///< of an inline text; those of a plain one have no attributes
};

/// Visits the runs that can have a slot, in the order of the slots.
void for_each_slot_run(const Section& section, const ConstRunVisitor& visit);

/// All texts and filled click-here fields: those of the body, then of headers and of footers.
std::vector<TextSlot> list_semantic_text_slots(const Section& section);

/// Empties all that has a slot, so that the structures of two sections can be compared.
void blank_section_text(Section& section);

/// The path of the slot of a text or of a click-here field, for the run at this place.
std::string text_slot_path(const TreePath& run);
std::string field_slot_path(const TreePath& run);

/// The hp:t of a text, or the first hp:run of a paragraph that has none. Null for a text that no single element holds,
/// as in a click-here field of several.
const XmlNode* find_holder(const TextSlot& slot, const SourcePart& part);

bool has_inline_markup(const XmlNode& holder);
HwpxError inline_markup_refusal(const std::string& slot_path);

/// What it takes to change the texts later, once they have come back from the user. Left out are those without a
/// holder.
SectionPreservation build_preservation(std::vector<TextSlot> slots, const SourcePart& part);

/// Whether `preserved` is what build_preservation makes of the slots, without the copies that this would take.
bool are_preserved(const std::vector<TextSlot>& slots, const SourcePart& part,
                   const std::vector<PreservedTextSlot>& preserved);

}  // namespace quirebox
