// The document tree: its JSON form, its texts, and what its readers recognise.
#include "core/document.h"

#include <gtest/gtest.h>

#include "json_check.h"

namespace quirebox {
namespace {

// Each row brings its own instance of `reread`, so that different types fit into one table. It
// returns the JSON written again or the message of the error, and both are compared as text.
struct Case {
    std::string (*reread)(std::string_view text);
    std::string_view text;
    std::string_view expected;
};

}  // namespace

// Records may come as objects or as lists of their fields in order: the eight numbers of
// `page_settings` fill width to `footer_margin`, and the remaining three fields get their
// defaults. Null and absent mean the same for an optional field, but not each field is written
// when empty: a paragraph drops its `heading_level`, a table writes its width as null. The extras
// come out sorted by key. A list such as `keywords` is required even where the other fields may be
// absent.
TEST(ModelJson, FillsInWhatIsAbsentAndRefusesWhatIsWrong) {
    static constexpr Case cases[] = {
        {reread<Paragraph>, R"({"runs":[],"para_shape_id":3,"heading_level":null,"style_id":null})",
         R"({"runs":[],"para_shape_id":3,"column_break":false,"page_break":false})"},
        {reread<quirebox::Run>,
         R"({"content":{"InlineText":{"segments":[{"Plain":"a"},{"Tab":[4000,0,1]}]}},"char_shape_id":0})",
         R"({"content":{"InlineText":{"segments":[{"Plain":"a"},{"Tab":{"width":4000,"leader":0,"tab_type":1}}]}},)"
         R"("char_shape_id":0})"},
        {reread<Table>, R"({"rows":[{"cells":[{"paragraphs":[],"col_span":1,"row_span":0,"width":10000}]}]})",
         R"({"rows":[{"cells":[{"paragraphs":[],"col_span":1,"row_span":0,"width":10000,"background":null}],)"
         R"("height":null,"is_header":false}],"width":null,"caption":null,"page_break":"cell","repeat_header":true})"},
        {reread<Image>, R"({"path":"a","width":1,"height":2,"format":{"Unknown":"svg"},"placement":null})",
         R"({"path":"a","width":1,"height":2,"format":{"Unknown":"svg"},"caption":null})"},
        {reread<Section>, R"({"paragraphs":[],"page_settings":[1,2,3,4,5,6,7,8],"master_pages":[]})",
         R"({"paragraphs":[],"page_settings":{"width":1,"height":2,"margin_left":3,"margin_right":4,"margin_top":5,)"
         R"("margin_bottom":6,"header_margin":7,"footer_margin":8,"gutter_type":"LeftOnly","mirror_margins":false,)"
         R"("landscape":false},"master_pages":[],"text_direction":"Horizontal"})"},
        {reread<HeaderFooter>, R"({"paragraphs":[],"apply_page_type":"Odd","text_width":5})",
         R"({"paragraphs":[],"apply_page_type":"Odd","vert_align":"Top","text_width":5})"},
        {reread<BeginNum>, R"({"page_starts_on":"Odd"})",
         R"({"page":1,"footnote":1,"endnote":1,"pic":1,"tbl":1,"equation":1,"page_starts_on":"Odd"})"},
        {reread<PageBorderFillEntry>, R"(["ODD"])",
         R"({"apply_type":"ODD","border_fill_id":1,"text_border":"PAPER","header_inside":false,"footer_inside":false,)"
         R"("fill_area":"PAPER","offset":[1417,1417,1417,1417]})"},
        {reread<Metadata>, R"({"keywords":[],"extras":{"b":"1","a":"2"}})",
         R"({"title":null,"author":null,"subject":null,"description":null,"last_saved_by":null,"keywords":[],)"
         R"("created":null,"modified":null,"extras":{"a":"2","b":"1"}})"},

        {reread<Metadata>, "{}", "missing field `keywords`"},
        {reread<Document>, "1", "invalid type: integer `1`, expected struct DocumentData"},
        {reread<TableCell>, "[[],1,1,1000]", "invalid length 5, expected struct TableCell with 9 elements"},
        {reread<Table>, R"({"rows":[],"page_break":"Cell"})",
         "unknown variant `Cell`, expected one of `cell`, `table`, `none`"},
        {reread<ObjectPlacement>, R"(["Other"])", "invalid type: unit variant, expected newtype variant"},
    };
    for (const auto& [reread, text, expected] : cases) EXPECT_EQ(reread(text), expected) << text;
}

// The text in the table's cell is passed over without leaving a gap, so "Hello" and "a" meet
// directly. A tab within a text becomes a tab character.
TEST(PlainText, JoinsTextsAndPassesOverObjects) {
    Paragraph cell{.runs = {{.content = "hidden"}}};
    const Table table{.rows = {{.cells = {{.paragraphs = {cell}}}}}};
    const InlineText tabbed{{"a", InlineTabAttr{}, "b"}};
    EXPECT_EQ(plain_text(Paragraph{.runs = {{.content = "Hello"}, {.content = table}, {.content = tabbed}}}),
              "Helloa\tb");
    // A memo gives the text it is attached to and not its own content, so "hidden" must not
    // appear.
    const control::Memo memo{.content = {cell}, .anchor_runs = {{.content = "under the memo"}}};
    EXPECT_EQ(plain_text(Paragraph{.runs = {{.content = Control(memo)}, {.content = "."}}}), "under the memo.");
    // An empty text is still a text; only content that is no text gives nothing.
    EXPECT_EQ(as_text(""), "");
    EXPECT_EQ(as_text(table), std::nullopt);
}

TEST(ImageFormat, ShowsInTheFirstBytes) {
    // Makes 18 bytes, just enough for the two fields that are looked at: the offset of the pixels
    // from byte 10 and the size of the header from byte 14. The other bytes are zero, so each
    // field has the value of its one byte. An offset of 14 lies within the 18 bytes, 19 does not.
    const auto bitmap = [](char pixels, char header) {
        std::string bytes = "BM" + std::string(16, '\0');
        bytes[10] = pixels;
        bytes[14] = header;
        return bytes;
    };
    // The signature fills bytes 40 to 43, so the 44 bytes are the shortest that can be recognised;
    // the case with 43 loses its last letter.
    std::string metafile(44, '\0');
    metafile[0] = 1;
    metafile.replace(40, 4, " EMF");
    // Most formats come with a neighbour that is one byte too short or has one byte wrong, and for
    // which nothing may be recognised.
    const std::pair<std::string, std::optional<ImageFormat>> cases[] = {
        {"\x89PNG\r\n\x1A\n", ImageFormat::Png},
        {"\x89PNG\r\n\x1A", {}},
        {"\xFF\xD8\xFF", ImageFormat::Jpeg},
        {"\xFF\xD8", {}},
        {"GIF89a", ImageFormat::Gif},
        {"GIF88a", {}},
        {bitmap(14, 40), ImageFormat::Bmp},
        {bitmap(14, 41), {}},
        {bitmap(19, 40), {}},  // the pixels would begin behind the end
        {metafile, ImageFormat::Emf},
        {metafile.substr(0, 43), {}},
        {"\xD7\xCD\xC6\x9A", ImageFormat::Wmf},
        {"", {}},
    };
    for (const auto& [bytes, format] : cases) EXPECT_EQ(sniff_image_format(bytes), format) << bytes;
}

// Spellings are compared with their case: "CHAR" is known, "char" is not. The unknown one becomes
// Other together with its text, so that it can be written back unchanged.
TEST(OpenSpellings, KeepWhatTheyDoNotKnow) {
    EXPECT_EQ(open_spelling<ObjectRelativeTo>("CHAR"), ObjectRelativeTo::Character);
    const auto other = open_spelling<ObjectRelativeTo>("char");
    EXPECT_EQ(other, OpenText<ObjectRelativeTo>(ObjectRelativeTo::Other, "char"));
    EXPECT_EQ(wire_name(other), "char");
    // An unknown image format is written in small letters, whatever its spelling was.
    EXPECT_EQ(wire_name(OpenText<ImageFormat>(ImageFormat::Unknown, "SVG")), "svg");
}

}  // namespace quirebox
