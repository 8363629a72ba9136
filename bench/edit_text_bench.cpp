// Edits that keep all other bytes, against the work that none of them can do without.
#include "document.h"
#include "hwpx/edit/in_place/fill.h"
#include "hwpx/edit/in_place/paragraphs.h"
#include "hwpx/edit/in_place/patch.h"
#include "hwpx/edit/text_slots.h"
#include "measure.h"
#include "zip/archive.h"

using namespace quirebox;

namespace {

// Times edits that patch a section in place. measure_texts sets filling all fields and patching
// one paragraph against decoding the package plus deflating its section, while measure_paragraphs
// sets inserting and deleting a paragraph against decoding and writing everything. The values made
// here use the names that write_page gives its fields, "name0" for page 0 and so on, so each field
// gets one; export_and_edit prepares the changed section for the patch outside the timing.
std::map<std::string, std::string> values_for(std::size_t pages) {
    std::map<std::string, std::string> values;
    for (std::size_t page = 0; page < pages; ++page) values["name" + std::to_string(page)] = "홍길동";
    return values;
}

ExportedSection export_and_edit(const std::string& package) {
    HwpxDecoded read = decode_hwpx(package, {.sources = true});
    ExportedSection exported{.section = std::move(read.document.sections[0])};
    // The preservation data is built from the section as it was read, so this comes before the
    // change of text. It also needs the sources, which the decoder was asked to keep.
    exported.preservation = build_preservation(exported.section, read.sources[0]);
    exported.section.paragraphs[1].runs[0].content = {"새 글"};
    return exported;
}

void measure_texts(const std::string& package, std::size_t pages) {
    const std::string part = Archive(package).read("Contents/section0.xml");
    const auto values = values_for(pages);
    const ExportedSection edited = export_and_edit(package);
    // An edit frees the document before it returns, so the yardsticks do that, too.
    const auto [decoded, deflated, filled, copied, patched] =
        measure([&] { return decode_hwpx(package).warnings; }, [&] { return deflate(part); },
                [&] { return fill_fields(package, values); }, [&] { return ExportedSection(edited).section_index; },
                [&] { return apply_preserving_patch(package, edited); });
    report("fill of all fields", filled, "decoding and deflating", decoded + deflated, 1.3);
    // Taking off the time of the copy leaves the patching proper: 60 ms less 10 ms, against 25 +
    // 25 ms, gives a ratio of 1.
    report("patch, its tree aside", patched - copied, "decoding and deflating", decoded + deflated, 1.3);
}

void measure_paragraphs(const std::string& package) {
    const auto [rewritten, inserted, deleted] =
        measure([&] { return make_package(decode_hwpx(package, {.images = true}).document); },
                [&] { return insert_paragraphs(package, 0, 1, true, {"새 문단"}); },
                [&] { return delete_paragraphs(package, 0, {1}); });
    report("insert_para", inserted, "decoding and writing", rewritten, 2.5);
    report("delete_para", deleted, "decoding and writing", rewritten, 2.5);
}

}  // namespace

int main() {
    constexpr std::size_t pages = 1000;
    const std::string package = make_package(make_document(pages));
    measure_texts(package, pages);
    measure_paragraphs(package);

    const std::string letter = make_package(make_document(100));
    const auto values = values_for(100);
    // With a single function the result has one entry, in seconds; the factor makes it
    // milliseconds.
    std::printf("fill of 100 pages: %.1f ms\n", 1000 * measure([&] { return fill_fields(letter, values); })[0]);
}
