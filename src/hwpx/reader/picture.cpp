// Pictures, with what shows of them.
#include "foundation/text.h"
#include "hwpx/package_names.h"
#include "hwpx/reader/shape_parts.h"

namespace quirebox {
namespace {

/// Below BinData, whatever the package says: callers make file names of it.
std::string entry_name(const std::string& item, const ReferredParts& parts) {
    const auto found = parts.pictures.find(item);
    return std::string(binary_folder) + picture_name(found == parts.pictures.end() ? item : found->second);
}

OpenText<ImageFormat> format_of(const std::string& path) {
    const std::string extension = upper_case(path.substr(path.rfind('.') + 1));
    if (extension == "JPG") return ImageFormat::Jpeg;
    if (const auto format = find_spelling<ImageFormat>(extension)) return *format;
    return {ImageFormat::Unknown, path.substr(path.rfind('/') + 1)};
}

/// Older files do not say how large the whole image is, and so nothing about the part that shows.
std::optional<ImageCrop> decode_crop(const HxPic& wire, const ObjectFrame& frame) {
    ImageCrop crop = uncropped(frame.width, frame.height);
    if (wire.imgClip && wire.imgDim && wire.imgDim->dimwidth > 0 && wire.imgDim->dimheight > 0)
        copy_crop(FromWire{}, *wire.imgClip, *wire.imgDim, crop);
    if (crop.image_width <= 0 || crop.image_height <= 0) return {};
    return crop;
}

/// Only `sz` goes around the picture as it is turned.
OwnSize decode_own_size(const HxPic& wire, const ObjectScale* group) {
    const ObjectFrame own = decode_frame(wire, wire, {}, group);
    return {own.width.value, own.height.value};
}

}  // namespace

void decode_object(const HxPic& wire, unsigned depth, DecodeContext& context, RunContents& contents,
                   const ObjectScale* group) {
    if (!wire.img || wire.img->binaryItemIDRef.empty()) return context.leave_out("hp:pic");
    ObjectFrame frame = decode_frame(wire, group);
    Image image{
        .path = entry_name(wire.img->binaryItemIDRef, context.parts),
        .width = frame.width,
        .height = frame.height,
        .placement = std::move(frame.placement),
        .crop = decode_crop(wire, frame),
        .rotation = wire.rotationInfo ? wire.rotationInfo->angle : 0,
        .own_size = decode_own_size(wire, group),
        .saved_id = decode_saved_id(wire.id),
    };
    context.parts.copy_room.spend(2 * image.path.size());  // a format that nobody knows has the name once more
    image.format = format_of(image.path);
    if (wire.flip) FromWire{}(*wire.flip, image.flip);
    copy_image_look(FromWire{}, *wire.img, image.look);
    image.out_margin.emplace();
    if (wire.outMargin) copy_margin(FromWire{}, *wire.outMargin, *image.out_margin);
    if (wire.caption) image.caption = decode_caption(*wire.caption, depth, context);
    contents.emplace_back(Box<Image>(std::move(image)));
}

}  // namespace quirebox
