// header.xml: what the sections refer to by number. Each kind of definition has a header of its own.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "hwpx/schema/header_borders.h"
#include "hwpx/schema/header_characters.h"
#include "hwpx/schema/header_fonts.h"
#include "hwpx/schema/header_numbering.h"
#include "hwpx/schema/header_paragraphs.h"
#include "hwpx/schema/header_tabs.h"

namespace quirebox {

// A style holds no formatting itself. It refers by number to paragraph and character properties
// and to the style that follows it. For example, a charPrIDRef of 3 means the HxCharPr whose id is
// 3, not the one at place 3 in the list.
struct HxStyle {
    std::uint32_t id = 0;
    std::string type, name, engName;
    std::uint32_t paraPrIDRef = 0, charPrIDRef = 0, nextStyleIDRef = 0, langID = 0, lockForm = 0;
    bool operator==(const HxStyle&) const = default;
};
template <class V>
void fields(HxStyle& s, V& v) {
    // Required, because a missing id would otherwise become 0 and look like a definition that
    // others can refer to.
    v.attr("id", s.id, required);
    v.attr("type", s.type);
    v.attr("name", s.name);
    v.attr("engName", s.engName);
    v.attr("paraPrIDRef", s.paraPrIDRef);
    v.attr("charPrIDRef", s.charPrIDRef);
    v.attr("nextStyleIDRef", s.nextStyleIDRef);
    v.attr("langID", s.langID);
    v.attr("lockForm", s.lockForm);
}

struct HxStyles {
    // The count as the file states it. It does not follow the vector, so adding a style leaves it
    // as it was.
    std::uint32_t itemCnt = 0;
    std::vector<HxStyle> style;
    bool operator==(const HxStyles&) const = default;
};
template <class V>
void fields(HxStyles& s, V& v) {
    v.attr("itemCnt", s.itemCnt);
    v.child("hh:style", s.style);
}

// Each list is optional, so a missing element stays apart from an empty one: no `styles` is not
// equal to `styles` with an itemCnt of 0.
struct HxRefList {
    std::optional<HxFontFaces> fontfaces;
    std::optional<HxBorderFills> borderFills;
    std::optional<HxCharProperties> charProperties;
    std::optional<HxTabProperties> tabProperties;
    std::optional<HxNumberings> numberings;
    std::optional<HxBullets> bullets;
    std::optional<HxParaProperties> paraProperties;
    std::optional<HxStyles> styles;
    bool operator==(const HxRefList&) const = default;
};
template <class V>
void fields(HxRefList& s, V& v) {
    v.child("hh:fontfaces", s.fontfaces);
    v.child("hh:borderFills", s.borderFills);
    v.child("hh:charProperties", s.charProperties);
    v.child("hh:tabProperties", s.tabProperties);
    v.child("hh:numberings", s.numberings);
    v.child("hh:bullets", s.bullets);
    v.child("hh:paraProperties", s.paraProperties);
    v.child("hh:styles", s.styles);
}

struct HxBeginNum {
    // These start at 1 and not at 0, so an attribute that is missing means counting from the
    // beginning.
    std::uint32_t page = 1, footnote = 1, endnote = 1, pic = 1, tbl = 1, equation = 1;
    bool operator==(const HxBeginNum&) const = default;
};
template <class V>
void fields(HxBeginNum& s, V& v) {
    v.attr("page", s.page);
    v.attr("footnote", s.footnote);
    v.attr("endnote", s.endnote);
    v.attr("pic", s.pic);
    v.attr("tbl", s.tbl);
    v.attr("equation", s.equation);
}

/// The root of header.xml.
struct HxHead {
    std::string version;
    std::uint32_t secCnt = 0;
    // A missing element is none, which does not compare equal to an element with all its defaults,
    // though both leave the counts at 1.
    std::optional<HxBeginNum> beginNum;
    std::optional<HxRefList> refList;
    bool operator==(const HxHead&) const = default;
};
template <class V>
void fields(HxHead& s, V& v) {
    v.attr("version", s.version);
    v.attr("secCnt", s.secCnt);
    v.child("hh:beginNum", s.beginNum);
    v.child("hh:refList", s.refList);
}

// Compiled once, in header.cpp.
extern template const FieldList& field_list<HxHead>();
// Keeps each file that includes this header from compiling the list again. Every such line needs
// its partner in header.cpp, or the program does not link.
extern template const FieldList& field_list<HxRefList>();

}  // namespace quirebox
