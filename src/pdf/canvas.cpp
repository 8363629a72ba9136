/*
 * Draws laid-out pages into a PDF, which Cairo writes piece by piece into a string. A page is
 * priced first and then drawn mark by mark under the lock of the font cache, with a matrix for
 * each mark that leads from layout units to points. Figures are filled and then outlined; texts
 * are shown as glyphs and, for some inks, traced as outlines too. Waves, dashes and outlines that
 * the budget cannot afford become plainer or are left out, and the render goes on. finish() comes
 * after the last page, since only it completes the file.
 */
#include "pdf/canvas.h"

#include <cairo-pdf.h>

#include <algorithm>
#include <numeric>

#include "pdf/faults.h"
#include "pdf/fonts/face.h"
#include "pdf/pictures/picture.h"

namespace quirebox::pdf {
namespace {

// A unit is a hundredth of a point: 7200 of them are 72 points, or one inch.
constexpr double points_per_unit = 0.01;
constexpr double thinnest_dash = 40;  // shorter ones run into each other on a screen
/// Cairo holds all of a page in memory until its end, and other threads wait for that.
constexpr Work most_for_page = 3e9;

using Context = Handle<cairo_t, cairo_destroy>;
using Pattern = Handle<cairo_pattern_t, cairo_pattern_destroy>;

// Cairo keeps the first error of a context or surface and ignores later calls, so one check after
// a run of calls is enough.
void check(cairo_status_t status) {
    if (status == CAIRO_STATUS_NO_MEMORY) throw std::bad_alloc();
    if (status != CAIRO_STATUS_SUCCESS) throw RenderError(RenderFault::BACKEND, cairo_status_to_string(status));
}

// Cairo calls this from C code, which no exception may pass through. The status stands for it, and
// check() turns it back into bad_alloc.
cairo_status_t append_bytes(void* file, const unsigned char* bytes, unsigned size) try {
    static_cast<std::string*>(file)->append(reinterpret_cast<const char*>(bytes), size);
    return CAIRO_STATUS_SUCCESS;
} catch (const std::bad_alloc&) {
    return CAIRO_STATUS_NO_MEMORY;
}

// Cairo calculates in fixed point, where coordinates that are too far out would overflow.
Point nearer(Point point) {
    return {std::clamp(point.x, -farthest, farthest), std::clamp(point.y, -farthest, farthest)};
}

void set_color(cairo_t* cairo, Color color, double opacity = 1) {
    cairo_set_source_rgba(cairo, color.red() / 255.0, color.green() / 255.0, color.blue() / 255.0, opacity);
}

/// Cairo keeps the region that a page's marks cover, and goes through all its boxes for each further mark, unless that
/// lies in the only box. So the whole page is covered first, by a line whose dashes have no length and are not written.
void cover_unseen(cairo_t* cairo, Point size) {
    // For a page of 595 by 842 points the line is 2526 wide and runs from 842 above the page to
    // 842 below it, so it covers all of it. Saving and restoring keeps its width and dashes from
    // the marks.
    const double side = std::max(size.x, size.y), dashes[] = {0, side / 2};
    cairo_save(cairo);
    cairo_set_line_width(cairo, 3 * side);
    cairo_set_dash(cairo, dashes, 2, 0);
    cairo_move_to(cairo, 0, -side);
    cairo_line_to(cairo, side / 10, 2 * side);
    cairo_stroke(cairo);
    cairo_restore(cairo);
}

// ---- Paints: each covers the box, as far as the clip lets it

void paint(cairo_t* cairo, const Gradient& gradient, const Rect& box, double opacity) {
    Pattern pattern;
    if (gradient.type == GradientType::Linear) {
        const Point way{std::sin(radians(gradient.angle)), std::cos(radians(gradient.angle))};
        // Half the extent of the box along the way, so that the end colors fall on the outermost
        // corners. At angle 0 a box of 200 by 100 gives (0, 50): from the middle of the top edge
        // to that of the bottom edge.
        const Point half = way * ((std::abs(way.x) * box.width + std::abs(way.y) * box.height) / 2);
        const Point from = box.center() - half, to = box.center() + half;
        pattern.reset(cairo_pattern_create_linear(from.x, from.y, to.x, to.y));
    } else {
        const Point part = gradient.center;
        const Point center = box.corner() + Point{part.x * box.width, part.y * box.height};
        // Up to the farthest corner: with the center at a quarter of the width, three quarters of
        // it are still to be covered.
        const Point reach{std::max(part.x, 1 - part.x) * box.width, std::max(part.y, 1 - part.y) * box.height};
        pattern.reset(cairo_pattern_create_radial(center.x, center.y, 0, center.x, center.y, reach.length()));
    }
    // Three colors stand at 0, 0.5 and 1. The least of 2 keeps a single color from dividing by
    // zero.
    const double last = std::max<double>(gradient.colors.size(), 2) - 1;
    for (double stop = 0; const Color color : gradient.colors)
        cairo_pattern_add_color_stop_rgb(pattern.get(), stop++ / last, color.red() / 255.0, color.green() / 255.0,
                                         color.blue() / 255.0);
    cairo_set_source(cairo, pattern.get());
    cairo_paint_with_alpha(cairo, opacity);
}

/// Parallel lines are one wide line with dashes, however many there are.
void paint(cairo_t* cairo, const Hatching& hatching, const Rect& box, double opacity) {
    // Indexed by the kind of lines, so the order has to be that of its enum. A kind with one
    // direction names it twice.
    static constexpr std::pair<double, double> angles[] = {{90, 90}, {0, 0}, {135, 135}, {45, 45}, {0, 90}, {45, 135}};
    static constexpr double dashes[] = {30, Hatching::step - 30};
    if (hatching.ground) {
        set_color(cairo, *hatching.ground, opacity);
        cairo_paint(cairo);
    }
    const double reach = Point{box.width, box.height}.length();
    const auto [first, second] = angles[static_cast<std::size_t>(hatching.lines)];
    set_color(cairo, hatching.color, opacity);
    cairo_set_line_width(cairo, reach);
    cairo_set_dash(cairo, dashes, 2, 0);
    // The dashes cut the wide path crosswise, so the visible lines stand at right angles to it: 90
    // gives level ones. Both directions go into a single stroke, so a translucent color is not
    // laid on twice where they meet.
    for (const double angle : {first, second}) {
        const Point half = Transform::turn(angle).x * (reach / 2);
        cairo_move_to(cairo, box.center().x - half.x, box.center().y - half.y);
        cairo_rel_line_to(cairo, 2 * half.x, 2 * half.y);
    }
    cairo_stroke(cairo);
}

void paint(cairo_t* cairo, const PicturePaint& paint, const Rect& box, double opacity) {
    // The place is given in parts of the box: x = 0.5 in a box 400 wide starts 200 from its left
    // edge.
    const Point corner = box.corner() + Point{paint.place.x * box.width, paint.place.y * box.height};
    const Point size{paint.place.width * box.width, paint.place.height * box.height};
    // Also keeps the scale below from becoming zero, which would put the whole context into an
    // error state.
    if (size.x < 1 || size.y < 1 || !is_near(corner) || !is_near(size)) return;
    // This and the scale change the matrix for good; fill() restores it afterwards.
    cairo_translate(cairo, corner.x, corner.y);
    cairo_surface_t* surface = paint.picture->surface();
    cairo_scale(cairo, size.x / cairo_image_surface_get_width(surface),
                size.y / cairo_image_surface_get_height(surface));
    cairo_set_source_surface(cairo, surface, 0, 0);
    if (paint.is_tiled) cairo_pattern_set_extend(cairo_get_source(cairo), CAIRO_EXTEND_REPEAT);
    cairo_paint_with_alpha(cairo, opacity);
}

// ---- Figures

void trace(cairo_t* cairo, const Path& path) {
    auto next = path.points.begin();
    // One point at a time, in the order of the path. A curve takes three, in separate
    // declarations, because the order in which arguments of a call are evaluated is not fixed.
    const auto take = [&] { return nearer(*next++); };
    for (const Path::Step step : path.steps) {
        if (step == Path::Step::Close) {
            cairo_close_path(cairo);
        } else if (const Point first = take(); step == Path::Step::Curve) {
            const Point second = take(), end = take();
            cairo_curve_to(cairo, first.x, first.y, second.x, second.y, end.x, end.y);
        } else {
            (step == Path::Step::Move ? cairo_move_to : cairo_line_to)(cairo, first.x, first.y);
        }
    }
}

// A figure without paint still needs an overload for std::visit.
void fill(cairo_t*, const Path&, std::monostate, double) {}

void fill(cairo_t* cairo, const Path& path, Color color, double opacity) {
    trace(cairo, path);
    set_color(cairo, color, opacity);
    cairo_fill(cairo);
}

// For gradients, hatchings and pictures, which are painted through the figure as a clip. The
// extents have to be read before cairo_clip(), which uses up the path, and only the restore widens
// the clip again.
void fill(cairo_t* cairo, const Path& path, const auto& cover, double opacity) {
    double left, top, right, bottom;
    cairo_save(cairo);
    trace(cairo, path);
    cairo_path_extents(cairo, &left, &top, &right, &bottom);
    cairo_clip(cairo);
    if (left < right && top < bottom) paint(cairo, cover, {left, top, right - left, bottom - top}, opacity);
    cairo_restore(cairo);
}

double width_of(const Pen& pen) { return std::clamp(pen.width, 1.0, farthest); }

/// None, if they cannot be afforded.
std::vector<double> dashes_of(const Pen& pen, const Path& path, Budget& budget) {
    std::vector<double> dashes;
    // Dashes are multiples of the pen's width, but of 40 units at least: with a pen of 10, {3, 1}
    // becomes 120 and 40.
    for (const double dash : pen.dashes) dashes.push_back(dash * std::max(width_of(pen), thinnest_dash));
    if (dashes.empty()) return {};
    // The average length of a dash with its gap, also for an odd number of entries: 120 and 40
    // give 160.
    const double period = 2 * std::reduce(dashes.begin(), dashes.end()) / dashes.size();
    if (!budget.afford(Tariff::of_dashes(path, period, width_of(pen)))) return {};
    return dashes;
}

void stroke(cairo_t* cairo, const Pen& pen, std::span<const double> dashes = {}) {
    set_color(cairo, pen.color);
    cairo_set_line_width(cairo, width_of(pen));
    // An empty list turns dashes off, so those of an earlier mark do not live on.
    cairo_set_dash(cairo, dashes.data(), static_cast<int>(dashes.size()), 0);
    cairo_stroke(cairo);
}

/// Straight, if it cannot be afforded.
Path wave(const Path& line, const Pen& pen, Budget& budget) {
    constexpr double most_bends = 400;
    const Point from = line.points.front(), way = line.points.back() - from;
    // At least one bend, so a line without length does not divide by zero below. Beyond 400 the
    // bends grow longer instead of more: 100,000 units at a bend of 100 make 400 bends of 250. The
    // caller makes sure that pen.bend is above zero.
    const int bends = static_cast<int>(std::clamp(way.length() / pen.bend, 1.0, most_bends));
    if (!budget.afford(Tariff::of_curves(bends, way.length() / bends, pen.width))) return line;
    const Point step = way * (1.0 / bends);
    Path path;
    path.line_to(from);
    for (int bend = 0; bend < bends; ++bend) {
        // The bends swing to either side in turn, by 0.45 of their length at the control points.
        const Point start = from + step * bend, swing = step.across() * (bend % 2 ? 0.45 : -0.45);
        path.curve_to(start + step * 0.35 + swing, start + step * 0.65 + swing, start + step);
    }
    return path;
}

void show(cairo_t* cairo, const Figure& figure, Budget& budget) {
    // Transparency runs from 0 to 255: 51 gives an opacity of 0.8. It applies to the paint alone;
    // the pen stays opaque.
    std::visit([&](const auto& paint) { fill(cairo, figure.path, paint, 1 - figure.transparency / 255.0); },
               figure.paint);
    if (!figure.pen) return;
    // Traced anew, since filling has used up the path.
    if (figure.pen->bend > 0) trace(cairo, wave(figure.path, *figure.pen, budget));
    else trace(cairo, figure.path);
    stroke(cairo, *figure.pen, dashes_of(*figure.pen, figure.path, budget));
}

// ---- Texts

/// Makes the outlines of the glyphs the path, if they can be afforded. Only tracing them tells how many curves they
/// have.
bool trace(cairo_t* cairo, std::span<const cairo_glyph_t> glyphs, Point em, double pen_width, Budget& budget) {
    // Paid in two parts: a flat price before Cairo makes the outlines, then one for the curves
    // that they turn out to have.
    if (!budget.afford(Tariff::traced_glyph * glyphs.size())) return false;
    cairo_glyph_path(cairo, glyphs.data(), static_cast<int>(glyphs.size()));
    const Handle<cairo_path_t, cairo_path_destroy> path(cairo_copy_path(cairo));
    constexpr double entries_of_curve = 4;
    // A curve takes four entries in Cairo's list, a header and three points, so 400 entries count
    // as 100 curves.
    if (budget.afford(Tariff::of_curves(path->num_data / entries_of_curve, em.length() / 10, pen_width))) return true;
    // Otherwise the refused outlines would stay in the context and be drawn with the next path.
    cairo_new_path(cairo);
    return false;
}

void show(cairo_t* cairo, const Text& text, Budget& budget) {
    // One glyph that is too far out drops the whole text, since the clusters count on all of its
    // glyphs.
    if (!std::ranges::all_of(text.glyphs, is_near, &Text::Glyph::at)) return;
    std::vector<cairo_glyph_t> glyphs;
    std::vector<cairo_text_cluster_t> clusters;
    glyphs.reserve(text.glyphs.size());
    clusters.reserve(text.clusters.size());
    for (const auto& [id, at] : text.glyphs) glyphs.push_back({id, at.x, at.y});
    for (const auto& [bytes, count] : text.clusters) clusters.push_back({bytes, count});

    text.face->select(cairo, text.em);
    const Pen pen{text.color, text.em.y / 50};
    const bool is_traced = text.ink != Text::Ink::Solid && trace(cairo, glyphs, text.em, pen.width, budget);
    // Without outlines a shadow is left out, while hollow text falls back to solid text in its own
    // color.
    if (text.ink == Text::Ink::Shadow && !is_traced) return;
    set_color(cairo, text.ink == Text::Ink::Hollow && is_traced ? Color::from_rgb(255, 255, 255) : text.color);
    // Filled as a shape and not shown as text, so its characters do not stand in the file a second
    // time.
    if (text.ink == Text::Ink::Shadow) return cairo_fill(cairo);
    // The clusters tie glyphs to characters, and Cairo wants them to cover both completely;
    // otherwise check() fails the page.
    cairo_show_text_glyphs(cairo, text.characters.data(), static_cast<int>(text.characters.size()), glyphs.data(),
                           static_cast<int>(glyphs.size()), clusters.data(), static_cast<int>(clusters.size()), {});
    // Showing glyphs leaves the current path alone, so the outlines traced above are still there
    // and go on top.
    if (is_traced) stroke(cairo, pen);
}

}  // namespace

// Cairo keeps the address of file_, so the canvas has to stay where it is. The size of 1 by 1 is
// replaced for each page.
Canvas::Canvas() : surface_(cairo_pdf_surface_create_for_stream(append_bytes, &file_, 1, 1)) {
    // The same document gives the same bytes.
    cairo_pdf_surface_set_metadata(surface_.get(), CAIRO_PDF_METADATA_CREATE_DATE, "2000-01-01T00:00:00Z");
}

// The surface is released here and not with the other members, because they go only after the lock
// is given up.
Canvas::~Canvas() {
    if (!holds_fonts_) return;
    const auto lock = Face::lock_cache();
    surface_.reset();
}

// The whole page is priced before the lock is taken, so one that costs too much fails without
// holding up other threads or reaching Cairo.
void Canvas::draw(const Page& page, Budget& budget) {
    Work work = Tariff::page;
    for (const Mark& mark : page.marks) {
        const auto* text = std::get_if<Text>(&mark.content);
        work += text ? tariff_.of(*text, mark.place) : tariff_.of(std::get<Figure>(mark.content), mark.place);
        if (work > most_for_page) throw RenderError(RenderFault::INVALID_CACHE, "too much stands on one page");
    }
    budget.spend(work);

    const auto lock = Face::lock_cache();
    holds_fonts_ = true;
    cairo_pdf_surface_set_size(surface_.get(), page.size.x * points_per_unit, page.size.y * points_per_unit);
    // Declared after the lock, so it is destroyed while the lock is still held.
    const Context cairo(cairo_create(surface_.get()));
    // Still without a matrix, so the size goes in as points.
    cover_unseen(cairo.get(), page.size * points_per_unit);
    for (const Mark& mark : page.marks) {
        if (!is_near(mark.place.origin)) continue;
        const auto [x, y, origin] = mark.place.then({{points_per_unit, 0}, {0, points_per_unit}});
        // Replaces the matrix of the mark before, so places do not add up.
        const cairo_matrix_t place{x.x, x.y, y.x, y.y, origin.x, origin.y};
        cairo_set_matrix(cairo.get(), &place);
        std::visit([&](const auto& content) { show(cairo.get(), content, budget); }, mark.content);
    }
    cairo_show_page(cairo.get());
    check(cairo_status(cairo.get()));
}

// Finishing writes the rest of the file through append_bytes(), so file_ is complete only after
// it. It is then moved out, and the canvas can draw no more.
std::string Canvas::finish() {
    const auto lock = Face::lock_cache();
    cairo_surface_finish(surface_.get());
    check(cairo_surface_status(surface_.get()));
    return std::move(file_);
}

}  // namespace quirebox::pdf
