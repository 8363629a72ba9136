/*
 * Turns a decoded package into the bytes of a PDF, with one budget and one record of faults shared
 * by every stage. The constructor settles the font folders and prepares the libraries. `render`
 * then charges for the reading already done, mends the saved lines, sets up fonts and pictures,
 * and has the layout hand over each page through a callback that checks it for lost text and draws
 * it. Since the canvas is moved out on the way, a renderer serves one document.
 */
#include "pdf/renderer.h"

#include <cstdlib>

#include "core/walk.h"
#include "foundation/text.h"
#include "pdf/layout/line.h"
#include "pdf/layout/pages.h"
#include "pdf/layout/placeholder_lines.h"

namespace quirebox::pdf {
namespace {

// The caller's folders come first, and all others are added with `false` as their second value.
// Each wider kind of discovery includes the one before, so Hancom leaves with one extra folder and
// Platform goes on.
std::vector<FontFolder> font_folders(const ToPdfOptions& options) {
    std::vector<FontFolder> folders;
    for (const std::filesystem::path& path : options.font_dirs) folders.push_back({path});
    const auto add = [&](const std::filesystem::path& path) { folders.push_back({path, false}); };
    if (options.discovery != FontDiscovery::Explicit) add("/opt/hnc");
    if (options.discovery != FontDiscovery::Platform) return folders;
    // An empty HOME is treated like a missing one, as it would give the relative path ".fonts",
    // which depends on the current directory.
    if (const char* home = std::getenv("HOME"); home && *home) {
        add(std::filesystem::path(home) / ".fonts");
        add(std::filesystem::path(home) / ".local/share/fonts");
    }
    add("/usr/share/fonts");
    add("/usr/local/share/fonts");
    return folders;
}

// ---- Reading the document was work, too, and it stays in memory beside the pages.

constexpr Work for_object = 4000, for_line = 400, for_byte = 8;

// Groups are priced recursively: one that holds two plain controls costs 3 * 4000 = 12,000.
Work price_of_reading(const Control& control) {
    Work work = for_object;
    if (const auto* group = std::get_if<control::Group>(&control))
        for (const Control& child : group->children) work += price_of_reading(child);
    return work;
}

/// Without the paragraphs in it.
Work price_of_reading(const RunContent& content) {
    if (const auto* text = std::get_if<std::string>(&content)) return price::thing + for_byte * text->size();
    const auto* control = std::get_if<Box<Control>>(&content);
    return control ? price_of_reading(**control) : for_object;
}

void pay_for_reading(const HwpxDecoded& package, Budget& budget) {
    for (const auto& [name, file] : package.images) budget.spend(for_byte * file.size());
    for_each_paragraph(package.document, [&](const Paragraph& paragraph) {
        budget.spend(price::thing + (paragraph.layout_cache ? for_line * paragraph.layout_cache->lines.size() : 0));
        for (const Run& run : paragraph.runs) budget.spend(price_of_reading(run.content));
    });
}

// ---- What the pages cannot show

/// Whether a character that would be seen lies wholly beyond the paper.
bool loses_text(const Page& page) {
    const Rect paper{0, 0, page.size.x, page.size.y};
    return std::ranges::any_of(page.marks, [&](const Mark& mark) {
        const auto* text = std::get_if<Text>(&mark.content);
        if (!text || text->ink == Text::Ink::Shadow) return false;
        const auto is_beyond = [&](const Text::Glyph& glyph) {
            // The glyph's box is one em wide and one em high, with its top an ascent above the
            // glyph's origin. Its corners are placed one by one because the mark may be turned,
            // and a glyph whose box still touches the paper is not lost.
            const auto corner = [&](double x, double y) {
                const Point at = mark.place(glyph.at + Point{x * text->em.x, (y - ascent) * text->em.y});
                return Rect{at.x, at.y};
            };
            return !corner(0, 0).with(corner(1, 0)).with(corner(0, 1)).with(corner(1, 1)).overlaps(paper);
        };
        std::string_view characters = text->characters;
        // Characters and glyphs advance together, cluster by cluster: one of two bytes and one
        // glyph moves them by 2 and 1. Both must move before the test, whatever its result. Blank
        // characters are no loss.
        return std::ranges::any_of(text->clusters, [&, glyph = text->glyphs.begin()](const auto& cluster) mutable {
            const std::string_view own = characters.substr(0, cluster.bytes);
            characters.remove_prefix(cluster.bytes);
            const auto first = std::exchange(glyph, glyph + cluster.glyphs);
            return std::any_of(first, glyph, is_beyond) && !trimmed(own).empty();
        });
    });
}

}  // namespace

Renderer::Renderer(const ToPdfOptions& options)
    : tolerance_{options.degraded, !options.partial_cache_reject}, folders_(font_folders(options)) {
    Face::prepare_libraries();
}

Rendered Renderer::render(HwpxDecoded& package, std::size_t file_size) && {
    Faults faults(tolerance_);
    Budget budget(file_size, faults);
    pay_for_reading(package, budget);
    mend_placeholder_lines(package.document, package.style_store);
    Fonts fonts(find_fonts(folders_), faults, budget);
    Gallery gallery(package.style_store, package.images, jpeg_, faults, budget);
    const std::unique_ptr canvas = std::move(canvas_);  // to end before its fonts, also on a fault
    std::size_t pages = 0;
    const auto draw = [&](const Page& page) {
        // Counted before the check, so that the warning numbers pages from 1.
        ++pages;
        if (loses_text(page))
            faults.warnings.push_back({RenderFault::INVALID_CACHE, "text on page " + std::to_string(pages) +
                                                                       " lies beyond the paper and does not show"});
        canvas->draw(page, budget);
    };
    lay_out_pages(package.document, package.style_store, fonts, gallery, faults, budget, draw);
    // Braces evaluate from left to right, so the canvas is finished before the warnings are moved
    // out.
    return {canvas->finish(), pages, std::move(faults.warnings)};
}

}  // namespace quirebox::pdf
