/*
 * Makes the text of list heads and of other numbers that are counted rather than stored.
 * `next_head` picks a paragraph's bullet or numbering, moves the counters in the context on, and
 * has `fill_head` put the numbers into the level's pattern through `number_text`. The counters are
 * shared by all paragraphs with the same numbering id, so `next_head` must be called once for each
 * paragraph, in document order.
 */
#include "pdf/layout/numbers.h"

#include <algorithm>

#include "foundation/text.h"

namespace quirebox::pdf {
namespace {

// Takes the largest value that still fits, again and again. The pairs such as CM are in the table,
// so 1994 gives M, CM, XC, IV. Zero would give an empty text; `number_text` keeps it out.
std::string roman(std::uint32_t number) {
    static constexpr std::pair<std::uint32_t, std::string_view> signs[] = {
        {1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"}, {90, "XC"}, {50, "L"},
        {40, "XL"},  {10, "X"},   {9, "IX"},  {5, "V"},    {4, "IV"},  {1, "I"},
    };
    std::string text;
    for (const auto& [value, sign] : signs)
        for (; number >= value; number -= value) text += sign;
    return text;
}

/// The signs of the formats that have one for each number, and start over behind the last.
std::u32string_view signs_of(NumberFormatType format) {
    switch (format) {
        using enum NumberFormatType;
        case CircledDigit: return U"①②③④⑤⑥⑦⑧⑨⑩⑪⑫⑬⑭⑮⑯⑰⑱⑲⑳";
        case LatinCapital: return U"ABCDEFGHIJKLMNOPQRSTUVWXYZ";
        case LatinSmall: return U"abcdefghijklmnopqrstuvwxyz";
        case HangulSyllable:
            return U"가나다라마바사아자차카타파하거너더러머버서어저처커터퍼허고노도로모보소오조초코토포호";
        case HangulJamo: return U"ㄱㄴㄷㄹㅁㅂㅅㅇㅈㅊㅋㅌㅍㅎ";
        case HanjaDigit: return U"一二三四五六七八九十";
        case CircledHangulSyllable: return U"㉮㉯㉰㉱㉲㉳㉴㉵㉶㉷㉸㉹㉺㉻";
        case CircledLatinSmall: return U"ⓐⓑⓒⓓⓔⓕⓖⓗⓘⓙⓚⓛⓜⓝⓞⓟⓠⓡⓢⓣⓤⓥⓦⓧⓨⓩ";
        default: return {};
    }
}

/// The text of a level's head, in which ^2 is the number of level 2, and ^n or ^N those of all levels down to it.
std::string fill_head(const NumberingDef& numbering, std::size_t level, std::span<const std::uint32_t> counts) {
    const auto number_of = [&](std::size_t index) {
        // A start or count of 0 is read as 1. With a start of 3, the second paragraph gets 3 + 2 -
        // 1 = 4.
        return std::max(numbering.levels[index].start, 1u) + std::max(counts[index], 1u) - 1;
    };
    const std::string pattern = excerpt(numbering.levels[level].text);
    std::string text;
    for (std::size_t i = 0; i < pattern.size(); ++i) {
        // For a ^ at the very end this reads the terminating zero of the string, which matches no
        // case below.
        const char code = pattern[i] == '^' ? pattern[i + 1] : '\0';
        // Codes below '1' wrap round to a huge index and fail the test. With counts of 2 and 3 in
        // digits, "^1.^2)" becomes "2.3)".
        if (const std::size_t index = code - '1'; index < std::min<std::size_t>(numbering.levels.size(), 9)) {
            text += number_text(number_of(index), numbering.levels[index].num_format);
        } else if (code == 'n' || code == 'N') {
            // These are in digits whatever the levels' formats: ^N gives "2.3." and ^n drops the
            // last point.
            for (std::size_t above = 0; above <= level; ++above) text += std::to_string(number_of(above)) + ".";
            if (code == 'n') text.pop_back();
        } else {
            text += pattern[i];
            continue;
        }
        ++i;
    }
    return text;
}

}  // namespace

std::string number_text(std::uint32_t number, NumberFormatType format) {
    if (number > 0 && number < 4000) {
        if (format == NumberFormatType::RomanCapital) return roman(number);
        if (format == NumberFormatType::RomanSmall) return lower_case(roman(number));
    }
    const std::u32string_view signs = signs_of(format);
    if (signs.empty() || number == 0) return std::to_string(number);
    std::string text;
    // Behind the last sign it starts over: 27 in Latin capitals is A again. Zero has left above,
    // as `number - 1` would wrap.
    append_utf8(signs[(number - 1) % signs.size()], text);
    return text;
}

std::optional<Head> next_head(const HwpxParaShape& shape, Context& context) {
    if (shape.heading_type == HeadingType::None) return {};
    if (shape.heading_type == HeadingType::Bullet) {
        const BulletDef* bullet = context.styles.bullet(shape.heading_id_ref);
        if (!bullet) return {};
        return Head{excerpt(shape.checked && bullet->checked_char ? *bullet->checked_char : bullet->bullet_char),
                    bullet->para_head};
    }
    const bool is_outline = shape.heading_type == HeadingType::Outline;
    const std::uint32_t id = is_outline ? context.section->outline_numbering : shape.heading_id_ref;
    const NumberingDef* numbering = context.styles.numbering(id);
    const std::size_t level = shape.heading_level;
    if (!numbering || level >= std::min(numbering->levels.size(), numbering_levels)) return {};

    auto& counts = context.counters.lists[id];
    // Levels that were skipped count as begun, and deeper ones start anew. From 0, 0, 0 a
    // paragraph of the second level gives 1, 1, 0, and one of the first level after it gives 2, 0,
    // 0.
    for (std::size_t above = 0; above < level; ++above) counts[above] = std::max(counts[above], 1u);
    ++counts[level];
    std::fill(counts.begin() + level + 1, counts.end(), 0);
    return Head{fill_head(*numbering, level, counts), numbering->levels[level]};
}

}  // namespace quirebox::pdf
