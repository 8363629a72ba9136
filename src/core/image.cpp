/*
 * Tells image formats by their first bytes, drops placements that say no more than "inline", and
 * holds the spellings of the image and placement enumerations.
 */
#include "core/image.h"

#include <algorithm>

#include "foundation/spellings.h"
#include "foundation/text.h"

namespace quirebox {
namespace {

/// The little-endian number at a place that the caller knows to exist.
std::uint32_t number_at(std::string_view bytes, std::size_t place) {
    std::uint32_t number = 0;
    // Runs from the highest byte down, so the bytes 28 00 00 00 (hex) give 40. The cast keeps
    // bytes from 0x80 up from being sign-extended where char is signed, which would spoil the
    // higher bits.
    for (std::size_t i = 4; i-- > 0;) number = number << 8 | static_cast<std::uint8_t>(bytes[place + i]);
    return number;
}

/// "BM" alone begins many a text, so the header must make sense, too.
bool is_bitmap(std::string_view bytes) {
    static constexpr std::uint32_t header_sizes[] = {12, 40, 52, 56, 64, 108, 124};
    // The last number read starts at byte 14 and takes four bytes, hence at least 18.
    if (bytes.size() < 18 || !bytes.starts_with("BM")) return false;
    const std::uint32_t pixels = number_at(bytes, 10);
    // The pixels must start behind the 14 bytes of the file header and not past the end. In a
    // text, four spaces at byte 10 read as 538976288, far beyond its length.
    return pixels >= 14 && pixels <= bytes.size() && std::ranges::count(header_sizes, number_at(bytes, 14));
}

bool is_enhanced_metafile(std::string_view bytes) {
    // 44 bytes are needed to reach the end of the signature at byte 40. The leading 1 alone would
    // fit too much other data.
    return bytes.size() >= 44 && number_at(bytes, 0) == 1 && bytes.substr(40, 4) == " EMF";
}

}  // namespace

std::optional<ObjectPlacement> unless_inline(const std::optional<ObjectPlacement>& placement) {
    if (!placement) return {};
    // Takes over only the alignments and the z-order and leaves the rest at the defaults, so
    // equality means that nothing else was changed. A z_order of 5 alone yields none;
    // treat_as_char = false keeps the placement.
    const ObjectPlacement plain{
        .vert_align = placement->vert_align, .horz_align = placement->horz_align, .z_order = placement->z_order};
    return placement == plain ? std::nullopt : placement;
}

// Input that is empty or too short matches no signature and gives none.
std::optional<ImageFormat> sniff_image_format(std::string_view bytes) {
    if (bytes.starts_with("\x89PNG\r\n\x1A\n")) return ImageFormat::Png;
    if (bytes.starts_with("\xFF\xD8\xFF")) return ImageFormat::Jpeg;
    if (bytes.starts_with("GIF87a") || bytes.starts_with("GIF89a")) return ImageFormat::Gif;
    if (is_bitmap(bytes)) return ImageFormat::Bmp;
    if (is_enhanced_metafile(bytes)) return ImageFormat::Emf;
    // A metafile that does not begin with these four bytes is not recognized.
    if (bytes.starts_with("\xD7\xCD\xC6\x9A")) return ImageFormat::Wmf;
    return {};
}

// clang-format off
template <> constexpr Spellings spellings<ImageFormat>{"", {"PNG", "JPEG", "GIF", "BMP", "WMF", "EMF"}};
// The texts follow the order of the enumerators. Other has no text here, as an open value brings
// its own.
template <> constexpr Spellings spellings<ObjectTextWrap>{
    "", {"TOP_AND_BOTTOM", "SQUARE", "BEHIND_TEXT", "IN_FRONT_OF_TEXT", "TIGHT", "THROUGH"}};
template <> constexpr Spellings spellings<ObjectTextFlow>{"", {"BOTH_SIDES", "LEFT_ONLY", "RIGHT_ONLY", "LARGEST_ONLY"}};
template <> constexpr Spellings spellings<ObjectRelativeTo>{"", {"PAPER", "PAGE", "PARA", "COLUMN", "CHAR", "LINE"}};
template <> constexpr Spellings spellings<ObjectVertAlign>{"", {"TOP", "CENTER", "BOTTOM", "INSIDE", "OUTSIDE"}};
template <> constexpr Spellings spellings<ObjectHorzAlign>{"", {"LEFT", "CENTER", "RIGHT", "INSIDE", "OUTSIDE"}};
// clang-format on

SPELLED(ImageFormat);
SPELLED(ObjectTextWrap);
SPELLED(ObjectTextFlow);
SPELLED(ObjectRelativeTo);
SPELLED(ObjectVertAlign);
SPELLED(ObjectHorzAlign);

std::string wire_name(const OpenText<ImageFormat>& format) {
    // The inner call gets the bare enumerator and so takes another overload, not this one. An open
    // format with the raw text "TIFF" gives "tiff".
    if (!format.is_open()) return std::string(wire_name(format.value));
    return lower_case(format.raw);
}

}  // namespace quirebox
