// What the decoders of pictures, drawings and other objects share: size and place, in the text or in a group, and look.
#pragma once

#include <optional>
#include <utility>

#include "hwpx/mapping/object.h"
#include "hwpx/reader/context.h"

namespace quirebox {

/// How an object shows. The members of a group count from its corner.
struct ObjectFrame {
    HwpUnit width, height;
    std::optional<ObjectPlacement> placement;
    ObjectScale scale;  ///< of its points and members
};

/// `group` is the scale of the group that holds the object, if one does. What may be flat can show with a side of 0.
ObjectFrame decode_frame(const HxObject& object, const HxGeometry& geometry, const HxObjectPlace& place,
                         const ObjectScale* group, bool may_be_flat = false);
template <class Drawing>
ObjectFrame decode_frame(const Drawing& drawing, const ObjectScale* group) {
    return decode_frame(drawing, drawing, drawing, group,
                        is_one_of<Drawing, HxLine, HxConnectLine, HxCurve, HxContainer>);
}

/// Keeps the words in a drawing that the model's has no place for, in a box behind it.
void add_text_box(const HxSubList& text, const ObjectFrame& frame, unsigned depth, DecodeContext& context,
                  RunContents& contents);
/// The same for the caption of an object that has become `contents` from `first` on.
void keep_caption(const std::optional<HxCaption>& caption, const ObjectFrame& frame, std::size_t first, unsigned depth,
                  DecodeContext& context, RunContents& contents);

/// None when the shape says nothing about its look. A shape with an inside that is not filled has no_color there.
std::optional<ShapeStyle> decode_style(const HxShape& shape, bool has_inside, DecodeContext& context);

/// The id that cross-references name. None for 0 and whatever is no number.
std::optional<ObjectId> decode_id(std::string_view text);
SavedId decode_saved_id(std::string_view text);

}  // namespace quirebox
