// The pixels of a picture, and the formats that they are read from.
#pragma once

#include <cairo.h>

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

#include "pdf/handle.h"

namespace quirebox::pdf {

class Picture {
public:
    /// None when it would be empty or too large. All pixels are black or, if they can be, clear. They take memory only
    /// once they are written.
    static std::optional<Picture> blank(std::int64_t width, std::int64_t height, bool has_alpha);

    /// A JPEG file that goes into the PDF as it is. It has no pixels: Cairo would look through all of them.
    static Picture passing_on(std::string_view jpeg, int width, int height);

    int width() const { return width_; }
    int height() const { return height_; }
    bool has_pixels() const { return has_pixels_; }
    std::uint64_t area() const { return std::uint64_t{1} * width() * height(); }
    cairo_surface_t* surface() const { return surface_.get(); }

    /// Row by row without gaps, each 0xAARRGGBB. Alpha stands apart until `finish`.
    std::span<std::uint32_t> pixels();
    std::span<std::uint32_t> row(std::size_t index) { return pixels().subspan(index * width(), width()); }
    /// Multiplies the colours by their alpha, as Cairo wants them.
    void finish();

    /// Whether the size is one that a picture may have.
    static bool may_have(std::int64_t width, std::int64_t height);

    /// Gives the PDF something to know about the picture: CAIRO_MIME_TYPE_...
    void attach(const char* type, std::string_view bytes);

private:
    Picture(int width, int height, cairo_format_t format, bool has_pixels);

    Handle<cairo_surface_t, cairo_surface_destroy> surface_;
    int width_, height_;
    bool has_pixels_;
};

constexpr std::uint32_t pixel(std::uint32_t red, std::uint32_t green, std::uint32_t blue, std::uint32_t alpha = 255) {
    return alpha << 24 | red << 16 | green << 8 | blue;
}

// Each gives none for a file that is damaged or too large, and neither prints nor ends the process.
std::optional<Picture> read_bmp(std::string_view file);
std::optional<Picture> read_gif(std::string_view file);  ///< its first frame
std::optional<Picture> read_png(std::string_view file);
std::optional<Picture> read_webp(std::string_view file);

}  // namespace quirebox::pdf
