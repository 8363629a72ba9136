// What the encoders of pictures, drawings and other objects share: ids, size and place, geometry.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "hwpx/mapping/object.h"
#include "hwpx/writer/context.h"

namespace quirebox {

/// With six digits behind the point, as matrices have them.
std::string decimal_text(double number);

/// The object's own id, or one that nothing else has.
std::string inst_id_or_next_shape_id(const std::optional<ObjectId>& own, EncodeContext& context);

/// Gives a picture or drawing its two ids and says in how many groups it stands.
void encode_identity(HxShapeHead& head, const std::optional<ObjectId>& id, const std::optional<ObjectId>& instance,
                     EncodeContext& context);

/// Fills what every object says about its place. `numbering` is what it is counted with: "PICTURE", "TABLE".
void encode_place(auto& wire, std::string_view numbering, HwpUnit width, HwpUnit height,
                  const ObjectPlacement& placement, const HxTableMargin& margin = {}) {
    wire.numberingType = numbering;
    wire.dropcapstyle = wire_name(DropCapStyle::None);
    wire.sz = HxTableSz{width.value, height.value, "ABSOLUTE", "ABSOLUTE"};
    wire.outMargin = margin;
    copy_placement(ToWire{}, wire, wire.pos.emplace(), placement);
}

/// Drawings are counted as pictures unless they stand in the text like a character.
std::string_view numbering_type_for_placement(const std::optional<ObjectPlacement>& placement);

/// Makes it a drawing as large as it shows.
void encode_geometry(HxGeometry& geometry, HwpUnit width, HwpUnit height, float rotation = 0, Flip flip = Flip::None);

void encode_corners(auto& wire, std::int32_t width, std::int32_t height) {
    wire.pt0 = HxPoint{0, 0};
    wire.pt1 = HxPoint{width, 0};
    wire.pt2 = HxPoint{width, height};
    wire.pt3 = HxPoint{0, height};
}

/// The outline of what has none.
HxLineShape encode_no_line();

}  // namespace quirebox
