// The pixels of a picture, and the formats that they are read from.
#pragma once

#include <cairo.h>

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string_view>

#include "pdf/budget.h"
#include "pdf/handle.h"

namespace quirebox::pdf {

class Picture {
public:
    /// None when it would be empty or too large, or when its decoding cannot be afforded. All pixels are black or, if
    /// they can be, clear. They take memory only once they are written.
    static std::optional<Picture> blank(std::int64_t width, std::int64_t height, bool has_alpha, Budget& budget);

    /// A JPEG file that goes into the PDF as it is. It has no pixels: Cairo would look through all of them.
    static Picture passing_on(std::string_view jpeg, std::size_t header_size, int width, int height);

    Picture(Picture&&) = default;  // an assignment would end the surface before it frees the room

    int width() const { return width_; }
    int height() const { return height_; }
    bool has_pixels() const { return has_pixels_; }
    std::uint64_t area() const { return std::uint64_t{1} * width() * height(); }
    cairo_surface_t* surface() const { return surface_.get(); }

    /// Row by row without gaps, each 0xAARRGGBB. Alpha stands apart until `finish`.
    std::span<std::uint32_t> pixels();
    std::span<std::uint32_t> row(std::size_t index) { return pixels().subspan(index * width(), width()); }
    /// With the colours multiplied by their alpha, as Cairo wants them.
    Picture finish() &&;

    /// What Cairo takes to put the pixels into the PDF, which it does once.
    Work price_of_packing();
    /// It reads the header of a JPEG again wherever that shows.
    Work price_of_showing() const { return 4.0 * header_size_; }

    /// Whether the size is one that a picture may have.
    static bool may_have(std::int64_t width, std::int64_t height);

    /// Gives the PDF something to know about the picture: CAIRO_MIME_TYPE_...
    void attach(const char* type, std::string_view bytes);

private:
    Picture(int width, int height, cairo_format_t format, bool has_pixels);

    Handle<cairo_surface_t, cairo_surface_destroy> surface_;
    /// When a surface that it has drawn ends, Cairo copies the pixels, and does not survive a lack of memory for that.
    /// This is never written, and is freed just before.
    std::unique_ptr<char[]> room_for_copy_;
    std::size_t header_size_ = 0;
    int width_, height_;
    bool has_pixels_;
};

constexpr std::uint32_t pixel(std::uint32_t red, std::uint32_t green, std::uint32_t blue, std::uint32_t alpha = 255) {
    return alpha << 24 | red << 16 | green << 8 | blue;
}

// Each gives none for a file that is damaged, too large or too costly, and neither prints nor ends the process.
std::optional<Picture> read_bmp(std::string_view file, Budget& budget);
std::optional<Picture> read_gif(std::string_view file, Budget& budget);  ///< its first frame
std::optional<Picture> read_png(std::string_view file, Budget& budget);
std::optional<Picture> read_webp(std::string_view file, Budget& budget);

}  // namespace quirebox::pdf
