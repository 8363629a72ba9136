// Paragraph shapes: alignment, outline level, breaks, margins, line spacing and border.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "hwpx/schema/values.h"

namespace quirebox {

// Describes paragraph shapes as plain structs, each paired with a fields template that hands its
// members, with their XML names, to a visitor. HxParaProperties is the list at the top; its
// HxParaPr entries reach the smaller structs through optional or repeated children. Margins, line
// spacing and headings can sit directly in an entry or inside the branches of a switch, so a
// lookup has to consider both. The name in the string is the one in the XML, and a new member
// needs both a declaration and a line in fields.
struct HxAlign {
    std::string horizontal, vertical;
    bool operator==(const HxAlign&) const = default;
};
template <class V>
void fields(HxAlign& s, V& v) {
    v.attr("horizontal", s.horizontal);
    v.attr("vertical", s.vertical);
}

struct HxHeading {
    std::string type;
    std::uint32_t idRef = 0, level = 0;
    bool operator==(const HxHeading&) const = default;
};
template <class V>
void fields(HxHeading& s, V& v) {
    v.attr("type", s.type);
    v.attr("idRef", s.idRef);
    v.attr("level", s.level);
}

struct HxBreakSetting {
    std::string breakLatinWord, breakNonLatinWord;
    std::uint32_t widowOrphan = 0, keepWithNext = 0, keepLines = 0, pageBreakBefore = 0;
    std::string lineWrap;
    bool operator==(const HxBreakSetting&) const = default;
};
template <class V>
void fields(HxBreakSetting& s, V& v) {
    v.attr("breakLatinWord", s.breakLatinWord);
    v.attr("breakNonLatinWord", s.breakNonLatinWord);
    v.attr("widowOrphan", s.widowOrphan);
    v.attr("keepWithNext", s.keepWithNext);
    v.attr("keepLines", s.keepLines);
    v.attr("pageBreakBefore", s.pageBreakBefore);
    // Of these strings only lineWrap is passed with skip_empty, so an empty value is not treated
    // alike for all three.
    v.attr("lineWrap", s.lineWrap, skip_empty);
}

struct HxAutoSpacing {
    std::uint32_t eAsianEng = 0, eAsianNum = 0;
    bool operator==(const HxAutoSpacing&) const = default;
};
template <class V>
void fields(HxAutoSpacing& s, V& v) {
    v.attr("eAsianEng", s.eAsianEng);
    v.attr("eAsianNum", s.eAsianNum);
}

struct HxUnitValue {
    // Signed, so that an intent of -1000 can be held.
    std::int32_t value = 0;
    std::string unit;
    bool operator==(const HxUnitValue&) const = default;
};
template <class V>
void fields(HxUnitValue& s, V& v) {
    v.attr("value", s.value);
    v.attr("unit", s.unit);
}

struct HxMargin {
    // Each length is a separate optional with its own unit: a left margin that is absent differs
    // from one with value 0, and the two compare unequal.
    std::optional<HxUnitValue> intent, left, right, prev, next;
    bool operator==(const HxMargin&) const = default;
};
template <class V>
void fields(HxMargin& s, V& v) {
    v.child("hc:intent", s.intent);
    v.child("hc:left", s.left);
    v.child("hc:right", s.right);
    v.child("hc:prev", s.prev);
    v.child("hc:next", s.next);
}

struct HxLineSpacing {
    std::string type;
    // Means nothing without type and unit, which say what it measures; pass the three on together.
    std::uint32_t value = 0;
    std::string unit;
    bool operator==(const HxLineSpacing&) const = default;
};
template <class V>
void fields(HxLineSpacing& s, V& v) {
    v.attr("type", s.type);
    v.attr("value", s.value);
    v.attr("unit", s.unit);
}

/// Newer documents have one switch for margins and line spacing, whose case holds half the lengths, and one for
/// the headings of the outline levels 8 to 10, whose default says that there is none.
struct HxSwitchDefault {
    // Both kinds of switch share this struct, so a branch may fill only part of it: a heading
    // alone, or a margin with line spacing. Test each optional before use.
    std::optional<HxHeading> heading;
    std::optional<HxMargin> margin;
    std::optional<HxLineSpacing> lineSpacing;
    bool operator==(const HxSwitchDefault&) const = default;
};
template <class V>
void fields(HxSwitchDefault& s, V& v) {
    v.child("hh:heading", s.heading);
    v.child("hh:margin", s.margin);
    v.child("hh:lineSpacing", s.lineSpacing);
}

struct HxSwitchCase : HxSwitchDefault {
    std::string requiredNamespace;
    bool operator==(const HxSwitchCase&) const = default;
};
template <class V>
void fields(HxSwitchCase& s, V& v) {
    v.attr("hp:required-namespace", s.requiredNamespace);
    // Visits the inherited children as those of the base. A plain fields(s, v) here would pick
    // this same overload again and never end.
    fields_of<HxSwitchDefault>(s, v);
}

struct HxSwitch {
    // The trailing underscores keep the names apart from the C++ keywords.
    std::optional<HxSwitchCase> case_;
    std::optional<HxSwitchDefault> default_;
    bool operator==(const HxSwitch&) const = default;
};
template <class V>
void fields(HxSwitch& s, V& v) {
    // With first_counts a repeated hp:case is passed over and the first one stays; hp:default is
    // visited without that tag.
    v.child("hp:case", s.case_, first_counts);
    v.child("hp:default", s.default_);
}

struct HxBorder {
    std::uint32_t borderFillIDRef = 0;
    std::int32_t offsetLeft = 0, offsetRight = 0, offsetTop = 0, offsetBottom = 0;
    std::uint32_t connect = 0, ignoreMargin = 0;
    bool operator==(const HxBorder&) const = default;
};
template <class V>
void fields(HxBorder& s, V& v) {
    v.attr("borderFillIDRef", s.borderFillIDRef);
    v.attr("offsetLeft", s.offsetLeft);
    v.attr("offsetRight", s.offsetRight);
    v.attr("offsetTop", s.offsetTop);
    v.attr("offsetBottom", s.offsetBottom);
    v.attr("connect", s.connect);
    v.attr("ignoreMargin", s.ignoreMargin);
}

struct HxParaPr {
    std::uint32_t id = 0, tabPrIDRef = 0, condense = 0, fontLineHeight = 0;
    // Optional where its neighbours start at 0, so that an attribute not given stays apart from an
    // explicit 0.
    std::optional<std::uint32_t> snapToGrid;
    std::uint32_t suppressLineNumbers = 0, checked = 0;
    std::optional<HxAlign> align;
    std::optional<HxHeading> heading;
    std::optional<HxBreakSetting> breakSetting;
    std::optional<HxAutoSpacing> autoSpacing;
    // One shape can have several switches, and no index tells which holds what: look through them
    // all. Do not mix the branches, as a left margin of 2000 in the default stands as 1000 in the
    // case.
    std::vector<HxSwitch> switch_;
    std::optional<HxMargin> margin;  ///< here and not in a switch in files up to version 1.2
    std::optional<HxLineSpacing> lineSpacing;
    std::optional<HxBorder> border;
    bool operator==(const HxParaPr&) const = default;
};
template <class V>
void fields(HxParaPr& s, V& v) {
    // The only required attribute here: a missing id left at 0 would pass for the shape whose id
    // is 0.
    v.attr("id", s.id, required);
    v.attr("tabPrIDRef", s.tabPrIDRef);
    v.attr("condense", s.condense);
    v.attr("fontLineHeight", s.fontLineHeight);
    v.attr("snapToGrid", s.snapToGrid);
    v.attr("suppressLineNumbers", s.suppressLineNumbers);
    v.attr("checked", s.checked);
    v.child("hh:align", s.align);
    v.child("hh:heading", s.heading);
    v.child("hh:breakSetting", s.breakSetting);
    v.child("hh:autoSpacing", s.autoSpacing);
    v.child("hp:switch", s.switch_);
    v.child("hh:margin", s.margin);
    v.child("hh:lineSpacing", s.lineSpacing);
    v.child("hh:border", s.border);
}

struct HxParaProperties {
    // Nothing here ties this to paraPr.size(), so code that adds or removes shapes has to set it
    // too.
    std::uint32_t itemCnt = 0;
    std::vector<HxParaPr> paraPr;
    bool operator==(const HxParaProperties&) const = default;
};
template <class V>
void fields(HxParaProperties& s, V& v) {
    v.attr("itemCnt", s.itemCnt);
    v.child("hh:paraPr", s.paraPr);
}

}  // namespace quirebox
