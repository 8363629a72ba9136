// The JSON form of controls, shapes and the exchange envelopes where it is odd.
#include "core/control.h"

#include <gtest/gtest.h>

#include <limits>

#include "core/error.h"
#include "core/exchange.h"
#include "json_check.h"

namespace quirebox {
namespace {

// A JSON text and what reading it and writing it again must give: the JSON as the writer forms it,
// or the message of the error when the text is refused. Both views point at string literals, so
// the tables can be constexpr.
struct Case {
    std::string_view text;
    std::string_view expected;
};

}  // namespace

// The output follows the writer's order of keys, not that of the input: the Footnote given with
// paragraphs first comes back with inst_id first. An absent caption comes back as null, while the
// null placement is left out.
TEST(ControlJson, FillsInWhatIsAbsentAndNamesWhatIsMissing) {
    // In the error rows a bad value is reported ahead of fields that are absent: the TextBox with
    // a null text_vertical_align has no paragraphs either, yet the message is about the null. The
    // inst_id 18446744073709551615 must come back digit for digit, which a detour through a double
    // would not allow.
    static constexpr Case cases[] = {
        // What an absent or a null key gives, and which keys are left out again.
        {R"({"TextBox":{"paragraphs":[],"width":1,"height":2,"placement":null}})",
         R"({"TextBox":{"paragraphs":[],"width":1,"height":2,"caption":null,"style":null,)"
         R"("text_vertical_align":"Top"}})"},
        {R"({"Footnote":{"paragraphs":[],"inst_id":18446744073709551615}})",
         R"({"Footnote":{"inst_id":18446744073709551615,"paragraphs":[]}})"},
        {R"({"Group":{"children":[{"InlinePageNumber":{"kind":"TotalPages"}}],"width":0,"height":0}})",
         R"({"Group":{"children":[{"InlinePageNumber":{"kind":"TotalPages"}}],"width":0,"height":0,"inst_id":null}})"},
        {R"({"EmbeddedChart":{"chart_xml":"","ole_bytes":[0,255],"width":0,"height":0}})",
         R"({"EmbeddedChart":{"chart_xml":"","ole_bytes":[0,255],"width":0,"height":0}})"},
        {R"({"Equation":{"script":"a","width":1,"height":1,"base_line":85,"text_color":0,"font":""}})",
         R"({"Equation":{"script":"a","width":1,"height":1,"base_line":85,"text_color":0,"font":"","inst_id":null}})"},

        // Values that may carry something.
        {R"({"PathField":{"command":{"Unknown":"$F"},"display_text":""}})",
         R"({"PathField":{"command":{"Unknown":"$F"},"display_text":""}})"},
        {R"({"CrossRef":{"target":{"Raw":"#12"},"ref_type":{"Unknown":9},"content_type":"Page",)"
         R"("as_hyperlink":false,"display_text":""}})",
         R"({"CrossRef":{"target":{"Raw":"#12"},"ref_type":{"Unknown":9},"content_type":"Page",)"
         R"("as_hyperlink":false,"display_text":""}})"},

        // Errors.
        {R"({"Footnote":{}})", "missing field `paragraphs`"},
        {R"({"Endnote":[]})", "invalid type: sequence, expected struct variant"},
        {R"("PageHiding")", "invalid type: unit variant, expected struct variant"},
        {R"({"TextBox":{"text_vertical_align":null}})", "invalid type: null, expected string or map"},
        {R"({"EmbeddedChart":{"ole_bytes":[256]}})", "invalid value: integer `256`, expected u8"},
        {R"({"TextArt":{"inst_id":-1}})", "invalid value: integer `-1`, expected u64"},
        {R"({"Dutmal":{"metadata":[]}})", "invalid length 0, expected struct DutmalMetadata with 1 element"},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(reread<Control>(text), expected) << text;
}

TEST(ControlJson, WritesStylesInFullAndWhatIsNotFiniteAsNull) {
    // The float 0.1F is widened to a double before it is written, hence 0.10000000149011612 in the
    // expected text and not 0.1.
    ShapeStyle style{.line_style = LineStyle::None, .rotation = 0.1F, .flip = Flip::None};
    // Each color stop is written as a pair, so color 255 at 0 becomes [255,0]. The type and the
    // angle are not set here and come out as Linear and 0.
    style.fill = fill::Gradient{.colors = {{{255}, 0}, {{16711680}, 100}}};
    EXPECT_EQ(json_text(to_json(style)),
              R"({"line_color":null,"fill_color":null,"line_width":null,"line_style":"None",)"
              R"("rotation":0.10000000149011612,"flip":"None","head_arrow":null,"tail_arrow":null,)"
              R"("fill":{"Gradient":{"gradient_type":"Linear","angle":0,"colors":[[255,0],[16711680,100]]}},)"
              R"("drop_cap_style":"None"})");

    // The closing bracket is left off so that a tenth value can be added. An array is read by
    // position, in the order of the keys above, so the nine nulls stand for line_color up to fill.
    const std::string nine_nulls = "[null,null,null,null,null,null,null,null,null";
    // A null gives a field its default, and the tenth value may be missing: nine elements are
    // enough for a style of ten fields.
    EXPECT_EQ(from_json<ShapeStyle>(parse_json(nine_nulls + "]")), ShapeStyle{});
    EXPECT_EQ(from_json<ShapeStyle>(parse_json(nine_nulls + R"(,"TRIPLE_LINE"])")).drop_cap_style,
              DropCapStyle::TripleLine);

    // JSON has no NaN, so it is written as null, but null is refused where a number is read. Such
    // a series can be written and not read back.
    constexpr double nan = std::numeric_limits<double>::quiet_NaN();
    const std::string series = json_text(to_json(ChartSeries{"a", {1, nan, 3.5}}));
    EXPECT_EQ(series, R"({"name":"a","values":[1.0,null,3.5]})");
    EXPECT_EQ(reread<ChartSeries>(series), "invalid type: null, expected f64");
}

// Lines are moved so that their box begins at 0, 0: from 1000, 2000 to 400, 2500 becomes 600, 0 to
// 0, 500 in a box of 600 by 500. Curves and polygons keep their points. The smallest box differs
// too: the level line of length 80 gets 100 by 100 and the curve with equal points 1 by 1, while
// the upright polygon keeps width 0.
TEST(DrawnControls, GetABoxAroundTheirPoints) {
    using Points = std::vector<ShapePoint>;
    // Gives the two-point functions the signature of Control::curve and Control::polygon, so that
    // one table serves them all. It captures nothing, which lets it convert to the function
    // pointer in the table. Rows that use it need at least two points, as the indexes are not
    // checked.
    constexpr auto line = [](Points points) { return Control::line(points[0], points[1]); };
    constexpr auto connector = [](Points points) { return Control::connect_line(points[0], points[1]); };
    // These are 4294967295 apart, more than an int32 holds. The line's end then stops at
    // 2147483647, whereas the polygon is refused.
    constexpr std::int32_t low = INT32_MIN, high = INT32_MAX;
    const struct {
        Control (*make)(Points points);
        Points points;
        std::string_view expected;
    } cases[] = {
        {line,
         {{1000, 2000}, {400, 2500}},
         R"({"Line":{"start":{"x":600,"y":0},"end":{"x":0,"y":500},"width":600,"height":500,)"
         R"("caption":null,"style":null}})"},
        {line,
         {{-50, 10}, {30, 10}},
         R"({"Line":{"start":{"x":0,"y":0},"end":{"x":80,"y":0},"width":100,"height":100,)"
         R"("caption":null,"style":null}})"},
        {line,
         {{low, 0}, {high, 1}},
         R"({"Line":{"start":{"x":0,"y":0},"end":{"x":2147483647,"y":1},"width":100,"height":100,)"
         R"("caption":null,"style":null}})"},
        {connector,
         {{1, 1}, {1, 1}},
         "Invalid document structure in Control::connect_line: start and end points are identical (degenerate line)"},
        {Control::curve,
         {{5, 5}, {5, 5}},
         R"({"Curve":{"points":[{"x":5,"y":5},{"x":5,"y":5}],"segment_types":["Curve"],"width":1,"height":1,)"
         R"("caption":null,"style":null}})"},
        {Control::curve, {}, "Invalid document structure in Control::curve: curve requires at least 2 points, got 0"},
        {Control::polygon,
         {{0, 0}, {0, 10}, {0, 20}},
         R"({"Polygon":{"vertices":[{"x":0,"y":0},{"x":0,"y":10},{"x":0,"y":20}],"width":0,"height":20,)"
         R"("paragraphs":[],"caption":null,"style":null,"text_vertical_align":"Top"}})"},
        {Control::polygon,
         {{low, low}, {high, high}, {0, 0}},
         "Invalid document structure in Control::polygon: bounding box width 2147483647 exceeds HwpUnit range"},
    };
    for (const auto& row : cases) {
        std::string made;
        // Both outcomes land in the same string, so one column can hold either the JSON or the
        // message. An exception of another type is not caught and fails the test.
        try {
            made = json_text(to_json(row.make(row.points)));
        } catch (const CoreError& error) {
            made = error.what();
        }
        EXPECT_EQ(made, row.expected);
    }
}

TEST(EnvelopeJson, LeavesOutWhatIsAbsentYetNeedsItInArrays) {
    // Absent styles leave no key behind in the object form, not even one with null.
    EXPECT_EQ(json_text(to_json(ExportedDocument{})).find("styles"), std::string::npos);
    static constexpr std::string_view document = R"({"sections":[],"metadata":{"keywords":[],"extras":{}}})";
    // The rest brings its own comma: ",null" gives an array of two elements, an empty rest an
    // array of one.
    const auto array = [](std::string_view rest) { return "[" + std::string(document) + std::string(rest) + "]"; };
    // In an array the place of the styles must be filled, and null there means the same as the
    // absent key. Without it the length is wrong and the array is refused.
    EXPECT_EQ(from_json<ExportedDocument>(parse_json(array(",null"))), ExportedDocument{});
    EXPECT_EQ(reread<ExportedDocument>(array("")),
              "invalid length 1, expected struct ExportedDocument with 2 elements");

    // An object without preservation_version reads as version 0, but the array form needs all four
    // places. Arrays may be nested, as the slot in the third row shows; its locator then gets null
    // for the two content bounds that were not given.
    static constexpr Case cases[] = {
        {R"({"section_path":"a","section_sha256":"","text_slots":[]})",
         R"({"preservation_version":0,"section_path":"a","section_sha256":"","text_slots":[]})"},
        {R"([2])", "invalid length 1, expected struct SectionPreservation with 4 elements"},
        {R"([2,"a","b",[["p","t",false,{"TextElement":{"element_start":1,"element_end":9}}]]])",
         R"({"preservation_version":2,"section_path":"a","section_sha256":"b","text_slots":[{"path":"p",)"
         R"("original_text":"t","has_inline_markup":false,"locator":{"TextElement":{"element_start":1,)"
         R"("element_end":9,"content_start":null,"content_end":null}}}]})"},
        {R"([2,"a","b",[["p","t",false,{"EmptyRun":{"run_start":-1}}]]])",
         "invalid value: integer `-1`, expected usize"},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(reread<SectionPreservation>(text), expected) << text;
}

TEST(EnvelopeSchema, DescribesSectionsButNotStyles) {
    const Json schema = json_schema<ExportedSection>();
    const auto* properties = schema.find("properties")->get<Json::Object>();
    // Stops the test here on a wrong count, because the next check indexes the third property. The
    // properties are a sequence in a fixed order.
    ASSERT_EQ(properties->size(), 3U);
    EXPECT_EQ(json_text((*properties)[2].value),
              R"({"description":"Optional preservation metadata for byte-preserving section patching.",)"
              R"("anyOf":[{"$ref":"#/$defs/SectionPreservation"},{"type":"null"}]})");
    // The third property may be absent, so it is missing from this list, and its schema also
    // allows null.
    EXPECT_EQ(json_text(*schema.find("required")), R"(["section_index","section"])");
    // A type that only the styles would need must not turn up among the definitions.
    EXPECT_EQ(schema.find("$defs")->find("HwpxStyleStore"), nullptr);
    const Json* index = schema.find("properties")->find("section_index");
    EXPECT_EQ(json_text(*index),
              R"({"description":"Which section index this was extracted from.","type":"integer","format":"uint",)"
              R"("minimum":0})");
}

}  // namespace quirebox
