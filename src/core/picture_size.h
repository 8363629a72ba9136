// How large a picture is shown, and how much room there is for it.
#pragma once

#include <string_view>

#include "core/image.h"
#include "core/page.h"

namespace quirebox {

struct Document;

/// In the unit of HwpUnit.
struct PictureSize {
    double width = 0, height = 0;
};

/// What the header of the file tells, with 96 pixels to the inch. Zeros when it tells nothing.
PictureSize told_size(std::string_view bytes, ImageFormat format);
/// The same, but an inch square when it tells nothing.
PictureSize natural_size(std::string_view bytes, ImageFormat format);

/// The size of an object is that of the upright box around it as it is turned. This is its own.
PictureSize unturned_size(PictureSize box, double degrees);
PictureSize unturned_size(const Image& image);

/// The room between the margins; never none, whatever these are.
HwpUnit text_width(const PageSettings& page);

/// Fills in a width or height of 0, and makes the image no wider than `room`, keeping its proportions.
void fit_image(Image& image, PictureSize natural, double room);

/// Takes the turn from all images, for formats that know none. They keep their proportions, but are no wider than the
/// text of their section, or than the box around them as they were turned, if that is wider.
void set_images_upright(Document& document);

}  // namespace quirebox
