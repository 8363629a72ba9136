/*
 * Rewrites in place the shape ids of paragraphs and runs, using each old id as an index into the
 * built store's places, so a second pass would map them twice.
 */
#include "hwpx/writer/style_ids.h"

#include "core/walk.h"

namespace quirebox {

void remap_document_style_ids(Document& document, const BuiltStyleStore& styles) {
    const auto replace = [](auto& id, const auto& places, std::string_view name) {
        id = checked_at(places, id.value, name);
    };
    for_each_paragraph(document, [&](Paragraph& paragraph) {
        replace(paragraph.para_shape_id, styles.para_shapes, "registry para_shape");
        for (Run& run : paragraph.runs) replace(run.char_shape_id, styles.char_shapes, "registry char_shape");
    });
}

}  // namespace quirebox
