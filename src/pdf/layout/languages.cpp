/*
 * Sorts characters by script and width, and finds ordinary Unicode characters for symbols from the
 * private use areas. Language and width both come from one lookup in a table of ranges, so they
 * cannot disagree about where a range ends. The look-alikes have a table of their own and, for
 * numbers in a box, a calculation.
 */
#include "pdf/layout/languages.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace quirebox::pdf {
namespace {

using enum Language;

/// Each reaches up to the next.
constexpr struct Range {
    // Must ascend through the table, as the search is binary. A single exception takes two
    // entries: 0x203B is full width, and 0x203C starts the next range to end that.
    char32_t first;
    // Empty for characters without a script of their own, such as the combining marks from 0x0300.
    std::optional<Language> language;
    bool is_full_width = false;
} ranges[] = {
    {0x0000, Latin},
    {0x0250, Other},
    {0x0300, {}},
    {0x0370, Other},
    {0x1100, Hangul},
    {0x1160, {}},
    {0x1200, Other},
    {0x1E00, Latin},
    {0x1F00, Other},
    {0x2000, Symbol},
    {0x200C, {}},
    {0x200E, Symbol},
    {0x203B, Symbol, true},
    {0x203C, Symbol},
    {0x20D0, {}},
    {0x2100, Symbol},
    {0x2160, Symbol, true},
    {0x2200, Symbol},
    {0x2460, Symbol, true},
    {0x2700, Symbol},
    {0x2E80, Hanja, true},
    {0x3000, Symbol, true},
    {0x3008, Symbol},
    {0x3040, Japanese, true},
    {0x3100, Other},
    {0x3130, Hangul, true},
    {0x3190, Symbol, true},
    {0x3400, Hanja, true},
    {0xA000, Other},
    {0xA960, Hangul},
    {0xA980, Other},
    {0xAC00, Hangul, true},
    {0xD7B0, {}},
    {0xE000, User},
    {0xF900, Hanja, true},
    {0xFB00, Other},
    {0xFE00, {}},
    {0xFE10, Symbol},
    {0xFF01, Symbol, true},
    {0xFF61, Symbol},
    {0x20000, Hanja, true},
    {0xE0000, {}},
    {0xF0000, Symbol, true},
};

// Takes the range before the first one that begins beyond the character: for 0x3005 that is
// 0x3008, so the range from 0x3000 holds. The entry at 0 makes sure there is one before, and the
// last range is open upwards.
const Range& range_of(char32_t character) {
    return *std::prev(std::ranges::upper_bound(ranges, character, {}, &Range::first));
}

/// The bullets that the word processor offers from a symbol font, and its brackets for the titles of books.
constexpr std::pair<char32_t, char32_t> look_alikes[] = {
    {0xF046, U'☞'}, {0xF06C, U'●'}, {0xF06D, U'○'}, {0xF06E, U'■'}, {0xF06F, U'□'},   {0xF071, U'□'},   {0xF075, U'◆'},
    {0xF076, U'❖'}, {0xF077, U'◆'}, {0xF09E, U'·'}, {0xF09F, U'•'}, {0xF0A0, U'▪'},   {0xF0A1, U'○'},   {0xF0A4, U'◉'},
    {0xF0A7, U'▪'}, {0xF0A8, U'□'}, {0xF0AB, U'★'}, {0xF0B7, U'•'}, {0xF0D8, U'➢'},   {0xF0E0, U'→'},   {0xF0E8, U'➔'},
    {0xF0F0, U'⇨'}, {0xF0FC, U'✓'}, {0xF0FD, U'☒'}, {0xF0FE, U'☑'}, {0xF0854, U'《'}, {0xF0855, U'》'},
};

}  // namespace

std::optional<Language> language_of(char32_t character) { return range_of(character).language; }

bool is_full_width(char32_t character) { return range_of(character).is_full_width; }

std::optional<char32_t> look_alike(char32_t character) {
    constexpr char32_t one_in_a_box = 0xF02B1;
    // Spares ordinary text the search. This needs the smallest character at the front of the
    // table; the order of the others does not matter.
    if (character < look_alikes[0].first) return {};
    // The circled numbers 1 to 20 are consecutive in Unicode, so the distance carries over:
    // 0xF02B5 is 4 after the first and becomes ⑤.
    if (character >= one_in_a_box && character < one_in_a_box + 20) return U'①' + (character - one_in_a_box);
    const auto* found = std::ranges::find(look_alikes, character, &std::pair<char32_t, char32_t>::first);
    if (found == std::end(look_alikes)) return {};
    return found->second;
}

}  // namespace quirebox::pdf
