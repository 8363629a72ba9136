// Images, and what all objects on a page have in common: placement, margins, captions.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "foundation/enumerations.h"

namespace quirebox {

struct Paragraph;

/// The id of an object in the file that it was read from; 0 for none. It never makes two objects differ.
struct SavedId {
    std::uint64_t value = 0;
    bool operator==(const SavedId&) const { return true; }
};

/// The size of an object without its turn, where that is known; else zeros. It never makes two objects differ.
struct OwnSize {
    std::int32_t width = 0, height = 0;
    bool operator==(const OwnSize&) const { return true; }
};

ENUMERATION(ObjectTextWrap, (TopAndBottom, Square, BehindText, InFrontOfText, Tight, Through, Other),
            "How text wraps around an object.",
            {
                "Text above and below the object.",
                "Text on the object's sides.",
                "The object lies behind the text.",
                "The object lies in front of the text.",
                "Tight wrapping around the object.",
                "Through-style wrapping.",
                "Any wrap value not modeled explicitly.",
            });

ENUMERATION(ObjectTextFlow, (BothSides, LeftOnly, RightOnly, LargestOnly, Other),
            "On which sides of a wrapped object text flows.",
            {
                "Text may flow on both sides.",
                "Text flows only on the left side.",
                "Text flows only on the right side.",
                "Text flows on the side with more room.",
                "Any flow value not modeled explicitly.",
            });

ENUMERATION(ObjectRelativeTo, (Paper, Page, Para, Column, Character, Line, Other),
            "What an object's offset starts from.",
            {
                "The paper.",
                "The page.",
                "The paragraph.",
                "The column.",
                "The character box.",
                "The line box.",
                "Any anchor value not modeled explicitly.",
            });

ENUMERATION(ObjectVertAlign, (Top, Center, Bottom, Inside, Outside));
ENUMERATION(ObjectHorzAlign, (Left, Center, Right, Inside, Outside));

struct ObjectPlacement {
    RECORD(ObjectPlacement, "Placement of an object and the flow of text around it.");
    FIELD(OpenText<ObjectTextWrap>, text_wrap, required, "How text wraps around the object.");
    FIELD(OpenText<ObjectTextFlow>, text_flow, required, "On which sides of the object text flows.");
    FIELD(bool, treat_as_char, required, "The object behaves like an inline character.") = true;
    FIELD(bool, flow_with_text, required, "The object moves with the surrounding text.") = false;
    FIELD(bool, allow_overlap, required, "The object may overlap other objects.") = false;
    FIELD(OpenText<ObjectRelativeTo>, vert_rel_to, required, "What vert_offset starts from.") = ObjectRelativeTo::Para;
    FIELD(OpenText<ObjectRelativeTo>, horz_rel_to, required, "What horz_offset starts from.") = ObjectRelativeTo::Para;
    FIELD(HwpUnit, vert_offset, required, "Vertical offset from vert_rel_to.");
    FIELD(HwpUnit, horz_offset, required, "Horizontal offset from horz_rel_to.");
    FIELD(ObjectVertAlign, vert_align, kept,
          "The side of vert_rel_to that the offset starts from.") = ObjectVertAlign::Top;
    FIELD(ObjectHorzAlign, horz_align, kept,
          "The side of horz_rel_to that the offset starts from.") = ObjectHorzAlign::Left;
    FIELD(std::int32_t, z_order, kept, "Of objects that overlap, the one with the larger number lies on top.") = 0;
};

/// None for an object that plainly stands in the text like a character: neither alignment nor z-order move it.
std::optional<ObjectPlacement> unless_inline(const std::optional<ObjectPlacement>& placement);

ENUMERATION(LineWrap, (Break, Squeeze, Keep));  // of lines that are too long

/// How the lines of a cell or drawing run.
struct TextLayout {
    TextDirection direction = TextDirection::Horizontal;
    LineWrap wrap = LineWrap::Break;
    bool operator==(const TextLayout&) const = default;
};

struct TableMargin {
    RECORD(TableMargin, "Four margins.");
    FIELD(HwpUnit, left, required, "Left margin.");
    FIELD(HwpUnit, right, required, "Right margin.");
    FIELD(HwpUnit, top, required, "Top margin.");
    FIELD(HwpUnit, bottom, required, "Bottom margin.");
};

ENUMERATION(CaptionSide, (Left, Right, Top, Bottom), "Position of a caption relative to its object.",
            {
                "Caption to the left of the object.",
                "Caption to the right of the object.",
                "Caption above the object.",
                "Caption below the object (the most common position).",
            });

struct Caption {
    RECORD(Caption, "A caption attached to a table, picture or other drawing object.");
    FIELD(CaptionSide, side, required, "Position of the caption relative to the object.") = CaptionSide::Bottom;
    FIELD(std::optional<HwpUnit>, width, nullable, "Caption width; unset means the width of the object.");
    FIELD(HwpUnit, gap, required, "Distance between caption and object.") = {850};
    FIELD(std::vector<Paragraph>, paragraphs, required, "The caption's content.");
};

ENUMERATION(ImageFormat, (Png, Jpeg, Gif, Bmp, Wmf, Emf, Unknown), "The format of an image.",
            {
                "Portable Network Graphics.",
                "JPEG.",
                "Graphics Interchange Format.",
                "Windows Bitmap.",
                "Windows Metafile.",
                "Enhanced Metafile.",
                "Unrecognized format with its extension or MIME type.",
            });

/// The part of an image that shows, in units of which the whole image has `image_width` by `image_height`.
struct ImageCrop {
    std::int32_t left = 0, right = 0, top = 0, bottom = 0;
    std::int32_t image_width = 0, image_height = 0;
    bool operator==(const ImageCrop&) const = default;
};

/// How an image is shown: as a watermark it is brighter and has less contrast.
struct ImageLook {
    std::int32_t brightness = 0, contrast = 0;
    std::string effect = "REAL_PIC", alpha = "0";
    bool operator==(const ImageLook&) const = default;
};

struct Image {
    RECORD(Image, "A reference to an image resource.");
    FIELD(std::string, path, required,
          "Path of the resource relative to the root of the document package, such as BinData/image1.png.");
    FIELD(HwpUnit, width, required, "Display width.");
    FIELD(HwpUnit, height, required, "Display height.");
    FIELD(OpenText<ImageFormat>, format, required, "Format hint.");
    FIELD(std::optional<Caption>, caption, nullable, "The picture's caption.");
    FIELD(std::optional<ObjectPlacement>, placement, omitted,
          "Placement and text flow; absent means that the picture stands in the text like a character.");
    FIELD(std::optional<ObjectId>, inst_id, omitted, "The picture's instance id, the target of cross-references.");
    FIELD(std::optional<TableMargin>, out_margin, kept, "Outer margins around the picture.");
    FIELD(std::optional<ImageCrop>, crop, kept, "The part of the image that shows; absent means all of it.");
    FIELD(std::int32_t, rotation, kept, "Clockwise turn in degrees.") = 0;
    FIELD(OwnSize, own_size, kept, "");
    FIELD(SavedId, saved_id, kept, "");
    FIELD(Flip, flip, kept, "How the image is mirrored.") = Flip::None;
    FIELD(ImageLook, look, kept, "How the image is shown.");
};

/// The format that the first bytes of an image show, or none.
std::optional<ImageFormat> sniff_image_format(std::string_view bytes);

/// "PNG"; of an unrecognized format its text in lower case.
std::string wire_name(const OpenText<ImageFormat>& format);

}  // namespace quirebox

#include "core/paragraph.h"
