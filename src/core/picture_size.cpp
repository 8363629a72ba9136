/*
 * Reads the size of a picture from the first bytes of its file and works out the size at which it
 * is shown. Each format's fields go through from_units, which turns them into units of 7200 to the
 * inch. For turned images, unturned_size finds the object's own size from the box around it, and
 * fit_image then scales that to the room there is. set_images_upright runs these steps on the
 * images of each section, with the text width of that section as the room.
 */
#include "core/picture_size.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <numbers>

#include "core/walk.h"
#include "foundation/little_endian.h"

namespace quirebox {
namespace {

constexpr double inch = 7200;

// Both give 0 behind the end.
template <class Number>
double little(std::string_view bytes, std::size_t offset) {
    // A header cut short thus reads as zeros, which natural_size later replaces.
    return read_little_endian<Number>(bytes, offset).value_or(0);
}
template <class Number>
Number big(std::string_view bytes, std::size_t offset) {
    return std::byteswap(read_little_endian<Number>(bytes, offset).value_or(0));
}

PictureSize from_units(double width, double height, double per_inch = 96) {
    // A WMF header brings its own units per inch, and a 0 there would divide by zero.
    if (per_inch == 0) return {};
    // 96 pixels become 96 * 7200 / 96 = 7200 units. The sign goes because a bitmap stored from the
    // top down has a negative height, and a frame may have its sides swapped.
    return {std::abs(width) * inch / per_inch, std::abs(height) * inch / per_inch};
}

/// Of a rectangle stored as left, top, right, bottom.
template <class Number>
PictureSize from_frame(std::string_view bytes, std::size_t offset, double per_inch) {
    const auto side = [&](std::size_t index) { return little<Number>(bytes, offset + index * sizeof(Number)); };
    return from_units(side(2) - side(0), side(3) - side(1), per_inch);
}

/// Goes from segment to segment: a search would find the frame of the thumbnail first.
PictureSize jpeg_size(std::string_view bytes) {
    // Starts behind the two bytes that open the file. Behind the end big gives 0, which is not
    // 0xFF, so a file without a frame ends the loop.
    for (std::size_t place = 2; big<std::uint8_t>(bytes, place) == 0xFF;) {
        const auto marker = big<std::uint8_t>(bytes, place + 1);
        // Frames start with the markers 0xC0 to 0xCF, except for these three, which mean other
        // things.
        const bool starts_frame = marker >> 4 == 0xC && marker != 0xC4 && marker != 0xC8 && marker != 0xCC;
        // The height comes first in the segment, then the width.
        if (starts_frame) return from_units(big<std::uint16_t>(bytes, place + 7), big<std::uint16_t>(bytes, place + 5));
        const bool is_padding = marker == 0xFF;
        // The stored length counts its own two bytes but not the two of the marker, so a length of
        // 16 moves on by 18.
        place += is_padding ? 1 : 2 + big<std::uint16_t>(bytes, place + 2);
    }
    return {};
}

void set_upright(Image& image, HwpUnit text_width) {
    if (image.rotation == 0) return;
    const PictureSize size = unturned_size(image);
    // Must be taken before the width is overwritten below, as it is the width of the box around
    // the turned image.
    const double room = std::max(text_width, image.width).value;
    const auto side = [](double length) { return std::clamp(std::lround(length), 1L, long{HwpUnit::max}); };
    image.width = side(size.width);
    image.height = side(size.height);
    image.rotation = 0;
    fit_image(image, size, room);
}

}  // namespace

PictureSize told_size(std::string_view bytes, ImageFormat format) {
    using std::int16_t, std::int32_t, std::uint16_t, std::uint32_t;
    constexpr uint32_t oldest_bitmap_header = 12;
    switch (format) {
        case ImageFormat::Png: return from_units(big<uint32_t>(bytes, 16), big<uint32_t>(bytes, 20));
        case ImageFormat::Jpeg: return jpeg_size(bytes);
        case ImageFormat::Gif: return from_units(little<uint16_t>(bytes, 6), little<uint16_t>(bytes, 8));
        case ImageFormat::Bmp:
            // The oldest header has 16-bit sizes right behind its length; later ones have signed
            // 32-bit sizes.
            if (little<uint32_t>(bytes, 14) == oldest_bitmap_header)
                return from_units(little<uint16_t>(bytes, 18), little<uint16_t>(bytes, 20));
            return from_units(little<int32_t>(bytes, 18), little<int32_t>(bytes, 22));
        case ImageFormat::Wmf: return from_frame<int16_t>(bytes, 6, little<uint16_t>(bytes, 14));
        case ImageFormat::Emf: return from_frame<int32_t>(bytes, 24, 2540);  // hundredths of a millimetre
        default: return {};
    }
}

PictureSize natural_size(std::string_view bytes, ImageFormat format) {
    const PictureSize size = told_size(bytes, format);
    return size.width > 0 && size.height > 0 ? size : PictureSize{inch, inch};
}

PictureSize unturned_size(PictureSize box, double degrees) {
    const double angle = degrees * std::numbers::pi / 180;
    // A w by h object fills a box of w * cos + h * sin by w * sin + h * cos. Solving both for w
    // and h divides by cos² - sin². At 90 degrees, a box of 100 by 200 gives back 200 by 100.
    const double cos = std::abs(std::cos(angle)), sin = std::abs(std::sin(angle)), divisor = cos * cos - sin * sin;
    const PictureSize solved{(box.width * cos - box.height * sin) / divisor,
                             (box.height * cos - box.width * sin) / divisor};
    // Near 45 degrees the box is a square, whatever lies in it.
    if (std::abs(divisor) > 0.1 && solved.width >= 0 && solved.height >= 0) return solved;
    // Also taken when a side came out negative, as no rectangle turned this far has such a box.
    // The result has the proportions of the box: at 45 degrees, a square box of 141 gives about
    // 100 by 100.
    return {box.width / (cos + sin), box.height / (cos + sin)};
}

PictureSize unturned_size(const Image& image) {
    const auto [width, height] = image.own_size;
    // A stored size of its own is exact, so it goes before the calculation.
    if (image.rotation != 0 && width > 0 && height > 0) return {1.0 * width, 1.0 * height};
    return unturned_size({1.0 * image.width.value, 1.0 * image.height.value}, image.rotation);
}

HwpUnit text_width(const PageSettings& page) {
    constexpr std::int32_t narrowest = 1000;
    // Width and height are stored for upright paper, so landscape swaps them.
    const std::int32_t paper = (page.landscape ? page.height : page.width).value;
    return std::clamp(paper - page.margin_left.value - page.margin_right.value, narrowest, HwpUnit::max);
}

void fit_image(Image& image, PictureSize natural, double room) {
    double width = image.width.value, height = image.height.value;
    // With a natural size of 7200 by 3600, a height of 7200 alone gives a width of 14400.
    // `natural` must not have a zero side when one is to be filled in.
    if (width <= 0) width = height > 0 ? height * natural.width / natural.height : natural.width;
    if (height <= 0) height = width * natural.height / natural.width;
    // The 1.0 keeps small images from growing; the last term keeps the longer side within HwpUnit.
    // A 14400 by 7200 image in a room of 7200 is halved to 7200 by 3600.
    const double scale = std::min({1.0, room / width, HwpUnit::max / std::max(width, height)});
    image.width = std::max(1L, std::lround(width * scale));
    image.height = std::max(1L, std::lround(height * scale));
}

void set_images_upright(Document& document) {
    for (Section& section : document.sections) {
        const HwpUnit text = text_width(section.page_settings);
        for_each_image(section, [&](Image& image) { set_upright(image, text); });
    }
}

}  // namespace quirebox
