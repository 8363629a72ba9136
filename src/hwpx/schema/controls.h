// Controls: what stands at a place in the text without being text, from columns and headers to notes and bookmarks.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "foundation/values.h"
#include "hwpx/schema/field_controls.h"
#include "hwpx/schema/section.h"
#include "hwpx/schema/values.h"
#include "xml/element.h"

namespace quirebox {

// One column's own width and the gap that goes with it, both signed.
struct HxCol {
    std::int32_t width = 0, gap = 0;
    bool operator==(const HxCol&) const = default;
};
// Every struct here has such a function. It pairs each member with its name in the XML, and the
// visitor V decides what to do with the pair. Renaming a member leaves the file format alone,
// while changing a string changes it.
template <class V>
void fields(HxCol& s, V& v) {
    v.attr("width", s.width);
    v.attr("gap", s.gap);
}

struct HxColPr {
    std::string id, type, layout;
    // colCount is held as the file gives it, apart from the number of entries in `col`. Nothing
    // here makes the two agree, so code that changes one must see to the other.
    std::uint32_t colCount = 0, sameSz = 0;
    std::int32_t sameGap = 0;
    std::optional<HxColLine> colLine;
    std::vector<HxCol> col;
    bool operator==(const HxColPr&) const = default;
};
template <class V>
void fields(HxColPr& s, V& v) {
    v.attr("id", s.id);
    v.attr("type", s.type);
    v.attr("layout", s.layout);
    v.attr("colCount", s.colCount);
    v.attr("sameSz", s.sameSz);
    v.attr("sameGap", s.sameGap);
    // The member's type says how often the element may stand: an optional holds it once or not at
    // all, a vector such as `col` holds a series.
    v.child("hp:colLine", s.colLine);
    v.child("hp:col", s.col);
}

// Serves both headers and footers. Nothing inside tells which it is; that is known only from the
// member of HxCtrl that holds it.
struct HxHeaderFooter {
    std::string id;
    std::string applyPageType;  ///< "BOTH", "EVEN", "ODD"
    std::optional<HxSubList> subList;
    bool operator==(const HxHeaderFooter&) const = default;
};
template <class V>
void fields(HxHeaderFooter& s, V& v) {
    v.attr("id", s.id);
    v.attr("applyPageType", s.applyPageType);
    v.child("hp:subList", s.subList);
}

/// A footnote or an endnote.
struct HxFootNote {
    // Optional, so that a number that is not given stays apart from a given 0. The same goes for
    // the two members below.
    std::optional<std::uint32_t> number;
    std::optional<std::string> suffixChar;
    std::optional<std::uint64_t> instId;
    // Not optional, unlike the list in HxHeaderFooter. A note without this element therefore looks
    // like one with a default list.
    HxSubList subList;
    bool operator==(const HxFootNote&) const = default;
};
template <class V>
void fields(HxFootNote& s, V& v) {
    v.attr("number", s.number);
    v.attr("suffixChar", s.suffixChar);
    v.attr("instId", s.instId);
    v.child("hp:subList", s.subList);
}

// The words are kept as text, so a spelling that no enumeration knows can still be held here.
struct HxPageNum {
    std::string pos, formatType, sideChar;
    bool operator==(const HxPageNum&) const = default;
};
template <class V>
void fields(HxPageNum& s, V& v) {
    v.attr("pos", s.pos);
    v.attr("formatType", s.formatType);
    v.attr("sideChar", s.sideChar);
}

struct HxBookmark {
    std::string name;
    bool operator==(const HxBookmark&) const = default;
};
template <class V>
void fields(HxBookmark& s, V& v) {
    // The only attribute in these controls that is marked as required. The others keep the default
    // of their member when they are missing.
    v.attr("name", s.name, required);
}

// The keys are child elements and not attributes, although they are plain strings here. The first
// must be there, the second may be missing.
struct HxIndexMark {
    std::string firstKey;
    std::optional<std::string> secondKey;
    bool operator==(const HxIndexMark&) const = default;
};
template <class V>
void fields(HxIndexMark& s, V& v) {
    v.child("hp:firstKey", s.firstKey, required);
    v.child("hp:secondKey", s.secondKey);
}

// All five are text, supscript too, so its spelling is kept and not reduced to a flag.
struct HxAutoNumFormat {
    std::string type, userChar, prefixChar, suffixChar, supscript;
    bool operator==(const HxAutoNumFormat&) const = default;
};
template <class V>
void fields(HxAutoNumFormat& s, V& v) {
    v.attr("type", s.type);
    v.attr("userChar", s.userChar);
    v.attr("prefixChar", s.prefixChar);
    v.attr("suffixChar", s.suffixChar);
    v.attr("supscript", s.supscript);
}

/// A number that counts by itself: the page's, or that of a note, picture, table or equation.
struct HxAutoNum {
    std::uint32_t num = 0;
    std::string numType;
    // None when the element is missing, which differs from a format whose strings are all empty.
    std::optional<HxAutoNumFormat> autoNumFormat;
    bool operator==(const HxAutoNum&) const = default;
};
template <class V>
void fields(HxAutoNum& s, V& v) {
    v.attr("num", s.num);
    v.attr("numType", s.numType);
    v.child("hp:autoNumFormat", s.autoNumFormat);
}

/// From here on these numbers count from num.
struct HxNewNum {
    // The same pair as in HxAutoNum, but without a format. numType says which of the counts is
    // meant.
    std::uint32_t num = 0;
    std::string numType;
    bool operator==(const HxNewNum&) const = default;
};
template <class V>
void fields(HxNewNum& s, V& v) {
    v.attr("num", s.num);
    v.attr("numType", s.numType);
}

/// What this page does not show.
struct HxPageHiding {
    // Each flag stands for itself, and all start at 0, so an element without attributes hides
    // nothing.
    std::uint8_t hideHeader = 0, hideFooter = 0, hideMasterPage = 0;
    std::uint8_t hideBorder = 0, hideFill = 0, hidePageNum = 0;
    bool operator==(const HxPageHiding&) const = default;
};
template <class V>
void fields(HxPageHiding& s, V& v) {
    v.attr("hideHeader", s.hideHeader);
    v.attr("hideFooter", s.hideFooter);
    v.attr("hideMasterPage", s.hideMasterPage);
    v.attr("hideBorder", s.hideBorder);
    v.attr("hideFill", s.hideFill);
    v.attr("hidePageNum", s.hidePageNum);
}

/// Any of these may stand together. Real documents have one at a time, hence the boxes.
struct HxCtrl {
    std::optional<Box<HxColPr>> colPr;
    // Two members share one type here, as footNote and endNote do below. Mixing them up compiles,
    // so take care which one is set.
    std::optional<Box<HxHeaderFooter>> header, footer;
    std::optional<Box<HxPageNum>> pageNum;
    std::optional<Box<HxFootNote>> footNote, endNote;
    std::optional<Box<HxBookmark>> bookmark;
    std::optional<Box<HxIndexMark>> indexmark;
    std::optional<Box<HxFieldBegin>> fieldBegin;
    std::optional<Box<HxFieldEnd>> fieldEnd;
    std::optional<Box<HxAutoNum>> autoNum;
    std::optional<Box<HxNewNum>> newNum;
    std::optional<Box<HxPageHiding>> pageHiding;
    // Handed to the visitor by a call of its own, without an element name. It takes part in the
    // comparison like the controls.
    SourceNode source;
    bool operator==(const HxCtrl&) const = default;
};
template <class V>
void fields(HxCtrl& s, V& v) {
    // A new control needs a member above and a line here. With the member alone it would count in
    // comparisons, but no visitor would ever see it.
    v.child("hp:colPr", s.colPr);
    v.child("hp:header", s.header);
    v.child("hp:footer", s.footer);
    v.child("hp:pageNum", s.pageNum);
    v.child("hp:footNote", s.footNote);
    v.child("hp:endNote", s.endNote);
    v.child("hp:bookmark", s.bookmark);
    v.child("hp:indexmark", s.indexmark);
    v.child("hp:fieldBegin", s.fieldBegin);
    v.child("hp:fieldEnd", s.fieldEnd);
    v.child("hp:autoNum", s.autoNum);
    v.child("hp:newNum", s.newNum);
    v.child("hp:pageHiding", s.pageHiding);
    v.source(s.source);
}

}  // namespace quirebox
