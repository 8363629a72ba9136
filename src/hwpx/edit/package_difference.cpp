/*
 * Compares two decoded packages in three steps, document, style store and images, and stops at the
 * first that differs. For a rewritten package the two sides are first brought level: additions to
 * the document are taken out of the rewritten one, and default styles are added to a copy of the
 * original's. What still differs then is a change to what the original held.
 */
#include "hwpx/edit/package_difference.h"

#include "core/style_defaults.h"
#include "core/walk.h"
#include "json/exchange.h"

namespace quirebox {
namespace {

std::optional<PackageDifference> compare(const HwpxDecoded& left, const HwpxStyleStore& left_styles,
                                         const HwpxDecoded& right) {
    if (auto path = first_difference(left.document, right.document, "layout_cache"); !path.empty())
        return PackageDifference{"document", std::move(path)};
    if (auto path = first_difference(left_styles, right.style_store); !path.empty())
        return PackageDifference{"style_store", std::move(path)};
    // Images are not part of a JSON tree, so a fixed text stands in for the path.
    if (left.images != right.images) return PackageDifference{"image_store", "(image payloads)"};
    return {};
}

template <class T>
void take_back(const std::optional<T>& original, std::optional<T>& rewritten) {
    // Only additions are undone. A value that both have stays and is compared, and one that the
    // rewrite lost still shows up as a difference.
    if (!original) rewritten.reset();
}

void take_back(const Section& original, Section& rewritten) {
    take_back(original.visibility, rewritten.visibility);
    take_back(original.line_number_shape, rewritten.line_number_shape);
    take_back(original.page_border_fills, rewritten.page_border_fills);
    take_back(original.begin_num, rewritten.begin_num);
    // This is a list, so being empty takes the place of being absent.
    if (original.column_changes.empty()) rewritten.column_changes.clear();
}

void take_back(const Image& original, Image& rewritten) {
    take_back(original.out_margin, rewritten.out_margin);
    take_back(original.crop, rewritten.crop);
}

void take_back(const Document& original, Document& rewritten) {
    // The shorter count keeps both indexes in range; a section too many or too few is left for
    // compare to find.
    for (std::size_t i = 0; i < std::min(original.sections.size(), rewritten.sections.size()); ++i)
        take_back(original.sections[i], rewritten.sections[i]);

    std::vector<const Image*> images;
    for_each_image(original, [&](const Image& image) { images.push_back(&image); });
    auto next = images.begin();
    for_each_image(rewritten, [&](Image& image) {
        // Images are paired by their order in the walk. When the original has no more, the
        // remaining ones stay as they are.
        if (next != images.end()) take_back(**next++, image);
    });
}

}  // namespace

std::optional<PackageDifference> compare_document_projections(const HwpxDecoded& left, const HwpxDecoded& right) {
    return compare(left, left.style_store, right);
}

std::optional<PackageDifference> compare_with_rewrite(const HwpxDecoded& original, HwpxDecoded& rewritten) {
    take_back(original.document, rewritten.document);
    HwpxStyleStore styles = original.style_store;
    complete_style_store(styles);
    return compare(original, styles, rewritten);
}

}  // namespace quirebox
