// The place of the first difference: between values of the model, and between packages.
#include <gtest/gtest.h>

#include "hwpx/edit/package_difference.h"
#include "json/exchange.h"

namespace quirebox {
namespace {

// Reads both texts as T and gives the path of the first difference, or an empty string. The last
// argument names a key that is passed over, which is why the row where only layout_cache differs
// expects nothing.
template <class T>
std::string compare(std::string_view left, std::string_view right) {
    return first_difference(from_json<T>(parse_json(left)), from_json<T>(parse_json(right)), "layout_cache");
}

TEST(FirstDifference, IsNamedByItsPath) {
    // Each row carries the instance of compare for its type. Models are given as arrays by
    // position where that is shorter. The offset row also pins a default: an absent offset agrees
    // with 1417, 1417 and first differs from the zeros at index 2.
    static constexpr struct {
        std::string (*compare)(std::string_view, std::string_view);
        std::string_view left, right, expected;
    } cases[] = {
        {compare<Paragraph>, R"([[[{"Text":"a"},0], [{"Text":"b"},0]], 0])",
         R"([[[{"Text":"a"},0], [{"Text":"c"},0]], 0])", "$.runs[1].content.Text"},
        {compare<Paragraph>, "[[], 0]", R"([[[{"Text":"a"},0]], 0])", "$.runs (len 0 vs 1)"},
        {compare<Paragraph>, R"([[[{"Text":"a"},0]], 0])", R"([[[{"InlineText":[[]]},0]], 0])",
         "$.runs[0].content.InlineText"},
        // Of several, the first in the alphabet.
        {compare<Paragraph>, R"([[], 0])", R"([[[{"Text":"a"},0]], 1, true, true])", "$.column_break"},
        {compare<Paragraph>, "[[], 0, false, false, 1]", "[[], 0]", "$.heading_level"},
        {compare<Paragraph>, R"({"runs":[],"para_shape_id":0,"layout_cache":{"lines":[]}})", "[[], 0]", ""},
        {compare<Metadata>, R"({"keywords":[],"extras":{"a":"1","c":"2"}})",
         R"({"keywords":[],"extras":{"a":"1","b":"2"}})", "$.extras.b"},
        {compare<Metadata>, R"({"keywords":[],"extras":{"a":"1"}})", R"({"keywords":[],"extras":{"a":"2","b":""}})",
         "$.extras.a"},
        {compare<PageBorderFillEntry>, R"({"apply_type":"ODD"})", R"({"apply_type":"ODD","offset":[1417,1417,0,0]})",
         "$.offset[2]"},
    };
    for (const auto& [compare, left, right, expected] : cases) EXPECT_EQ(compare(left, right), expected);
}

TEST(FirstDifference, OfPackagesPassesOverSavedLines) {
    HwpxDecoded package, other;
    Image image{.caption = Caption{.paragraphs = {{}}}};
    other.document = {.sections = {{.paragraphs = {{.runs = {{.content = Box(image)}}}}}}};
    // Set only after other has its copy, so the saved lines exist in package alone. Moving this up
    // would make both sides equal and the first check empty of meaning.
    image.caption->paragraphs[0].layout_cache = LayoutCache{};
    package.document = {.sections = {{.paragraphs = {{.runs = {{.content = Box(image)}}}}}}};
    // Captures by reference, so each call compares the packages as they are by then.
    const auto difference = [&] {
        const auto found = compare_document_projections(package, other);
        return found ? std::string(found->part) + " " + found->path : "";
    };
    EXPECT_EQ(difference(), "");
    // The differences pile up and none is taken back. Each new one is reported in place of the one
    // before, which shows the order of comparison: document, then style store, then images.
    other.images["a.png"] = "";
    EXPECT_EQ(difference(), "image_store (image payloads)");
    other.style_store.char_shapes.emplace_back();
    EXPECT_EQ(difference(), "style_store $.char_shapes (len 0 vs 1)");
    // An empty title is not the same as an absent one.
    other.document.metadata.title = "";
    EXPECT_EQ(difference(), "document $.metadata.title");
}

}  // namespace
}  // namespace quirebox
