/*
 * Checks that shape indexes into a registry are turned into indexes into the store built from it.
 * The store and its mapping come first, then the document is changed in place and walked paragraph
 * by paragraph. Paragraphs inside table cells, captions and headers must be reached as well, and
 * an index that the registry lacks must raise an error.
 */
#include "hwpx/writer/style_ids.h"

#include <gtest/gtest.h>

#include "core/walk.h"
#include "hwpx/error.h"

namespace quirebox {
namespace {

Paragraph paragraph(std::uint64_t char_shape, RunContent content = "text") {
    return {.runs = {{std::move(content), {char_shape}}}};
}

}  // namespace

TEST(StyleIds, FollowTheShapesIntoTheStore) {
    const BuiltStyleStore styles = style_store_from_registry({.char_shapes = {{}, {}}, .para_shapes = {{}}});
    const std::vector inner{paragraph(1)};
    const Table table{.rows = {{.cells = {{.paragraphs = inner}}}}};
    const Image image{.caption = Caption{.paragraphs = inner}};
    Document document{.sections = {{.paragraphs = {paragraph(0, table), paragraph(0, image)}, .headers = {{inner}}}}};
    remap_document_style_ids(document, styles);

    std::string found;
    for_each_paragraph(document, [&](Paragraph& paragraph) {
        found += std::to_string(paragraph.para_shape_id.value) + ":" +
                 std::to_string(paragraph.runs[0].char_shape_id.value) + " ";
    });
    // Registry character shapes 0 and 1 land at 7 and 8, paragraph shape 0 at 20. The walk gives
    // each outer paragraph before the one nested in it, and the header last.
    EXPECT_EQ(found, "20:7 20:8 20:7 20:8 20:8 ");

    Document strange{.sections = {{.paragraphs = {paragraph(2)}}}};
    try {
        remap_document_style_ids(strange, styles);
        FAIL() << "a shape was found that the registry does not have";
    } catch (const HwpxError& error) {
        EXPECT_STREQ(error.what(), "registry char_shape index 2 out of bounds (max: 2)");
    }
}

}  // namespace quirebox
