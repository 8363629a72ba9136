/*
 * Turns the raw styles of the store into what drawing needs. The constructor indexes fonts, border
 * fills, numberings and bullets by their ids and resolves the fills to strokes and paints once.
 * Later calls look these up, remember each font that was found, and draw boxes as marks that are
 * held against the budget. The tables point into the store, which must outlive them.
 */
#include "pdf/layout/styles.h"

#include <algorithm>

#include "core/style_defaults.h"
#include "foundation/text.h"
#include "hwpx/mapping/words/style.h"

namespace quirebox::pdf {
namespace {

// A width or colour that cannot be read falls back to a default value instead of failing.
Stroke stroke_of(const HwpxBorderLine& line) {
    return {line.line_type, 1.0 * parse_line_width(line.width).value_or(HwpUnit()).value,
            parse_hwpx_color(line.color).value_or(Color())};
}

Paint paint_of(const HwpxBorderFill& fill) {
    if (const auto& gradient = fill.gradient_fill) {
        const std::span colors =
            std::span(gradient->colors).first(std::min(gradient->colors.size(), most_gradient_colors));
        // Percentages become shares: 50 gives 0.5, and 130 is held at 1.
        const Point center{std::clamp(gradient->center_x, 0, 100) / 100.0,
                           std::clamp(gradient->center_y, 0, 100) / 100.0};
        return Gradient{gradient->gradient_type, 1.0 * gradient->angle, center, {colors.begin(), colors.end()}};
    }
    if (!fill.fill) return {};
    const auto& brush = std::get<WinBrush>(*fill.fill);
    const std::optional<Color> face = parse_hwpx_color(brush.face_color);
    // A known hatch style wins over the plain face, which it carries along and which may be
    // missing.
    if (const auto lines = find_spelling<PatternType>(fill.fill_hatch_style.value_or("")))
        return Hatching{*lines, parse_hwpx_color(brush.hatch_color).value_or(Color()), face};
    return face ? Paint(*face) : Paint();
}

std::uint8_t transparency_of(const HwpxBorderFill& fill) {
    // Clamped before the cast, which would turn 300 into 44. The image comes before the gradient
    // and the brush, and draw_fill uses this one value for paint and picture alike.
    if (fill.image_fill) return static_cast<std::uint8_t>(std::clamp(fill.image_fill->alpha, 0, 255));
    if (fill.gradient_fill) return static_cast<std::uint8_t>(std::clamp(fill.gradient_fill->alpha, 0, 255));
    return fill.fill ? read_number<std::uint8_t>(std::get<WinBrush>(*fill.fill).alpha).value_or(0) : 0;
}

BorderFill resolve(const HwpxBorderFill& fill) {
    const auto diagonal = [&](const HwpxDiagonalLine& line, const std::string& type) {
        // Either field can ask for the line: "NONE" in one is overruled by the other, but an empty
        // type means no line. Both diagonals share one pen.
        return fill.diagonal && (line.border_type != "NONE" || type != "NONE") && !type.empty()
                   ? stroke_of(*fill.diagonal)
                   : Stroke();
    };
    return {{stroke_of(fill.left), stroke_of(fill.right), stroke_of(fill.top), stroke_of(fill.bottom),
             diagonal(fill.slash, fill.slash_type), diagonal(fill.back_slash, fill.back_slash_type)},
            paint_of(fill),
            fill.image_fill ? &*fill.image_fill : nullptr,
            transparency_of(fill)};
}

/// Where a picture lies in the box that it fills.
PicturePaint lay_over(const Rect& box, std::shared_ptr<const Picture> picture, std::string_view mode) {
    constexpr double units_per_pixel = 75;
    // Sizes are shares of the box, which must not be empty: 200 pixels are 15000 units, or 0.5 of
    // a width of 30000.
    Point size{picture->width() * units_per_pixel / box.width, picture->height() * units_per_pixel / box.height};
    if (mode.starts_with("TILE")) return {std::move(picture), {0, 0, size.x, size.y}, true};
    if (mode == "TOTAL" || mode.empty()) return {std::move(picture)};
    // Makes the larger share 1 and keeps the proportions: 0.5 by 0.25 becomes 1 by 0.5, which fits
    // the box.
    if (mode == "ZOOM") size = size * (1 / std::max(size.x, size.y));
    const auto side = [&](std::string_view first, std::string_view last) {
        // 0.5 centres the picture. One twice as wide as the box then starts at -0.5 and sticks out
        // equally on both sides.
        return mode.contains(first) ? 0 : mode.contains(last) ? 1 : 0.5;
    };
    return {std::move(picture),
            {(1 - size.x) * side("LEFT", "RIGHT"), (1 - size.y) * side("TOP", "BOTTOM"), size.x, size.y}};
}

template <class Map>
typename Map::mapped_type find_or_null(const Map& map, const typename Map::key_type& key) {
    const auto found = map.find(key);
    return found == map.end() ? nullptr : found->second;
}

}  // namespace

Styles::Styles(const HwpxStyleStore& store, Fonts& fonts, Gallery& gallery, Faults& faults, Budget& budget)
    : store_(store),
      fonts_(fonts),
      gallery_(gallery),
      faults_(faults),
      budget_(budget),
      found_fonts_(store.char_shapes.size()) {
    // Of fonts with the same language and id the first one stays.
    for (const HwpxFont& font : store.fonts) font_names_.try_emplace({font.lang, font.id}, &font.face_name);
    for (const HwpxBorderFill& fill : store.border_fills) border_fills_.emplace(fill.id, resolve(fill));
    for (const NumberingDef& numbering : store.numberings) numberings_.emplace(numbering.id, &numbering);
    for (const BulletDef& bullet : store.bullets) bullets_.emplace(bullet.id, &bullet);
    // Old documents have no style for page numbers; the first style is the one of plain text.
    for (const HwpxStyle& style : store.styles)
        if ((&style == store.styles.data() || style.name == "쪽 번호") &&
            style.char_pr_id_ref < store.char_shapes.size())
            page_number_shape_ = {style.char_pr_id_ref};
}

const HwpxCharShape& Styles::char_shape(CharShapeIndex index) const {
    // The access below relies on fail not returning.
    if (!has(index)) faults_.fail(RenderFault::STYLE_UNAVAILABLE, "character shape " + std::to_string(index.value));
    return store_.char_shapes[index.value];
}

const HwpxParaShape& Styles::para_shape(ParaShapeIndex index) const {
    if (index.value >= store_.para_shapes.size())
        faults_.fail(RenderFault::STYLE_UNAVAILABLE, "paragraph shape " + std::to_string(index.value));
    return store_.para_shapes[index.value];
}

const Fonts::Font& Styles::font(CharShapeIndex index, Language language) {
    // Checks the index before found_fonts_ is read with it.
    const HwpxCharShape& shape = char_shape(index);
    const auto slot = static_cast<std::size_t>(language);
    const Fonts::Font*& font = found_fonts_[index.value][slot];
    if (font) return *font;
    const HwpxFontRef& ref = shape.font_ref;
    // Must keep the order of Language and font_langs, since slot indexes them all.
    const std::uint64_t ids[] = {ref.hangul, ref.latin, ref.hanja, ref.japanese, ref.other, ref.symbol, ref.user};
    const std::string* name = find_or_null(font_names_, {font_langs[slot], ids[slot]});
    // Falls back to the Hangul font of the shape, and then to a name made of the id, such as #3.
    if (!name) name = find_or_null(font_names_, {font_langs[0], ids[0]});
    return *(font = &fonts_.find(name ? excerpt(*name) : "#" + std::to_string(ids[slot]), shape.bold, shape.italic));
}

const BorderFill* Styles::border_fill(std::optional<std::uint64_t> id) const {
    const auto found = id ? border_fills_.find(*id) : border_fills_.end();
    return found == border_fills_.end() ? nullptr : &found->second;
}

const NumberingDef* Styles::numbering(std::uint32_t id) const { return find_or_null(numberings_, id); }
const BulletDef* Styles::bullet(std::uint32_t id) const { return find_or_null(bullets_, id); }

void Styles::draw_fill(const Rect& box, const BorderFill& fill, Marks& marks) {
    // Also keeps lay_over from dividing by zero.
    if (box.width <= 0 || box.height <= 0) return;
    // Held before the marks are added: one for the paint, and one for the picture or the frame in
    // its place.
    budget_.hold((fill.paint.index() != 0) + (fill.picture != nullptr));
    if (fill.paint.index() != 0) marks.push_back({Figure{rectangle(box), fill.paint, {}, fill.transparency}});
    if (!fill.picture) return;
    const HwpxImageFill& brush = *fill.picture;
    auto picture = gallery_.find(brush.binary_item_id_ref, {brush.bright, brush.contrast, brush.effect});
    if (!picture) return marks.push_back({grey_frame(box)});
    PicturePaint paint = lay_over(box, std::move(picture), excerpt(brush.mode));
    marks.push_back({Figure{rectangle(box), std::move(paint), {}, fill.transparency}});
}

void Styles::draw_borders(const Rect& box, const BorderFill& fill, Marks& marks) {
    // How many marks the borders make is known only afterwards.
    const std::size_t before = marks.size();
    pdf::draw_borders(box, fill.borders, marks);
    budget_.hold(marks.size() - before);
}

void Styles::draw_box(const Rect& box, const BorderFill& fill, Marks& marks) {
    // The fill goes first, so that the borders are drawn over it.
    draw_fill(box, fill, marks);
    draw_borders(box, fill, marks);
}

Figure grey_frame(const Rect& box) { return {rectangle(box), {}, Pen{Color::from_rgb(160, 160, 160), 75}}; }

}  // namespace quirebox::pdf
