// What the drawing objects have in common: geometry, outline, filling, shadow, comment and the text inside.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "hwpx/schema/caption.h"
#include "hwpx/schema/values.h"

namespace quirebox {

// ---- Geometry

struct HxFlip {
    std::uint32_t horizontal = 0, vertical = 0;
    bool operator==(const HxFlip&) const = default;
};
template <class V>
void fields(HxFlip& s, V& v) {
    v.attr("horizontal", s.horizontal);
    v.attr("vertical", s.vertical);
}

struct HxRotationInfo {
    std::int32_t angle = 0, centerX = 0, centerY = 0;
    std::uint32_t rotateimage = 0;
    bool operator==(const HxRotationInfo&) const = default;
};
template <class V>
void fields(HxRotationInfo& s, V& v) {
    v.attr("angle", s.angle);
    v.attr("centerX", s.centerX);
    v.attr("centerY", s.centerY);
    v.attr("rotateimage", s.rotateimage);
}

/// x' = e1*x + e2*y + e3, y' = e4*x + e5*y + e6; numbers as written.
struct HxMatrix {
    std::string e1, e2, e3, e4, e5, e6;
    static HxMatrix identity() { return {"1", "0", "0", "0", "1", "0"}; }
    bool operator==(const HxMatrix&) const = default;
};
template <class V>
void fields(HxMatrix& s, V& v) {
    v.attr("e1", s.e1);
    v.attr("e2", s.e2);
    v.attr("e3", s.e3);
    v.attr("e4", s.e4);
    v.attr("e5", s.e5);
    v.attr("e6", s.e6);
}

struct HxRenderingInfo {
    HxMatrix transMatrix, scaMatrix, rotMatrix;
    SourceNode source;
    bool operator==(const HxRenderingInfo&) const = default;
};
template <class V>
void fields(HxRenderingInfo& s, V& v) {
    v.child("hc:transMatrix", s.transMatrix);
    // Members of a group may repeat these two, once for each group around them.
    v.child("hc:scaMatrix", s.scaMatrix, first_counts);
    v.child("hc:rotMatrix", s.rotMatrix, first_counts);
    v.source(s.source);
}

/// Points of a drawing are in the units of orgSz; the object's sz is the size it is shown in.
struct HxGeometry {
    std::optional<HxOffset> offset;
    std::optional<HxSizeAttr> orgSz, curSz;
    std::optional<HxFlip> flip;
    std::optional<HxRotationInfo> rotationInfo;
    std::optional<HxRenderingInfo> renderingInfo;
    bool operator==(const HxGeometry&) const = default;
};
template <class V>
void fields(HxGeometry& s, V& v) {
    v.child("hp:offset", s.offset);
    v.child("hp:orgSz", s.orgSz);
    v.child("hp:curSz", s.curSz);
    v.child("hp:flip", s.flip);
    v.child("hp:rotationInfo", s.rotationInfo);
    v.child("hp:renderingInfo", s.renderingInfo);
}

// ---- Outline, filling, shadow

struct HxLineShape {
    std::string color;
    std::int32_t width = 0;
    std::string style, endCap, headStyle, tailStyle;
    std::uint32_t headfill = 0, tailfill = 0;
    std::string headSz, tailSz, outlineStyle;
    std::string alpha = "0";  ///< may be a fraction, like those of fillings and shadows
    bool operator==(const HxLineShape&) const = default;
};
template <class V>
void fields(HxLineShape& s, V& v) {
    v.attr("color", s.color);
    v.attr("width", s.width);
    v.attr("style", s.style);
    v.attr("endCap", s.endCap);
    v.attr("headStyle", s.headStyle);
    v.attr("tailStyle", s.tailStyle);
    v.attr("headfill", s.headfill);
    v.attr("tailfill", s.tailfill);
    v.attr("headSz", s.headSz);
    v.attr("tailSz", s.tailSz);
    v.attr("outlineStyle", s.outlineStyle);
    v.attr("alpha", s.alpha);
}

namespace shape {  // the header has elements of these names with other attributes

struct HxWinBrush {
    std::string faceColor, hatchColor;
    std::optional<std::string> hatchStyle;
    std::string alpha = "0";
    bool operator==(const HxWinBrush&) const = default;
};
template <class V>
void fields(HxWinBrush& s, V& v) {
    v.attr("faceColor", s.faceColor);
    v.attr("hatchColor", s.hatchColor);
    v.attr("hatchStyle", s.hatchStyle);
    v.attr("alpha", s.alpha);
}

struct HxFillBrush {
    std::optional<HxWinBrush> winBrush;
    std::optional<HxGradation> gradation;
    bool imgBrush = false;  ///< the model has no place for it
    bool operator==(const HxFillBrush&) const = default;
};
template <class V>
void fields(HxFillBrush& s, V& v) {
    v.child("hc:winBrush", s.winBrush);
    v.child("hc:gradation", s.gradation);
    v.child("hc:imgBrush", s.imgBrush);
}

struct HxShadow {
    std::string type, color;
    std::int32_t offsetX = 0, offsetY = 0;
    std::string alpha = "0";
    bool operator==(const HxShadow&) const = default;
};
template <class V>
void fields(HxShadow& s, V& v) {
    v.attr("type", s.type);
    v.attr("color", s.color);
    v.attr("offsetX", s.offsetX);
    v.attr("offsetY", s.offsetY);
    v.attr("alpha", s.alpha);
}

}  // namespace shape

// ---- Texts

struct HxShapeComment {
    std::string text;
    bool operator==(const HxShapeComment&) const = default;
};
template <class V>
void fields(HxShapeComment& s, V& v) {
    v.text(s.text, first_counts);  // nobody asks for it, so a line break within cannot stop a document
}

struct HxScript {
    std::string text;
    bool operator==(const HxScript&) const = default;
};
template <class V>
void fields(HxScript& s, V& v) {
    v.text(s.text);
}

struct HxDrawText {
    std::uint32_t lastWidth = 0;
    std::string name;
    std::uint32_t editable = 0;
    HxSubList subList;
    std::optional<HxTableMargin> textMargin;
    bool operator==(const HxDrawText&) const = default;
};
template <class V>
void fields(HxDrawText& s, V& v) {
    v.attr("lastWidth", s.lastWidth);
    v.attr("name", s.name);
    v.attr("editable", s.editable);
    v.child("hp:subList", s.subList);
    v.child("hp:textMargin", s.textMargin);
}

// ---- What all kinds have, in the three blocks between which each kind puts its own

struct HxShapeHead : HxObject {
    std::string href;
    std::uint32_t groupLevel = 0;
    std::string instid;
    bool operator==(const HxShapeHead&) const = default;
};
template <class V>
void fields(HxShapeHead& s, V& v) {
    fields_of<HxObject>(s, v);
    v.attr("href", s.href);
    v.attr("groupLevel", s.groupLevel);
    v.attr("instid", s.instid);
}

struct HxShapeForm : HxGeometry {
    std::optional<HxLineShape> lineShape;
    std::optional<shape::HxFillBrush> fillBrush;
    std::optional<shape::HxShadow> shadow;
    bool operator==(const HxShapeForm&) const = default;
};
template <class V>
void fields(HxShapeForm& s, V& v) {
    fields_of<HxGeometry>(s, v);
    v.child("hp:lineShape", s.lineShape);
    v.child("hc:fillBrush", s.fillBrush);
    v.child("hp:shadow", s.shadow);
}

struct HxShapePlace : HxObjectPlace {
    std::optional<HxShapeComment> shapeComment;
    std::optional<HxCaption> caption;
    bool operator==(const HxShapePlace&) const = default;
};
template <class V>
void fields(HxShapePlace& s, V& v) {
    fields_of<HxObjectPlace>(s, v);
    v.child("hp:shapeComment", s.shapeComment, first_counts);
    v.child("hp:caption", s.caption);
}

struct HxShape : HxShapeHead, HxShapeForm, HxShapePlace {
    bool operator==(const HxShape&) const = default;
};

}  // namespace quirebox
