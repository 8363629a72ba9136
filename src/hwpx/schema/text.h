// What a run writes: its texts with the marks between their characters, and characters set over or beside others.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "xml/element.h"

namespace quirebox {

/// An element of a text that is only there or not.
template <class Name>
struct HxInlineMark {
    bool operator==(const HxInlineMark&) const = default;
};
template <class Name, class V>
void fields(HxInlineMark<Name>&, V&) {}

using HxLineBreak = HxInlineMark<struct LineBreak>;
using HxFwSpace = HxInlineMark<struct FwSpace>;
using HxNbSpace = HxInlineMark<struct NbSpace>;
using HxMarkpenBegin = HxInlineMark<struct MarkpenBegin>;
using HxMarkpenEnd = HxInlineMark<struct MarkpenEnd>;

struct HxTab {
    std::optional<std::int32_t> width;
    std::optional<std::uint8_t> leader, type;
    bool operator==(const HxTab&) const = default;
};
template <class V>
void fields(HxTab& s, V& v) {
    v.attr("width", s.width);
    v.attr("leader", s.leader);
    v.attr("type", s.type);
}

/// A title mark between characters; HxTitleMark stands in the run itself.
struct HxTextTitleMark {
    bool ignore = false;
    bool operator==(const HxTextTitleMark&) const = default;
};
template <class V>
void fields(HxTextTitleMark& s, V& v) {
    v.attr("ignore", s.ignore);
}

using HxTextPart = std::variant<std::string, HxLineBreak, HxTab, HxFwSpace, HxNbSpace, HxTextTitleMark, HxMarkpenBegin,
                                HxMarkpenEnd, UnknownElement>;

struct HxText {
    std::vector<HxTextPart> parts;
    SourceNode source;
    bool operator==(const HxText&) const = default;
};
template <class V>
void fields(HxText& s, V& v) {
    v.content(s.parts,
              {"$text", "hp:lineBreak", "hp:tab", "hp:fwSpace", "hp:nbSpace", "hp:titleMark", "hp:markpenBegin",
               "hp:markpenEnd", "*"},
              keep_blanks);
    v.source(s.source);
}

/// The text with its marks as characters: line feed, tab, U+001F for a blank of fixed width, U+00A0 for one that does
/// not break. All other marks leave nothing.
std::string plain_text(const HxText& text);
std::string_view plain_text(const HxTextPart& part);
/// The other way round. Each line end, CR LF included, becomes one mark.
HxText marked_text(std::string_view plain);
/// No fewer than that makes.
std::size_t count_marks(std::string_view plain);

/// Marks the paragraph of its run for the table of contents.
struct HxTitleMark {
    bool ignore = false;
    bool operator==(const HxTitleMark&) const = default;
};
template <class V>
void fields(HxTitleMark& s, V& v) {
    v.attr("ignore", s.ignore, required);
}

/// A main text with a small one above or below it.
struct HxDutmal {
    std::string posType;
    std::uint32_t szRatio = 0, option = 0, styleIDRef = 0;
    std::string align;
    std::string mainText, subText;
    bool operator==(const HxDutmal&) const = default;
};
template <class V>
void fields(HxDutmal& s, V& v) {
    v.attr("posType", s.posType);
    v.attr("szRatio", s.szRatio);
    v.attr("option", s.option);
    v.attr("styleIDRef", s.styleIDRef);
    v.attr("align", s.align);
    v.child("hp:mainText", s.mainText);
    v.child("hp:subText", s.subText);
}

struct HxComposeCharPr {
    std::uint32_t prIDRef = 0;
    bool operator==(const HxComposeCharPr&) const = default;
};
template <class V>
void fields(HxComposeCharPr& s, V& v) {
    v.attr("prIDRef", s.prIDRef, required);
}

/// Characters drawn over one another, in a circle or frame if circleType says so.
struct HxCompose {
    std::string circleType;
    std::int32_t charSz = 0;
    std::string composeType;
    std::uint32_t charPrCnt = 0;
    std::string composeText;
    std::vector<HxComposeCharPr> charPr;
    bool operator==(const HxCompose&) const = default;
};
template <class V>
void fields(HxCompose& s, V& v) {
    v.attr("circleType", s.circleType);
    v.attr("charSz", s.charSz);
    v.attr("composeType", s.composeType);
    v.attr("charPrCnt", s.charPrCnt);
    v.attr("composeText", s.composeText);
    v.child("hp:charPr", s.charPr);
}

}  // namespace quirebox
