// What tables, pictures, equations and drawings share: size, place and caption, and the text of a dropped one.
#pragma once

#include <optional>
#include <vector>

#include "hwp5/projection/context.h"
#include "hwp5/records/objects.h"
#include "hwpx/mapping/copy.h"

namespace quirebox::hwp5 {

/// An object while it is being projected.
struct Object {
    /// One in the text. Its caption is the list before its `body`: the Table, EqEdit or ShapeComponent, if it has one.
    Object(const Hwp5Control& control, const Hwp5Record* body, unsigned depth, ProjectionContext& context,
           RunContents& contents);
    /// One in a group, where its header is nothing but its box.
    Object(const record::ObjectHeader& box, const Object& group, RunContents& contents);

    record::ObjectHeader header;
    ObjectPlacement placement;
    std::optional<Caption> caption;  ///< until something takes it
    unsigned depth;
    ProjectionContext& context;
    RunContents& contents;
    std::size_t first_content = contents.size();  ///< of those that it becomes

    /// 0 when the header has none that can be a size.
    HwpUnit width() const { return length_of(std::max(header.width, 0)); }
    HwpUnit height() const { return length_of(std::max(header.height, 0)); }
    std::optional<ObjectId> id() const { return unless_zero<ObjectId>(header.instance_id); }
    std::optional<Caption> take_caption() { return std::exchange(caption, {}); }

    /// Lets text follow in a box when the object is dropped or has no place for it.
    void keep_text(std::string_view subject, std::vector<Paragraph> paragraphs) const;
    /// The same for a caption that nothing has taken.
    void keep_caption();
};

inline TableMargin project_margins(const record::Margins& margins) {
    return {margins[0], margins[1], margins[2], margins[3]};
}

/// From the attribute of a ListHeader.
inline TextLayout project_text_layout(std::uint32_t attribute) {
    return {value_up_to(TextDirection::VerticalAll, bits(attribute, 0, 2)),
            value_up_to(LineWrap::Keep, bits(attribute, 3, 4))};
}

// ---- The kinds of ShapeComponent that are not drawn

void project_picture(const record::ShapeComponentPicture& picture, const record::ShapeComponent& shape, Object& object);
void project_chart(const record::ShapeComponentOle& ole, Object& object);
void project_text_art(const record::ShapeTextArt& art, Object& object);

}  // namespace quirebox::hwp5
