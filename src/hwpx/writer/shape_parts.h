// What the encoders of pictures, drawings and other objects share: ids, size and place, geometry.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "hwpx/object_pairs.h"
#include "hwpx/writer/context.h"

namespace quirebox {

/// With six digits behind the point, as matrices have them.
std::string decimal_text(double number);

/// The object's own id, or one that nothing else has.
std::string encode_id(const std::optional<ObjectId>& own, EncodeContext& context);

/// Fills what every object says about its place. `numbering` is what it is counted with: "PICTURE", "TABLE".
void encode_place(auto& wire, std::string_view numbering, HwpUnit width, HwpUnit height,
                  const ObjectPlacement& placement, const HxTableMargin& margin = {}) {
    wire.numberingType = numbering;
    wire.dropcapstyle = wire_name(DropCapStyle::None);
    wire.sz = HxTableSz{width.value, height.value, "ABSOLUTE", "ABSOLUTE"};
    wire.outMargin = margin;
    copy_placement(ToWire{}, wire, wire.pos.emplace(), placement);
}

/// Where objects stand by default that take the full width: on lines of their own.
ObjectPlacement block_placement();

/// Drawings are counted as pictures unless they stand in the text like a character.
std::string_view drawing_numbering(const std::optional<ObjectPlacement>& placement);

/// A drawing as large as it shows.
HxGeometry encode_geometry(HwpUnit width, HwpUnit height, float rotation = 0, Flip flip = Flip::None);

/// The outline of what has none.
HxLineShape encode_no_line();

/// In how many groups, one in the other, the object stands that is being encoded.
std::uint32_t group_level(const EncodeContext& context);

}  // namespace quirebox
