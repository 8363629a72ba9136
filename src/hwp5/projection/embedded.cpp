// Pictures, charts and text art: what stands where a drawing may, but is not made of lines.
#include "hwp5/projection/geometry.h"
#include "hwp5/projection/looks.h"
#include "hwp5/projection/object.h"
#include "hwpx/package_names.h"

namespace quirebox::hwp5 {
namespace {

// clang-format off
constexpr const char* text_art_shapes[] = {
    "PARALLELOGRAM", "INVERTED_PARALLELOGRAM", "INVERTED_UPWARD_CASCADE", "INVERTED_DOWNWARD_CASCADE", "UPWARD_CASCADE",
    "DOWNWARD_CASCADE", "REDUCE_RIGHT", "REDUCE_LEFT", "ISOSCELES_TRAPEZOID", "INVERTED_ISOSCELES_TRAPEZOID",
    "TOP_RIBBON_RECTANGLE", "BOTTOM_RIBBON_RECTANGLE", "CHEVRON_DOWN", "CHEVRON", "BOW_TIE", "HEXAGON", "WAVE1", "WAVE2",
    "WAVE3", "WAVE4", "LEFT_TILT_CYLINDER", "RIGHT_TILT_CYLINDER", "BOTTOM_WIDE_CYLINDER", "TOP_WIDE_CYLINDER",
    "THIN_CURVE_UP1", "THIN_CURVE_UP2", "THIN_CURVE_DOWN1", "THIN_CURVE_DOWN2", "INVERSED_FINGERNAIL", "FINGERNAIL",
    "GINKO_LEAF1", "GINKO_LEAF2", "INFLATE_RIGHT", "INFLATE_LEFT", "INFLATE_UP_CONVEX", "INFLATE_BOTTOM_CONVEX",
    "DEFLATE_TOP", "DEFLATE_BOTTOM", "DEFLATE", "INFLATE", "INFLATE_TOP", "INFLATE_BOTTOM", "RECTANGLE",
    "LEFT_CYLINDER", "CYLINDER", "RIGHT_CYLINDER", "CIRCLE", "CURVE_DOWN", "ARCH_UP", "ARCH_DOWN",
    "SINGLE_LINE_CIRCLE1", "SINGLE_LINE_CIRCLE2", "TRIPLE_LINE_CIRCLE1", "TRIPLE_LINE_CIRCLE2", "DOUBLE_LINE_CIRCLE"};
// clang-format on
constexpr std::size_t text_art_rectangle = 42;
// The stored value is the place in this list, from 0 for LEFT to 4 for DISTRIBUTE, so the order
// must not change.
constexpr const char* text_art_aligns[] = {"LEFT", "CENTER", "RIGHT", "FULL", "DISTRIBUTE"};

/// Where the record does not tell the whole size, the pixels do, unless the crop shows that they cannot be meant.
std::optional<ImageCrop> project_crop(const record::ShapeComponentPicture& picture, PictureSize by_pixels) {
    ImageCrop crop{picture.left, picture.right, picture.top, picture.bottom, picture.whole_width, picture.whole_height};
    // Both sides must be positive for the record's own size to count. If one is missing, both are
    // replaced by those from the pixels.
    if (crop.image_width > 0 && crop.image_height > 0) return crop;
    crop.image_width = scaled(1, by_pixels.width);
    crop.image_height = scaled(1, by_pixels.height);
    // Checks one direction and may widen the whole to reach the end of the crop. With a whole of
    // 1000, a crop from 0 to 1020 fits, as 990 is not above 1000, and the whole becomes 1020. A
    // crop to 1050 fails, as 1020 is. Negative starts and empty ranges fail as well.
    const auto fits = [](std::int32_t from, std::int32_t to, std::int32_t& whole) {
        constexpr std::int32_t rounding = 30;  // the word processor rounds the whole size up by 15 or 30
        if (from < 0 || from >= to || to - rounding > whole) return false;
        whole = std::max(whole, to);
        return true;
    };
    if (fits(crop.left, crop.right, crop.image_width) && fits(crop.top, crop.bottom, crop.image_height)) return crop;
    return {};
}

/// Of a ShapeComponent, below its control or in a group.
Bounds size_within(const Hwp5Record& parent, const Hwp5Record& component) {
    // The layout of a component depends on whether it stands in a group or right below its
    // control, so the parser must be told first. A damaged record falls back to this blank one and
    // keeps that answer.
    const record::ShapeComponent blank{.is_member = parent.kind != RecordKind::CtrlHeader};
    const record::ShapeComponent shape = parse_record(component.data, blank).value_or(blank);
    if (shape.is_member) return bounds_of(shape);
    // A component right below its control is measured with the control's object header as well,
    // which a member of a group does not have.
    return bounds_of(shape, parse_leniently<record::ObjectHeader>(Hwp5Control(parent).data));
}

void collect_picture_sizes(const std::vector<Hwp5Record>& records, PictureSizes& sizes) {
    for (const Hwp5Record& parent : records) {
        for (const Hwp5Record& component : parent.children()) {
            const Hwp5Record* picture = component.child(RecordKind::ShapeComponentPicture);
            if (!picture) continue;
            const std::uint16_t item = parse_leniently<record::ShapeComponentPicture>(picture->data).picture.bin_item;
            // The first usable size of a picture wins, as try_emplace leaves an existing entry
            // alone. Boxes without a positive width and height are passed over, so a later use can
            // still supply the size.
            if (const Bounds box = size_within(parent, component); box.width > 0 && box.height > 0)
                sizes.try_emplace(item, box.width, box.height);
        }
    }
}

/// Zeros when no picture of the document shows this one in a size.
std::pair<std::int32_t, std::int32_t> size_elsewhere(std::uint16_t item, ProjectionContext& context) {
    // Reads the records of all sections again, which is costly, so it happens once and only when a
    // picture lacks a size. The map is set before the loop, so even an empty result is not sought
    // again.
    if (!context.picture_sizes) {
        PictureSizes& sizes = context.picture_sizes.emplace();
        for (const std::string& stream : context.section_streams) {
            const std::vector<Hwp5Record> records = read_record_stream(stream);
            context.budget.charge("/BodyText", records.size() * sizeof(Hwp5Record));
            collect_picture_sizes(records, sizes);
        }
    }
    // A picture without an entry gets one of two zeros here, which the caller takes as no size.
    return (*context.picture_sizes)[item];
}

/// That of the object, else that of what it holds; none, with a warning, when neither is a size.
std::optional<HwpUnit> chart_side(std::string_view side, std::int32_t shown, std::int32_t own, std::uint16_t item,
                                  ProjectionContext& context) {
    // A shown side of 0 with an own side of 14000 gives 14000; a positive side outside the range
    // of HwpUnit is passed over in the same way.
    for (const std::int32_t size : {shown, own})
        if (size > 0 && HwpUnit::in_range(size)) return size;
    context.drop("ole_object", "ole_chart_invalid_{} binary_data_id={} geometry_{}={} extent_{}={}", side, item, side,
                 std::max(shown, 0), side, own);
    return {};
}

}  // namespace

void project_picture(const record::ShapeComponentPicture& picture, const record::ShapeComponent& shape,
                     Object& object) {
    const std::uint16_t item = picture.picture.bin_item;
    Hwp5ImageAsset* asset = object.context.assets.image(item);
    if (!asset) return object.context.drop("image", missing_image, item);

    std::int32_t width = object.header.width, height = object.header.height;
    // Each side is replaced on its own, so a width from the header may meet a height from another
    // use of the picture.
    if (width <= 0) width = size_elsewhere(item, object.context).first;
    if (height <= 0) height = size_elsewhere(item, object.context).second;
    // Testing for 0 is enough: a side that was not positive has been replaced, and the collected
    // sizes are positive or zero.
    if (width == 0 || height == 0)
        return object.context.drop("image", "image_zero_size_projection binary_data_id={} width={} height={}", item,
                                   width, height);
    // Set only once the picture is sure to be shown. Marking it before the returns above would
    // make take_shown_images hand out pictures that nothing refers to.
    asset->is_shown = true;

    const Turn turn = turn_of(shape);
    object.contents.emplace_back(Box(Image{
        .path = std::string(binary_folder) + asset->name,
        .width = length_of(width),
        .height = length_of(height),
        .format = asset->format,
        .caption = object.take_caption(),
        .placement = object.placement,
        .inst_id = object.id(),
        .out_margin = project_margins(object.header.margins),
        .crop = project_crop(picture, asset->size),
        .rotation = turn.degrees,
        .own_size = own_size_of(shape),
        .flip = turn.flip,
        .look = {picture.picture.brightness, picture.picture.contrast,
                 std::string(effect_name(picture.picture.effect))},
    }));
}

void project_chart(const record::ShapeComponentOle& ole, Object& object) {
    ProjectionContext& context = object.context;
    // This is a copy of the stored chart, so the size and placement set below belong to this
    // object alone and do not reach others that show the same chart.
    auto chart = context.assets.chart(ole.bin_item);
    // The error goes in as a value, not as the pattern, so braces in it are not taken for places
    // to fill.
    if (!chart) return context.drop("ole_object", "{}", chart.error());
    const auto width = chart_side("width", object.header.width, ole.width, ole.bin_item, context);
    // Without a width the height is not tried and takes over the empty value. The one test below
    // then covers both sides, and the object gets a single warning.
    const auto height = width ? chart_side("height", object.header.height, ole.height, ole.bin_item, context) : width;
    if (!height) return;
    chart->width = *width;
    chart->height = *height;
    chart->placement = object.placement;
    add_control(object.contents, std::move(*chart));
}

void project_text_art(const record::ShapeTextArt& art, Object& object) {
    // The list has 55 names, so 0 to 54 are known. From 55 on, the shape at place 42, RECTANGLE,
    // is used after the warning.
    if (art.text_shape >= std::size(text_art_shapes))
        object.context.fall_back("textart.text_shape", "unknown TextArt shape enum {} (defaulting to RECTANGLE)",
                                 art.text_shape);
    if (art.align >= std::size(text_art_aligns))
        object.context.fall_back("textart.align", "unknown TextArt align enum {} (defaulting to LEFT)", art.align);
    // Text art is kept even without a usable size: its sides are raised to at least 1, whereas a
    // picture or chart without a size is dropped.
    add_control(object.contents, control::TextArt{
                                     .text = art.text,
                                     .shape = meaning_of(art.text_shape, text_art_shapes, text_art_rectangle),
                                     .font_name = art.font_name,
                                     .font_style = art.font_style,
                                     .align = meaning_of(art.align, text_art_aligns),
                                     .line_spacing = art.line_spacing,
                                     .char_spacing = art.char_spacing,
                                     .width = std::max<HwpUnit>(object.width(), 1),
                                     .height = std::max<HwpUnit>(object.height(), 1),
                                     .placement = object.placement,
                                     .inst_id = object.id(),
                                 });
}

}  // namespace quirebox::hwp5
