// Objects with content of their own kind: pictures, equations, charts and objects of other programs.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "hwpx/schema/shapes_common.h"

namespace quirebox {

// The corners are plain members, not optionals, so a rectangle without one of them looks the same
// as one with that corner at 0, 0.
struct HxImgRect {
    HxPoint pt0, pt1, pt2, pt3;
    bool operator==(const HxImgRect&) const = default;
};
template <class V>
void fields(HxImgRect& s, V& v) {
    v.child("hc:pt0", s.pt0);
    v.child("hc:pt1", s.pt1);
    v.child("hc:pt2", s.pt2);
    v.child("hc:pt3", s.pt3);
}

struct HxImgDim {
    std::int32_t dimwidth = 0, dimheight = 0;
    bool operator==(const HxImgDim&) const = default;
};
template <class V>
void fields(HxImgDim& s, V& v) {
    v.attr("dimwidth", s.dimwidth);
    v.attr("dimheight", s.dimheight);
}

namespace shape {

// Namespace shape keeps this apart from any HxImg in quirebox itself, so outside it the type has
// to be written shape::HxImg, as HxPic does.
struct HxImg {
    std::string binaryItemIDRef;
    std::int32_t bright = 0, contrast = 0;
    std::string effect, alpha;
    bool operator==(const HxImg&) const = default;
};
template <class V>
void fields(HxImg& s, V& v) {
    v.attr("binaryItemIDRef", s.binaryItemIDRef);
    v.attr("bright", s.bright);
    v.attr("contrast", s.contrast);
    // Both strings start out empty, unlike the alpha of outlines, brushes and shadows, which
    // starts at "0". Hence skip_empty: an empty string here stands for an attribute that is not
    // there.
    v.attr("effect", s.effect, skip_empty);
    v.attr("alpha", s.alpha, skip_empty);
}

}  // namespace shape

// Built on HxGeometry rather than HxShapeForm, so a picture has no outline, filling or shadow. The
// defaulted comparison covers the three bases before the members below.
struct HxPic : HxShapeHead, HxGeometry, HxShapePlace {
    std::uint32_t reverse = 0;
    std::optional<HxImgRect> imgRect;
    std::optional<HxImgClip> imgClip;
    std::optional<HxTableMargin> inMargin;
    std::optional<HxImgDim> imgDim;
    std::optional<shape::HxImg> img;
    bool operator==(const HxPic&) const = default;
};
template <class V>
void fields(HxPic& s, V& v) {
    // Naming the base binds s as HxShapeHead&, so the overload for that base runs. A plain
    // fields(s, v) would choose this function again and recurse without end.
    fields_of<HxShapeHead>(s, v);
    // Has to stay between the two base blocks: the head lists attributes and the geometry lists
    // child elements, and the picture's own attribute belongs with the former.
    v.attr("reverse", s.reverse);
    fields_of<HxGeometry>(s, v);
    v.child("hp:imgRect", s.imgRect);
    // HxImgClip is an alias of HxTableMargin, so the compiler would not notice imgClip and
    // inMargin being swapped; the element names in these two rows are what tells them apart.
    v.child("hp:imgClip", s.imgClip);
    v.child("hp:inMargin", s.inMargin);
    v.child("hp:imgDim", s.imgDim);
    v.child("hc:img", s.img);
    fields_of<HxShapePlace>(s, v);
}

// Takes HxObject and not HxShapeHead, so it has no href, groupLevel or instid, and no geometry
// either.
struct HxEquation : HxObject, HxObjectPlace {
    std::string version;
    std::uint32_t baseLine = 0;
    std::string textColor;
    std::uint32_t baseUnit = 0;
    std::string lineMode, font;
    std::optional<HxCaption> caption;
    std::optional<HxShapeComment> shapeComment;
    // Optional, so an equation without a script differs from one whose script is empty.
    std::optional<HxScript> script;
    bool operator==(const HxEquation&) const = default;
};
template <class V>
void fields(HxEquation& s, V& v) {
    fields_of<HxObject>(s, v);
    v.attr("version", s.version);
    v.attr("baseLine", s.baseLine);
    v.attr("textColor", s.textColor);
    v.attr("baseUnit", s.baseUnit);
    v.attr("lineMode", s.lineMode);
    v.attr("font", s.font);
    fields_of<HxObjectPlace>(s, v);
    // HxShapePlace lists the comment before the caption. Using that base in place of these rows
    // would turn their order round.
    v.child("hp:caption", s.caption);
    v.child("hp:shapeComment", s.shapeComment, first_counts);
    v.child("hp:script", s.script);
}

/// A chart's place; its data is the part that chartIDRef names.
struct HxChart : HxObject, HxObjectPlace {
    std::string chartIDRef;
    std::optional<HxCaption> caption;
    bool operator==(const HxChart&) const = default;
};
template <class V>
void fields(HxChart& s, V& v) {
    fields_of<HxObject>(s, v);
    v.attr("chartIDRef", s.chartIDRef);
    fields_of<HxObjectPlace>(s, v);
    v.child("hp:caption", s.caption);
}

struct HxRunCase {
    std::string requiredNamespace;
    std::optional<HxChart> chart;
    bool operator==(const HxRunCase&) const = default;
};
template <class V>
void fields(HxRunCase& s, V& v) {
    // Unlike the other attributes in this header, this one carries a prefix in its name.
    v.attr("hp:required-namespace", s.requiredNamespace);
    v.child("hp:chart", s.chart);
}

/// An embedded object of another program.
struct HxOle : HxShapeHead, HxGeometry, HxObjectPlace {
    // All five are texts, eqBaseLine included, whereas the baseLine of an equation is a number.
    std::string objectType, binaryItemIDRef, hasMoniker, drawAspect, eqBaseLine;
    // The extent borrows the point type, so its two numbers are found in x and y.
    std::optional<HxPoint> extent;
    std::optional<HxLineShape> lineShape;
    bool operator==(const HxOle&) const = default;
};
template <class V>
void fields(HxOle& s, V& v) {
    fields_of<HxShapeHead>(s, v);
    v.attr("objectType", s.objectType);
    v.attr("binaryItemIDRef", s.binaryItemIDRef);
    v.attr("hasMoniker", s.hasMoniker);
    v.attr("drawAspect", s.drawAspect);
    v.attr("eqBaseLine", s.eqBaseLine);
    fields_of<HxGeometry>(s, v);
    v.child("hc:extent", s.extent);
    v.child("hp:lineShape", s.lineShape);
    // The place comes without HxShapePlace, so neither a comment nor a caption has a field here.
    fields_of<HxObjectPlace>(s, v);
}

struct HxRunDefault {
    std::optional<HxOle> ole;
    bool operator==(const HxRunDefault&) const = default;
};
template <class V>
void fields(HxRunDefault& s, V& v) {
    v.child("hp:ole", s.ole);
}

/// A chart, and what programs show that do not know charts.
struct HxRunSwitch {
    // The underscores are there because case and default are keywords of the language.
    std::optional<HxRunCase> case_;
    std::optional<Later<HxRunDefault>> default_;  ///< the reader only takes the name of its file, from the source
    SourceNode source;
    // Compares source along with the two branches, so equal contents alone do not make two
    // switches equal.
    bool operator==(const HxRunSwitch&) const = default;
};
template <class V>
void fields(HxRunSwitch& s, V& v) {
    // With several cases in a switch, the first is the one that case_ holds.
    v.child("hp:case", s.case_, first_counts);
    v.child("hp:default", s.default_, first_counts);
    v.source(s.source);
}

}  // namespace quirebox
