// Which face shows a character: the one that the document names, or what stands in for it.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <tuple>
#include <vector>

#include "pdf/budget.h"
#include "pdf/fonts/face.h"

namespace quirebox::pdf {

class Fonts {
public:
    /// A font as the document asks for it, and what was found for it.
    struct Font {
        std::string name;
        bool is_bold = false, is_italic = false, is_serif = false;
        bool is_substitute = false;
        std::size_t entry = 0;
        const Face* face = nullptr;
    };

    Fonts(std::vector<FontEntry> entries, Faults& faults, Budget& budget);
    ~Fonts() { Face::empty_cache(); }

    /// Lives as long as this object, like all faces.
    const Font& find(const std::string& name, bool bold, bool italic);

    bool has(const Font& font, char32_t character) { return has(font.entry, character); }
    /// The font's own face if that has the character or if no other does.
    const Face& face_for(const Font& font, char32_t character);
    /// Reports a character that shows as an empty box.
    void report_box(const Font& font, char32_t character) { report_missing(font, character, {}); }

private:
    using Kind = std::tuple<bool, bool, bool>;  ///< serif, bold, italic

    bool has(std::size_t entry, char32_t character);
    bool is_sound(std::size_t entry);
    void report_missing(const Font& font, char32_t character, std::optional<std::size_t> other);
    std::optional<std::size_t> find_named(const Font& font);
    const std::vector<std::size_t>& substitutes(const Font& font);
    const Face* open(std::size_t entry, const FaceStyle& style);
    const Face& styled(std::size_t entry, const Font& font);

    std::vector<FontEntry> entries_;
    Faults& faults_;
    Budget& budget_;
    std::multimap<std::string_view, std::size_t> by_name_;
    std::vector<std::optional<Repertoire>> repertoires_;
    std::map<std::filesystem::path, std::shared_ptr<const std::string>> files_;
    std::map<std::pair<std::size_t, FaceStyle>, std::unique_ptr<Face>> faces_;
    std::map<std::tuple<std::string, bool, bool>, Font> fonts_;
    std::map<Kind, std::vector<std::size_t>> substitutes_;  ///< the best first
    std::map<std::pair<Kind, char32_t>, std::optional<std::size_t>> fallbacks_;
    std::set<std::pair<std::size_t, std::optional<std::size_t>>> reported_;  ///< an entry and its fallback
};

}  // namespace quirebox::pdf
