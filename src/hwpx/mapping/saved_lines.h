// The lines that the word processor saved with a paragraph, in packages and in the model.
#pragma once

#include <cstdint>
#include <vector>

#include "core/text_positions.h"
#include "hwpx/schema/section.h"

namespace quirebox {

/// `run_of_content` names the run that has each thing in the paragraph's runs, in their order.
TextPositions text_positions(const HxParagraph& wire, const std::vector<std::uint32_t>& run_of_content,
                             const std::vector<Run>& runs);

/// Between HxLineSeg and LineSeg, whose textpos count differently.
void copy_line(const auto& from, auto& to) {
    to.textpos = from.textpos;
    to.vertpos = from.vertpos;
    to.vertsize = from.vertsize;
    to.textheight = from.textheight;
    to.baseline = from.baseline;
    to.spacing = from.spacing;
    to.horzpos = from.horzpos;
    to.horzsize = from.horzsize;
    to.flags = from.flags;
}

}  // namespace quirebox
