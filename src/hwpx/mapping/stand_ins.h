// What readers make of objects for which the model has no place where the file has them.
#pragma once

#include <utility>
#include <vector>

#include "core/control.h"

namespace quirebox {

/// What an object becomes, which may be nothing or several runs' worth.
using RunContents = std::vector<RunContent>;

inline void add_control(RunContents& contents, Control control) {
    contents.emplace_back(Box<Control>(std::move(control)));
}

/// Adds a box without line and fill, unless the text is empty. Says whether it did.
bool add_plain_text_box(std::vector<Paragraph> text, HwpUnit width, HwpUnit height, RunContents& contents);

/// The same for the caption of an object, which has become `contents` from `first` on. The box stands where the caption
/// did. If the object is in a line, so is the box, and only its offsets tell that place, from the object's corner.
bool add_caption_box(Caption caption, HwpUnit width, HwpUnit height, const ObjectPlacement& place, std::size_t first,
                     RunContents& contents);

/// Adds a group with those of the members that are drawings, unless there are none. Pictures and charts come before it,
/// each on the page where the group had it. `place` is the group's, even where that has none because it is inline.
void add_group(control::Group group, const ObjectPlacement& place, RunContents members, RunContents& contents);

}  // namespace quirebox
