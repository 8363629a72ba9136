// The fonts in some folders, known from the few tables that describe them.
#pragma once

#include <hb.h>

#include <array>
#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "pdf/handle.h"

namespace quirebox::pdf {

/// Larger files are no fonts that we look at.
inline constexpr std::uint64_t font_size_limit = 256 << 20;

/// What the directory of a font says of a table.
struct FontTable {
    std::uint32_t checksum = 0, offset = 0, size = 0;
};

/// One font of a file.
struct FontEntry {
    std::filesystem::path path;
    unsigned index = 0;              ///< in a collection
    std::uint32_t checksum = 0;      ///< the same in copies of a file
    std::string title;               ///< its full name, for people
    std::vector<std::string> names;  ///< all that it answers to, as `plain_font_name` gives them
    int weight = 400;
    int width = 5;  ///< from 1 to 9
    bool is_italic = false, is_serif = false, has_hangul = false, may_be_embedded = true;
    std::optional<std::pair<float, float>> weights;  ///< from and to, of a variable font
    std::array<FontTable, 2> delicate_tables;        ///< see `is_intact`
};

/// Whether the tables that Cairo cannot take damaged have their checksums: in those of CFF outlines it runs into
/// assertions and wild addresses.
bool is_intact(const FontEntry& entry, std::string_view file);

/// Without blanks and case.
std::string plain_font_name(std::string_view name);

/// Whether a plain name is that of a font with serifs.
bool names_serif_font(std::string_view name);

struct FontFolder {
    std::filesystem::path path;
    bool must_exist = true;
};

/// Folder by folder, each with its subfolders in the order of their paths. What is no sound font is passed over.
/// Throws RenderError for a folder that must exist and cannot be read.
std::vector<FontEntry> find_fonts(const std::vector<FontFolder>& folders);

/// Which characters a font has, without reading its outlines.
class Repertoire {
public:
    explicit Repertoire(const FontEntry& entry);
    bool has(char32_t character) const;

private:
    Handle<hb_font_t, hb_font_destroy> font_;
};

}  // namespace quirebox::pdf
