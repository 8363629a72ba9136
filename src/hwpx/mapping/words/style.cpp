/*
 * Gives the spellings of the style enumerations and reads colours, line widths and names from
 * text. The two parsers trim their text and give an empty result for what they cannot take, so the
 * fallback is the caller's choice. Names are tidied by clean_name; trim_control_chars does the
 * same after it has removed what XML cannot hold.
 */
#include "hwpx/mapping/words/style.h"

#include <charconv>
#include <cmath>

#include "foundation/spellings.h"
#include "foundation/text.h"
#include "xml/characters.h"

namespace quirebox {

// Nobody shows errors with lists of these spellings, hence the empty texts.
// clang-format off
template <> constexpr Spellings spellings<Alignment>{
    "", {"LEFT", "CENTER", "RIGHT", "JUSTIFY BOTH", "DISTRIBUTE", "DISTRIBUTE_SPACE"}};
template <> constexpr Spellings spellings<EmphasisType>{
    "", {"NONE", "DOT_ABOVE", "RING_ABOVE", "TILDE", "CARON", "SIDE", "COLON", "GRAVE_ACCENT", "ACUTE_ACCENT",
         "CIRCUMFLEX", "MACRON", "HOOK_ABOVE", "DOT_BELOW"}};
template <> constexpr Spellings spellings<HeadingType>{"", {"NONE", "OUTLINE", "NUMBER", "BULLET"}};
template <> constexpr Spellings spellings<LineSpacingType>{"", {"PERCENT", "FIXED", "BETWEEN_LINES", "AT_LEAST"}};
template <> constexpr Spellings spellings<OutlineType>{"", {"NONE", "SOLID"}};
template <> constexpr Spellings spellings<ShadowType>{"", {"NONE", "DROP"}};
template <> constexpr Spellings spellings<StrikeoutShape>{
    "", {"NONE", "SOLID SLASH", "DASH", "DOT", "DASH_DOT", "DASH_DOT_DOT", "LONG_DASH", "CIRCLE", "DOUBLE_SLIM",
         "SLIM_THICK", "THICK_SLIM", "THICK_SLIM_THICK", "WAVE"}};
template <> constexpr Spellings spellings<TabAlign>{"", {"LEFT", "RIGHT", "CENTER", "DECIMAL"}};
template <> constexpr Spellings spellings<UnderlineType>{"", {"NONE", "BOTTOM", "CENTER", "TOP"}};
template <> constexpr Spellings spellings<WordBreak>{"", {"KEEP_WORD", "BREAK_WORD", "HYPHENATION"}};
// clang-format on

SPELLED(Alignment);
SPELLED(EmphasisType);
SPELLED(HeadingType);
SPELLED(LineSpacingType);
SPELLED(OutlineType);
SPELLED(ShadowType);
SPELLED(StrikeoutShape);
SPELLED(TabAlign);
SPELLED(UnderlineType);
SPELLED(WordBreak);

std::optional<Color> parse_hwpx_color(std::string_view text) {
    text = trimmed(text);
    if (text.starts_with('#')) text.remove_prefix(1);

    std::uint32_t rgb = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), rgb, 16);
    // There must be exactly six digits, and all of them must be read: "12345G" stops early and
    // fails on `end`, "FFF" fails on its size. "#FF8000" gives 255, 128 and 0.
    if (text.size() != 6 || error != std::errc{} || end != text.data() + text.size()) return {};
    return Color::from_rgb(rgb >> 16 & 0xFF, rgb >> 8 & 0xFF, rgb & 0xFF);
}

std::optional<HwpUnit> parse_line_width(std::string_view text) {
    text = trimmed(text);
    while (text.ends_with("mm")) text = trimmed(text.substr(0, text.size() - 2));
    const auto millimetres = read_number<double>(text);
    // The comparison is negated so that NaN is refused too. Numbers too large for HwpUnit must not
    // reach from_mm.
    if (!millimetres || !(std::abs(*millimetres) < HwpUnit(HwpUnit::max).to_mm())) return {};
    return HwpUnit::from_mm(*millimetres);
}

// Stripping comes first, or a space after a stripped character at the start would no longer count
// as leading.
std::string trim_control_chars(std::string_view name) { return clean_name(strip_xml_invalid_chars(name)); }

std::string clean_name(std::string_view name) {
    std::string clean;
    for (std::size_t i = 0; i < name.size(); ++i) {
        const auto byte = static_cast<unsigned char>(name[i]);
        // Of the control characters, XML can hold these and U+0080 to U+009F.
        const bool wide_control = byte == 0xC2 && i + 1 < name.size() && static_cast<unsigned char>(name[i + 1]) < 0xA0;
        // These characters take two bytes in UTF-8, 0xC2 and one below 0xA0, so the second is
        // skipped with the first.
        if (wide_control) ++i;
        if (wide_control || byte == '\t' || byte == '\n' || byte == '\r' || byte == 0x7F ||
            (byte == ' ' && clean.empty()))
            continue;
        clean += name[i];
    }
    // With nothing left, find_last_not_of gives npos, and npos + 1 is 0, which erase accepts on an
    // empty string. Spaces between words stay.
    clean.erase(clean.find_last_not_of(' ') + 1);
    return clean;
}

}  // namespace quirebox
