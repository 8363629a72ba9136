/*
 * Walks a paragraph's runs in order and feeds each text part, title mark or other content to one
 * TextPositions, under the number that `run_of_content` gives for it.
 */
#include "hwpx/mapping/saved_lines.h"

namespace quirebox {
namespace {

void add_text(const HxText& text, std::uint32_t run, TextPositions& positions) {
    for (const HxTextPart& part : text.parts) {
        if (std::holds_alternative<HxTextTitleMark>(part)) positions.add_mark(run);
        else if (const auto* characters = std::get_if<std::string>(&part)) positions.add_text(run, *characters, 1);
        else positions.add_text(run, plain_text(part));
    }
}

}  // namespace

TextPositions text_positions(const HxParagraph& wire, const std::vector<std::uint32_t>& run_of_content,
                             const std::vector<Run>& runs) {
    TextPositions positions(runs);
    auto run_of = run_of_content.begin();
    for (const HxRun& run : wire.run) {
        for (const HxRunContent& content : run.content) {
            // Advances for text and controls alike, so the list needs an entry for each content,
            // in the same order; a shorter one would be read past its end.
            const std::uint32_t place = *run_of++;
            if (const auto* text = std::get_if<HxText>(&content)) add_text(*text, place, positions);
            else positions.add_control(place);
        }
    }
    return positions;
}

}  // namespace quirebox
