// What the model has no place for in the sample documents.
#pragma once

#include <set>

#include "hwpx/warning.h"

namespace quirebox {

inline bool is_known_loss(const HwpxDecodeWarning& warning) {
    static const std::set<std::string> known = {"MAILMERGE field, but not its text",
                                                "FORMULA field, but not its text",
                                                "hp:header",
                                                "hp:pageNum",  // in a cell, or a second time
                                                "hp:checkBtn",
                                                "unknown run child element"};
    if (const auto* lines = std::get_if<LayoutCacheDropped>(&warning)) return known.contains(lines->reason);
    return known.contains(std::get<ContentLeftOut>(warning).content);
}

}  // namespace quirebox
