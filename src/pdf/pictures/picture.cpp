/*
 * Decodes GIF, PNG and WebP files into Cairo surfaces, and prepares pictures for drawing. The
 * readers first learn the size from the file, then get their surface from Picture::blank, which
 * checks the limits and charges the budget, and then write colours that are not multiplied by
 * alpha. Picture::finish does that multiplication, so it must run once, after the last change to
 * the pixels. Data should be attached after it, since it may move an opaque picture to a new
 * surface. A JPEG that is passed on has no pixels, just its bytes attached to a tiny surface.
 */
#include "pdf/pictures/picture.h"

#include <gif_lib.h>
#include <png.h>
#include <webp/decode.h>

#include <algorithm>
#include <string>
#include <vector>

#include "zip/inflate.h"

namespace quirebox::pdf {
namespace {

constexpr std::int64_t longest_side = 32'767;  // Cairo's
constexpr std::int64_t most_pixels = 64'000'000;

/// Of a pixel. One that differs from its neighbours takes zlib far longer.
constexpr Work for_decoding = 30, for_packing = 25, for_packing_busy = 150;

const std::uint8_t* bytes_of(std::string_view file) { return reinterpret_cast<const std::uint8_t*>(file.data()); }

// ---- GIF

int read_gif_bytes(GifFileType* gif, GifByteType* bytes, int count) {
    // The view is read_gif's own copy of its argument, and shrinks from the front as giflib reads.
    // At the end fewer bytes than asked for are returned, finally 0.
    auto& rest = *static_cast<std::string_view*>(gif->UserData);
    const std::size_t size = rest.copy(reinterpret_cast<char*>(bytes), count);
    rest.remove_prefix(size);
    return static_cast<int>(size);
}

void close_gif(GifFileType* gif) { DGifCloseFile(gif, nullptr); }

/// Reads up to the pixels of the first frame, and what is said about it on the way.
bool find_frame(GifFileType* gif, GraphicsControlBlock& control) {
    // If no record can be read at all, this value makes the last test fail.
    GifRecordType record = UNDEFINED_RECORD_TYPE;
    while (DGifGetRecordType(gif, &record) == GIF_OK && record == EXTENSION_RECORD_TYPE) {
        int code = 0;
        GifByteType* block = nullptr;
        if (DGifGetExtension(gif, &code, &block) != GIF_OK) return false;
        // The first byte of a block is its length, and the data follow. If there are several such
        // extensions, the last one counts.
        if (block && code == GRAPHICS_EXT_FUNC_CODE) DGifExtensionToGCB(block[0], block + 1, &control);
        // An extension must be read to its last block, or the next record would be looked for in
        // the middle of it.
        while (block)
            if (DGifGetExtensionNext(gif, &block) != GIF_OK) return false;
    }
    return record == IMAGE_DESC_RECORD_TYPE && DGifGetImageDesc(gif) == GIF_OK;
}

// Gives the place in the frame of each row in the order of the file. An interlaced frame of 10
// rows has them as 0, 8, 4, 2, 6, 1, 3, 5, 7, 9.
std::vector<int> order_of_rows(const GifImageDesc& frame) {
    static constexpr std::pair<int, int> plain[] = {{0, 1}}, interlaced[] = {{0, 8}, {4, 8}, {2, 4}, {1, 2}};
    using Passes = std::span<const std::pair<int, int>>;
    std::vector<int> rows;
    for (const auto& [first, step] : frame.Interlace ? Passes(interlaced) : Passes(plain))
        for (int row = first; row < frame.Height; row += step) rows.push_back(row);
    return rows;
}

// ---- PNG

constexpr Work for_png_byte = 5;  // of the rows

/// A file without the chunks that make no pixels. libpng would inflate and keep each text.
struct BarePng {
    explicit BarePng(std::string_view whole) : file(whole.substr(0, signature_size)) {
        static constexpr std::string_view of_colors[] = {"tRNS", "gAMA", "sRGB", "sBIT"};
        for (std::string_view rest = whole.substr(file.size()); rest.size() >= head_size;) {
            const std::size_t size = png_get_uint_32(bytes_of(rest));
            // A chunk is its length, type, data and checksum. substr stops at the end of the file,
            // so a length that is too great yields a shorter chunk. It still has its head, so the
            // loop always moves on.
            const std::string_view chunk = rest.substr(0, head_size + size + checksum_size), type = chunk.substr(4, 4);
            // A capital first letter, without the bit 0x20, marks a chunk that a decoder must
            // understand.
            const bool is_critical = !(type[0] & 0x20);
            if (is_critical || std::ranges::count(of_colors, type)) file += chunk;
            // The rows are one zlib stream that may be split anywhere between these chunks, so
            // their data are joined without heads and checksums.
            if (type == "IDAT") packed_rows += chunk.substr(head_size, size);
            rest.remove_prefix(chunk.size());
        }
    }

    /// libpng inflates them to their end, however far that is behind the last row.
    bool has_far_more_than(std::size_t size) const {
        // The extra 65,536 bytes leave room for a stream that runs somewhat past its rows. Other
        // faults of inflating do not count here and are left to libpng.
        const auto rows = inflate_into(size + 65'536, packed_rows, DeflateWrapper::Zlib);
        return !rows && rows.error() == InflateFault::TooLarge;
    }

    static constexpr std::size_t signature_size = 8, head_size = 8, checksum_size = 4;
    std::string file, packed_rows;
};

}  // namespace

// Without pixels the surface is 1 by 1, while width_ and height_ keep the size of the real
// picture.
Picture::Picture(int width, int height, cairo_format_t format, bool has_pixels)
    : surface_(cairo_image_surface_create(format, has_pixels ? width : 1, has_pixels ? height : 1)),
      width_(width),
      height_(height),
      has_pixels_(has_pixels) {
    if (cairo_surface_status(surface())) throw std::bad_alloc();
    // The allocator may take the copy from another place, which it grows in steps.
    const std::size_t size = pixels().size_bytes();
    // For 100 by 100 pixels, 40,000 bytes, this reserves 80,000. The extra part is at least 1 KiB,
    // also without pixels, and at most 2 MiB.
    room_for_copy_ = std::make_unique_for_overwrite<char[]>(size + std::clamp<std::size_t>(size, 1 << 10, 2 << 20));
}

bool Picture::may_have(std::int64_t width, std::int64_t height) {
    // The sides are tested before the product, which therefore cannot overflow. 8000 by 8000 just
    // passes; at the longest side, 1953 rows pass and 1954 do not.
    return width > 0 && height > 0 && width <= longest_side && height <= longest_side && width * height <= most_pixels;
}

std::optional<Picture> Picture::blank(std::int64_t width, std::int64_t height, bool has_alpha, Budget& budget) {
    // The budget is asked before the surface is allocated, so a refused size costs no memory.
    if (!may_have(width, height) || !budget.afford(for_decoding * width * height)) return {};
    return Picture(static_cast<int>(width), static_cast<int>(height),
                   has_alpha ? CAIRO_FORMAT_ARGB32 : CAIRO_FORMAT_RGB24, true);
}

Picture Picture::passing_on(std::string_view jpeg, std::size_t header_size, int width, int height) {
    Picture picture(width, height, CAIRO_FORMAT_RGB24, false);
    picture.attach(CAIRO_MIME_TYPE_JPEG, jpeg);
    picture.header_size_ = header_size;
    return picture;
}

std::span<std::uint32_t> Picture::pixels() {
    // In both formats used here a pixel has 4 bytes and Cairo leaves no gap between rows, so one
    // span covers them all. It is empty for a picture without pixels, and loops over it do
    // nothing.
    return {reinterpret_cast<std::uint32_t*>(cairo_image_surface_get_data(surface())), has_pixels_ ? area() : 0};
}

/// Wherever a picture with alpha shows, Cairo looks through its pixels for one that is neither clear nor opaque. So it
/// finds that first, or no alpha.
Picture Picture::finish() && {
    const auto is_opaque = [](std::uint32_t value) { return value >> 24 == 255; };
    const bool has_alpha = cairo_image_surface_get_format(surface()) == CAIRO_FORMAT_ARGB32;
    // An opaque picture moves to a surface without alpha. The call below goes no deeper, since the
    // new format skips both branches.
    if (has_alpha && std::ranges::all_of(pixels(), is_opaque)) {
        Picture opaque(width_, height_, CAIRO_FORMAT_RGB24, true);
        std::ranges::copy(pixels(), opaque.pixels().begin());
        return std::move(opaque).finish();
    }
    if (has_alpha) {
        std::uint32_t& first = pixels().front();
        // An alpha of 0 becomes 1 and 255 becomes 254, a barely visible change. It comes before
        // the loop, so that the colour is multiplied by the changed alpha.
        first = std::clamp(first >> 24, 1u, 254u) << 24 | (first & 0xFFFFFF);
        for (std::uint32_t& value : pixels()) {
            const std::uint32_t alpha = value >> 24;
            // Cairo expects colours multiplied by alpha. Adding 127 rounds to the nearest: 200 at
            // alpha 128 gives 25,727 / 255 = 100.
            const auto part = [&](int shift) { return ((value >> shift & 255) * alpha + 127) / 255; };
            if (alpha != 255) value = pixel(part(16), part(8), part(0), alpha);
        }
    }
    // The pixels were written past Cairo, which must be told before it uses the surface.
    cairo_surface_mark_dirty(surface());
    return std::move(*this);
}

Work Picture::price_of_packing() {
    std::uint64_t busy_bytes = 0;
    for (std::uint32_t last = 0; const std::uint32_t value : pixels())
        if (value != last) busy_bytes += 3 + (std::exchange(last, value) >> 24 != value >> 24);
    return for_packing * pixels().size() + for_packing_busy * busy_bytes;
}

void Picture::attach(const char* type, std::string_view bytes) {
    auto copy = std::make_unique<std::string>(bytes);  // Cairo says when it has done with them
    const auto release = [](void* owned) { delete static_cast<std::string*>(owned); };
    if (cairo_surface_set_mime_data(surface(), type, bytes_of(*copy), copy->size(), release, copy.get()))
        throw std::bad_alloc();
    // Ownership passes to Cairo only after success; on failure the pointer still frees the copy.
    copy.release();
}

std::optional<Picture> read_gif(std::string_view file, Budget& budget) {
    const Handle<GifFileType, close_gif> gif(DGifOpen(&file, read_gif_bytes, nullptr));
    GraphicsControlBlock control{.TransparentColor = NO_TRANSPARENT_COLOR};
    if (!gif || !find_frame(gif.get(), control)) return {};
    const GifImageDesc& frame = gif->Image;
    const ColorMapObject* palette = frame.ColorMap ? frame.ColorMap : gif->SColorMap;
    // A frame may reach beyond the screen that the file states, so the picture grows to hold it: a
    // screen 10 wide with a frame of 8 at 4 becomes 12 wide. What the frame leaves uncovered stays
    // clear, as Cairo hands out surfaces filled with 0.
    auto picture = Picture::blank(std::max(gif->SWidth, frame.Left + frame.Width),
                                  std::max(gif->SHeight, frame.Top + frame.Height), true, budget);
    if (!picture || !palette || frame.Width < 1) return {};

    std::vector<GifPixelType> indexes(frame.Width);
    for (const int row : order_of_rows(frame)) {
        if (DGifGetLine(gif.get(), indexes.data(), frame.Width) != GIF_OK) return {};
        std::ranges::transform(indexes, picture->row(frame.Top + row).begin() + frame.Left, [&](int index) {
            // An index without an entry in the palette becomes clear too, and is not looked up.
            if (index == control.TransparentColor || index >= palette->ColorCount) return 0u;
            return pixel(palette->Colors[index].Red, palette->Colors[index].Green, palette->Colors[index].Blue);
        });
    }
    return picture;
}

std::optional<Picture> read_png(std::string_view file, Budget& budget) {
    const BarePng bare(file);
    png_image png{.version = PNG_IMAGE_VERSION};
    const Handle<png_image, png_image_free> release(&png);
    if (!png_image_begin_read_from_memory(&png, bare.file.data(), bare.file.size())) return {};
    auto picture = Picture::blank(png.width, png.height, png.format & PNG_FORMAT_FLAG_ALPHA, budget);
    if (!picture) return {};
    // This must be worked out before the format is set below, since the macro goes by the format,
    // here still that of the file.
    const std::size_t size = PNG_IMAGE_SIZE(png) + 4 * png.height;  // rows begin with a byte, also those of passes
    // The stream is measured before png_image_finish_read, which would inflate all of it.
    if (!budget.afford(for_png_byte * size) || bare.has_far_more_than(size)) return {};
    png.format = PNG_FORMAT_BGRA;
    // Takes 16-bit colours without a stated gamma as sRGB instead of linear. It has to be set
    // after the header has been read.
    png.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;
    if (!png_image_finish_read(&png, nullptr, picture->pixels().data(), 0, nullptr)) return {};
    return picture;
}

std::optional<Picture> read_webp(std::string_view file, Budget& budget) {
    WebPBitstreamFeatures webp;
    if (WebPGetFeatures(bytes_of(file), file.size(), &webp) != VP8_STATUS_OK) return {};
    auto picture = Picture::blank(webp.width, webp.height, webp.has_alpha, budget);
    if (!picture) return {};
    const std::span pixels = picture->pixels();
    auto* bytes = reinterpret_cast<std::uint8_t*>(pixels.data());
    // The size of the buffer goes along, so libwebp refuses to write past it. A row takes 4 bytes
    // per pixel, as on the surface.
    if (!WebPDecodeBGRAInto(bytes_of(file), file.size(), bytes, pixels.size_bytes(), 4 * webp.width)) return {};
    return picture;
}

}  // namespace quirebox::pdf
