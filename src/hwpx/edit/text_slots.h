// The texts of a section that can change where they stand in the file, without a word of the rest being written anew.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "core/exchange.h"
#include "core/walk.h"
#include "hwpx/reader/decode.h"

namespace quirebox {

/// Its texts last only while it is visited: a section may have a million slots.
struct TextSlot {
    std::string_view path;  ///< "paragraphs[4].runs[0].table.rows[1].cells[0].paragraphs[0].runs[0].text"
    std::string_view text;
    SourceIndex source;  ///< of the element that holds the text
};

/// What a text or a click-here field said before it was blanked.
struct BlankedText {
    std::string text;
    std::vector<InlineTabAttr> tabs;  ///< of an inline text; those of a plain one have no attributes
    SourceIndex source;
    bool has_slot = true;  ///< an empty field has none
};

/// Visits the runs that can have a slot, in the order of the slots.
void for_each_slot_run(const Section& section, const ConstRunVisitor& visit);

/// All texts and filled click-here fields: those of the body, then of headers and of footers.
void list_semantic_text_slots(const Section& section, const std::function<void(const TextSlot&)>& visit);

/// Takes the words out of all texts and click-here fields, so that the structures of two sections can be compared.
std::vector<BlankedText> blank_section_text(Section& section);

/// The path of the slot of a text or a click-here field, for the run at this place.
std::string slot_path(const Run& run, const TreePath& place);
/// The same for the text that blank_section_text gives at this index. Walks the whole section.
std::string slot_path(const Section& section, std::size_t index);

/// The hp:t of a text, or the first hp:run of a paragraph that has none. Null for a text that no single element holds,
/// as in a click-here field of several.
const XmlNode* find_holder(SourceIndex text, const SourcePart& part);

bool has_inline_markup(const XmlNode& holder);
HwpxError inline_markup_refusal(const std::string& slot_path);

/// What it takes to change the texts later, once they have come back from the user. Left out are those without a
/// holder.
SectionPreservation build_preservation(const Section& section, const SourcePart& part);

/// Whether `preserved` are the slots that build_preservation gives, without the copies that this would take.
bool are_preserved(const Section& section, const SourcePart& part, const std::vector<PreservedTextSlot>& preserved);

}  // namespace quirebox
