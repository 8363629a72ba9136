// What the records of styles, sections and drawings share: margins, lines and fills.
#pragma once

#include <array>
#include <bit>
#include <cstdint>
#include <vector>

#include "hwp5/records/bits.h"
#include "hwp5/records/layout.h"

namespace quirebox::hwp5::record {

/// Left, right, top, bottom.
using Margins = std::array<std::int16_t, 4>;

struct BorderLine {
    std::uint8_t kind = 0, width = 0;  ///< codes
    std::uint32_t color = 0;
};
void fields(auto& io, BorderLine& line) {
    io(line.kind);
    io(line.width);
    io(line.color);
}

struct SolidFill {
    std::uint32_t color = 0, pattern_color = 0;
    std::uint32_t pattern = 0xFFFFFFFF;  ///< none
};
void fields(auto& io, SolidFill& fill) {
    io(fill.color);
    io(fill.pattern_color);
    io(fill.pattern);
}

struct GradationFill {
    std::uint8_t type = 0;
    std::int32_t angle = 0, center_x = 0, center_y = 0, blur = 0;
    std::uint32_t count = 0;
    std::vector<std::uint32_t> colors;
    std::uint8_t blur_center = 50;
};
void fields(auto& io, GradationFill& fill) {
    io(fill.type);
    io(fill.angle);
    io(fill.center_x);
    io(fill.center_y);
    io(fill.blur);
    io(fill.count);
    // More than two colours have their places before them, if the record has room for both.
    if (const std::size_t size = 4 * std::size_t{fill.count}; fill.count > 2 && io.has_more(2 * size)) io.skip(size);
    io.list(fill.colors, fill.count);
    io.may_end();
    io.skip(4);
    io(fill.blur_center);
}

/// A picture in a fill or on its own.
struct PictureInfo {
    std::int8_t brightness = 0, contrast = 0;
    std::uint8_t effect = 0;
    std::uint16_t bin_item = 0;  ///< the place among the BinData records, from 1
};
void fields(auto& io, PictureInfo& picture) {
    io(picture.contrast);
    io(picture.brightness);
    io(picture.effect);
    io(picture.bin_item);
}

struct Fill {
    enum Type : std::uint32_t { None = 0, Solid = 1, Image = 2, Gradation = 4 };  // sums of them are not read
    std::uint32_t type = None;
    SolidFill solid;
    GradationFill gradation;
    std::uint8_t image_mode = 0;
    PictureInfo image;
    std::uint32_t extra_size = 0;
    std::uint8_t transparency = 0;
};
void fields(auto& io, Fill& fill) {
    io(fill.type);
    if (fill.type == Fill::Gradation) io(fill.gradation);
    if (fill.type == Fill::Image) {
        io(fill.image_mode);
        io(fill.image);
        io.may_end();
    }
    if (fill.type == Fill::Solid) io(fill.solid);
    if (fill.type <= Fill::Image) {
        io(fill.extra_size);
        io.skip(fill.extra_size);
    }
    io.may_end();
    if (std::has_single_bit(fill.type)) io(fill.transparency);
}

}  // namespace quirebox::hwp5::record
