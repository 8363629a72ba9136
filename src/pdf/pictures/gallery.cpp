/*
 * Finds the picture for a path and a tone, decoding it when it is first asked for and sharing it
 * from then on. The path leads to a name in the package, and name and tone lead to an entry that
 * ends up with a picture or a fault. An entry with a fault is not tried again, and a file that
 * could not be read is remembered by name for all tones. Pictures with pixels are counted, and
 * dropped under pressure once nobody else holds them; the next request decodes them again under
 * their old number.
 */
#include "pdf/pictures/gallery.h"

#include <algorithm>
#include <array>
#include <functional>

#include "hwpx/package_names.h"

namespace quirebox::pdf {
namespace {

using enum RenderFault;

// In pixels, of 4 bytes each. A few kilobytes can ask for millions, so further pictures count as too large.
constexpr std::uint64_t kept_for_later = 32'000'000, most_held = 96'000'000;
/// Beside the pixels: decoders begin with making tables, and a file can have them make new ones every few bytes.
constexpr Work for_file = 300'000, for_jpeg_byte = 150, for_png_byte = 600, for_webp_byte = 1500, for_gif_byte = 2500;

void apply(const Tone& tone, Picture& picture) {
    std::array<std::uint32_t, 256> levels;
    // Half of the brightness is added before the contrast applies, and half behind it.
    const int brighter = tone.brightness * 255 * (200 + tone.contrast) / 20'000;
    for (int level = 0; level < 256; ++level) {
        // Contrast stretches the levels around 128, which it leaves in place. With the numbers
        // above, level 28 becomes -150 + 128 + 63 = 41.
        const int changed = (level - 128) * (100 + tone.contrast) / 100 + 128 + brighter;
        levels[level] = tone.effect == Tone::BlackAndWhite ? (changed < 128 ? 0 : 255) : std::clamp(changed, 0, 255);
    }
    for (std::uint32_t& value : picture.pixels()) {
        std::uint32_t red = value >> 16 & 255, green = value >> 8 & 255, blue = value & 255;
        // The weights add up to 256, so white stays at 255 and the result is still an index into
        // the levels.
        if (tone.effect != Tone::Colors) red = green = blue = (77 * red + 151 * green + 28 * blue) / 256;
        value = pixel(levels[red], levels[green], levels[blue], value >> 24);
    }
}

bool is_webp(std::string_view file) {
    // The size is tested first, since substr throws if it begins behind the end.
    return file.size() > 12 && file.starts_with("RIFF") && file.substr(8, 4) == "WEBP";
}

}  // namespace

// Clamping also lets equal results share an entry: brightness 150 and 100 make the same key. An
// unknown effect leaves the colours alone.
Tone::Tone(std::int32_t brightness, std::int32_t contrast, std::string_view effect)
    : brightness(std::clamp(brightness, -100, 100)),
      contrast(std::clamp(contrast, -100, 100)),
      effect(effect == "GRAY_SCALE"    ? Greys
             : effect == "BLACK_WHITE" ? BlackAndWhite
                                       : Colors) {}

Gallery::Gallery(const HwpxStyleStore& store, const std::map<std::string, std::string>& files, JpegReader& jpeg,
                 Faults& faults, Budget& budget)
    : files_(files), names_(store, files), jpeg_(jpeg), faults_(faults), budget_(budget) {}

std::shared_ptr<const Picture> Gallery::find(std::string_view path, const Tone& tone) {
    budget_.spend(price::thing + price::step * path.size());
    const auto name = names_.image_name(path);
    Entry* entry = nullptr;
    if (name) {
        const Key key{*name, tone};
        // A new entry takes the count so far as its number. Entries are not erased, so numbers
        // stay unique and the pointers in with_pixels_ stay valid.
        entry = &entries_.try_emplace(key, entries_.size()).first->second;
        if (!entry->picture && !entry->fault) decode(key, *entry);
        if (entry->picture) return entry->picture;
    }
    faults_.report(entry ? *entry->fault : why_missing(path), named(path), "a grey frame stands in");
    return {};
}

/// A name without its extension means no picture where it would mean several.
RenderFault Gallery::why_missing(std::string_view path) const {
    const std::string stem = picture_name(path) + ".";
    // Names are sorted, so if any begins with the stem, the first one not below it does.
    const auto next = files_.lower_bound(stem);
    return next != files_.end() && next->first.starts_with(stem) ? IMAGE_ASSET_CONFLICT : IMAGE_DATA_MISSING;
}

std::expected<Picture, RenderFault> Gallery::read(std::string_view file, const Tone& tone) {
    const auto format = sniff_image_format(file);
    const auto read_file = [&](Work for_byte, auto reader) -> std::expected<Picture, RenderFault> {
        // The price is asked before the reader runs. A file that is too costly gets the same fault
        // as a damaged one.
        if (budget_.afford(for_file + for_byte * file.size()))
            if (std::optional<Picture> picture = reader(file, budget_)) return std::move(*picture);
        return std::unexpected(IMAGE_DECODE_FAILED);
    };
    // A tone has to change pixels, so only a plain JPEG may be passed on as a file.
    if (format == ImageFormat::Jpeg)
        return read_file(for_jpeg_byte,
                         std::bind_front(tone.is_plain() ? &JpegReader::read : &JpegReader::read_pixels, &jpeg_));
    if (format == ImageFormat::Png) return read_file(for_png_byte, read_png);
    if (format == ImageFormat::Bmp) return read_file(0, read_bmp);
    if (format == ImageFormat::Gif) return read_file(for_gif_byte, read_gif);
    if (is_webp(file)) return read_file(for_webp_byte, read_webp);
    return std::unexpected(UNSUPPORTED_IMAGE_FORMAT);
}

void Gallery::decode(const Key& key, Entry& entry) {
    const auto& [name, tone] = key;
    make_room();
    const auto known = unreadable_.find(name);
    // The fault is set ahead of the work, so that each early return leaves one for find to report.
    // It is cleared at the very end.
    entry.fault = known == unreadable_.end() ? IMAGE_DECODE_FAILED : known->second;
    if (known != unreadable_.end() || pixels_held_ > most_held) return;

    auto decoded = read(*names_.image_bytes(name), tone);
    if (!decoded) {
        entry.fault = unreadable_[name] = decoded.error();
        return;
    }
    // The tone works on colours that are not yet multiplied by their alpha, so it must come before
    // finish.
    if (!tone.is_plain()) apply(tone, *decoded);
    Picture picture = decoded->has_pixels() ? std::move(*decoded).finish() : std::move(*decoded);
    // Packing is paid for once per entry; when a dropped picture is decoded again, the exchange
    // gives true and nothing is charged.
    if (!std::exchange(entry.is_packed, true) && !budget_.afford(picture.price_of_packing())) return;

    if (picture.has_pixels()) {
        pixels_held_ += picture.area();
        with_pixels_.push_back(&entry);
    }
    picture.attach(CAIRO_MIME_TYPE_UNIQUE_ID, std::to_string(entry.number));
    entry.picture = std::make_shared<const Picture>(std::move(picture));
    entry.fault.reset();
}

/// Lets go of the pictures whose pages have been drawn.
void Gallery::make_room() {
    if (pixels_held_ <= kept_for_later) return;
    budget_.spend(price::step * with_pixels_.size());
    std::erase_if(with_pixels_, [&](Entry* entry) {
        // The entry itself holds one reference; a further one means that the picture is still in
        // use.
        if (entry->picture.use_count() > 1) return false;
        pixels_held_ -= entry->picture->area();
        entry->picture.reset();
        return true;
    });
}

}  // namespace quirebox::pdf
