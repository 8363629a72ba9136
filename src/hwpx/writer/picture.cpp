// Pictures, with what shows of them.
#include "core/picture_size.h"
#include "hwpx/package_names.h"
#include "hwpx/writer/shape_parts.h"

namespace quirebox {
namespace {

/// The manifest's id of a picture. One that is not in the package is named as if it were.
std::string item_of(const std::string& path, EncodeContext& context) {
    const std::string name = picture_name(path);
    const auto found = context.picture_ids.find(std::string(binary_folder) + name);
    if (found != context.picture_ids.end()) return found->second;
    context.warnings.push_back(PictureMissing{path});
    // The id is then the name up to its last dot: "a.b.png" gives "a.b". A name without a dot is
    // kept whole, since rfind gives npos.
    return name.substr(0, name.rfind('.'));
}

}  // namespace

HxPic encode_object(const Image& image, unsigned depth, EncodeContext& context) {
    // Geometry and corners use this size; the place, the crop and the caption use image.width as
    // it stands.
    const PictureSize own = unturned_size(image);
    const std::int32_t width = scaled(1, own.width), height = scaled(1, own.height);
    HxPic wire;
    encode_geometry(wire, length_of(width), length_of(height), static_cast<float>(image.rotation), image.flip);
    encode_corners(wire.imgRect.emplace(), width, height);
    const ImageCrop crop = image.crop.value_or(uncropped(image.width, image.height));
    copy_crop(ToWire{}, wire.imgClip.emplace(), wire.imgDim.emplace(), crop);
    wire.inMargin = HxTableMargin{};
    wire.img = {.binaryItemIDRef = item_of(image.path, context)};
    copy_image_look(ToWire{}, *wire.img, image.look);
    encode_place(wire, "PICTURE", image.width, image.height, image.placement.value_or(ObjectPlacement{}));
    // encode_place has given outMargin a value, so it can be dereferenced here and overwritten.
    // Before that call it would be empty.
    if (image.out_margin) copy_margin(ToWire{}, *wire.outMargin, *image.out_margin);
    // No instance id is passed, so that one comes from the context. The caption is encoded
    // afterwards, and objects in it draw their ids later.
    encode_identity(wire, own_id(image), {}, context);
    if (image.caption) wire.caption = encode_caption(*image.caption, image.width, depth, context);
    return wire;
}

}  // namespace quirebox
