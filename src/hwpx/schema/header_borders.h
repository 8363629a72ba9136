// Borders with their fillings, as cells, paragraphs, characters and pages use them.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "hwpx/schema/values.h"

namespace quirebox {

namespace header {  // drawing objects have elements of these names with other attributes

struct HxWinBrush {
    std::string faceColor, hatchColor;
    // The only optional one here: a hatch style that is not given stays apart from an empty one.
    // For the colours both are an empty string.
    std::optional<std::string> hatchStyle;
    // Text here, whereas the alpha of HxImg below is a number.
    std::string alpha;
    bool operator==(const HxWinBrush&) const = default;
};
template <class V>
void fields(HxWinBrush& s, V& v) {
    v.attr("faceColor", s.faceColor);
    v.attr("hatchColor", s.hatchColor);
    v.attr("hatchStyle", s.hatchStyle);
    v.attr("alpha", s.alpha);
}

struct HxImg {
    // The picture is named by a text id, not by a number as the definitions in the header are.
    std::string binaryItemIDRef;
    std::int32_t bright = 0, contrast = 0;
    std::string effect;
    std::int32_t alpha = 0;
    bool operator==(const HxImg&) const = default;
};
template <class V>
void fields(HxImg& s, V& v) {
    v.attr("binaryItemIDRef", s.binaryItemIDRef);
    v.attr("bright", s.bright);
    v.attr("contrast", s.contrast);
    v.attr("effect", s.effect);
    v.attr("alpha", s.alpha);
}

// A brush may have a mode and yet no picture, so users must test `img` first.
struct HxImgBrush {
    std::string mode;
    std::optional<HxImg> img;
    bool operator==(const HxImgBrush&) const = default;
};
template <class V>
void fields(HxImgBrush& s, V& v) {
    v.attr("mode", s.mode);
    v.child("hc:img", s.img);
}

// Nothing here keeps two kinds of filling from standing together, or demands one. Whoever reads
// this has to choose an order and to cope with all three missing.
struct HxFillBrush {
    std::optional<HxWinBrush> winBrush;
    std::optional<HxGradation> gradation;
    std::optional<HxImgBrush> imgBrush;
    bool operator==(const HxFillBrush&) const = default;
};
template <class V>
void fields(HxFillBrush& s, V& v) {
    v.child("hc:winBrush", s.winBrush);
    v.child("hc:gradation", s.gradation);
    v.child("hc:imgBrush", s.imgBrush);
}

}  // namespace header

// The capital in Crooked belongs to the attribute's name. XML tells upper from lower case, so
// neither the string nor its spelling may be smoothed out.
struct HxDiagonalBorder {
    std::string type, Crooked, isCounter;
    bool operator==(const HxDiagonalBorder&) const = default;
};
template <class V>
void fields(HxDiagonalBorder& s, V& v) {
    v.attr("type", s.type);
    v.attr("Crooked", s.Crooked);
    v.attr("isCounter", s.isCounter);
}

struct HxBorderFill {
    std::uint32_t id = 0, threeD = 0, shadow = 0;
    std::string centerLine;
    std::uint32_t breakCellSeparateLine = 0;
    HxDiagonalBorder slash, backSlash;
    // The four sides and the two slashes are always present, so a missing element looks like a
    // default one. Only the diagonal and the filling can be told to be missing.
    HxBorderLine leftBorder, rightBorder, topBorder, bottomBorder;
    std::optional<HxBorderLine> diagonal;
    std::optional<header::HxFillBrush> fillBrush;
    bool operator==(const HxBorderFill&) const = default;
};
template <class V>
void fields(HxBorderFill& s, V& v) {
    // Cells and others refer to a border fill by this id, so it may not silently become 0.
    v.attr("id", s.id, required);
    v.attr("threeD", s.threeD);
    v.attr("shadow", s.shadow);
    v.attr("centerLine", s.centerLine);
    v.attr("breakCellSeparateLine", s.breakCellSeparateLine);
    v.child("hh:slash", s.slash);
    v.child("hh:backSlash", s.backSlash);
    v.child("hh:leftBorder", s.leftBorder);
    v.child("hh:rightBorder", s.rightBorder);
    v.child("hh:topBorder", s.topBorder);
    v.child("hh:bottomBorder", s.bottomBorder);
    v.child("hh:diagonal", s.diagonal);
    // The type needs its namespace, because drawings have a brush of the same name. The prefix is
    // hc here, while the borders above have hh.
    v.child("hc:fillBrush", s.fillBrush);
}

struct HxBorderFills {
    std::uint32_t itemCnt = 0;
    std::vector<HxBorderFill> borderFill;
    bool operator==(const HxBorderFills&) const = default;
};
template <class V>
void fields(HxBorderFills& s, V& v) {
    // The count is required here, unlike in HxStyles or HxCharProperties. It is still not compared
    // with the number of border fills.
    v.attr("itemCnt", s.itemCnt, required);
    v.child("hh:borderFill", s.borderFill);
}

}  // namespace quirebox
