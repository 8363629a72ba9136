// The drawing objects: lines, rectangles, ellipses, polygons, curves, connectors, text art and groups of them.
// Text boxes are rectangles with a text; arcs are ellipses with hasArcPr 1.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "foundation/values.h"
#include "hwpx/schema/shapes_common.h"
#include "hwpx/schema/shapes_embedded.h"

namespace quirebox {

// Describes drawing objects as structs built on shared shape parts, with fields templates that
// name their XML parts to a visitor. The shared parts are visited in separate calls for head, form
// and place, because each type puts its own attributes and children between or after them; the
// points differ from type to type. HxContainer closes the circle by holding the other shapes and
// further groups as members, so code that walks drawings has to recurse.
struct HxLine : HxShape {
    std::uint32_t isReverseHV = 0;
    std::optional<HxPoint> startPt, endPt;
    bool operator==(const HxLine&) const = default;
};
template <class V>
void fields(HxLine& s, V& v) {
    fields_of<HxShapeHead>(s, v);
    v.attr("isReverseHV", s.isReverseHV);
    fields_of<HxShapeForm>(s, v);
    v.child("hc:startPt", s.startPt);
    v.child("hc:endPt", s.endPt);
    fields_of<HxShapePlace>(s, v);
}

struct HxRect : HxShape {
    std::uint8_t ratio = 0;  ///< roundness of the corners in percent
    std::optional<HxDrawText> drawText;
    // Four separate optionals and not a list: test each corner before working out a size from
    // them.
    std::optional<HxPoint> pt0, pt1, pt2, pt3;
    bool operator==(const HxRect&) const = default;
};
template <class V>
void fields(HxRect& s, V& v) {
    fields_of<HxShapeHead>(s, v);
    v.attr("ratio", s.ratio);
    fields_of<HxShapeForm>(s, v);
    v.child("hp:drawText", s.drawText);
    // The rectangle visits its place in pieces: the caption ahead of the points, HxObjectPlace
    // after them, and the comment last. The other shapes here make a single call for HxShapePlace.
    v.child("hp:caption", s.caption);
    v.child("hc:pt0", s.pt0);
    v.child("hc:pt1", s.pt1);
    v.child("hc:pt2", s.pt2);
    v.child("hc:pt3", s.pt3);
    fields_of<HxObjectPlace>(s, v);
    v.child("hp:shapeComment", s.shapeComment, first_counts);
}

struct HxEllipse : HxShape {
    // Test hasArcPr before drawing a full ellipse, since arcs come as this type too.
    std::uint32_t intervalDirty = 0, hasArcPr = 0;
    std::string arcType;
    std::optional<HxPoint> center, ax1, ax2, start1, end1, start2, end2;
    std::optional<HxDrawText> drawText;
    bool operator==(const HxEllipse&) const = default;
};
template <class V>
void fields(HxEllipse& s, V& v) {
    fields_of<HxShapeHead>(s, v);
    v.attr("intervalDirty", s.intervalDirty);
    v.attr("hasArcPr", s.hasArcPr);
    v.attr("arcType", s.arcType);
    fields_of<HxShapeForm>(s, v);
    v.child("hc:center", s.center);
    v.child("hc:ax1", s.ax1);
    v.child("hc:ax2", s.ax2);
    v.child("hc:start1", s.start1);
    v.child("hc:end1", s.end1);
    v.child("hc:start2", s.start2);
    v.child("hc:end2", s.end2);
    fields_of<HxShapePlace>(s, v);
    // The text follows the place here, as in polygons and curves, whereas HxRect has it before its
    // points.
    v.child("hp:drawText", s.drawText);
}

struct HxPolygon : HxShape {
    std::optional<HxDrawText> drawText;
    // The order of the points makes the figure, so sorting them or dropping repeats would change
    // it. The list may be empty.
    std::vector<HxPoint> pt;
    bool operator==(const HxPolygon&) const = default;
};
template <class V>
void fields(HxPolygon& s, V& v) {
    fields_of<HxShapeHead>(s, v);
    fields_of<HxShapeForm>(s, v);
    fields_of<HxShapePlace>(s, v);
    v.child("hp:drawText", s.drawText);
    v.child("hc:pt", s.pt);
}

struct HxCurveSegment {
    std::string type;
    // A segment has coordinates of its own and no indices into HxCurve::pt. To move a curve by
    // 100, add 100 to these as well as to the points.
    std::int32_t x1 = 0, y1 = 0, x2 = 0, y2 = 0;
    bool operator==(const HxCurveSegment&) const = default;
};
template <class V>
void fields(HxCurveSegment& s, V& v) {
    v.attr("type", s.type);
    v.attr("x1", s.x1);
    v.attr("y1", s.y1);
    v.attr("x2", s.x2);
    v.attr("y2", s.y2);
}

struct HxCurve : HxShape {
    std::optional<HxDrawText> drawText;
    // Nothing ties pt and seg together: either can be empty while the other is filled, so test
    // both before choosing which to draw from.
    std::vector<HxPoint> pt;
    std::vector<HxCurveSegment> seg;
    bool operator==(const HxCurve&) const = default;
};
template <class V>
void fields(HxCurve& s, V& v) {
    fields_of<HxShapeHead>(s, v);
    fields_of<HxShapeForm>(s, v);
    fields_of<HxShapePlace>(s, v);
    v.child("hp:drawText", s.drawText);
    v.child("hc:pt", s.pt);
    v.child("hp:seg", s.seg);
}

/// An end of a connector, with the object that it holds on to.
struct HxConnectPoint {
    std::int32_t x = 0, y = 0;
    // Both are text and start empty, so an end with no object given is not mistaken for one tied
    // to an object with id 0.
    std::string subjectIDRef, subjectIdx;
    bool operator==(const HxConnectPoint&) const = default;
};
template <class V>
void fields(HxConnectPoint& s, V& v) {
    v.attr("x", s.x);
    v.attr("y", s.y);
    v.attr("subjectIDRef", s.subjectIDRef);
    v.attr("subjectIdx", s.subjectIdx);
}

struct HxControlPoint {
    std::int32_t x = 0, y = 0;
    std::string type;
    bool operator==(const HxControlPoint&) const = default;
};
template <class V>
void fields(HxControlPoint& s, V& v) {
    v.attr("x", s.x);
    v.attr("y", s.y);
    v.attr("type", s.type);
}

struct HxControlPoints {
    std::vector<HxControlPoint> point;
    bool operator==(const HxControlPoints&) const = default;
};
template <class V>
void fields(HxControlPoints& s, V& v) {
    v.child("hp:point", s.point);
}

struct HxConnectLine : HxShape {
    std::string type;
    std::optional<HxConnectPoint> startPt, endPt;
    // The points sit in an element of their own, so there are two ways to have none: no
    // hp:controlPoints at all, or one with an empty list. The two compare unequal.
    std::optional<HxControlPoints> controlPoints;
    bool operator==(const HxConnectLine&) const = default;
};
template <class V>
void fields(HxConnectLine& s, V& v) {
    fields_of<HxShapeHead>(s, v);
    v.attr("type", s.type);
    fields_of<HxShapeForm>(s, v);
    // The prefix differs from that in HxLine, whose hc:startPt is a bare point; hp:startPt also
    // carries the connected object.
    v.child("hp:startPt", s.startPt);
    v.child("hp:endPt", s.endPt);
    v.child("hp:controlPoints", s.controlPoints);
    fields_of<HxShapePlace>(s, v);
}

struct HxTextArtPr {
    std::string fontName, fontStyle, fontType, textShape;
    std::int32_t lineSpacing = 0, charSpacing = 0;  ///< percent
    std::string align;
    std::optional<shape::HxShadow> shadow;
    bool operator==(const HxTextArtPr&) const = default;
};
template <class V>
void fields(HxTextArtPr& s, V& v) {
    v.attr("fontName", s.fontName);
    v.attr("fontStyle", s.fontStyle);
    v.attr("fontType", s.fontType);
    v.attr("textShape", s.textShape);
    v.attr("lineSpacing", s.lineSpacing);
    v.attr("charSpacing", s.charSpacing);
    v.attr("align", s.align);
    v.child("hp:shadow", s.shadow);
}

struct HxTextArt : HxShape {
    // The words stand in a single attribute and not in a drawText, so code that collects text from
    // shapes has to look here separately.
    std::string text;
    std::optional<HxPoint> pt0, pt1, pt2, pt3;
    // Font, spacing and alignment live in this child, which may be absent while text is set.
    std::optional<HxTextArtPr> textartPr;
    bool operator==(const HxTextArt&) const = default;
};
template <class V>
void fields(HxTextArt& s, V& v) {
    fields_of<HxShapeHead>(s, v);
    v.attr("text", s.text);
    fields_of<HxShapeForm>(s, v);
    v.child("hc:pt0", s.pt0);
    v.child("hc:pt1", s.pt1);
    v.child("hc:pt2", s.pt2);
    v.child("hc:pt3", s.pt3);
    v.child("hp:textartPr", s.textartPr);
    fields_of<HxShapePlace>(s, v);
}

// Declared ahead because HxGroupMember names it while HxContainer is built from HxGroupMember.
// Later makes this possible, since a type cannot contain itself directly.
struct HxContainer;

/// Not every unknown element is a drawing: groups may also carry hp:parameterset and hp:metaTag.
using HxGroupMember = std::variant<Later<HxRect>, Later<HxLine>, Later<HxEllipse>, Later<HxPolygon>, Later<HxCurve>,
                                   Later<HxConnectLine>, Later<HxContainer>, Later<HxTextArt>, Later<HxPic>,
                                   Later<HxEquation>, Later<HxRunSwitch>, UnknownElement>;

/// A group. The order of its members is the order in which they lie on each other, the last on top.
struct HxContainer : HxShapeHead, HxGeometry, HxShapePlace {
    std::vector<HxGroupMember> members;
    bool operator==(const HxContainer&) const = default;
};
template <class V>
void fields(HxContainer& s, V& v) {
    fields_of<HxShapeHead>(s, v);
    // A group takes HxGeometry where the single shapes take HxShapeForm, so code written for
    // HxShape does not accept a group.
    fields_of<HxGeometry>(s, v);
    // The names pair with the alternatives of HxGroupMember by position, twelve of each: index 8
    // is "hp:pic" and Later<HxPic>. Add or move an entry in both lists at once, and keep "*"
    // paired with UnknownElement.
    v.content(s.members, {"hp:rect", "hp:line", "hp:ellipse", "hp:polygon", "hp:curve", "hp:connectLine",
                          "hp:container", "hp:textart", "hp:pic", "hp:equation", "hp:switch", "*"});
    fields_of<HxShapePlace>(s, v);
}

}  // namespace quirebox
