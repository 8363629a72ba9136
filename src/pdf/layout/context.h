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
    std::size_t page_count = 0;  ///< of the whole document, if its text shows that

    const Section* section = nullptr;
    Rect paper, body;  ///< of the page at hand
    Counters counters;
    std::vector<Parts> endnotes;

    /// Grows with what is laid out, by about 1 for a glyph.
    std::uint64_t work = 0;
    static constexpr std::uint64_t work_of_thing = 16;  ///< a paragraph, a cell, an object

    /// Accounts for work that is done again on a further page. A small file can ask for any amount of it.
    void repeat(std::uint64_t repeated) {
        constexpr std::uint64_t limit = 5'000'000;
        if ((repeated_work += repeated) > limit)
            faults.fail(RenderFault::INVALID_CACHE, "too much is repeated from page to page");
    }
    std::uint64_t repeated_work = 0;
};

}  // namespace quirebox::pdf
