/*
 * Draws shapes, groups and pictures as a `Drawing`: a block whose upper left corner is the origin,
 * and its width. `draw_control` picks the overload of `DrawControl` for the kind, and groups call
 * it again for their members. A shape is built upright in its unturned box, first the outline and
 * then the text; `Pose` then carries both into the box that was saved. Outline and text need
 * separate transforms, since a flip applies to the outline alone. Faults go through the context,
 * and some kinds end the layout.
 */
#include "pdf/layout/drawings.h"

#include <algorithm>
#include <ranges>

#include "core/picture_size.h"
#include "foundation/text.h"
#include "pdf/layout/flow.h"
#include "pdf/layout/outlines.h"

namespace quirebox::pdf {
namespace {

/// How an object lies in the box that was saved for it, which is the one around it as it is turned.
struct Pose {
    // Takes the saved outer box and finds the size that the object has before its turn. Both
    // transforms move the middle of that size to the origin, turn there, and move it to the middle
    // of the outer box.
    Pose(Point outer, double degrees, Flip flip) {
        // The sine and cosine of an infinite angle are not numbers, and would spread to all
        // points.
        if (!std::isfinite(degrees)) degrees = 0;
        const Transform turn = Transform::turn(degrees);
        const auto [width, height] = unturned_size({outer.x, outer.y}, degrees);
        size = {width, height};
        const auto sign = [&](Flip side) { return flip == side || flip == Flip::Both ? -1.0 : 1.0; };
        const Transform centered{.origin = size * -0.5}, back{.origin = outer * 0.5};
        upright = centered.then(turn).then(back);
        // The flip comes before the turn, so it follows the object's own axes. Unturned at 200 by
        // 100, a horizontal flip takes the corner (0, 0) to (-100, -50), (100, -50) and at last
        // (200, 0).
        mirrored = centered.then({{sign(Flip::Horizontal), 0}, {0, sign(Flip::Vertical)}}).then(turn).then(back);
    }

    Rect box() const { return {0, 0, size.x, size.y}; }

    Point size;
    Transform upright, mirrored;  ///< texts are never mirrored
};

Point size_of(const auto& object) {
    // Negative lengths count as 0, so later steps need to check for 0 only.
    return {std::max(0.0, 1.0 * object.width.value), std::max(0.0, 1.0 * object.height.value)};
}

/// Of the whole picture, in parts of the box that shows the crop.
Rect place_of(const ImageCrop& crop) {
    // The factor 1.0 makes the subtraction one of doubles, which can't overflow as integers might.
    const double width = 1.0 * crop.right - crop.left, height = 1.0 * crop.bottom - crop.top;
    // An empty or reversed crop shows the whole picture, and this also keeps zero out of the
    // divisions below.
    if (width <= 0 || height <= 0) return {0, 0, 1, 1};
    // A picture of 400 by 200, cropped to 100 to 300 across and to its full height, gives {-0.5,
    // 0, 2, 1}: twice as wide as the box, and begun half a box to the left.
    return {-1.0 * crop.left / width, -1.0 * crop.top / height, crop.image_width / width, crop.image_height / height};
}

// ---- Drawings

Paint paint_of(const ShapeStyle& style, Context& context) {
    // Without a fill of its own, a shape takes the plain fill color, or white if that is not set
    // either.
    const Color color = style.fill_color.value_or(Color::from_rgb(255, 255, 255));
    const Fill plain = fill::Solid{color};
    const Fill& fill = style.fill ? *style.fill : plain;
    if (const auto* gradient = std::get_if<fill::Gradient>(&fill)) {
        Gradient paint{gradient->gradient_type, 1.0 * gradient->angle, {0.5, 0.5}};
        // Only the colors of the stops are taken, and no more than the limit, which bounds the
        // work for each gradient.
        for (const GradientStop& stop : gradient->colors | std::views::take(most_gradient_colors))
            paint.colors.push_back(stop.first);
        return paint;
    }
    if (const auto* pattern = std::get_if<fill::Pattern>(&fill))
        return Hatching{pattern->pattern_type, pattern->fg_color,
                        pattern->bg_color == no_color ? std::nullopt : std::optional(pattern->bg_color)};
    if (const auto* image = std::get_if<fill::Image>(&fill)) {
        auto picture = context.gallery.find(image->image_id, {0, 0, ""});
        // A picture that the gallery does not give leaves the shape unfilled, but its outline
        // still shows.
        return picture ? Paint(PicturePaint{std::move(picture)}) : Paint();
    }
    // Only a solid fill may get here: `std::get` throws for other kinds, so a new kind needs its
    // own branch above.
    const Color solid = std::get<fill::Solid>(fill).color;
    return solid == no_color ? Paint() : Paint(solid);
}

Stroke stroke_of(const ShapeStyle& style) {
    return {wire_name(style.line_style.value_or(LineStyle::Solid)), 1.0 * style.line_width.value_or(33),
            style.line_color.value_or(Color())};
}

void transform(Marks& marks, const Transform& by) {
    for (Mark& mark : marks) mark.place = mark.place.then(by);
}

// Expects `marks` to hold nothing but this shape, since the transform and the budget at the end
// take in all of them.
void draw_outline(Path path, const ShapeStyle& style, const Pose& pose, Context& context, Marks& marks) {
    context.budget.spend(price::point * path.points.size());
    if (path.points.size() < 2) return;
    const Stroke stroke = stroke_of(style);
    const bool is_closed = path.steps.back() == Path::Step::Close;
    const std::size_t last = path.points.size() - 1;
    if (stroke && !is_closed) {
        // An arrow points from the neighboring point to the end. Closed paths have no ends and get
        // none. This must come before the path is moved into its figure.
        if (style.head_arrow) draw_arrow(path.points[1], path.points[0], *style.head_arrow, stroke, marks);
        if (style.tail_arrow) draw_arrow(path.points[last - 1], path.points[last], *style.tail_arrow, stroke, marks);
    }
    // Goes to the front of the list, so that the arrows lie on top of the line. Open paths are
    // never filled.
    marks.insert(marks.begin(), {Figure{std::move(path), is_closed ? paint_of(style, context) : Paint(), stroke.pen(),
                                        style.transparency}});
    transform(marks, pose.mirrored);
    context.budget.hold(marks.size());
}

/// The part of a shape's box that its text may take.
template <class Shape>
Rect text_area(const Shape& shape, const Pose& pose) {
    constexpr TableMargin usual_margin{283, 283, 283, 283};
    Rect area = pose.box();
    if constexpr (std::same_as<Shape, control::Ellipse>) {  // the largest rectangle in it
        // An ellipse 1000 wide loses about 146 on each side, which leaves 707 before the text
        // margins.
        const Point border = pose.size * ((1 - std::sqrt(0.5)) / 2);
        area = area.inside({border.x, border.x, border.y, border.y});
    }
    return area.inside(Margins::of(shape.text_margin.value_or(usual_margin)));
}

Block lay_out_text(const auto& shape, double width, Context& context) {
    if (shape.paragraphs.empty()) return {};
    // Opened before the check for vertical text, so that a fault from there also names the text
    // box.
    const PathScope scope(context.faults.path, {Step::TextBox});
    refuse_vertical_text(shape.text_layout.direction, shape.paragraphs, context);
    return stack(lay_out_list(shape.paragraphs, width, context));
}

void draw_text(const auto& shape, Block&& text, const Pose& pose, Block& block) {
    const Rect area = text_area(shape, pose);
    // Text taller than the area starts at its top and runs out below, since `alignment_offset`
    // takes negative room as 0.
    const double top = area.y + alignment_offset(shape.text_vertical_align, area.height - text.height);
    Block turned;
    turned.add(std::move(text), {area.x, top});
    // `add` has made the text one list of marks, which turns as a whole. Objects placed from the
    // paper are still floats, and are not turned.
    transform(turned.marks, pose.upright);
    block.add(std::move(turned));
}

struct DrawControl {
    Context& context;
    bool is_in_line;
    using Result = std::optional<Drawing>;

    template <class Shape>
    requires requires(Shape shape) { shape.style; }
    // Takes the kinds that have a style, as its constraint makes it win over the catch-all below.
    // Text is laid out before the outline is drawn, because its height can change the box.
    Result operator()(const Shape& shape) const {
        static const ShapeStyle usual_style;
        const ShapeStyle& style = shape.style ? *shape.style : usual_style;
        const double degrees = style.rotation.value_or(0);
        const auto pose_in = [&](Point box) { return Pose(box, degrees, style.flip.value_or(Flip::None)); };
        Point size = size_of(shape);
        Pose pose = pose_in(size);
        Block text;
        if constexpr (requires { shape.paragraphs; }) {
            text = lay_out_text(shape, text_area(shape, pose).width, context);
            // A text box in a line grows with its text, but can have been saved with the height that it had before.
            if (std::same_as<Shape, control::TextBox> && is_in_line && degrees == 0) {
                // With the usual margins, a box 1000 high has 434 for text; a text of 600 adds
                // 166. The width stays, so the text needs no second layout.
                size.y += std::max(text.height - text_area(shape, pose).height, 0.0);
                pose = pose_in(size);
            }
        }
        // Points were saved for the whole box.
        const Point scale{size.x > 0 ? pose.size.x / size.x : 1, size.y > 0 ? pose.size.y / size.y : 1};
        Drawing drawing{{.height = size.y}, size.x};
        draw_outline(outline_of(shape, {pose.box(), scale}), style, pose, context, drawing.block.marks);
        if constexpr (requires { shape.paragraphs; }) draw_text(shape, std::move(text), pose, drawing.block);
        return drawing;
    }

    Result operator()(const control::Group& group) const {
        Drawing drawing{{.height = size_of(group).y}, size_of(group).x};
        for (std::size_t index = 0; const Control& child : group.children) {
            const PathScope scope(context.faults.path, {Step::GroupChild, index++});
            // The index has gone up by now even if a member draws nothing, so paths name its place
            // among all children. Later members lie on top of earlier ones.
            if (Result member = draw_control(child, context))
                drawing.block.add(std::move(member->block),
                                  std::visit([](auto& kind) { return offset_of(kind); }, child));
        }
        return drawing;
    }

    Result operator()(const control::Equation&) const { refuse("equation"); }
    Result operator()(const control::Chart&) const { refuse("chart"); }
    Result operator()(const control::EmbeddedChart&) const { refuse("chart"); }
    Result operator()(const control::TextArt&) const { refuse("text_art"); }
    Result operator()(const auto&) const { return {}; }

private:
    // Being `noreturn` lets the callers end without a result, so `fail` must not come back.
    [[noreturn]] void refuse(std::string_view kind) const {
        context.faults.fail(RenderFault::UNSUPPORTED_CONTENT, kind);
    }

    static Point offset_of(const auto& member) {
        if constexpr (requires { member.placement; })
            if (member.placement)
                return {1.0 * member.placement->horz_offset.value, 1.0 * member.placement->vert_offset.value};
        return {};
    }
};

}  // namespace

std::optional<Drawing> draw_picture(const Image& image, Context& context) {
    context.budget.hold(1);
    const Point size = size_of(image);
    if (size.x <= 0 || size.y <= 0) {
        context.faults.report(RenderFault::INVALID_IMAGE_GEOMETRY, named(image.path), "it is left out");
        return {};
    }
    const Pose pose(size, image.rotation, image.flip);
    const ImageLook& look = image.look;
    // The grey frame stays if the gallery gives no picture, so the object still shows where it
    // lies.
    Figure figure = grey_frame(pose.box());
    if (auto picture = context.gallery.find(image.path, {look.brightness, look.contrast, look.effect})) {
        figure = {rectangle(pose.box()), PicturePaint{std::move(picture), place_of(image.crop.value_or(ImageCrop{}))}};
        // An alpha that can't be read as a number from 0 to 255 counts as 0.
        figure.transparency = read_number<std::uint8_t>(excerpt(look.alpha)).value_or(0);
    }
    Drawing drawing{{.height = size.y}, size.x};
    drawing.block.marks.push_back({std::move(figure), pose.mirrored});
    return drawing;
}

std::optional<Drawing> draw_control(const Control& control, Context& context, bool is_in_line) {
    // Members of groups pass through here too, so each is paid for, however deep it is nested.
    context.budget.spend(price::thing);
    return std::visit(DrawControl{context, is_in_line}, control);
}

}  // namespace quirebox::pdf
