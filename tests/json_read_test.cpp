// What the readers of the model accept besides what is written, and how they refuse the rest.
#include <gtest/gtest.h>

#include "core/document.h"
#include "core/style_store.h"
#include "json/exchange.h"

namespace quirebox {

/// The fault of reading a T; "" when there is none.
template <class T>
std::string fault(std::string_view text) {
    // Parsing happens inside the try as well, so a JsonError from either step comes back as its
    // message. Any other exception passes through and fails the test.
    try {
        from_json<T>(parse_json(text));
    } catch (const JsonError& error) {
        return error.what();
    }
    return "";
}

// The number rows separate form from range. A fraction or an exponent makes a number floating
// point even when its value is whole, as in 5.0 or 1e16, and so does -0, since an integer cannot
// keep that sign. The range of the C++ type is checked before that of the unit: 3000000000 is
// refused as an i32, while 100000001 fits an i32 and is refused only as a HwpUnit. In the other
// direction, an f64 takes integers: [1, -2, 2.5] is read without a fault.
TEST(Reading, RefusesWithTheReason) {
    // The rows for records fix what is tolerated: unknown keys are skipped, a repeated key is no
    // fault, and an array may end early once the remaining fields have fallbacks, as "[[], 0]"
    // does for a Paragraph. A null is still refused where a plain value is expected, even if the
    // field could be left out. Names are matched exactly, so "top" is not "Top". DropCapStyle has
    // rules of its own: it also takes "DOUBLE_LINE", yet only as a string and never as a map with
    // a single key.
    const struct {
        // Each fault<T> has the same signature, so a plain function pointer lets rows for
        // different types share one table.
        std::string (*fault)(std::string_view text);
        // An empty message means that the text must be accepted. Control characters are written as
        // JSON escapes, because a real zero character would end the view early when it is made
        // from a literal.
        std::string_view text, message;
    } cases[] = {
        // Numbers
        {fault<ShapePoint>, "[5.0, 0]", "invalid type: floating point `5.0`, expected i32"},
        {fault<ShapePoint>, "[-0, 0]", "invalid type: floating point `-0.0`, expected i32"},
        {fault<ShapePoint>, "[1e16, 0]", "invalid type: floating point `1e+16`, expected i32"},
        {fault<ShapePoint>, "[\"5\", 0]", "invalid type: string \"5\", expected i32"},
        {fault<ShapePoint>, "[2147483648, 0]", "invalid value: integer `2147483648`, expected i32"},
        {fault<ShapePoint>, "[-2147483649, 0]", "invalid value: integer `-2147483649`, expected i32"},
        {fault<InlineTabAttr>, "[0, 256, 0]", "invalid value: integer `256`, expected u8"},
        {fault<InlineTabAttr>, "[0, -1, 0]", "invalid value: integer `-1`, expected u8"},
        {fault<InlineTabAttr>, "[100000000, 0, 0]", ""},
        {fault<InlineTabAttr>, "[100000001, 0, 0]",
         "HwpUnit out of range: 100000001 (must be in [-100000000, 100000000])"},
        {fault<InlineTabAttr>, "[3000000000, 0, 0]", "invalid value: integer `3000000000`, expected i32"},
        {fault<ChartSeries>, "[\"\", [1, -2, 2.5]]", ""},
        {fault<ChartSeries>, "[\"\", [null]]", "invalid type: null, expected f64"},
        {fault<Paragraph>, "{\"style_id\": -1}", "invalid value: integer `-1`, expected usize"},
        // Texts and lists
        {fault<ChartSeries>, "[true, []]", "invalid type: boolean `true`, expected a string"},
        {fault<ChartSeries>, "[\"\", {}]", "invalid type: map, expected a sequence"},
        {fault<Metadata>, "{\"extras\": {\"a\": 1}}", "invalid type: integer `1`, expected a string"},
        {fault<Metadata>, "{\"extras\": null}", "invalid type: null, expected a map"},
        {fault<Metadata>, "{\"keywords\": \"\\\"\\\\\\t\\u0000\\u0007\\u00ad\\u0301가\"}",
         "invalid type: string \"\\\"\\\\\\t\\0\\u{7}\\u{ad}\\u{301}가\", expected a sequence"},
        // Arrays of a fixed length
        {fault<PageBorderFillEntry>, "{\"offset\": [1, 2, 3]}", "invalid length 3, expected an array of length 4"},
        {fault<PageBorderFillEntry>, "{\"offset\": [1, 2, 3, 4, 5]}",
         "invalid length 5, expected fewer elements in array"},
        {fault<PageBorderFillEntry>, "{\"offset\": [1, null]}", "invalid type: null, expected i32"},
        {fault<PageBorderFillEntry>, "{\"offset\": 1}", "invalid type: integer `1`, expected an array of length 4"},
        {fault<Fill>, "{\"Gradient\": {\"colors\": [[1]]}}", "invalid length 1, expected a tuple of size 2"},
        // Records
        {fault<ShapePoint>, "null", "invalid type: null, expected struct ShapePoint"},
        {fault<ShapePoint>, "{}", "missing field `x`"},
        {fault<ShapePoint>, "{\"y\": 1, \"z\": [{}], \"x\": 1, \"x\": 2}", ""},
        {fault<ShapePoint>, "[1]", "invalid length 1, expected struct ShapePoint with 2 elements"},
        {fault<ShapePoint>, "[1, 2, 3]", "invalid length 3, expected fewer elements in array"},
        {fault<InlineText>, "[]", "invalid length 0, expected struct InlineText with 1 element"},
        {fault<Paragraph>, "{\"runs\": [], \"para_shape_id\": 0, \"page_break\": null}",
         "invalid type: null, expected a boolean"},
        {fault<Paragraph>, "[[], 0]", ""},
        {fault<HwpxBorderFill>, "{\"slash\": null}", "invalid type: null, expected struct HwpxDiagonalLine"},
        // Enumerations
        {fault<Caption>, "{\"side\": 3}", "invalid type: integer `3`, expected string or map"},
        {fault<Caption>, "{\"side\": {}}", "invalid value: map, expected map with a single key"},
        {fault<Caption>, "{\"side\": {\"Top\": 1}}", "invalid type: integer `1`, expected unit"},
        {fault<Caption>, "{\"side\": \"top\"}",
         "unknown variant `top`, expected one of `Left`, `Right`, `Top`, `Bottom`"},
        {fault<ColumnSettings>, "{\"column_type\": \"\"}", "unknown variant ``, expected `Newspaper` or `Parallel`"},
        {fault<Table>, "{\"page_break\": \"Cell\"}", "unknown variant `Cell`, expected one of `cell`, `table`, `none`"},
        {fault<Image>, "{\"format\": \"Unknown\"}", "invalid type: unit variant, expected newtype variant"},
        {fault<Image>, "{\"format\": {\"Unknown\": null}}", "invalid type: null, expected a string"},
        {fault<ShapeStyle>, "{\"drop_cap_style\": \"DOUBLE_LINE\"}", ""},
        {fault<ShapeStyle>, "{\"drop_cap_style\": \"margin\"}",
         "cannot parse 'margin' as DropCapStyle; valid values: None, DoubleLine, TripleLine, Margin"},
        {fault<ShapeStyle>, "{\"drop_cap_style\": {\"None\": null}}", "invalid type: map, expected a string"},
        // Unions
        {fault<InlineSegment>, "{\"Tab\": [1, 2, 3]}", ""},
        {fault<InlineSegment>, "\"Plain\"", "invalid type: unit variant, expected newtype variant"},
        {fault<Fill>, "\"Solid\"", "invalid type: unit variant, expected struct variant"},
        {fault<Fill>, "{\"Solid\": [1]}", "invalid type: sequence, expected struct variant"},
        {fault<Fill>, "{\"Solid\": {}}", "missing field `color`"},
        {fault<HwpxFill>, "{\"Brush\": {}}", "unknown variant `Brush`, expected `WinBrush`"},
    };
    // EXPECT rather than ASSERT lets the remaining rows run after a mismatch, and the text printed
    // with it identifies the row.
    for (const auto& row : cases) EXPECT_EQ(row.fault(row.text), row.message) << row.text;
}

TEST(Reading, TakesNamesWithAnEmptyContent) {
    // An enumerator without content may be given as its bare name or as a single key with null,
    // and both mean the same value. The table above holds the counterpart, where {"Top": 1} is
    // refused because the content must be empty.
    EXPECT_EQ(
        from_json<Caption>(parse_json(R"({"side": {"Top": null}, "width": null, "gap": 0, "paragraphs": []})")).side,
        CaptionSide::Top);
}

}  // namespace quirebox
