// Tab definitions. Newer documents put the stops into a switch: half the positions for programs that know the
// halved unit, the full ones for all others.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "hwpx/schema/values.h"

namespace quirebox {

// Models tab definitions as structs with fields templates that name their XML parts to a visitor.
// HxTabProperties lists the HxTabPr entries, and each holds its stops directly, in switches, or
// both. Both branches of a switch keep the same HxTabItem type, so a stop's position can only be
// understood by knowing which branch it came from.
struct HxTabItem {
    std::uint32_t pos = 0;
    std::string type, leader, unit;
    bool operator==(const HxTabItem&) const = default;
};
template <class V>
void fields(HxTabItem& s, V& v) {
    v.attr("pos", s.pos, required);
    v.attr("type", s.type);
    v.attr("leader", s.leader);
    v.attr("unit", s.unit, skip_empty);
}

struct HxTabSwitchDefault {
    std::vector<HxTabItem> tabItem;
    bool operator==(const HxTabSwitchDefault&) const = default;
};
template <class V>
void fields(HxTabSwitchDefault& s, V& v) {
    v.child("hh:tabItem", s.tabItem);
}

struct HxTabSwitchCase : HxTabSwitchDefault {
    std::string requiredNamespace;
    bool operator==(const HxTabSwitchCase&) const = default;
};
template <class V>
void fields(HxTabSwitchCase& s, V& v) {
    v.attr("hp:required-namespace", s.requiredNamespace);
    // Adds the stops of the base after the case's own attribute, so a change to HxTabSwitchDefault
    // reaches both branches.
    fields_of<HxTabSwitchDefault>(s, v);
}

struct HxTabSwitch {
    std::optional<HxTabSwitchCase> case_;
    std::optional<HxTabSwitchDefault> default_;
    bool operator==(const HxTabSwitch&) const = default;
};
template <class V>
void fields(HxTabSwitch& s, V& v) {
    v.child("hp:case", s.case_, first_counts);
    v.child("hp:default", s.default_);
}

struct HxTabPr {
    std::uint32_t id = 0, autoTabLeft = 0, autoTabRight = 0;
    std::vector<HxTabItem> tabItem;
    // Take one branch of a switch, not both: a stop at 8000 in the default is the same stop as
    // 4000 in the case.
    std::vector<HxTabSwitch> switch_;
    bool operator==(const HxTabPr&) const = default;
};
template <class V>
void fields(HxTabPr& s, V& v) {
    v.attr("id", s.id, required);
    v.attr("autoTabLeft", s.autoTabLeft);
    v.attr("autoTabRight", s.autoTabRight);
    v.child("hh:tabItem", s.tabItem);
    v.child("hp:switch", s.switch_);
}

struct HxTabProperties {
    std::uint32_t itemCnt = 0;
    std::vector<HxTabPr> tabPr;
    bool operator==(const HxTabProperties&) const = default;
};
template <class V>
void fields(HxTabProperties& s, V& v) {
    v.attr("itemCnt", s.itemCnt);
    v.child("hh:tabPr", s.tabPr);
}

}  // namespace quirebox
