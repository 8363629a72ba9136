// The pictures of a package, decoded when they first show.
#pragma once

#include <expected>
#include <map>
#include <memory>
#include <string>

#include "core/image.h"
#include "hwpx/style_lookup.h"
#include "pdf/faults.h"
#include "pdf/pictures/jpeg.h"

namespace quirebox::pdf {

/// What the word processor does to the colours of a picture.
struct Tone {
    enum Effect : std::uint8_t { Colors, Greys, BlackAndWhite };

    Tone(std::int32_t brightness, std::int32_t contrast, std::string_view effect);
    bool is_plain() const { return brightness == 0 && contrast == 0 && effect == Colors; }
    auto operator<=>(const Tone&) const = default;

    std::int32_t brightness, contrast;  ///< from -100 to 100
    Effect effect;
};

class Gallery {
public:
    /// All of them must outlive it.
    Gallery(const HwpxStyleStore& store, const std::map<std::string, std::string>& files, JpegReader& jpeg,
            Faults& faults, Budget& budget);

    /// Null, after a report, when there is none to show.
    std::shared_ptr<const Picture> find(std::string_view path, const Tone& tone);

private:
    using Key = std::pair<std::string_view, Tone>;
    struct Entry {
        std::size_t number = 0;  ///< by which the PDF knows the picture, also when it is decoded again
        std::shared_ptr<const Picture> picture;
        std::optional<RenderFault> fault;
        bool is_packed = false;
    };

    RenderFault why_missing(std::string_view path) const;
    std::expected<Picture, RenderFault> read(std::string_view file, const Tone& tone);
    void decode(const Key& key, Entry& entry);
    void make_room();

    const std::map<std::string, std::string>& files_;
    OpsStyleView names_;
    JpegReader& jpeg_;
    Faults& faults_;
    Budget& budget_;
    std::map<Key, Entry> entries_;
    std::map<std::string_view, RenderFault> unreadable_;  ///< by name, in whatever tone
    std::vector<Entry*> with_pixels_;
    std::uint64_t pixels_held_ = 0;
};

}  // namespace quirebox::pdf
