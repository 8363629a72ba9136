#include "hwpx/writer/style_ids.h"

#include <string>
#include <vector>

#include "core/walk.h"
#include "hwpx/error.h"

namespace quirebox {
namespace {

template <class Id>
void replace(Id& id, const std::vector<Id>& places, const char* name) {
    if (id.value >= places.size())
        throw HwpxError(HwpxError::IndexOutOfBounds, {name, std::to_string(id.value), std::to_string(places.size())});
    id = places[id.value];
}

}  // namespace

void refer_to_store(Document& document, const BuiltStyleStore& styles) {
    for_each_paragraph(document, [&](Paragraph& paragraph) {
        replace(paragraph.para_shape_id, styles.para_shapes, "registry para_shape");
        for (Run& run : paragraph.runs) replace(run.char_shape_id, styles.char_shapes, "registry char_shape");
    });
}

}  // namespace quirebox
