// JPEG files, which a PDF can hold as they are.
#pragma once

#include <memory>

#include "pdf/pictures/picture.h"

namespace quirebox::pdf {

/// Making one reads libjpeg's settings from the environment; using it on the same thread does not.
class JpegReader {
public:
    JpegReader();
    ~JpegReader();

    /// None for a file that is damaged, too large or too costly.
    std::optional<Picture> read_pixels(std::string_view file, Budget& budget);
    /// The same, but where readers of PDF understand the file, it is attached to the picture in place of pixels.
    std::optional<Picture> read(std::string_view file, Budget& budget);

private:
    struct Decoder;
    std::unique_ptr<Decoder> decoder_;
};

}  // namespace quirebox::pdf
