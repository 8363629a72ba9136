// Small elements that header, tables and drawing objects share: sizes, places, margins, points, lines, gradations.
// Lengths are in 1/100 point. Words and colours stay text as written; flags are numbers.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "xml/element.h"

namespace quirebox {

/// Lists the rows that a structure has from one of its bases.
template <class Base, class V>
void fields_of(Base& s, V& v) {
    fields(s, v);
}

struct HxTableSz {
    std::int32_t width = 0, height = 0;
    std::string widthRelTo, heightRelTo;
    std::uint32_t protect = 0;
    bool operator==(const HxTableSz&) const = default;
};
template <class V>
void fields(HxTableSz& s, V& v) {
    v.attr("width", s.width);
    v.attr("widthRelTo", s.widthRelTo);
    v.attr("height", s.height);
    v.attr("heightRelTo", s.heightRelTo);
    v.attr("protect", s.protect);
}

struct HxTablePos {
    std::uint32_t treatAsChar = 0, affectLSpacing = 0, flowWithText = 0, allowOverlap = 0, holdAnchorAndSO = 0;
    std::string vertRelTo, horzRelTo, vertAlign, horzAlign;
    std::int32_t vertOffset = 0, horzOffset = 0;
    bool operator==(const HxTablePos&) const = default;
};
template <class V>
void fields(HxTablePos& s, V& v) {
    v.attr("treatAsChar", s.treatAsChar);
    v.attr("affectLSpacing", s.affectLSpacing);
    v.attr("flowWithText", s.flowWithText);
    v.attr("allowOverlap", s.allowOverlap);
    v.attr("holdAnchorAndSO", s.holdAnchorAndSO);
    v.attr("vertRelTo", s.vertRelTo);
    v.attr("horzRelTo", s.horzRelTo);
    v.attr("vertAlign", s.vertAlign);
    v.attr("horzAlign", s.horzAlign);
    v.attr("vertOffset", s.vertOffset);
    v.attr("horzOffset", s.horzOffset);
}

struct HxTableMargin {
    std::int32_t left = 0, right = 0, top = 0, bottom = 0;
    bool operator==(const HxTableMargin&) const = default;
};
template <class V>
void fields(HxTableMargin& s, V& v) {
    v.attr("left", s.left);
    v.attr("right", s.right);
    v.attr("top", s.top);
    v.attr("bottom", s.bottom);
}
using HxImgClip = HxTableMargin;
using HxPageBorderFillOffset = HxTableMargin;

struct HxSizeAttr {
    std::int32_t width = 0, height = 0;
    bool operator==(const HxSizeAttr&) const = default;
};
template <class V>
void fields(HxSizeAttr& s, V& v) {
    v.attr("width", s.width);
    v.attr("height", s.height);
}
using HxCellSz = HxSizeAttr;

struct HxPoint {
    std::int32_t x = 0, y = 0;
    bool operator==(const HxPoint&) const = default;
};
template <class V>
void fields(HxPoint& s, V& v) {
    v.attr("x", s.x);
    v.attr("y", s.y);
}
using HxOffset = HxPoint;

struct HxBorderLine {
    std::string type, width, color;  ///< the width with its unit: "0.12 mm"
    bool operator==(const HxBorderLine&) const = default;
};
template <class V>
void fields(HxBorderLine& s, V& v) {
    v.attr("type", s.type);
    v.attr("width", s.width);
    v.attr("color", s.color);
}
using HxColLine = HxBorderLine;

struct HxGradColor {
    std::string value;
    bool operator==(const HxGradColor&) const = default;
};
template <class V>
void fields(HxGradColor& s, V& v) {
    v.attr("value", s.value);
}

struct HxGradation {
    std::string type;
    std::int32_t angle = 0, centerX = 0, centerY = 0, step = 0, colorNum = 0, stepCenter = 0, alpha = 0;
    std::vector<HxGradColor> color;
    bool operator==(const HxGradation&) const = default;
};
template <class V>
void fields(HxGradation& s, V& v) {
    v.attr("type", s.type);
    v.attr("angle", s.angle);
    v.attr("centerX", s.centerX);
    v.attr("centerY", s.centerY);
    v.attr("step", s.step);
    v.attr("colorNum", s.colorNum);
    v.attr("stepCenter", s.stepCenter);
    v.attr("alpha", s.alpha);
    v.child("hc:color", s.color);
}

/// What every object in the text says about itself: the attributes that its element begins with. The numbers are
/// texts, so that an odd one cannot stop a document.
struct HxObject {
    std::string id;
    std::string zOrder = "0";
    std::string numberingType, textWrap, textFlow;
    std::string lock = "0";
    std::string dropcapstyle;
    bool operator==(const HxObject&) const = default;
};
template <class V>
void fields(HxObject& s, V& v) {
    v.attr("id", s.id);
    v.attr("zOrder", s.zOrder);
    v.attr("numberingType", s.numberingType);
    v.attr("textWrap", s.textWrap);
    v.attr("textFlow", s.textFlow);
    v.attr("lock", s.lock);
    v.attr("dropcapstyle", s.dropcapstyle);
}

/// Where an object stands in the text. Members of a group have none of it.
struct HxObjectPlace {
    std::optional<HxTableSz> sz;
    std::optional<HxTablePos> pos;
    std::optional<HxTableMargin> outMargin;
    bool operator==(const HxObjectPlace&) const = default;
};
template <class V>
void fields(HxObjectPlace& s, V& v) {
    v.child("hp:sz", s.sz);
    v.child("hp:pos", s.pos);
    v.child("hp:outMargin", s.outMargin);
}

}  // namespace quirebox
