// Draws pages into a PDF with Cairo.
#pragma once

#include <cairo.h>

#include <string>

#include "pdf/handle.h"
#include "pdf/tariff.h"

namespace quirebox::pdf {

/// Making one asks the C library for the local time; using it does not. Faults of Cairo throw RenderError.
class Canvas {
public:
    Canvas();
    Canvas(const Canvas&) = delete;
    ~Canvas();

    /// Ornaments that the budget does not allow for are drawn plain: dashes, waves, shadows and hollow letters.
    void draw(const Page& page, Budget& budget);
    /// The bytes of the file. The faces of all pages must still be there.
    std::string finish();

private:
    std::string file_;
    bool holds_fonts_ = false;
    Tariff tariff_;
    Handle<cairo_surface_t, cairo_surface_destroy> surface_;
};

}  // namespace quirebox::pdf
