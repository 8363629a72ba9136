// The style tables: their JSON form where it is odd, what completes them and how templates fill them.
#include "core/style_store.h"

#include <gtest/gtest.h>

#include "core/style_defaults.h"
#include "hwpx/error.h"
#include "hwpx/writer/style_presets.h"
#include "hwpx/writer/style_store_builder.h"
#include "json_check.h"

namespace quirebox {
namespace {

/// A border fill as an array of its first values.
std::string border_fill_array(std::size_t length) {
    constexpr const char *line = R"(["SOLID","0.1 mm","#000000"])", *diagonal = R"(["CENTER",true,false])";
    // These are 18 values for a struct of 17: the last, "0", is there only to make the array too
    // long. The two diagonals are the 12th and 13th, and the fill is the 14th.
    const std::vector<std::string> values{
        "3",      "false",  "false", R"("NONE")",       line,   line,   line, line, "null", R"("NONE")", R"("NONE")",
        diagonal, diagonal, "null",  R"("HORIZONTAL")", "null", "null", "0"};
    std::string text;
    // The length must be from 1 to 18. At 0 the opening bracket would be missing, and beyond 18
    // `at` throws.
    for (std::size_t i = 0; i < length; ++i) text += (i ? "," : "[") + values.at(i);
    return text + "]";
}

}  // namespace

TEST(StyleStoreJson, ReadsArraysThatEndEarly) {
    // Gives the JSON written back after reading or, if reading fails, the text of the error.
    const auto outcome = [](std::size_t length) { return reread<HwpxBorderFill>(border_fill_array(length)); };
    EXPECT_EQ(outcome(10), "invalid length 10, expected struct HwpxBorderFill with 17 elements");
    // The number tells where reading stopped, not how long the array is. With 11 values both
    // diagonals may be left out, and the first value truly missing is the fill, after 13.
    EXPECT_EQ(outcome(11), "invalid length 13, expected struct HwpxBorderFill with 17 elements");
    EXPECT_EQ(outcome(13), "invalid length 13, expected struct HwpxBorderFill with 17 elements");
    // From 14 values on, what is left out at the end becomes null.
    EXPECT_TRUE(
        outcome(14).ends_with(R"("fill":null,"fill_hatch_style":null,"gradient_fill":null,"image_fill":null})"));
    EXPECT_TRUE(outcome(15).ends_with(R"("fill_hatch_style":"HORIZONTAL","gradient_fill":null,"image_fill":null})"));
    EXPECT_EQ(outcome(18), "invalid length 18, expected fewer elements in array");

    EXPECT_EQ(reread<TabDef>("[7,true,false]"), R"({"id":7,"auto_tab_left":true,"auto_tab_right":false})");
    // The third value, the checked character, may be missing, so the complaint comes one place
    // later, at 3.
    EXPECT_EQ(reread<BulletDef>(R"([1,"-"])"), "invalid length 3, expected struct BulletDef with 5 elements");
}

TEST(StyleStoreJson, ReadsAndWritesTheOddKeys) {
    // A null checked character is not written back. The paragraph head may come as an array but is
    // written as an object, and it may not be left out.
    static constexpr std::pair<std::string_view, std::string_view> cases[] = {
        {R"({"id":1,"bullet_char":"-","checked_char":null,"use_image":false,"para_head":[0,1,"Digit","",false]})",
         R"({"id":1,"bullet_char":"-","use_image":false,)"
         R"("para_head":{"start":0,"level":1,"num_format":"Digit","text":"","checkable":false}})"},
        {R"({"id":1,"bullet_char":"-","use_image":false})", "missing field `para_head`"},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(reread<BulletDef>(text), expected);

    EXPECT_EQ(reread<HwpxStyleStore>(R"({"style_set":"Latest"})"), "missing field `fonts`");
    EXPECT_EQ(reread<HwpxFontRef>("[0,1,2,3,4,5,-1]"), "invalid value: integer `-1`, expected usize");
    // One above the largest value that is allowed.
    EXPECT_EQ(reread<TabStop>(R"([100000001,"Left","NONE"])"),
              "HwpUnit out of range: 100000001 (must be in [-100000000, 100000000])");
    EXPECT_EQ(json_text(to_json(HwpxStyleStore{})),
              R"({"style_set":"Modern","fonts":[],"char_shapes":[],"para_shapes":[],"styles":[],)"
              R"("border_fills":[],"numberings":[],"bullets":[],"tabs":[]})");
}

// ---- Completing a store

TEST(CompleteStyleStore, AddsWhatIsMissingOnceAndSorts) {
    // Hangul has one font, Latin two, and the other known languages none. The tab ids leave gaps
    // and are out of order, and only tab 1 has a stop.
    HwpxStyleStore store{.fonts = {{0, "가", "LATIN"}, {1, "나", "LATIN"}, {0, "다", "HANGUL"}, {0, "라", "KLINGON"}},
                         .bullets = {{.checked_char = "v"}},
                         .tabs = {{.id = 7}, {.id = 1, .stops = {{}}}, {.id = 5}}};
    complete_style_store(store);

    std::string fonts;
    for (const HwpxFont& font : store.fonts) fonts += font.lang.substr(0, 2) + font.face_name + " ";
    // Two letters stand for the language, so HA is Hangul first and Hanja later. Languages without
    // fonts get the two faces that Latin has, Hangul keeps its single font, and the unknown
    // language goes last.
    EXPECT_EQ(fonts, "HA다 LA가 LA나 HA가 HA나 JA가 JA나 OT가 OT나 SY가 SY나 US가 US나 KL라 ");

    std::string tabs;
    for (const TabDef& tab : store.tabs) tabs += std::to_string(tab.id) + (tab.stops.empty() ? " " : "! ");
    // Tabs 0 and 2 are added. Tab 1 was there already and keeps its stop, which the exclamation
    // mark shows.
    EXPECT_EQ(tabs, "0 1! 2 5 7 ");

    EXPECT_EQ(store.border_fills.size(), 3U);
    EXPECT_EQ(store.numberings, std::vector{default_numbering()});
    EXPECT_EQ(store.styles.at(0).name, "바탕글");
    // The bullet did not set this itself: it follows from having a checked character.
    EXPECT_TRUE(store.bullets[0].para_head.checkable);

    // Completing a complete store must change nothing, so a second call is compared with a copy of
    // the first result.
    const HwpxStyleStore complete = store;
    complete_style_store(store);
    EXPECT_EQ(first_difference(store, complete), "");
}

// ---- Stores from templates and presets

TEST(StyleStoreFromRegistry, PutsTheRegistryBehindTheBuiltinStyles) {
    // The second character shape names a font that is not in the list. The bullet's id, 9, differs
    // from its position, 0, so that mixing up the two would show.
    const StyleRegistry registry{
        .fonts = {"가", "나"},
        .char_shapes = {{"나", {.height = 1200, .bold = true}}, {"다", {}}},
        .para_shapes = {{.line_spacing = 159.5,
                         .list = ResolvedListRef{ResolvedListRef::Kind::CheckBullet, 2, true, 0}}},
        .bullets = {{.id = 9, .checked_char = "v"}},
        .styles = {{"제목", {1}, {0}}},
    };
    const auto [store, char_shapes, para_shapes] = style_store_from_registry(registry);

    // Two fonts in each of seven languages.
    EXPECT_EQ(store.fonts.size(), 14U);
    // Seven built-in character shapes come first, so the registry's 0 and 1 become 7 and 8.
    // Likewise 20 built-in paragraph shapes put its paragraph shape 0 at 20.
    EXPECT_EQ(char_shapes, (std::vector<CharShapeIndex>{{7}, {8}}));
    for (std::size_t builtin = 0; builtin < 7; ++builtin) EXPECT_EQ(store.char_shapes[builtin].font_ref.user, 0U);
    EXPECT_EQ(store.char_shapes[7].font_ref.user, 1U);
    EXPECT_EQ(store.char_shapes[8].font_ref.user, 0U);  // a font that the registry does not have

    EXPECT_EQ(para_shapes, (std::vector<ParaShapeIndex>{{20}}));
    const HwpxParaShape& item = store.para_shapes[20];
    // The store holds whole numbers here, and 159.5 is rounded up.
    EXPECT_EQ(item.line_spacing, 160);
    EXPECT_EQ(item.heading_type, HeadingType::Bullet);
    // The reference holds position 0 in the registry's bullets, the store the id of that bullet. A
    // check bullet has the same heading type as a plain one and differs in its checked state.
    EXPECT_EQ(item.heading_id_ref, 9U);
    EXPECT_EQ(item.heading_level, 2U);
    EXPECT_TRUE(item.checked);

    // The style's character shape 1 and paragraph shape 0 have become 8 and 20. Its id follows the
    // 22 built-in styles, and its one name serves as the English name too.
    const HwpxStyle added{.id = 22, .name = "제목", .eng_name = "제목", .para_pr_id_ref = 20, .char_pr_id_ref = 8};
    ASSERT_EQ(store.styles.size(), 23U);
    EXPECT_EQ(store.styles[22], added);
}

TEST(StyleStoreFromRegistry, RefusesReferencesToWhatIsNotThere) {
    using Kind = ResolvedListRef::Kind;
    const auto failure = [](const StyleRegistry& registry) {
        try {
            style_store_from_registry(registry);
        } catch (const HwpxError& error) {
            return std::string(error.what());
        }
        return std::string("no error");
    };
    const auto with_list = [](Kind kind, std::vector<BulletDef> bullets) {
        // Only the kind is given, so the list index stays 0, which is already out of bounds when
        // there are no bullets.
        return StyleRegistry{.para_shapes = {{.list = ResolvedListRef{kind}}}, .bullets = std::move(bullets)};
    };
    EXPECT_EQ(failure(with_list(Kind::Number, {})), "numbering definition index 0 out of bounds (max: 0)");
    EXPECT_EQ(failure(with_list(Kind::Bullet, {})), "bullet definition index 0 out of bounds (max: 0)");
    // The kind of the reference and the bullet must agree in both directions. A checked character
    // is what makes a bullet checkable.
    EXPECT_EQ(
        failure(with_list(Kind::Bullet, {{.id = 4, .checked_char = "v"}})),
        "Invalid HWPX structure: plain bullet paragraph references checkable bullet definition 4; use CheckBullet "
        "semantics");
    EXPECT_EQ(failure(with_list(Kind::CheckBullet, {{.id = 4}})),
              "Invalid HWPX structure: checkable bullet paragraph references non-checkable bullet definition 4");
    // Character shape 0 is missing too, but the paragraph shape is the one reported.
    EXPECT_EQ(failure({.para_shapes = {{}}, .styles = {{"제목", {0}, {1}}}}),
              "registry para_shape index 1 out of bounds (max: 1)");
}

TEST(StylePresets, DifferInTheirFontOnly) {
    auto classic = preset_style_store("classic").value();
    auto latest = preset_style_store("latest").value();
    EXPECT_EQ(classic.fonts.size(), 14U);
    // Once this face is replaced, the two presets must be equal in everything else.
    replace_font_face(classic, "바탕", "함초롬바탕");
    EXPECT_EQ(first_difference(classic, latest), "");
    // Names of presets are matched with their case, and an unknown one gives an empty result.
    EXPECT_FALSE(preset_style_store("Classic"));
}

}  // namespace quirebox
