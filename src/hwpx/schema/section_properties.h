// What a section sets for its pages: paper, borders, first numbers, notes, and what its first page hides.
//
// Some of it no reader asks for. Its initial values are those that the word processor writes, and it is read so that
// nothing in it can stop a document: as text, and passed over when it comes twice.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "hwpx/schema/controls.h"
#include "hwpx/schema/values.h"
#include "xml/element.h"

namespace quirebox {

// Describes the settings of a section as a tree of structs under HxSecPr, each with a fields
// template that names its XML attributes and children to a visitor. A run holds HxSecPr among its
// contents, so the settings are found by walking the paragraphs of a section and not from
// HxSection itself. Children are optional or lists, which keeps an absent element apart from one
// that has only initial values. Many numbers are kept as text, so code that needs them as numbers
// has to convert them and deal with what does not convert.
struct HxGrid {
    std::string lineGrid = "0", charGrid = "0", wonggojiFormat = "0";
    bool operator==(const HxGrid&) const = default;
};
template <class V>
void fields(HxGrid& s, V& v) {
    v.attr("lineGrid", s.lineGrid);
    v.attr("charGrid", s.charGrid);
    v.attr("wonggojiFormat", s.wonggojiFormat);
}

/// First numbers of the section; 0 goes on from the section before.
struct HxStartNum {
    std::string pageStartsOn;  ///< "BOTH", "EVEN", "ODD"
    // Each counter stands alone: with page 1 and pic 0 the pages start again at 1 while the
    // pictures go on, so picture 7 of the section before is followed by 8.
    std::uint32_t page = 0, pic = 0, tbl = 0, equation = 0;
    bool operator==(const HxStartNum&) const = default;
};
template <class V>
void fields(HxStartNum& s, V& v) {
    v.attr("pageStartsOn", s.pageStartsOn);
    v.attr("page", s.page);
    v.attr("pic", s.pic);
    v.attr("tbl", s.tbl);
    v.attr("equation", s.equation);
}

struct HxVisibility {
    // These one-byte integers are characters to C++ streams: convert them to int before printing,
    // or a 1 comes out as a control character.
    std::uint8_t hideFirstHeader = 0, hideFirstFooter = 0, hideFirstMasterPage = 0;
    // Both start empty, which is none of the four words, so a comparison needs a branch for it.
    std::string border, fill;  ///< "SHOW_ALL", "HIDE_ALL", "SHOW_ODD", "SHOW_EVEN"
    std::uint8_t hideFirstPageNum = 0, hideFirstEmptyLine = 0, showLineNumber = 0;
    bool operator==(const HxVisibility&) const = default;
};
template <class V>
void fields(HxVisibility& s, V& v) {
    v.attr("hideFirstHeader", s.hideFirstHeader);
    v.attr("hideFirstFooter", s.hideFirstFooter);
    v.attr("hideFirstMasterPage", s.hideFirstMasterPage);
    v.attr("border", s.border);
    v.attr("fill", s.fill);
    v.attr("hideFirstPageNum", s.hideFirstPageNum);
    v.attr("hideFirstEmptyLine", s.hideFirstEmptyLine);
    v.attr("showLineNumber", s.showLineNumber);
}

struct HxLineNumberShape {
    // Compare with the text "1" and not with a number; it is empty until set.
    std::string restartType;    ///< "0" never, "1" on each page, "2" in each section
    // Test for 0, which is also the initial value, before dividing a line number by it.
    std::uint16_t countBy = 0;  ///< 0 shows none
    std::int32_t distance = 0;
    std::uint32_t startNumber = 0;
    bool operator==(const HxLineNumberShape&) const = default;
};
template <class V>
void fields(HxLineNumberShape& s, V& v) {
    v.attr("restartType", s.restartType);
    v.attr("countBy", s.countBy);
    v.attr("distance", s.distance);
    v.attr("startNumber", s.startNumber);
}

struct HxPageMargin {
    std::int32_t header = 0, footer = 0, gutter = 0, left = 0, right = 0, top = 0, bottom = 0;
    bool operator==(const HxPageMargin&) const = default;
};
template <class V>
void fields(HxPageMargin& s, V& v) {
    v.attr("header", s.header);
    v.attr("footer", s.footer);
    v.attr("gutter", s.gutter);
    v.attr("left", s.left);
    v.attr("right", s.right);
    v.attr("top", s.top);
    v.attr("bottom", s.bottom);
}

struct HxPagePr {
    // The two words do not say by themselves which way the paper lies, so compare with the exact
    // words and keep to the meaning given here.
    std::string landscape;  ///< "WIDELY" for upright paper, "NARROWLY" for paper on its side
    std::int32_t width = 0, height = 0;
    std::string gutterType;
    // Absent when the page has no hp:margin, which is not the same as seven margins of 0.
    std::optional<HxPageMargin> margin;
    bool operator==(const HxPagePr&) const = default;
};
template <class V>
void fields(HxPagePr& s, V& v) {
    v.attr("landscape", s.landscape);
    v.attr("width", s.width);
    v.attr("height", s.height);
    v.attr("gutterType", s.gutterType);
    v.child("hp:margin", s.margin);
}

/// The line between text and notes.
struct HxNoteLine {
    // All four are text, the length and the width too, so a value that is no number can still be
    // kept. They start empty, not at "0".
    std::string length, type, width, color;
    bool operator==(const HxNoteLine&) const = default;
};
template <class V>
void fields(HxNoteLine& s, V& v) {
    v.attr("length", s.length);
    v.attr("type", s.type);
    v.attr("width", s.width);
    v.attr("color", s.color);
}

struct HxNoteSpacing {
    std::string betweenNotes, belowLine, aboveLine;
    bool operator==(const HxNoteSpacing&) const = default;
};
template <class V>
void fields(HxNoteSpacing& s, V& v) {
    v.attr("betweenNotes", s.betweenNotes);
    v.attr("belowLine", s.belowLine);
    v.attr("aboveLine", s.aboveLine);
}

struct HxNoteNumberingPolicy {
    // Optional, so that a missing type differs from an empty one; newNum needs no such test, as it
    // starts at "1".
    std::optional<std::string> type;  ///< "CONTINUOUS", "ON_SECTION", "ON_PAGE"
    std::string newNum = "1";
    bool operator==(const HxNoteNumberingPolicy&) const = default;
};
template <class V>
void fields(HxNoteNumberingPolicy& s, V& v) {
    v.attr("type", s.type);
    v.attr("newNum", s.newNum);
}

struct HxNotePlacement {
    std::string place, beneathText = "0";
    bool operator==(const HxNotePlacement&) const = default;
};
template <class V>
void fields(HxNotePlacement& s, V& v) {
    v.attr("place", s.place);
    v.attr("beneathText", s.beneathText);
}

/// How a section's footnotes or endnotes look and count.
struct HxFootNotePr {
    // Each part can be missing without the others, so a reader has to test every one that it uses
    // and bring its own fallback.
    std::optional<HxAutoNumFormat> autoNumFormat;
    std::optional<HxNoteLine> noteLine;
    std::optional<HxNoteSpacing> noteSpacing;
    std::optional<HxNoteNumberingPolicy> numbering;
    std::optional<HxNotePlacement> placement;
    bool operator==(const HxFootNotePr&) const = default;
};
template <class V>
void fields(HxFootNotePr& s, V& v) {
    v.child("hp:autoNumFormat", s.autoNumFormat, first_counts);
    v.child("hp:noteLine", s.noteLine, first_counts);
    v.child("hp:noteSpacing", s.noteSpacing, first_counts);
    // The one child here without first_counts: a second hp:numbering is not passed over as a
    // second hp:noteLine is.
    v.child("hp:numbering", s.numbering);
    v.child("hp:placement", s.placement, first_counts);
}

struct HxPageBorderFill {
    std::string type;  ///< the pages: "BOTH", "EVEN", "ODD"
    std::uint32_t borderFillIDRef = 0;
    std::string textBorder;
    std::uint8_t headerInside = 0, footerInside = 0;
    std::string fillArea;
    // Its type is not defined in this header, but comes in through the includes.
    std::optional<HxPageBorderFillOffset> offset;
    bool operator==(const HxPageBorderFill&) const = default;
};
template <class V>
void fields(HxPageBorderFill& s, V& v) {
    v.attr("type", s.type);
    v.attr("borderFillIDRef", s.borderFillIDRef);
    v.attr("textBorder", s.textBorder);
    v.attr("headerInside", s.headerInside);
    v.attr("footerInside", s.footerInside);
    v.attr("fillArea", s.fillArea);
    v.child("hp:offset", s.offset);
}

struct HxMasterPageRef {
    // Match it with HxMasterPage::id as text, since both are strings: "01" and "1" are different
    // ids.
    std::string idRef;  ///< the id of a master page part's root
    bool operator==(const HxMasterPageRef&) const = default;
};
template <class V>
void fields(HxMasterPageRef& s, V& v) {
    v.attr("idRef", s.idRef);
}

struct HxSecPr {
    std::string id;
    std::string textDirection;  ///< "HORIZONTAL", "VERTICAL", "VERTICALALL"
    // Initial values for a section that names none of these. As text they are also compared as
    // text, so "8000" and "08000" make two sections unequal.
    std::string spaceColumns = "1134", tabStop = "8000", tabStopVal = "4000", tabStopUnit = "HWPUNIT";
    // The outline reference starts at "1" while the memo reference starts at "0", so the two
    // cannot share one initial value.
    std::string outlineShapeIDRef = "1", memoShapeIDRef = "0", textVerticalWidthHead = "0";
    // Kept as a number of its own and not derived from masterPage: with two references in the
    // list, whoever builds the section has to write 2 here.
    std::uint32_t masterPageCnt = 0;
    std::optional<HxGrid> grid;
    std::optional<HxStartNum> startNum;
    std::optional<HxVisibility> visibility;
    std::optional<HxLineNumberShape> lineNumberShape;
    std::optional<HxPagePr> pagePr;
    // Footnotes and endnotes share one type, so code for the one serves the other; only the member
    // and the element name tell them apart.
    std::optional<HxFootNotePr> footNotePr, endNotePr;
    // A list, as each entry names in type the pages that it is for. Look an entry up by type and
    // not by its position.
    std::vector<HxPageBorderFill> pageBorderFill;
    std::vector<HxMasterPageRef> masterPage;
    bool operator==(const HxSecPr&) const = default;
};
template <class V>
void fields(HxSecPr& s, V& v) {
    v.attr("id", s.id);
    v.attr("textDirection", s.textDirection);
    v.attr("spaceColumns", s.spaceColumns);
    v.attr("tabStop", s.tabStop);
    v.attr("tabStopVal", s.tabStopVal);
    v.attr("tabStopUnit", s.tabStopUnit);
    v.attr("outlineShapeIDRef", s.outlineShapeIDRef);
    v.attr("memoShapeIDRef", s.memoShapeIDRef);
    v.attr("textVerticalWidthHead", s.textVerticalWidthHead);
    v.attr("masterPageCnt", s.masterPageCnt);
    // Only the grid is passed over when it comes twice; the single children after it are visited
    // without first_counts.
    v.child("hp:grid", s.grid, first_counts);
    v.child("hp:startNum", s.startNum);
    v.child("hp:visibility", s.visibility);
    v.child("hp:lineNumberShape", s.lineNumberShape);
    v.child("hp:pagePr", s.pagePr);
    v.child("hp:footNotePr", s.footNotePr);
    v.child("hp:endNotePr", s.endNotePr);
    // From here on the children repeat, and each vector keeps all of its elements in order.
    v.child("hp:pageBorderFill", s.pageBorderFill);
    v.child("hp:masterPage", s.masterPage);
}

}  // namespace quirebox
