// What Cairo takes for what it is handed. The prices were measured on the worst input of each kind that was found.
#pragma once

#include <array>
#include <bitset>
#include <map>
#include <set>
#include <vector>

#include "pdf/budget.h"
#include "pdf/page.h"

namespace quirebox::pdf {

/// Follows what Cairo has seen in one PDF, since that decides what the next thing costs.
class Tariff {
public:
    static constexpr Work page = 50'000, traced_glyph = 20'000;

    /// Drawn solid.
    Work of(const Text& text, const Transform& place);
    /// With its paint, and with a line that is straight and solid.
    Work of(const Figure& figure, const Transform& place);

    // What ornaments cost beyond that.
    static Work of_dashes(const Path& path, double period, double pen_width);
    static Work of_curves(double count, double length, double pen_width);

private:
    static constexpr std::size_t glyphs_of_font = 1 << 16;
    /// A face in one size and turn is a font of its own.
    using Font = std::pair<const Face*, std::array<double, 4>>;

    Work of_loading(const Text& text, const Transform& place);
    Work of_writing(const Text& text);
    Work of_paint(const Paint& paint, const Path& path);

    std::map<Font, std::bitset<glyphs_of_font>> cached_;
    std::size_t cached_glyphs_ = 0;
    /// For each glyph in the PDF, a digest of the characters that it first stood for; 0 for all others.
    std::map<const Face*, std::vector<std::uint32_t>> embedded_;
    std::set<std::pair<std::uint32_t, std::uint32_t>> blends_;
};

}  // namespace quirebox::pdf
