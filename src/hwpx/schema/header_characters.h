// Character shapes: fonts, sizes, colours and effects of a run's text.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "xml/element.h"

namespace quirebox {

/// One value for each kind of characters.
template <class Value>
struct HxPerLanguage {
    // Every kind starts at 0, so an element that names only some of them leaves the others at 0.
    // The initialisers need a Value that can be made from 0.
    Value hangul = 0, latin = 0, hanja = 0, japanese = 0, other = 0, symbol = 0, user = 0;
    bool operator==(const HxPerLanguage&) const = default;
};
// Takes the value's type as a second parameter, so one list of names serves both the unsigned font
// numbers and the signed measures.
template <class Value, class V>
void fields(HxPerLanguage<Value>& s, V& v) {
    v.attr("hangul", s.hangul);
    v.attr("latin", s.latin);
    v.attr("hanja", s.hanja);
    v.attr("japanese", s.japanese);
    v.attr("other", s.other);
    v.attr("symbol", s.symbol);
    v.attr("user", s.user);
}
using HxFontRef = HxPerLanguage<std::uint32_t>;
using HxLangValues = HxPerLanguage<std::int32_t>;

// The words and the colour stay text, and an empty string means that the attribute was missing or
// empty.
struct HxUnderline {
    std::string type, shape, color;
    bool operator==(const HxUnderline&) const = default;
};
template <class V>
void fields(HxUnderline& s, V& v) {
    v.attr("type", s.type);
    v.attr("shape", s.shape);
    v.attr("color", s.color);
}

// Has no type, unlike HxUnderline, so whether a line is drawn has to be judged from the shape.
struct HxStrikeout {
    std::string shape, color;
    bool operator==(const HxStrikeout&) const = default;
};
template <class V>
void fields(HxStrikeout& s, V& v) {
    v.attr("shape", s.shape);
    v.attr("color", s.color);
}

struct HxOutline {
    std::string type;
    bool operator==(const HxOutline&) const = default;
};
template <class V>
void fields(HxOutline& s, V& v) {
    v.attr("type", s.type);
}

namespace header {

struct HxShadow {
    std::string type, color;
    // Signed, so the shadow can lie on either side of the text.
    std::int32_t offsetX = 0, offsetY = 0;
    bool operator==(const HxShadow&) const = default;
};
template <class V>
void fields(HxShadow& s, V& v) {
    v.attr("type", s.type);
    v.attr("color", s.color);
    v.attr("offsetX", s.offsetX);
    v.attr("offsetY", s.offsetY);
}

}  // namespace header

// Other parts refer to these by id. Members that are optional or bool stand for child elements,
// the plain numbers and strings for attributes.
struct HxCharPr {
    std::uint32_t id = 0, height = 0;
    std::string textColor, shadeColor;
    std::uint32_t useFontSpace = 0, useKerning = 0;
    std::string symMark;
    std::uint32_t borderFillIDRef = 0;
    std::optional<HxFontRef> fontRef;
    // Four measures of one type, each with a value for every kind of characters. They are easy to
    // swap unnoticed, as the compiler sees no difference.
    std::optional<HxLangValues> ratio, spacing, relSz, offset;
    // These effects are elements without content of their own: the bool says whether the element
    // is there.
    bool bold = false, italic = false;
    std::optional<HxUnderline> underline;
    std::optional<HxStrikeout> strikeout;
    std::optional<HxOutline> outline;
    bool emboss = false, engrave = false, supscript = false, subscript = false;
    std::optional<header::HxShadow> shadow;
    bool operator==(const HxCharPr&) const = default;
};
template <class V>
void fields(HxCharPr& s, V& v) {
    // Required, since a run refers to its shape by this id and a default of 0 would look like a
    // real one.
    v.attr("id", s.id, required);
    v.attr("height", s.height);
    v.attr("textColor", s.textColor);
    v.attr("shadeColor", s.shadeColor);
    v.attr("useFontSpace", s.useFontSpace);
    v.attr("useKerning", s.useKerning);
    v.attr("symMark", s.symMark);
    v.attr("borderFillIDRef", s.borderFillIDRef);
    v.child("hh:fontRef", s.fontRef);
    v.child("hh:ratio", s.ratio);
    v.child("hh:spacing", s.spacing);
    v.child("hh:relSz", s.relSz);
    v.child("hh:offset", s.offset);
    // The order of these calls is not that of the members: italic comes before bold, and shadow
    // before emboss. Visitors see the calls in this order, so do not sort them to match the
    // struct.
    v.child("hh:italic", s.italic);
    v.child("hh:bold", s.bold);
    v.child("hh:underline", s.underline);
    v.child("hh:strikeout", s.strikeout);
    v.child("hh:outline", s.outline);
    v.child("hh:shadow", s.shadow);
    v.child("hh:emboss", s.emboss);
    v.child("hh:engrave", s.engrave);
    v.child("hh:supscript", s.supscript);
    v.child("hh:subscript", s.subscript);
}

struct HxCharProperties {
    // Kept apart from the size of charPr, so code that adds a shape has to raise it too.
    std::uint32_t itemCnt = 0;
    std::vector<HxCharPr> charPr;
    bool operator==(const HxCharProperties&) const = default;
};
template <class V>
void fields(HxCharProperties& s, V& v) {
    v.attr("itemCnt", s.itemCnt);
    v.child("hh:charPr", s.charPr);
}

}  // namespace quirebox
