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

    // A small file can ask for any amount of work. It is counted, at about 1 for a glyph.
    static constexpr std::uint64_t work_of_thing = 16;  ///< a line, a cell, an object
    std::uint64_t work = 0, repeated_work = 0;
    std::uint64_t waiting_text = 0;  ///< bytes laid out since the last page was handed over

    void add_text(std::size_t bytes) {
        constexpr std::uint64_t limit = 8'000'000;
        work += bytes;
        if ((waiting_text += bytes) > limit)
            faults.fail(RenderFault::INVALID_CACHE, "too much text for one page or table");
    }
    /// Accounts for work that is done again on a further page.
    void repeat(std::uint64_t repeated) {
        constexpr std::uint64_t limit = 5'000'000;
        if ((repeated_work += repeated) > limit)
            faults.fail(RenderFault::INVALID_CACHE, "too much is repeated from page to page");
    }
};

}  // namespace quirebox::pdf
