#include "hwpx/edit/package_difference.h"

#include "json/exchange.h"

namespace quirebox {

std::optional<PackageDifference> compare_document_projections(const HwpxDecoded& left, const HwpxDecoded& right) {
    if (auto path = first_difference(left.document, right.document, "layout_cache"); !path.empty())
        return PackageDifference{"document", std::move(path)};
    if (auto path = first_difference(left.style_store, right.style_store); !path.empty())
        return PackageDifference{"style_store", std::move(path)};
    if (left.images != right.images) return PackageDifference{"image_store", "(image payloads)"};
    return {};
}

}  // namespace quirebox
