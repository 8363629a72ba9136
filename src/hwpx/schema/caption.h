// The caption of a table, a picture or a drawing.
#pragma once

#include <cstdint>
#include <string>

#include "hwpx/schema/section.h"

namespace quirebox {

struct HxCaption {
    std::string side = "LEFT";
    std::uint32_t fullSz = 0;
    std::int32_t width = 0, gap = 850;
    std::uint32_t lastWidth = 0;
    HxSubList subList;
    bool operator==(const HxCaption&) const = default;
};
template <class V>
void fields(HxCaption& s, V& v) {
    v.attr("side", s.side);
    v.attr("fullSz", s.fullSz);
    v.attr("width", s.width);
    v.attr("gap", s.gap);
    v.attr("lastWidth", s.lastWidth);
    v.child("hp:subList", s.subList);
}

}  // namespace quirebox
