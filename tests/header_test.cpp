// header.xml and the style store: what one says, the other keeps.
#include <gtest/gtest.h>

#include "core/style_defaults.h"
#include "hwpx/error.h"
#include "hwpx/reader/header.h"
#include "hwpx/writer/header.h"
#include "json/exchange.h"
#include "schema_check.h"

namespace quirebox {
namespace {

// Parses the text and decodes it from its root element. With write_header it forms the round trip
// of the tests, from store to text to store. The parsed document is a local that ends with the
// call, so the returned store is what remains of it.
HwpxStyleStore read_header(std::string xml) {
    const XmlDocument part(std::move(xml));
    return decode_header_xml(read_element<HxHead>(part.root()));
}

// Without first_numbers the encoder is given no start numbers at all, which differs from giving it
// a BeginNum with initial values. The encoder writes into out, and take() hands over the finished
// text.
std::string write_header(const HwpxStyleStore& styles, const std::optional<BeginNum>& first_numbers = {}) {
    XmlWriter out;
    encode_header_xml(styles, 1, first_numbers, out);
    return out.take();
}

/// A store in which no field that header.xml holds has its initial value.
HwpxStyleStore full_store() {
    // Left and diagonal share this line, so an exchange of just these two would go unseen. The
    // right, top and bottom lines differ from it and from each other in type, width and colour, so
    // a mix-up among them shows.
    const HwpxBorderLine line{"DASH", "0.4 mm", "#145297"};
    const HwpxBorderFill borders{.id = 3,
                                 .three_d = true,
                                 .shadow = true,
                                 .center_line = "VERTICAL",
                                 .left = line,
                                 .right = {"SOLID", "0.1 mm", "#000001"},
                                 .top = {"DOT", "0.2 mm", "#000002"},
                                 .bottom = {"WAVE", "0.3 mm", "#000003"},
                                 .diagonal = line,
                                 .slash_type = "CENTER",
                                 .back_slash_type = "ALL",
                                 .slash = {"CENTER", true, false},
                                 .back_slash = {"ALL", false, true}};
    // One kind of fill for each copy: a brush with its hatch, a gradient and a picture, while
    // borders itself goes into the store with none. They keep the same id 3, so entries must not
    // be merged by id on the way.
    HwpxBorderFill solid = borders, gradient = borders, picture = borders;
    solid.fill = WinBrush{"#E5E5E5", "#999999", "0.5"};
    solid.fill_hatch_style = "CROSS";
    // Red is the low byte of a Color, so 0x030201 stands for #010203. Its three unequal bytes show
    // up a reader or writer that turns the order round. The six numbers before the colours differ
    // as well, so no two can change places unnoticed.
    gradient.gradient_fill = HwpxGradientFill{GradientType::Conical, -1, 2, 3, 4, 5, 6, {{1}, {0x030201}}};
    picture.image_fill = HwpxImageFill{"TILE", "image1", -1, 2, "GRAY_SCALE", 3};

    // The seven languages differ in font, ratio and spacing, so a value that ends up at the wrong
    // language shows. The single ratio 95 and spacing -5 repeat the first entries of the lists by
    // language, so the two statements agree.
    HwpxCharShape character{.font_ref = {1, 2, 3, 4, 5, 6, 7},
                            .height = 1100,
                            .text_color = {0x030201},
                            .shade_color = Color{0xFFFFFF},
                            .bold = true,
                            .italic = true,
                            .underline_type = UnderlineType::Top,
                            .underline_shape = UnderlineShape::ThickSlimThick,
                            .underline_color = Color{1},
                            .strikeout_shape = StrikeoutShape::Wave,
                            .strikeout_color = Color{2},
                            .vertical_position = VerticalPosition::Superscript,
                            .outline_type = OutlineType::Solid,
                            .shadow_type = ShadowType::Drop,
                            .emboss_type = EmbossType::Emboss,
                            .engrave_type = EngraveType::Engrave,
                            .emphasis = EmphasisType::HookAbove,
                            .ratio = 95,
                            .spacing = -5,
                            .rel_sz = 80,
                            .char_offset = -10,
                            .use_kerning = true,
                            .use_font_space = true,
                            .border_fill_id = 3,
                            .ratio_by_language = LanguageValues{95, 96, 97, 98, 99, 100, 101},
                            .spacing_by_language = LanguageValues{-5, 1, 2, 3, 4, 5, 6}};
    // vertical_position holds one value, so superscript and subscript need a shape each.
    HwpxCharShape lowered;
    lowered.vertical_position = VerticalPosition::Subscript;

    // The odd lengths matter. Lengths are written halved in the case and whole in the default, so
    // 3001 taken from the case would be 1500 and, doubled, 3000; it survives only if the default
    // is read. snap_to_grid and widow_orphan are false because a paragraph shape that says nothing
    // has them true.
    HwpxParaShape paragraph{.alignment = Alignment::DistributeFlush,
                            .margin_left = 3001,
                            .margin_right = 5,
                            .indent = -2621,
                            .spacing_before = 7,
                            .spacing_after = 9,
                            .line_spacing = 3201,
                            .line_spacing_type = LineSpacingType::AtLeast,
                            .snap_to_grid = false,
                            .break_type = BreakType::Page,
                            .keep_with_next = true,
                            .keep_lines_together = true,
                            .widow_orphan = false,
                            .break_latin_word = WordBreak::Hyphenation,
                            .break_non_latin_word = WordBreak::BreakWord,
                            .line_wrap = "SQUEEZE",
                            .border_fill_id = 3,
                            .heading_type = HeadingType::Outline,
                            .heading_id_ref = 1,
                            .heading_level = 9,
                            .checked = true,
                            .tab_pr_id_ref = 4,
                            .condense = 20,
                            .border_offsets = {1, 2, 3, 4}};

    // The text begins and ends with a space and holds angle brackets, so it has to be escaped when
    // written and must not be trimmed when read.
    ParaHead head{.start = 2,
                  .level = 3,
                  .num_format = NumberFormatType::CircledHangulSyllable,
                  .text = " <^3> ",
                  .checkable = true,
                  .text_offset = 20,
                  .width_adjust = 30,
                  .auto_indent = false,
                  .char_pr_id_ref = 1};
    const NumberingDef numbering{2, 5, {head}};
    // Has to follow the line above: the numbering has already copied the head with start 2, and
    // only the bullet below gets 0. That is also the start of a bullet read without a head, as the
    // last case of ReadsOddAndOldForms expects.
    head.start = 0;

    // The names hold an ampersand, quotation marks and Hangul, which have to pass through XML
    // unchanged. Stops are also written at twice their position for other programs, so
    // HwpUnit::max tries that doubling at its upper end.
    HwpxStyleStore store{
        .fonts = {{0, "A & B", "LATIN"}, {1, "함초롬바탕", "LATIN"}, {4, "돋움", "HANGUL"}},
        .char_shapes = {character, lowered},
        .para_shapes = {paragraph, HwpxParaShape()},
        .styles = {{5, "CHAR", "쪽 번호", "Page \"Number\"", 1, 2, 3, 1033, 1}},
        .border_fills = {solid, gradient, picture, borders},
        .numberings = {numbering},
        .bullets = {{1, "-", "v", true, head}, {2, "*"}},
        .tabs = {{1, true, true, {{1001, TabAlign::Decimal, "DASH"}, {HwpUnit::max}}}},
    };
    // The round trip returns a completed store, so the expected side is completed too. Otherwise
    // the comparison could report differences that neither reader nor writer caused.
    complete_style_store(store);
    return store;
}

}  // namespace

TEST(Header, KeepsWhatTheStyleStoreHolds) {
    const HwpxStyleStore store = full_store();
    // first_difference gives an empty string for equal stores, so a failure prints the difference
    // itself and not two whole stores.
    EXPECT_EQ(first_difference(store, read_header(write_header(store))), "");
}

TEST(Header, KeepsTheStylesOfRealDocuments) {
    // A slash stands between a parent and its child element, an at sign between an element and its
    // attribute. An entry excuses its loss in every sample, so a name added here also hides later
    // losses of the same kind.
    const std::set<std::string> known_losses = {
        // Other forms of the same content.
        "hh:paraPr/hh:margin", "hh:paraPr/hh:lineSpacing", "hh:paraPr/hp:switch", "hp:case/hh:heading",
        "hp:default/hh:heading", "hp:case@hp:required-namespace", "hh:head@version", "hh:head@secCnt",
        "hh:tabPr/hh:tabItem", "hh:tabProperties@itemCnt", "hc:next@unit", "hc:prev@unit", "hc:right@unit",
        "hh:charPr@shadeColor", "hh:strikeout@color", "hh:underline@color",
        // The style store has no place for these.
        "hh:align@vertical", "hh:autoSpacing@eAsianEng", "hh:autoSpacing@eAsianNum", "hh:backSlash@isCrooked",
        "hh:slash@isCrooked", "hh:border@connect", "hh:head/hh:metaTag", "hh:shadow@offsetX", "hh:shadow@offsetY",
        "hh:font/hh:substFont", "hh:font@type", "hh:linkinfo@pageInherit", "hh:paraHead@useInstWidth",
        "hh:paraPr@textDir", "hh:refList/hh:memoProperties", "hh:shadow@color", "hh:strikeout@shape",
        "hh:typeInfo@armStyle", "hh:typeInfo@contrast", "hh:typeInfo@familyType", "hh:typeInfo@letterform",
        "hh:typeInfo@midline", "hh:typeInfo@proportion", "hh:typeInfo@strokeVariation", "hh:typeInfo@weight",
        "hh:typeInfo@xHeight"};
    const std::vector<SamplePart> parts = sample_parts("Contents/header.xml");
    // GTEST_SKIP returns from the test, so without sample documents nothing below is checked and
    // the test counts as skipped.
    if (parts.empty()) GTEST_SKIP() << "QUIREBOX_SAMPLES names no folder with documents";
    for (const SamplePart& part : parts) {
        SCOPED_TRACE(part.name);
        HwpxStyleStore store = read_header(part.xml);
        // The writer gets the store as the reader left it; the store is completed afterwards, for
        // the comparison alone.
        const XmlDocument written(write_header(store));
        complete_style_store(store);
        EXPECT_EQ(first_difference(store, decode_header_xml(read_element<HxHead>(written.root()))), "");

        std::set<std::string> losses;
        // What the reader never took in is absent from both stores, so comparing them cannot show
        // it. This step sets the sample's XML against the written XML and collects the losses
        // under the kind of names that known_losses uses.
        find_losses(XmlDocument(part.xml).root(), written.root(), losses);
        for (const std::string& loss : losses) EXPECT_TRUE(known_losses.contains(loss)) << loss << " is lost";
    }
}

TEST(Header, ReadsOddAndOldForms) {
    // Some cases turn on limits. A margin or a character height of 100000001 is read as 0, but a
    // tab stop at 4294967295 is moved to 100000000. A stop at 2001 without a unit is halved to
    // 1000, while 2000 in HWPUNIT stays. A breakSetting that leaves out widowOrphan gives false; a
    // paragraph without breakSetting gives true.
    static constexpr struct {
        // list names the element of refList that wraps content. expected is a stretch of the
        // store's JSON, so its fields must be neighbours in the order in which to_json writes
        // them.
        std::string_view list, content, expected;
    } cases[] = {
        // Files up to version 1.2 have no switch.
        {"paraProperties",
         R"(<paraPr id="0"><margin><left value="3000"/><next value="100000001"/></margin>
            <lineSpacing type="FIXED" value="1300"/></paraPr>)",
         R"("margin_left":3000,"margin_right":0,"indent":0,"spacing_before":0,"spacing_after":0,)"
         R"("line_spacing":1300,"line_spacing_type":"Fixed")"},
        // Margins and line spacing may come from different switches, but never from a case.
        {"paraProperties",
         R"(<paraPr id="0"><switch><case><margin><left value="1"/></margin><lineSpacing value="7"/></case>
            <default><margin><right value="2"/></margin></default></switch>
            <switch><default><margin><right value="3"/></margin><lineSpacing value="150"/></default></switch></paraPr>)",
         R"("margin_left":0,"margin_right":2,"indent":0,"spacing_before":0,"spacing_after":0,"line_spacing":150)"},
        {"paraProperties",
         R"(<paraPr id="0"><switch><case><heading type="OUTLINE" level="8"/></case>
            <default><heading type="NONE"/></default></switch></paraPr>)",
         R"("heading_type":"Outline","heading_id_ref":0,"heading_level":8)"},
        {"paraProperties", R"(<paraPr id="0"/>)",
         R"("line_spacing":160,"line_spacing_type":"Percentage","snap_to_grid":true,"break_type":"None",)"
         R"("keep_with_next":false,"keep_lines_together":false,"widow_orphan":true,"break_latin_word":"KeepWord",)"
         R"("break_non_latin_word":"KeepWord","line_wrap":"BREAK","border_fill_id":null)"},
        {"paraProperties",
         R"(<paraPr id="0"><align horizontal="both"/><breakSetting breakNonLatinWord="KEEP_WORD" lineWrap=" squeeze "/>
            <border borderFillIDRef="0"/></paraPr>)",
         R"("widow_orphan":false,"break_latin_word":"KeepWord","break_non_latin_word":"BreakWord",)"
         R"("line_wrap":"SQUEEZE","border_fill_id":null)"},

        // Each stop has its own switch; those for other programs are twice as far away, unless they name a unit.
        {"tabProperties",
         R"(<tabPr id="1"><switch><case/><default><tabItem pos="2001"/><tabItem pos="2000" unit="HWPUNIT"/>
            </default></switch></tabPr>)",
         R"("stops":[{"position":1000,"align":"Left","leader":""},{"position":2000,)"},
        {"tabProperties",
         R"(<tabPr id="1"><switch><case><tabItem pos="5"/></case><default><tabItem pos="10"/></default></switch>
            <switch><case><tabItem pos="7" leader="dash"/></case></switch></tabPr>)",
         R"("stops":[{"position":5,"align":"Left","leader":""},{"position":7,"align":"Left","leader":"DASH"}])"},
        {"tabProperties",
         R"(<tabPr id="1"><tabItem pos="4294967295"/><switch><case><tabItem pos="1"/></case></switch></tabPr>)",
         R"("stops":[{"position":100000000,"align":"Left","leader":""}])"},

        {"charProperties", R"(<charPr id="0" height="100000001" textColor="none" shadeColor="#000000"/>)",
         R"("height":0,"text_color":0,"shade_color":null)"},
        {"charProperties", R"(<charPr id="0" textColor=" ff0000 " shadeColor="#FF00" borderFillIDRef="2"/>)",
         R"("text_color":255,"shade_color":null)"},
        {"charProperties",
         R"(<charPr id="0"><underline type="bottom" shape="?" color="#000000"/><strikeout shape="3D"/></charPr>)",
         R"("underline_type":"Bottom","underline_shape":"Solid","underline_color":null,"strikeout_shape":"None")"},
        {"fontfaces", "<fontface lang=\"HANGUL\"><font id=\"3\" face=\"&#x9F; Ba&#x85;tang &#x7F;\"/></fontface>",
         R"("fonts":[{"id":3,"face_name":"Batang","lang":"HANGUL"}])"},
        {"bullets", R"(<bullet id="1" char="-"/>)",
         R"("para_head":{"start":0,"level":1,"num_format":"Digit","text":"","checkable":false})"},
    };
    for (const auto& [list, content, expected] : cases) {
        const std::string name(list);
        // The elements have no namespace prefix, unlike those of the writer, so the cases also
        // need a reader that accepts bare names.
        const std::string store = json_text(to_json(
            read_header("<head><refList><" + name + ">" + std::string(content) + "</" + name + "></refList></head>")));
        EXPECT_NE(store.find(expected), store.npos) << content << "\n" << expected << "\nis not in\n" << store;
    }
}

TEST(Header, WritesWhatProgramsExpect) {
    HwpxStyleStore store;
    // Halving cuts toward zero: in the case -3 becomes -1 and 1001 becomes 500, while the default
    // keeps both whole. The second shape has its initial 160 percent, which the case must not
    // halve.
    store.para_shapes = {{.margin_left = -3, .line_spacing = 1001, .line_spacing_type = LineSpacingType::Fixed}, {}};
    // Brush and gradient are both set, and the expected text wants the gradation directly behind
    // the opening fillBrush. Of the slash only the type is given, so Crooked and isCounter have to
    // come out as 0.
    store.border_fills = {{.id = 1, .slash_type = "CENTER", .fill = WinBrush(), .gradient_fill = HwpxGradientFill()}};
    store.tabs = {{.id = 1, .stops = {{1000}}}};
    // The page number 0 is written as 1, the footnote number stays 7, and the numbers not given
    // here come out as 1.
    const std::string xml = write_header(store, BeginNum{.page = 0, .footnote = 7});

    // Several pieces run across the end of an element, so they also fix the order: beginNum before
    // refList, and compatibleDocument right after it.
    static constexpr std::string_view expected[] = {
        R"(<hh:beginNum page="1" footnote="7" endnote="1" pic="1" tbl="1" equation="1"/><hh:refList><hh:borderFills )",
        R"(<hh:slash type="CENTER" Crooked="0" isCounter="0"/><hh:backSlash type="NONE")",
        R"(<hc:fillBrush><hc:gradation type="LINEAR" )",
        // Half the lengths for programs that know the unit, but never half the percents.
        R"(<hc:left value="-1" unit="HWPUNIT"/>)",
        R"(<hh:lineSpacing type="FIXED" value="500" unit="HWPUNIT"/></hp:case><hp:default><hh:margin>)",
        R"(<hc:left value="-3" unit="HWPUNIT"/>)",
        R"(<hh:lineSpacing type="FIXED" value="1001" unit="HWPUNIT"/></hp:default></hp:switch></hh:paraPr>)",
        R"(<hh:lineSpacing type="PERCENT" value="160" unit="HWPUNIT"/></hp:case>)",
        R"(<hh:tabItem pos="1000" type="LEFT" leader="NONE" unit="HWPUNIT"/></hp:case>)",
        R"(<hp:default><hh:tabItem pos="2000" type="LEFT" leader="NONE"/></hp:default>)",
        R"(</hh:refList><hh:compatibleDocument )",
    };
    for (const std::string_view part : expected) EXPECT_NE(xml.find(part), xml.npos) << part << "\nis not in\n" << xml;

    // xml is already made, so the store can be changed now. The position is written as an unsigned
    // number, and -1 has to be refused, not wrapped round to a huge one.
    store.tabs[0].stops[0].position = -1;
    try {
        write_header(store);
        // Reached only if nothing was thrown. Without it, a writer that accepts -1 would pass the
        // test.
        FAIL() << "a tab stop left of the text was written";
    } catch (const HwpxError& error) {
        // what() gives a C string. STREQ compares the characters, where EXPECT_EQ would compare
        // two pointers.
        EXPECT_STREQ(error.what(),
                     "Invalid HWPX structure: tab stop position -1 cannot be serialized as unsigned "
                     "HWPX tabItem pos");
    }
}

}  // namespace quirebox
