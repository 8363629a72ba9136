// Numberings and bullets: what stands before the paragraphs of a list.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "hwpx/schema/values.h"

namespace quirebox {

// Used as it is for bullets and as the base of HxParaHead for numberings. A member added here
// reaches both.
struct HxBulletParaHead {
    std::uint32_t level = 0;
    std::string align;
    std::uint32_t useInstWidth = 0, autoIndent = 0, widthAdjust = 0;
    std::string textOffsetType;
    std::uint32_t textOffset = 0;
    std::string numFormat;
    std::uint32_t charPrIDRef = 0, checkable = 0;
    std::string text;
    bool operator==(const HxBulletParaHead&) const = default;
};
template <class V>
void fields(HxBulletParaHead& s, V& v) {
    v.attr("level", s.level);
    v.attr("align", s.align);
    v.attr("useInstWidth", s.useInstWidth);
    v.attr("autoIndent", s.autoIndent);
    v.attr("widthAdjust", s.widthAdjust);
    v.attr("textOffsetType", s.textOffsetType);
    v.attr("textOffset", s.textOffset);
    v.attr("numFormat", s.numFormat);
    v.attr("charPrIDRef", s.charPrIDRef);
    v.attr("checkable", s.checkable);
    // The text is the content of the element itself, not an attribute.
    v.text(s.text);
}

/// One level of a numbering; the text shows the number with "^" before its level: "(^1)".
struct HxParaHead : HxBulletParaHead {
    // The only thing a numbering's level has beyond a bullet's: the number it counts from.
    std::uint32_t start = 0;
    // The default comparison includes the base, so two levels that differ only in their text are
    // not equal.
    bool operator==(const HxParaHead&) const = default;
};
template <class V>
void fields(HxParaHead& s, V& v) {
    v.attr("start", s.start);
    // Names the base explicitly. A plain call of fields with `s` would choose this same function
    // again and never end.
    fields_of<HxBulletParaHead>(s, v);
}

struct HxNumbering {
    // This start belongs to the numbering as a whole, beside the one in each of its levels.
    std::uint32_t id = 0, start = 0;
    // Each entry carries its own level, so go by that and not by its place in the list.
    std::vector<HxParaHead> paraHead;
    bool operator==(const HxNumbering&) const = default;
};
template <class V>
void fields(HxNumbering& s, V& v) {
    v.attr("id", s.id, required);
    v.attr("start", s.start);
    v.child("hh:paraHead", s.paraHead);
}

struct HxNumberings {
    std::uint32_t itemCnt = 0;
    std::vector<HxNumbering> numbering;
    bool operator==(const HxNumberings&) const = default;
};
template <class V>
void fields(HxNumberings& s, V& v) {
    v.attr("itemCnt", s.itemCnt);
    v.child("hh:numbering", s.numbering);
}

struct HxBullet {
    std::uint32_t id = 0;
    // The underscore is there because char is a keyword in C++. The attribute's name is without
    // it.
    std::string char_;
    // None when the attribute is missing, which stays apart from an empty string.
    std::optional<std::string> checkedChar;
    std::uint32_t useImage = 0;
    // The plain type without a start, since bullets do not count.
    std::vector<HxBulletParaHead> paraHead;
    bool operator==(const HxBullet&) const = default;
};
template <class V>
void fields(HxBullet& s, V& v) {
    v.attr("id", s.id, required);
    v.attr("char", s.char_);
    v.attr("checkedChar", s.checkedChar);
    v.attr("useImage", s.useImage);
    v.child("hh:paraHead", s.paraHead);
}

struct HxBullets {
    // As with the numberings, the count is held as given and is not checked against the list.
    std::uint32_t itemCnt = 0;
    std::vector<HxBullet> bullet;
    bool operator==(const HxBullets&) const = default;
};
template <class V>
void fields(HxBullets& s, V& v) {
    v.attr("itemCnt", s.itemCnt);
    v.child("hh:bullet", s.bullet);
}

}  // namespace quirebox
