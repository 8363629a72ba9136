// A document as pages.
#pragma once

#include <functional>

#include "core/document.h"
#include "pdf/layout/styles.h"

namespace quirebox::pdf {

/// Hands each page over as soon as it is complete, and gives their number.
std::size_t lay_out_pages(const Document& document, const HwpxStyleStore& store, Fonts& fonts, Gallery& gallery,
                          Faults& faults, Budget& budget, const std::function<void(Page&&)>& take_page);

/// Fails for more pages than a document may have.
void check_page_count(std::size_t count, const Faults& faults);

}  // namespace quirebox::pdf
