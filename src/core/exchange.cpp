/*
 * Readies a document for export in two steps on the caller's own object.
 */
#include "core/exchange.h"

#include "core/picture_size.h"
#include "core/walk.h"

namespace quirebox {

void prepare_for_export(Document& document) {
    name_reference_targets(document);
    set_images_upright(document);
}

}  // namespace quirebox
