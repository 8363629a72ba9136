#include "pdf/tariff.h"

#include <algorithm>

#include "pdf/fonts/face.h"
#include "pdf/pictures/picture.h"

namespace quirebox::pdf {
namespace {

constexpr Work for_text = 2000, for_glyph = 150;
constexpr Work for_shift = 450, for_new_string = 450, for_placed_string = 2500;
constexpr Work for_new_font = 60'000, for_loaded_glyph = 8000, for_embedded_glyph = 30'000;
constexpr Work for_path = 1500, for_point = 1000, for_chord = 800, for_dash = 250;
constexpr Work for_clip = 15'000, for_crossing = 200, for_blend = 2000, for_known_blend = 6;

constexpr double tolerance = 10;  // by which a chord may miss its curve

/// No less than that of the path itself.
double length_of(std::span<const Point> points) {
    double length = 0;
    for (std::size_t i = 0; i < points.size(); ++i) length += (points[(i + 1) % points.size()] - points[i]).length();
    return length;
}

/// One of level and upright edges is cut into boxes, wherever these cross. Edges that reach too far end up as such.
Work of_clip(std::span<const Point> points, const Transform& place) {
    double edges = 0;
    for (std::size_t i = 1; i < points.size(); ++i) {
        const Point way = place(points[i]) - place(points[i - 1]);
        edges += std::min(std::abs(way.x), std::abs(way.y)) < 1 || !is_near(points[i]) || !is_near(points[i - 1]);
    }
    return for_clip + for_crossing * edges * edges;
}

}  // namespace

// ---- Texts

Work Tariff::of(const Text& text, const Transform& place) {
    return for_text + of_loading(text, place) + of_writing(text);
}

/// Cairo's caches hold so many fonts and glyphs. Those that have dropped out are loaded again.
Work Tariff::of_loading(const Text& text, const Transform& place) {
    constexpr std::size_t most_fonts = 256, most_glyphs = 16'384;
    if (cached_.size() > most_fonts || cached_glyphs_ > most_glyphs) cached_.clear(), cached_glyphs_ = 0;
    const auto [font, is_new] = cached_.try_emplace({text.face, {text.em.x, text.em.y, place.x.x, place.x.y}});
    const std::size_t before = cached_glyphs_;
    for (const Text::Glyph& glyph : text.glyphs)
        if (auto is_cached = font->second[glyph.id % glyphs_of_font]; !is_cached) is_cached = true, ++cached_glyphs_;
    return is_new * for_new_font + (cached_glyphs_ - before) * for_loaded_glyph;
}

/// Glyphs go into one string of the PDF for as long as they are of one subset of the font, stand in a row, and mean
/// what they first meant.
Work Tariff::of_writing(const Text& text) {
    constexpr double least_shift = 0.0003;  // in em
    std::vector<std::uint32_t>& meanings = embedded_.try_emplace(text.face, glyphs_of_font).first->second;
    Work work = 0;
    const char* byte = text.characters.data();
    const Text::Glyph *glyph = text.glyphs.data(), *last = glyph;
    for (int last_bytes = 1; const auto& [bytes, count] : text.clusters) {
        std::uint32_t digest = 1;
        for (const char* end = byte + bytes; byte != end; ++byte)
            digest = digest << 8 | static_cast<std::uint8_t>(*byte);
        const bool changes_subset = std::exchange(last_bytes, bytes) != bytes;
        for (const Text::Glyph* end = glyph + count; glyph != end; last = glyph++) {
            std::uint32_t& meaning = meanings[glyph->id % glyphs_of_font];
            if (!meaning) meaning = digest, work += for_embedded_glyph;
            const Point way = glyph->at - last->at;
            work += for_glyph;
            if (count > 1 || meaning != digest || way.y != 0 || std::abs(way.x) > 10 * text.em.x)
                work += for_placed_string;
            else if (changes_subset) work += for_new_string;
            else if (std::abs(way.x / text.em.x - text.face->advance(last->id)) > least_shift) work += for_shift;
        }
    }
    return work;
}

// ---- Figures

Work Tariff::of(const Figure& figure, const Transform& place) {
    const Path& path = figure.path;
    const double curves = std::ranges::count(path.steps, Path::Step::Curve), corners = path.steps.size() - curves;
    Work work = for_path + for_point * corners;
    if (curves > 0) work += of_curves(curves, length_of(path.points) / curves, figure.pen ? figure.pen->width : 0);
    if (figure.pen && figure.paint.index() != 0) work *= 2;
    if (figure.paint.index() == 0 || std::holds_alternative<Color>(figure.paint)) return work;
    return work + of_clip(path.points, place) + of_paint(figure.paint, path);
}

/// To learn where a line reaches, Cairo works out each dash of it, also off the paper, and the round of the pen.
Work Tariff::of_dashes(const Path& path, double period, double pen_width) {
    constexpr double many = 20'000;    // of which each takes longer, as memory must be found for them all
    constexpr double usual_pen = 400;  // whose round is in the price of any path
    const double count = length_of(path.points) / period;
    const double round = std::sqrt(std::max(pen_width - usual_pen, 0.0) / tolerance);
    return for_dash * (count * std::max(count / many, 1.0) + round);
}

/// It also cuts curves into chords, and so it does with the round of the pen where they turn.
Work Tariff::of_curves(double count, double length, double pen_width) {
    return count * (3 * for_point + for_chord * (std::sqrt(length / tolerance) + std::sqrt(pen_width / tolerance)));
}

Work Tariff::of_paint(const Paint& paint, const Path& path) {
    Work work = 0;
    if (std::holds_alternative<Hatching>(paint))
        work += 2 * of_dashes(path, Hatching::step, length_of(path.points) / 2);
    if (const auto* shown = std::get_if<PicturePaint>(&paint)) work += shown->picture->price_of_showing();
    if (const auto* gradient = std::get_if<Gradient>(&paint))
        for (Color last; const Color color : gradient->colors) {
            // Each blend of two colours is looked for among all that the PDF has.
            blends_.emplace(std::exchange(last, color).value, color.value);
            work += for_blend + for_known_blend * blends_.size();
        }
    return work;
}

}  // namespace quirebox::pdf
