// One font in one style, ready to shape and to draw.
#pragma once

#include <cairo.h>
#include <hb.h>

#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "pdf/fonts/catalog.h"
#include "pdf/geometry.h"

namespace quirebox::pdf {

/// What is made of a font that is not so by itself.
struct FaceStyle {
    bool emboldened = false, slanted = false;
    std::optional<int> weight;  ///< of a variable font
    auto operator<=>(const FaceStyle&) const = default;
};

/// Lengths are in em.
struct ShapedGlyph {
    std::uint32_t id;
    std::uint32_t cluster;  ///< where the characters that it stands for begin in the text
    double advance;
    Point offset;
};

class Face {
public:
    /// Null when the bytes hold no sound font.
    static std::unique_ptr<Face> open(std::shared_ptr<const std::string> file, const FontEntry& entry,
                                      const FaceStyle& style);

    /// HarfBuzz and Cairo read settings from the environment for the first face of a process. This makes them do so
    /// now.
    static void prepare_libraries();
    /// To be held while Cairo shows or drops fonts. All threads share its cache of glyphs, and once that is full, one
    /// that makes room in it and one that drops a font wait for each other for ever.
    static std::unique_lock<std::mutex> lock_cache();
    /// Cairo keeps the last fonts that it has used, with up to megabytes for each. This makes it drop them.
    static void empty_cache();

    /// The glyphs of a text, in the order of its characters.
    std::vector<ShapedGlyph> shape(std::string_view text, bool kerning) const;
    /// How far a glyph by itself moves on in a PDF, in em.
    double advance(std::uint32_t glyph) const;
    /// Makes it the font of what Cairo shows next, with this width and height of the em.
    void select(cairo_t* cairo, Point em) const;

private:
    std::shared_ptr<const std::string> file_;
    double slant_ = 0, added_width_ = 0;
    Handle<hb_font_t, hb_font_destroy> shaper_;
    Handle<hb_buffer_t, hb_buffer_destroy> buffer_{hb_buffer_create()};
    Handle<cairo_font_face_t, cairo_font_face_destroy> outlines_;
    Handle<cairo_font_options_t, cairo_font_options_destroy> options_{cairo_font_options_create()};
};

}  // namespace quirebox::pdf
