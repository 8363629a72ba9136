#include "pdf/renderer.h"

#include <cstdlib>

#include "core/walk.h"
#include "pdf/layout/pages.h"

namespace quirebox::pdf {
namespace {

std::vector<FontFolder> font_folders(const ToPdfOptions& options) {
    std::vector<FontFolder> folders;
    for (const std::filesystem::path& path : options.font_dirs) folders.push_back({path});
    const auto add = [&](const std::filesystem::path& path) { folders.push_back({path, false}); };
    if (options.discovery != FontDiscovery::Explicit) add("/opt/hnc");
    if (options.discovery != FontDiscovery::Platform) return folders;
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

}  // namespace

Renderer::Renderer(const ToPdfOptions& options)
    : tolerance_{options.degraded, !options.partial_cache_reject}, folders_(font_folders(options)) {
    Face::prepare_libraries();
}

Rendered Renderer::render(const HwpxDecoded& package, std::size_t file_size) && {
    Faults faults(tolerance_);
    Budget budget(file_size, faults);
    pay_for_reading(package, budget);
    Fonts fonts(find_fonts(folders_), faults, budget);
    Gallery gallery(package.style_store, package.images, jpeg_, faults, budget);
    const std::unique_ptr canvas = std::move(canvas_);  // to end before its fonts, also on a fault
    const std::size_t pages = lay_out_pages(package.document, package.style_store, fonts, gallery, faults, budget,
                                            [&](const Page& page) { canvas->draw(page, budget); });
    return {canvas->finish(), pages, std::move(faults.warnings)};
}

}  // namespace quirebox::pdf
