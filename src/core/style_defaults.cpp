/*
 * Supplies default style entries and fills the gaps of a store in place. Fonts and tabs are merged
 * with what the store already has and then ordered, while border fills, numberings and styles get
 * defaults only if their table is empty. Character and paragraph shapes stay untouched. A second
 * run changes nothing more.
 */
#include "core/style_defaults.h"

#include <algorithm>
#include <map>

namespace quirebox {
namespace {

HwpxBorderFill border_fill(std::uint32_t id, const HwpxBorderLine& line) {
    return {.id = id,
            .left = line,
            .right = line,
            .top = line,
            .bottom = line,
            .diagonal = HwpxBorderLine{"SOLID", "0.1 mm", "#000000"}};
}

/// Gives each language slot its fonts, those of the first font's slot if it has none, and sorts by slot.
void complete_fonts(std::vector<HwpxFont>& fonts) {
    // Without a first font there is no slot to copy from, so an empty table stays empty.
    if (fonts.empty()) return;

    // Known slots rank 0 to 6, and unknown ones follow from 7 in order of appearance. Every font's
    // slot thus has a rank, which the at() in the sort relies on.
    std::map<std::string, std::size_t> ranks;
    for (const std::string_view lang : font_langs) ranks.emplace(lang, ranks.size());
    for (const HwpxFont& font : fonts) ranks.try_emplace(font.lang, ranks.size());

    // Copies, since push_back below may move the table's elements. They keep their ids, so two
    // fonts in HANGUL alone, 0 and 1, become 0 and 1 in all seven slots.
    std::vector<HwpxFont> first_slot;
    std::ranges::copy_if(fonts, std::back_inserter(first_slot),
                         [&](const HwpxFont& font) { return font.lang == fonts.front().lang; });
    for (const std::string_view lang : font_langs) {
        if (std::ranges::count(fonts, lang, &HwpxFont::lang) > 0) continue;
        for (HwpxFont font : first_slot) {
            font.lang = lang;
            fonts.push_back(std::move(font));
        }
    }

    // Stable, so fonts of one slot keep their order.
    std::ranges::stable_sort(fonts, {}, [&](const HwpxFont& font) { return ranks.at(font.lang); });
}

void complete_tabs(std::vector<TabDef>& tabs) {
    // The document's tabs replace defaults of the same id, and the last of duplicates wins. Ids 5
    // and 1 come out as 0, 1, 2, 5, with 1 the document's own.
    std::map<std::uint32_t, TabDef> by_id{
        {0, {.id = 0}}, {1, {.id = 1, .auto_tab_left = true}}, {2, {.id = 2, .auto_tab_right = true}}};
    for (TabDef& tab : tabs) by_id[tab.id] = std::move(tab);
    tabs.clear();
    for (auto& [id, tab] : by_id) tabs.push_back(std::move(tab));
}

}  // namespace

HwpxBorderFill default_border_fill_1() { return border_fill(1, {}); }

HwpxBorderFill default_border_fill_2() {
    HwpxBorderFill filled = border_fill(2, {});
    // Character shapes without a border fill id mean this fill, number 2.
    filled.fill = WinBrush{"none", "#FF000000", "0"};
    return filled;
}

HwpxBorderFill default_border_fill_3() { return border_fill(3, {"SOLID", "0.12 mm", "#000000"}); }

NumberingDef default_numbering() {
    using enum NumberFormatType;
    struct Level {
        std::string_view text;
        NumberFormatType format;
        bool checkable;
    };
    static constexpr Level levels[] = {
        {"^1.", Digit, false},      {"^2.", HangulSyllable, false},
        {"^3)", Digit, false},      {"^4)", HangulSyllable, false},
        {"(^5)", Digit, false},     {"(^6)", HangulSyllable, false},
        {"^7", CircledDigit, true}, {"^8", CircledHangulSyllable, true},
        {"", HangulJamo, false},    {"", RomanSmall, true},
    };

    NumberingDef numbering{.id = 1};
    // The level is the size before the push plus one, so the entries get 1 to 10.
    for (const auto& [text, format, checkable] : levels)
        numbering.levels.push_back({.start = 1,
                                    .level = static_cast<std::uint32_t>(numbering.levels.size() + 1),
                                    .num_format = format,
                                    .text = std::string(text),
                                    .checkable = checkable});
    return numbering;
}

void complete_style_store(HwpxStyleStore& store) {
    complete_fonts(store.fonts);
    complete_tabs(store.tabs);
    if (store.border_fills.empty())
        store.border_fills = {default_border_fill_1(), default_border_fill_2(), default_border_fill_3()};
    if (store.numberings.empty()) store.numberings = {default_numbering()};
    if (store.styles.empty()) store.styles = {{.name = "바탕글", .eng_name = "Normal"}};
    // Also sets the flag for bullets known as checkable only by their checked_char; one already
    // set stays.
    for (BulletDef& bullet : store.bullets) bullet.para_head.checkable = is_checkable(bullet);
}

}  // namespace quirebox
