// Lengths, colours, texts of other encodings and the spellings of enumerations.
#include "foundation/enumerations.h"

#include <gtest/gtest.h>

#include <cmath>

#include "foundation/text.h"

namespace quirebox {

// Only errors of the foundation become text; any other exception goes through and fails the test.
// "no error" tells apart an action that wrongly succeeds.
template <class Action>
std::string message_of(Action action) {
    try {
        action();
    } catch (const FoundationError& error) {
        return error.what();
    }
    return "no error";
}

// An inch has 7200 units and a point 100. 210 mm are 59527.56, rounded to 59528, and halves go
// away from zero: 12.5 becomes 13 and -12.5 becomes -13.
TEST(HwpUnit, ConvertsAndKeepsItsRange) {
    EXPECT_EQ(HwpUnit::from_mm(20).value, 5669);
    EXPECT_EQ(HwpUnit::from_mm(210).value, 59528);
    EXPECT_EQ(HwpUnit::from_inch(1).value, 7200);
    EXPECT_EQ(HwpUnit::from_pt(0.125).value, 13);
    EXPECT_EQ(HwpUnit::from_pt(-0.125).value, -13);
    // Not a number becomes zero length, unlike infinity, which is refused below.
    EXPECT_EQ(HwpUnit::from_mm(std::nan("")), HwpUnit());
    EXPECT_EQ(HwpUnit(100'000'000).to_pt(), 1e6);
    // Takes numbers of any type. Those beyond 64 signed bits are told as the nearest limit, as for
    // UINT64_MAX.
    const auto refused = [](auto number) { return message_of([=] { HwpUnit{number}; }); };
    EXPECT_EQ(refused(100'000'001), "invalid HwpUnit value 100000001: must be in [-100000000, 100000000]");
    EXPECT_EQ(refused(-100'000'001), "invalid HwpUnit value -100000001: must be in [-100000000, 100000000]");
    EXPECT_EQ(refused(UINT64_MAX), "invalid HwpUnit value 9223372036854775807: must be in [-100000000, 100000000]");
    EXPECT_EQ(message_of([] { HwpUnit::from_pt(-INFINITY); }),
              "invalid HwpUnit value -9223372036854775808: must be in [-100000000, 100000000]");
}

TEST(Color, HoldsRedInTheLowByte) {
    // 0x84 * 65536 + 0x3C * 256 + 0x3A = 8666170.
    EXPECT_EQ(Color::from_rgb(0x3A, 0x3C, 0x84).value, 8666170u);
    EXPECT_EQ(Color::from_rgb(0x3A, 0x3C, 0x84).fmt_hex(), "#3A3C84");
}

TEST(Utf16, BecomesUtf8WhateverItHolds) {
    const auto read = [](std::u16string_view text, std::size_t cut = 0) {
        // Views the units as bytes in the order of memory, so the test needs a little-endian
        // machine. cut drops bytes at the end to leave half a unit.
        const std::string_view bytes(reinterpret_cast<const char*>(text.data()), text.size() * 2 - cut);
        return utf8_from_utf16le(bytes);
    };
    EXPECT_EQ(read(u"aé한😀"), "aé한😀");
    // A high half before a letter, a low half alone and a high half at the end: each gives one
    // replacement character, and the letter between them survives.
    const char16_t halves[] = {0xD83D, u'a', 0xDE00, 0xD83D};
    EXPECT_EQ(read({halves, 4}), "\uFFFDa\uFFFD\uFFFD");
    EXPECT_EQ(read(u"ab", 1), "a\uFFFD");
}

// Case and blanks count: "Oval" and "TOP " are not found. find_spelling answers with nothing,
// while parse_spelling throws and lists the valid values.
TEST(Spellings, AreReadExactly) {
    EXPECT_EQ(parse_spelling<ArrowType>("NORMAL"), ArrowType::None);
    EXPECT_EQ(parse_spelling<ArrowType>("EMPTY_BOX"), ArrowType::Open);
    EXPECT_EQ(parse_spelling<PatternType>("SLASH"), PatternType::BackSlash);
    EXPECT_EQ(parse_spelling<NumberFormatType>("circledhangulsyllable"), NumberFormatType::CircledHangulSyllable);
    EXPECT_EQ(parse_spelling<UnderlineShape>("ThickSlimThick"), UnderlineShape::ThickSlimThick);
    EXPECT_EQ(find_spelling<ArrowType>("Oval"), std::nullopt);
    EXPECT_EQ(find_spelling<UnderlineShape>("Dashdot"), std::nullopt);
    EXPECT_EQ(find_spelling<VerticalAlign>(""), std::nullopt);
    EXPECT_EQ(message_of([] { parse_spelling<VerticalAlign>("TOP "); }),
              "cannot parse 'TOP ' as VerticalAlign; valid values: TOP, CENTER, BOTTOM");
}

TEST(Spellings, AreWrittenAsInPackages) {
    EXPECT_EQ(wire_name(UnderlineShape::DashDotDot), "DASH_DOT_DOT");
    EXPECT_EQ(wire_name(OpenCode<RefType>(RefType::Table)), "TARGET_TABLE");
    // A code without a known type keeps its number in the name.
    EXPECT_EQ(wire_name(OpenCode<RefType>(RefType::Unknown, 9)), "TARGET_UNKNOWN(9)");
}

}  // namespace quirebox
