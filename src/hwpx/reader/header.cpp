/*
 * Builds the style store from the lists of the header. Fonts are added here one by one, and
 * copy_styles brings over the rest. Values that stand in switches are first put into the shapes
 * and tabs themselves, which has to be done before copy_styles reads the lists.
 */
#include "hwpx/reader/header.h"

#include <algorithm>

#include "hwpx/mapping/style.h"
#include "hwpx/mapping/words/style.h"

namespace quirebox {
namespace {

// A value that the shape has itself stays, and otherwise the first switch that offers one gives
// it. Headings come from the case, margins and line spacing from the default.
void take_from_switches(HxParaPr& shape) {
    for (const HxSwitch& choice : shape.switch_) {
        if (!shape.heading && choice.case_) shape.heading = choice.case_->heading;
        if (!shape.margin && choice.default_) shape.margin = choice.default_->margin;
        if (!shape.lineSpacing && choice.default_) shape.lineSpacing = choice.default_->lineSpacing;
    }
}

std::vector<HxTabItem> choose_stops(const HxTabSwitch& choice) {
    if (choice.case_ && !choice.case_->tabItem.empty()) return choice.case_->tabItem;
    if (!choice.default_) return {};
    std::vector<HxTabItem> stops = choice.default_->tabItem;
    // Stops of the default that name no unit are halved: 8000 becomes 4000. Those with a unit, and
    // all stops of a case, keep their position.
    for (HxTabItem& stop : stops)
        if (stop.unit.empty()) stop.pos /= 2;
    return stops;
}

void take_from_switches(HxTabPr& tab) {
    if (tab.tabItem.empty())  // in real documents each stop has a switch of its own
        for (const HxTabSwitch& choice : tab.switch_)
            std::ranges::move(choose_stops(choice), std::back_inserter(tab.tabItem));
    // Applies to the tab's own stops as well as to those from switches.
    for (HxTabItem& stop : tab.tabItem) stop.pos = std::min<std::uint32_t>(stop.pos, HwpUnit::max);
}

}  // namespace

HwpxStyleStore decode_header_xml(HxHead head) {
    HwpxStyleStore store;
    if (!head.refList) return store;
    HxRefList& list = *head.refList;

    if (list.fontfaces)
        for (const HxFontFaceGroup& group : list.fontfaces->fontface)
            for (const HxFont& font : group.font)
                store.fonts.push_back({font.id, trim_control_chars(font.face), group.lang});
    if (list.paraProperties)
        for (HxParaPr& shape : list.paraProperties->paraPr) take_from_switches(shape);
    if (list.tabProperties)
        for (HxTabPr& tab : list.tabProperties->tabPr) take_from_switches(tab);
    copy_styles(CopyTo::store, list, store);
    return store;
}

}  // namespace quirebox
