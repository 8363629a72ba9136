// Sections: what they set for their pages, from the model to a package and back, and as others write it.
#include <gtest/gtest.h>

#include "hwpx/reader/decode.h"
#include "hwpx/writer/encode.h"
#include "json/exchange.h"
#include "numbered_values.h"
#include "zip/write.h"

namespace quirebox {
namespace {

/// A section that packages can hold with all that it says.
Section numbered_section(unsigned first) {
    Section section = NumberedValues(first).make<Section>();
    section.page_settings.mirror_margins = false;
    // The remainder keeps the restart type within 0 to 2, so a 5 becomes 2. The shape is used
    // without a check, so the made section must have one.
    section.line_number_shape->restart_type %= 3;
    section.page_number->body_paragraph = first % 2;
    // Page number and regions all point at paragraph 0 for an even `first` and at paragraph 1 for
    // an odd one. At least two headers and two footers must exist here.
    for (HeaderFooter* region : {&section.headers[0], &section.headers[1], &section.footers[0], &section.footers[1]})
        region->body_paragraph = first % 2;
    for (ColumnSettings& columns : section.column_changes) {
        // The distance from the start of the vector is the element's index, so the first change
        // belongs to paragraph 0, the second to paragraph 1.
        columns.body_paragraph = &columns - section.column_changes.data();
        columns.col_line->line_type = BorderLineType::DoubleSlim;
        // 34 is the number that a width of "0.12 mm" is read as in the cases below.
        columns.col_line->width = 34;
    }
    // This copy has to follow the loop, otherwise it would keep the line and paragraph from before
    // the edits and differ from the first change.
    section.column_settings = section.column_changes[0];
    return section;
}

TEST(Sections, ComeBackWithEverythingSet) {
    for (unsigned first = 0; first < 12; ++first) {
        const Document document{.sections = {numbered_section(first)}};
        const HwpxEncoded written = encode_hwpx_package(document, {}, {});
        const HwpxDecoded read = decode_hwpx(written.bytes);
        // A warning on either side fails the test even when the values agree.
        EXPECT_TRUE(written.warnings.empty() && read.warnings.empty());
        EXPECT_EQ(first_difference(document.sections[0], read.document.sections[0]), "") << first;
    }
}

/// The JSON text of a section whose first paragraph holds this, and of the warnings' number.
std::string json_of_section(const std::string& content) {
    const std::string section = "<sec><p><run>" + content + "</run></p></sec>";
    const NewEntry entries[] = {
        {"mimetype", "application/hwp+zip"}, {"Contents/header.xml", "<head/>"}, {"Contents/section0.xml", section}};
    const HwpxDecoded read = decode_hwpx(write_archive(entries));
    // The count follows the closing brace directly, so an expected text ending in `}2` pins both
    // the end of the JSON and two warnings.
    return json_text(to_json(read.document.sections[0])) + std::to_string(read.warnings.size());
}

// A bare secPr gives the default page of 59528 by 84189. Once pagePr is there, a missing margin is
// 0 and a height out of range becomes 84188. Three columns with a gap of 9 get the gaps 9, 9 and
// 0, since nothing follows the last one.
TEST(Sections, AreReadWhateverIsOddOrMissing) {
    static constexpr std::pair<std::string_view, std::string_view> cases[] = {
        {"<secPr/>", R"("page_settings":{"width":59528,"height":84189,"margin_left":5669,)"},
        {"<secPr><pagePr width='7' height='200000000'/></secPr>", R"({"width":7,"height":84188,"margin_left":0,)"},
        {"<secPr><pageBorderFill type='ODD'/></secPr>",
         R"("text_border":"PAPER","header_inside":false,"footer_inside":false,"fill_area":"PAPER","offset":[1417,)"},
        {"<secPr><lineNumberShape restartType='SECTION'/></secPr>", R"("restart_type":2)"},
        {"<secPr><startNum pageStartsOn='odd'/></secPr>", R"("page_starts_on":"Odd"},"text_direction":"Horizontal"}0)"},
        {"<secPr><startNum pageStartsOn='?'/><footNotePr><numbering type='ON_PAGE'/></footNotePr></secPr>",
         R"("text_direction":"Horizontal"}2)"},
        {"<ctrl><colPr colCount='1'/></ctrl><ctrl><colPr colCount='3' sameSz='1' sameGap='9'/></ctrl>",
         R"("columns":[{"width":0,"gap":9},{"width":0,"gap":9},{"width":0,"gap":0}]})"},
        {"<ctrl><colPr colCount='2'><colLine type='?' width=' 0.12 mm' color='?'/></colPr></ctrl>",
         R"("col_line":{"line_type":"Solid","width":34,"color":0})"},
        {"<ctrl><header applyPageType='even'><subList vertAlign='?' textWidth='4294967295'/></header></ctrl>",
         R"("headers":[{"paragraphs":[],"apply_page_type":"Even","vert_align":"Top"}],"text_direction":"Horizontal"}1)"},
        {"<ctrl><pageNum pos='bottom_center' formatType='' sideChar='-'/></ctrl>",
         R"("page_number":{"position":"TopCenter","number_format":"Digit","decoration":"-"},"text_direction":"Horizontal"}1)"},
    };
    for (const auto& [content, expected] : cases) {
        const std::string found = json_of_section(std::string(content));
        EXPECT_NE(found.find(expected), found.npos) << expected << "\nis not in\n" << found;
    }
}

}  // namespace
}  // namespace quirebox
