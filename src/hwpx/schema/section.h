// The text flow: sections and sub-lists of paragraphs, their runs, what a run holds, and saved line layouts.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "foundation/values.h"
#include "hwpx/schema/text.h"
#include "xml/element.h"

namespace quirebox {

// What runs hold. It takes long to compile and is compiled once, in section.cpp: whoever passes runs on needs no more
// than this header.
extern template class Box<struct HxSecPr>;
extern template class Box<struct HxTable>;
extern template class Box<struct HxPic>;
extern template class Box<struct HxCtrl>;
extern template class Box<struct HxRect>;
extern template class Box<struct HxLine>;
extern template class Box<struct HxEllipse>;
extern template class Box<struct HxPolygon>;
extern template class Box<struct HxCurve>;
extern template class Box<struct HxConnectLine>;
extern template class Box<struct HxEquation>;
extern template class Box<struct HxRunSwitch>;
extern template class Box<struct HxContainer>;
extern template class Box<struct HxTextArt>;
extern template class Box<struct HxDutmal>;
extern template class Box<struct HxCompose>;

/// Texts are many and small; all else stands apart, or each text would take the room of a table.
using HxRunContent =
    std::variant<Later<HxSecPr>, HxText, Later<HxTable>, Later<HxPic>, Box<HxCtrl>, Later<HxRect>, Later<HxLine>,
                 Later<HxEllipse>, Later<HxPolygon>, Later<HxCurve>, Later<HxConnectLine>, Later<HxEquation>,
                 Later<HxRunSwitch>, HxTitleMark, Later<HxDutmal>, Later<HxCompose>, Later<HxContainer>,
                 Later<HxTextArt>, UnknownElement, std::string>;

struct HxRun {
    std::uint32_t charPrIDRef = 0;
    std::vector<HxRunContent> content;
    SourceNode source;
    bool operator==(const HxRun&) const = default;
};
template <class V>
void fields(HxRun& s, V& v) {
    v.attr("charPrIDRef", s.charPrIDRef);
    v.content(s.content,
              {"hp:secPr",   "hp:t",       "hp:tbl",       "hp:pic",         "hp:ctrl",     "hp:rect",   "hp:line",
               "hp:ellipse", "hp:polygon", "hp:curve",     "hp:connectLine", "hp:equation", "hp:switch", "hp:titleMark",
               "hp:dutmal",  "hp:compose", "hp:container", "hp:textart",     "*",           "$text"});
    v.source(s.source);
}

/// One line as the word processor set it; lengths in 1/100 point.
struct HxLineSeg {
    std::uint32_t textpos = 0;  ///< where the line starts in the paragraph's text, in UTF-16 code units
    std::int32_t vertpos = 0, vertsize = 0, textheight = 0, baseline = 0, spacing = 0, horzpos = 0, horzsize = 0;
    std::uint32_t flags = 0;
    bool operator==(const HxLineSeg&) const = default;
};
template <class V>
void fields(HxLineSeg& s, V& v) {
    v.attr("textpos", s.textpos);
    v.attr("vertpos", s.vertpos);
    v.attr("vertsize", s.vertsize);
    v.attr("textheight", s.textheight);
    v.attr("baseline", s.baseline);
    v.attr("spacing", s.spacing);
    v.attr("horzpos", s.horzpos);
    v.attr("horzsize", s.horzsize);
    v.attr("flags", s.flags);
}

struct HxLineSegArray {
    std::vector<HxLineSeg> lineseg;
    bool operator==(const HxLineSegArray&) const = default;
};
template <class V>
void fields(HxLineSegArray& s, V& v) {
    v.child("hp:lineseg", s.lineseg);
}

struct HxParagraph {
    std::string id;
    std::uint32_t paraPrIDRef = 0, styleIDRef = 0;
    std::uint32_t pageBreak = 0, columnBreak = 0, merged = 0;
    std::vector<HxRun> run;
    std::optional<HxLineSegArray> linesegarray;
    SourceNode source;
    bool operator==(const HxParagraph&) const = default;
};
template <class V>
void fields(HxParagraph& s, V& v) {
    v.attr("id", s.id);
    v.attr("paraPrIDRef", s.paraPrIDRef);
    v.attr("styleIDRef", s.styleIDRef);
    v.attr("pageBreak", s.pageBreak);
    v.attr("columnBreak", s.columnBreak);
    v.attr("merged", s.merged);
    v.child("hp:run", s.run);
    v.child("hp:linesegarray", s.linesegarray);
    v.source(s.source);
}

/// The paragraphs inside another object: a cell, a caption, a text box, a header, a note, a memo.
struct HxSubList {
    std::string id, textDirection, lineWrap, vertAlign;
    std::uint32_t linkListIDRef = 0, linkListNextIDRef = 0;
    std::uint32_t textWidth = 0, textHeight = 0;
    std::uint32_t hasTextRef = 0, hasNumRef = 0;
    std::vector<HxParagraph> p;
    bool operator==(const HxSubList&) const = default;
};
template <class V>
void fields(HxSubList& s, V& v) {
    v.attr("id", s.id);
    v.attr("textDirection", s.textDirection);
    v.attr("lineWrap", s.lineWrap);
    v.attr("vertAlign", s.vertAlign);
    v.attr("linkListIDRef", s.linkListIDRef);
    v.attr("linkListNextIDRef", s.linkListNextIDRef);
    v.attr("textWidth", s.textWidth);
    v.attr("textHeight", s.textHeight);
    v.attr("hasTextRef", s.hasTextRef);
    v.attr("hasNumRef", s.hasNumRef);
    v.child("hp:p", s.p);
}

/// The root of a section part.
struct HxSection {
    std::vector<HxParagraph> p;
    bool operator==(const HxSection&) const = default;
};
template <class V>
void fields(HxSection& s, V& v) {
    v.child("hp:p", s.p);
}

/// The root of a master page part.
struct HxMasterPage {
    std::string id;
    std::string type;  ///< the pages: "BOTH", "EVEN", "ODD"
    std::string pageNumber = "0", pageDuplicate = "0", pageFront = "0";
    std::optional<HxSubList> subList;
    bool operator==(const HxMasterPage&) const = default;
};
template <class V>
void fields(HxMasterPage& s, V& v) {
    v.attr("id", s.id);
    v.attr("type", s.type);
    v.attr("pageNumber", s.pageNumber);
    v.attr("pageDuplicate", s.pageDuplicate);
    v.attr("pageFront", s.pageFront);
    v.child("hp:subList", s.subList);
}

extern template const FieldList& field_list<HxSection>();
extern template const FieldList& field_list<HxSubList>();
extern template const FieldList& field_list<HxParagraph>();
extern template const FieldList& field_list<HxRun>();

}  // namespace quirebox
