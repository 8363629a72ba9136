// The texts of a section that can change where they stand in the file, without a word of the rest being written anew.
#pragma once

#include <string>
#include <vector>

#include "core/exchange.h"
#include "hwpx/reader/decode.h"

namespace quirebox {

struct TextSlot {
    std::string path;  ///< "paragraphs[4].runs[0].table.rows[1].cells[0].paragraphs[0].runs[0].text"
    std::string text;
    SourceIndex source;  ///< of the element that holds the text
};

/// All texts and filled click-here fields: those of the body, then of headers and of footers.
std::vector<TextSlot> list_semantic_text_slots(const Section& section);

/// What it takes to change the texts later, once `section` has come back from the user. Left out are texts that no
/// single element holds, as in a click-here field of several.
SectionPreservation build_preservation(const Section& section, const SourcePart& part);

}  // namespace quirebox
