// Draws pages into a PDF with Cairo.
#pragma once

#include <cairo.h>

#include <string>

#include "pdf/handle.h"
#include "pdf/page.h"

namespace quirebox::pdf {

/// Making one asks the C library for the local time; using it does not. Faults of Cairo throw RenderError.
class Canvas {
public:
    Canvas();
    Canvas(const Canvas&) = delete;

    void draw(const Page& page);
    /// The bytes of the file. The faces of all pages must still be there.
    std::string finish();

private:
    std::string file_;
    Handle<cairo_surface_t, cairo_surface_destroy> surface_;
};

}  // namespace quirebox::pdf
