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
    ~Canvas();

    void draw(const Page& page);
    /// The bytes of the file. The faces of all pages must still be there.
    std::string finish();

private:
    std::string file_;
    bool holds_fonts_ = false;
    /// For how many curves of waves, shadows and hollow letters there is time. A few bytes can ask for thousands, so
    /// those that come later are drawn plain.
    double ornaments_left_ = 4'000'000;
    Handle<cairo_surface_t, cairo_surface_destroy> surface_;
};

}  // namespace quirebox::pdf
