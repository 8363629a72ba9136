// What references into a style store mean. Headings and lists are tested through the documents that have them.
#include "hwpx/style_lookup.h"

#include <gtest/gtest.h>

namespace quirebox {

TEST(StyleLookup, NamesTheFontsOfEachLanguageOnce) {
    // Font ids start again at 0 in each language, so an id means a font only together with its
    // language.
    const HwpxStyleStore store{
        .fonts = {{0, "바탕", "HANGUL"},
                  {1, "돋움", "HANGUL"},
                  {0, "Times", "LATIN"},
                  {1, "돋움", "LATIN"},
                  {0, "Symbols", "SYMBOL"}},
        .char_shapes = {{.font_ref = {.hangul = 1, .latin = 1, .symbol = 0}}, {.font_ref = {.hangul = 5}}}};
    const StoreLookup styles(store);
    EXPECT_EQ(styles.char_font_name({0}), "돋움");
    // Hangul and Latin both lead to the same face, which is listed once. Symbol 0 adds the second
    // name.
    EXPECT_EQ(styles.char_font_names({0}), (std::vector<std::string_view>{"돋움", "Symbols"}));
    // Hangul font 5 does not exist, so there is no name, and no other language stands in for it.
    EXPECT_EQ(styles.char_font_name({1}), std::nullopt);
    // The store has two character shapes, so index 2 is just past the end and gives nothing
    // instead of failing.
    EXPECT_EQ(styles.char_bold({2}), std::nullopt);
}

TEST(StyleLookup, TellsStylesOfCharactersFromThoseOfParagraphs) {
    const HwpxStyleStore store{.styles = {{.id = 0, .name = "강조", .para_pr_id_ref = 5, .char_pr_id_ref = 1},
                                          {.id = 1,
                                           .style_type = "CHAR",
                                           .name = "강조",
                                           .eng_name = "Strong",
                                           .para_pr_id_ref = 6,
                                           .char_pr_id_ref = 2}}};
    const StoreLookup styles(store);
    // Both styles share this name. The first is not of type CHAR and is passed over, so the answer
    // is 2 and not 1. The English name works too, but its case matters.
    EXPECT_EQ(styles.char_style_char_shape("강조"), CharShapeIndex{2});
    EXPECT_EQ(styles.char_style_char_shape("Strong"), CharShapeIndex{2});
    EXPECT_EQ(styles.char_style_char_shape("strong"), std::nullopt);
    EXPECT_EQ(styles.para_style_name({5}), "강조");
    // Paragraph shape 6 is used by the character style alone, which does not count here.
    EXPECT_EQ(styles.para_style_name({6}), std::nullopt);
}

TEST(StyleLookup, ReadsTheSidesOfABorder) {
    const HwpxStyleStore store{.border_fills = {{.id = 7,
                                                 .left = {"SOLID", "0.12 mm", "#FF0000"},
                                                 .right = {"Dash", "0.4 mm", "#000000"},
                                                 .top = {"none", "?", "?"},
                                                 .bottom = {"SOLID", "0.12 mm", "none"}}}};
    const StoreLookup styles(store);
    using enum BorderSideKind;
    // Red, `#FF0000`, becomes 0xFF because red is the lowest byte. The widths 0.12 mm and 0.4 mm
    // become 34 and 113. A side of kind "none" ignores its unreadable width and color, while a
    // solid side without a usable color is Other and loses its width.
    EXPECT_EQ(styles.border_fill_sides(7),
              (std::array<BorderSide, 4>{{{Solid, {34}, {0xFF}}, {Other, {113}, {}}, {None}, {Other}}}));
    // Borders are found by id: 7 works though it is the first entry, and 0 finds nothing.
    EXPECT_EQ(styles.border_fill_sides(0), std::nullopt);
}

TEST(StyleLookup, ReadsTheBackgroundOfABorder) {
    const auto background = [](HwpxBorderFill border) {
        // The border keeps its default id, which the lookup of 0 finds. The store is a temporary
        // that lives to the end of this expression, so the lookup has to be used within it.
        return StoreLookup({.border_fills = {std::move(border)}}).border_fill_background(0);
    };
    const auto face = [](std::string color) { return HwpxFill(WinBrush{.face_color = std::move(color)}); };
    const FillSpec none, green{BackgroundKind::Solid, {0xFF00}}, other{BackgroundKind::Other};
    EXPECT_EQ(background({}), none);
    EXPECT_EQ(background({.fill = face("NONE")}), none);
    // Spaces around the color are ignored. Green is the middle byte, hence 0xFF00.
    EXPECT_EQ(background({.fill = face(" #00FF00 ")}), green);
    EXPECT_EQ(background({.fill = face("#00FF00"), .fill_hatch_style = "None"}), green);
    EXPECT_EQ(background({.fill = face("#00FF00"), .fill_hatch_style = "HORIZONTAL"}), other);
    EXPECT_EQ(background({.fill = face("green")}), other);
    // The image alone makes the background Other, even though the face color says there is none.
    EXPECT_EQ(background({.fill = face("none"), .image_fill = HwpxImageFill{}}), other);
}

TEST(StyleLookup, FindsPicturesWithoutTheirExtension) {
    const std::map<std::string, std::string> images{{"a.b.png", ""}, {"image1.jpg", ""}, {"image1.png", ""}};
    const HwpxStyleStore store;
    const OpsStyleView view(store, images);
    const auto found = [&](std::string_view path) { return view.image_name(path).value_or(""); };
    EXPECT_EQ(found("BinData/image1.png"), "image1.png");
    // The `.b` is part of the name and not an extension to strip, so the `.png` file is found.
    EXPECT_EQ(found("BinData/a.b"), "a.b.png");
    // Two files are called image1, so a path without an extension cannot choose between them and
    // finds neither.
    EXPECT_EQ(found("image1"), "");
    EXPECT_EQ(found("image2"), "");
}

}  // namespace quirebox
