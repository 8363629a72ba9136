// Fonts, in one group for each of the seven kinds of characters.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "xml/element.h"

namespace quirebox {

// Describes the look of a font in numbers, except for familyType, which is a word. A missing
// number is held as 0 and cannot be told from a given 0.
struct HxTypeInfo {
    std::string familyType;
    std::uint32_t weight = 0, proportion = 0, contrast = 0, strokeVariation = 0;
    std::uint32_t armStyle = 0, letterform = 0, midline = 0, xHeight = 0;
    bool operator==(const HxTypeInfo&) const = default;
};
template <class V>
void fields(HxTypeInfo& s, V& v) {
    v.attr("familyType", s.familyType);
    v.attr("weight", s.weight);
    v.attr("proportion", s.proportion);
    v.attr("contrast", s.contrast);
    v.attr("strokeVariation", s.strokeVariation);
    v.attr("armStyle", s.armStyle);
    v.attr("letterform", s.letterform);
    v.attr("midline", s.midline);
    v.attr("xHeight", s.xHeight);
}

// The id counts within its group. Font 0 of one group and font 0 of another may be different
// fonts, so a lookup needs the kind of characters as well as the number from HxFontRef.
struct HxFont {
    std::uint32_t id = 0;
    std::string face, type;
    std::uint32_t isEmbedded = 0;
    // None when the font comes without a description, which differs from one that is all 0.
    std::optional<HxTypeInfo> typeInfo;
    bool operator==(const HxFont&) const = default;
};
template <class V>
void fields(HxFont& s, V& v) {
    v.attr("id", s.id, required);
    v.attr("face", s.face);
    v.attr("type", s.type);
    v.attr("isEmbedded", s.isEmbedded);
    v.child("hh:typeInfo", s.typeInfo);
}

struct HxFontFaceGroup {
    // Says which kind of characters the group serves. The place in the list does not say it.
    std::string lang;
    std::uint32_t fontCnt = 0;
    std::vector<HxFont> font;
    bool operator==(const HxFontFaceGroup&) const = default;
};
template <class V>
void fields(HxFontFaceGroup& s, V& v) {
    v.attr("lang", s.lang);
    v.attr("fontCnt", s.fontCnt);
    v.child("hh:font", s.font);
}

struct HxFontFaces {
    // Counts the groups, while fontCnt counts the fonts within one.
    std::uint32_t itemCnt = 0;
    std::vector<HxFontFaceGroup> fontface;
    bool operator==(const HxFontFaces&) const = default;
};
template <class V>
void fields(HxFontFaces& s, V& v) {
    v.attr("itemCnt", s.itemCnt);
    v.child("hh:fontface", s.fontface);
}

}  // namespace quirebox
