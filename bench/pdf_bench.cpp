// Rendering a package, against what Cairo alone takes to show the same glyphs; whether long documents take longer for
// each page than short ones; how much of its budget the longest takes; and finding fonts, against reading their files.
#include "convert/to_pdf.h"
#include "document.h"
#include "foundation/file.h"
#include "measure.h"
#include "pdf/layout/pages.h"

using namespace quirebox;

namespace {

const std::filesystem::path font_folder = "/usr/share/fonts/truetype/nanum";

/// Pages of running text.
std::string make_text_package(std::size_t pages) {
    Document document = make_document(pages);
    for (Paragraph& paragraph : document.sections[0].paragraphs)
        std::erase_if(paragraph.runs, [](const Run& run) {
            return std::holds_alternative<Box<Table>>(run.content) || std::holds_alternative<Box<Image>>(run.content);
        });
    return make_package(document);
}

ConvertedToPdf to_pdf(const std::string& package) {
    return convert_to_pdf(package, pdf::Renderer({.font_dirs = {font_folder}, .degraded = true}));
}

/// The pages of a package, with the fonts and pictures that they show.
struct LaidOut {
    explicit LaidOut(const std::string& package) : decoded(decode_hwpx(package)) {
        pdf::lay_out_pages(decoded.document, decoded.style_store, fonts, gallery, faults, budget,
                           [&](pdf::Page&& page) { pages.push_back(std::move(page)); });
    }

    std::string draw(pdf::Budget& account) const {
        pdf::Canvas canvas;
        for (const pdf::Page& page : pages) canvas.draw(page, account);
        return canvas.finish();
    }

    HwpxDecoded decoded;
    pdf::Faults faults{{.degraded = true}};
    pdf::Budget budget{0, faults};
    pdf::Fonts fonts{pdf::find_fonts({{font_folder}}), faults, budget};
    pdf::JpegReader jpeg;
    pdf::Gallery gallery{decoded.style_store, decoded.images, jpeg, faults, budget};
    std::vector<pdf::Page> pages;
};

void compare_with_cairo(const std::string& package) {
    const LaidOut text(package);
    const auto draw = [&] {
        pdf::Budget budget(0, text.faults);
        return text.draw(budget);
    };
    const auto [whole, cairo] = measure([&] { return to_pdf(package); }, draw);
    std::printf("%zu pages of text: %.0f a second\n", text.pages.size(),
                static_cast<double>(text.pages.size()) / whole);
    report("package to PDF", whole, "placed glyphs to PDF", cairo, 2);
}

/// For ten times as many pages in a file of that many times the size.
void report_budget(const std::string& package) {
    LaidOut text(package);
    text.draw(text.budget);
    const pdf::Budget larger(10 * package.size(), text.faults);
    const double share = 10 * text.budget.spent() / larger.limit();
    std::printf("%zu pages of text: %.2f of the budget; goal at most 0.5: %s\n", 10 * text.pages.size(), share,
                share <= 0.5 ? "met" : "MISSED");
}

std::size_t read_font_files() {
    std::size_t size = 0;
    for (const auto& entry : std::filesystem::directory_iterator(font_folder))
        size += File::open(entry)->read_all()->size();
    return size;
}

}  // namespace

int main() {
    const std::string hundred = make_text_package(100), thousand = make_text_package(1000);
    compare_with_cairo(hundred);

    const auto [few, many] = measure([&] { return to_pdf(hundred); }, [&] { return to_pdf(thousand); });
    report("a page of 1000", many / 1000, "a page of 100", few / 100, 1.2);
    report_budget(thousand);

    const auto [finding, reading] = measure([] { return pdf::find_fonts({{font_folder}}); }, read_font_files);
    report("finding fonts", finding, "reading their files", reading, 0.2);
}
