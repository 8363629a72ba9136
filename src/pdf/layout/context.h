// What all steps of the layout share.
#pragma once

#include <array>
#include <map>

#include "core/section.h"
#include "pdf/layout/block.h"
#include "pdf/layout/styles.h"

namespace quirebox::pdf {

using Step = ParagraphPathSegment::Kind;

inline constexpr std::size_t numbering_levels = 10;

/// The numbers that the text has reached.
struct Counters {
    std::uint32_t page = 1, next_footnote = 1, next_endnote = 1;
    /// By the id of the numbering: how many paragraphs each level has had since the level above it.
    std::map<std::uint32_t, std::array<std::uint32_t, numbering_levels>> lists;
};

struct Context {
    Styles& styles;
    Fonts& fonts;
    Gallery& gallery;
    Faults& faults;
    Budget& budget;
    std::size_t page_count = 0;  ///< of the whole document, if its text shows that

    const Section* section = nullptr;
    Rect paper, body;  ///< of the page at hand
    Counters counters;
    std::vector<Parts> endnotes;
};

/// The text of a paragraph that is only looked at, not laid out.
inline std::string look_at_text(const Paragraph& paragraph, Budget& budget) {
    for_each_content(paragraph.runs, [&](const RunContent&) { budget.spend(price::step); });
    std::string text = plain_text(paragraph);
    budget.spend(price::step * (text.size() + 1));
    return text;
}

}  // namespace quirebox::pdf
