// A decoded package as a PDF that shows each line where the word processor saved it.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "hwpx/reader/decode.h"
#include "pdf/canvas.h"
#include "pdf/faults.h"
#include "pdf/fonts/catalog.h"
#include "pdf/pictures/jpeg.h"

namespace quirebox {

/// Where fonts are looked for beyond the caller's folders.
enum class FontDiscovery : std::uint8_t {
    Explicit,  ///< nowhere
    Hancom,    ///< in the word processor's installation
    Platform,  ///< there, and in the folders of the user and of the system
};

struct ToPdfOptions {
    std::vector<std::filesystem::path> font_dirs;
    bool degraded = false;
    bool partial_cache_reject = false;
    FontDiscovery discovery = FontDiscovery::Explicit;
};

namespace pdf {

struct Rendered {
    std::string file;
    std::size_t pages = 0;
    std::vector<RenderWarning> warnings;
};

/// Renders one document. Whatever we or the libraries read from the environment is read when it is made, so make it
/// while no other thread changes that, and on the thread that uses it.
class Renderer {
public:
    explicit Renderer(const ToPdfOptions& options);

    /// The package must have been decoded with its pictures, from a file of that size. Its saved lines are mended.
    /// Throws RenderError.
    Rendered render(HwpxDecoded& package, std::size_t file_size) &&;

private:
    Tolerance tolerance_;
    std::vector<FontFolder> folders_;
    JpegReader jpeg_;
    std::unique_ptr<Canvas> canvas_ = std::make_unique<Canvas>();
};

}  // namespace pdf
}  // namespace quirebox
