#include "pdf/fonts/fonts.h"

#include <algorithm>
#include <cstdio>

#include "foundation/file.h"

namespace quirebox::pdf {
namespace {

using enum RenderFault;

constexpr int regular_weight = 400, bold_weight = 700, least_bold_weight = 600;

int weight_of(const Fonts::Font& font) { return font.is_bold ? bold_weight : regular_weight; }

bool varies_to(const FontEntry& entry, int weight) {
    return entry.weights && entry.weights->first <= weight && weight <= entry.weights->second;
}

/// Smaller is nearer. An italic cannot be made upright, nor a bold face thin.
auto distance(const FontEntry& entry, const Fonts::Font& font) {
    const int weight = varies_to(entry, weight_of(font)) ? weight_of(font) : entry.weight;
    // Compared from left to right, so an earlier mismatch outweighs all later ones. For a bold
    // request, a face of weight 600 gives false in third place and one of 400 gives true, so 600
    // wins before the difference in weight is looked at.
    return std::tuple(entry.is_italic && !font.is_italic, std::abs(entry.width - 5),
                      (weight >= least_bold_weight) != font.is_bold, entry.is_italic != font.is_italic,
                      std::abs(weight - weight_of(font)));
}

/// Faces for headlines are heavy without being called bold.
bool names_heavy_font(std::string_view name) {
    static constexpr std::string_view words[] = {"헤드라인", "견고딕", "견명조", "bold", "black"};
    return std::ranges::any_of(words, [&](auto word) { return name.contains(word); });
}

std::string instead(const FontEntry& entry) { return named(entry.title) + " stands in"; }

std::string code_text(char32_t character) {
    char text[12];
    std::snprintf(text, sizeof text, "U+%04X", static_cast<unsigned>(character));
    return text;
}

}  // namespace

// The size comes from entries_, as the parameter is moved from by then; entries_ must therefore be
// declared before repertoires_.
Fonts::Fonts(std::vector<FontEntry> entries, Faults& faults, Budget& budget)
    : entries_(std::move(entries)), faults_(faults), budget_(budget), repertoires_(entries_.size()) {
    for (std::size_t entry = 0; entry < entries_.size(); ++entry)
        for (const std::string& name : entries_[entry].names) by_name_.emplace(name, entry);
}

const Fonts::Font& Fonts::find(const std::string& name, bool bold, bool italic) {
    if (const auto known = fonts_.find({name, bold, italic}); known != fonts_.end()) return known->second;
    const std::string plain = plain_font_name(name);
    Font font{name, bold, italic, names_serif_font(plain)};
    const std::optional<std::size_t> own = find_named(font);
    if (own && entries_[*own].may_be_embedded) {
        font.entry = *own;
    } else {
        font.is_substitute = true;
        font.is_bold |= names_heavy_font(plain);
        const std::vector<std::size_t>& others = substitutes(font);
        const auto first = std::ranges::find_if(others, [&](std::size_t entry) { return is_sound(entry); });
        const RenderFault fault = own ? FONT_EMBED_RESTRICTED : FONT_UNRESOLVED;
        // Ends the work even where faults are tolerated, as there is nothing to go on with.
        if (first == others.end()) faults_.fail(fault, named(name) + ", and there is no font to stand in");
        font.entry = *first;
        faults_.report(fault, named(name), instead(entries_[*first]));
    }
    font.face = &styled(font.entry, font);
    return fonts_.emplace(std::tuple(name, bold, italic), std::move(font)).first->second;
}

const Face& Fonts::face_for(const Font& font, char32_t character) {
    if (has(font.entry, character)) return *font.face;
    budget_.spend(price::thing);
    // The key leaves out the font itself: fonts of like style share the answer for a character,
    // also the answer that none has it.
    const auto [fallback, is_new] = fallbacks_.try_emplace({{font.is_serif, font.is_bold, font.is_italic}, character});
    std::optional<std::size_t>& other = fallback->second;
    if (is_new) {
        const std::vector<std::size_t>& others = substitutes(font);
        // `has` goes first because it needs only the character map, while is_sound loads the whole
        // file.
        const auto first =
            std::ranges::find_if(others, [&](std::size_t entry) { return has(entry, character) && is_sound(entry); });
        // Each font passed over costs a point: when the third one fits, two are paid. A remembered
        // answer costs no points.
        budget_.spend(price::point * (first - others.begin()));
        if (first != others.end()) other = *first;
    }
    if (!other) return *font.face;
    report_missing(font, character, other);
    return styled(*other, font);
}

/// A font can lack thousands. The first for each stand-in tells of them all.
void Fonts::report_missing(const Font& font, char32_t character, std::optional<std::size_t> other) {
    if (reported_.emplace(font.entry, other).second)
        faults_.report(GLYPHS_UNAVAILABLE, named(entries_[font.entry].title) + ", first " + code_text(character),
                       other ? instead(entries_[*other]) : "an empty box stands in");
}

bool Fonts::has(std::size_t entry, char32_t character) {
    if (!repertoires_[entry]) repertoires_[entry].emplace(entries_[entry]);
    return repertoires_[entry]->has(character);
}

// Opening in the plain style is the test, and the result stays in faces_, so asking again is
// cheap.
bool Fonts::is_sound(std::size_t entry) { return open(entry, {}); }

std::optional<std::size_t> Fonts::find_named(const Font& font) {
    std::vector<std::size_t> found;
    for (auto [named, end] = by_name_.equal_range(plain_font_name(font.name)); named != end; ++named)
        found.push_back(named->second);
    const auto distance_of = [&](std::size_t entry) { return distance(entries_[entry], font); };
    std::ranges::stable_sort(found, {}, distance_of);
    const auto best = std::ranges::find_if(found, [&](std::size_t entry) { return is_sound(entry); });
    if (best == found.end()) return {};

    const FontEntry& first = entries_[*best];
    // A rival is another file in the same folder that would serve just as well. A copy has the
    // same checksum and is none, nor is a like font in another folder.
    const auto is_rival = [&](std::size_t index) {
        const FontEntry& entry = entries_[index];
        return entry.path != first.path && entry.path.parent_path() == first.path.parent_path() &&
               entry.checksum != first.checksum && entry.weight == first.weight &&
               distance_of(index) == distance_of(*best);
    };
    if (std::any_of(best + 1, found.end(), is_rival))
        faults_.report(FONT_FACE_AMBIGUOUS, named(font.name), named(first.path.filename().native()) + " is taken");
    return *best;
}

/// Korean fonts come first: their Latin letters go with their Hangul.
const std::vector<std::size_t>& Fonts::substitutes(const Font& font) {
    // The order depends on three flags and not on the name, so there are eight lists at most.
    const auto [known, is_new] = substitutes_.try_emplace({font.is_serif, font.is_bold, font.is_italic});
    std::vector<std::size_t>& order = known->second;
    if (!is_new) return order;
    for (std::size_t entry = 0; entry < entries_.size(); ++entry)
        if (entries_[entry].may_be_embedded) order.push_back(entry);
    // Serifs outweigh Hangul, and Hangul outweighs the distance: for a serif request, a serif font
    // without Hangul still comes before a sans one with it. Equals keep the order of entries_.
    std::ranges::stable_sort(order, {}, [&](std::size_t index) {
        const FontEntry& entry = entries_[index];
        return std::tuple(entry.is_serif != font.is_serif, !entry.has_hangul, distance(entry, font));
    });
    return order;
}

/// Null when the file holds no sound font.
const Face* Fonts::open(std::size_t entry, const FaceStyle& style) {
    // The slot starts as null and stays so if Face::open refuses the file, so a bad font is tried
    // only once for each style.
    const auto [face, is_new] = faces_.try_emplace({entry, style});
    if (!is_new) return face->second.get();
    const std::filesystem::path& path = entries_[entry].path;
    std::shared_ptr<const std::string>& bytes = files_[path];
    if (!bytes) {
        const auto file = File::open(path);
        auto content = file && file->size() <= font_size_limit ? file->read_all() : std::nullopt;
        if (!content) faults_.fail(FONT_IO, named(path.native()));
        bytes = std::make_shared<const std::string>(std::move(*content));
    }
    face->second = Face::open(bytes, entries_[entry], style);
    return face->second.get();
}

const Face& Fonts::styled(std::size_t index, const Font& font) {
    const FontEntry& entry = entries_[index];
    FaceStyle style{.slanted = font.is_italic && !entry.is_italic};
    // The axis is preferred to made boldness. With weights from 300 to 500, a bold request for 700
    // is reported, and the font keeps its usual weight without being emboldened. A fixed font of
    // weight 400 is emboldened, one of 600 is not.
    if (varies_to(entry, weight_of(font))) style.weight = weight_of(font);
    else if (entry.weights) faults_.report(FONT_AXIS_MISMATCH, named(entry.title), "its usual weight stands in");
    else style.emboldened = font.is_bold && entry.weight < least_bold_weight;

    for (const auto& [is_made, word] : {std::pair(style.emboldened, " in bold"), {style.slanted, " in italic"}})
        if (is_made) faults_.report(FONT_STYLE_UNAVAILABLE, named(entry.title) + word, "it is made from that face");
    const Face* face = open(index, style);
    if (!face) faults_.fail(BACKEND, "FreeType cannot open " + named(entry.title));
    return *face;
}

}  // namespace quirebox::pdf
