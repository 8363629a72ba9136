/*
 * Lays out a table, picture or control with its caption and outer margins, and gives it out as
 * blocks, whole or in pieces. `lay_out` fills either the table or the body, and `surround` then
 * adds the room around it, on which all sizes depend. `take_all` and `take` pass their content
 * through `frame`, which places it and the caption. Both move content out, so an object can be
 * given out only once.
 */
#include "pdf/layout/object.h"

#include "pdf/layout/drawings.h"
#include "pdf/layout/flow.h"

namespace quirebox::pdf {
namespace {

/// Calls `visit` with the table, the picture or the kind of control.
template <class Visit>
void visit_object(const RunContent& content, const Visit& visit) {
    if (const auto* table = std::get_if<Box<Table>>(&content)) visit(**table);
    if (const auto* image = std::get_if<Box<Image>>(&content)) visit(**image);
    if (const auto* control = std::get_if<Box<Control>>(&content)) std::visit(visit, **control);
}

}  // namespace

bool is_object(const RunContent& content) {
    bool found = false;
    visit_object(content, [&](const auto& kind) {
        // This asks whether the type has such a member, not whether it is set. An object without a
        // placement is still an object, though `placement_of` gives null for it.
        found = requires { kind.placement; };
    });
    return found;
}

// The pointer goes into `content` and is valid only as long as that is neither changed nor
// destroyed.
const ObjectPlacement* placement_of(const RunContent& content) {
    const ObjectPlacement* found = nullptr;
    visit_object(content, [&](const auto& object) {
        if constexpr (requires { object.placement; })
            if (object.placement) found = &*object.placement;
    });
    return found;
}

std::unique_ptr<Object> Object::lay_out(const RunContent& content, Context& context) {
    auto object = std::make_unique<Object>();
    std::optional<TableMargin> margin;
    const std::optional<Caption>* caption = nullptr;
    // Kinds differ in what they have, so margin and caption are read only from those with such
    // members; the others keep the defaults.
    visit_object(content, [&](const auto& kind) {
        if constexpr (requires { kind.out_margin; }) margin = kind.out_margin;
        if constexpr (requires { kind.caption; }) caption = &kind.caption;
    });
    if (const auto* table = std::get_if<Box<Table>>(&content)) {
        object->width_ = object->table_.emplace(**table, context).width();
    } else {
        const auto* image = std::get_if<Box<Image>>(&content);
        std::optional<Drawing> drawing =
            image ? draw_picture(**image, context)
                  : draw_control(*std::get<Box<Control>>(content), context, !floats(content));
        if (!drawing) return {};
        object->width_ = drawing->width;
        object->body_ = std::move(drawing->block);
    }
    // Gives the reference something lasting to bind to where the kind has no caption.
    static const std::optional<Caption> no_caption;
    object->surround(margin, caption ? *caption : no_caption, context);
    return object;
}

void Object::surround(const std::optional<TableMargin>& margin, const std::optional<Caption>& caption,
                      Context& context) {
    // `margin_` stays without the caption, while `around_` grows on the caption's side: one below,
    // 1200 high with a gap of 300, adds 1500 to the bottom. Pieces that do not carry the caption
    // use `margin_` there.
    around_ = margin_ = Margins::of(margin.value_or(TableMargin{}));
    if (!caption) return;
    const PathScope scope(context.faults.path, {Step::Caption});
    const double caption_width = caption->width ? caption->width->value : width_;
    caption_ = stack(lay_out_list(caption->paragraphs, caption_width, context));
    caption_side_ = caption->side;
    caption_gap_ = caption->gap.value;
    switch (caption_side_) {
        case CaptionSide::Left: around_.left += caption_width + caption_gap_; break;
        case CaptionSide::Right: around_.right += caption_width + caption_gap_; break;
        case CaptionSide::Top: around_.top += caption_.height + caption_gap_; break;
        case CaptionSide::Bottom: around_.bottom += caption_.height + caption_gap_; break;
    }
}

std::optional<double> Object::first_piece() const {
    const std::optional<double> height = can_be_split() ? table_->first_piece() : std::nullopt;
    return height ? std::optional(around_.height() + *height) : std::nullopt;
}

Block Object::take_all() { return frame(table_ ? table_->take_all() : std::move(body_), true, true); }

// Only for tables, as it uses `table_` unchecked. The first piece gives up room for a caption
// above, later ones only for the margin.
Block Object::take(double room) {
    const bool is_first = !std::exchange(has_begun_, true);
    // Every piece leaves room for a caption below, as if it were the last.
    Block piece = table_->take(room - (is_first ? around_ : margin_).top - around_.bottom);
    // Whether this piece is the last is known only after the table has given it out.
    return frame(std::move(piece), is_first, is_taken());
}

/// A caption below goes with the last piece, all others with the first.
Block Object::frame(Block&& piece, bool is_first, bool is_last) {
    // The left edge comes from `around_` in every piece, so that pieces without the caption at
    // their side still line up with the first.
    const Rect place{around_.left, (is_first ? around_ : margin_).top, width_, piece.height};
    Block framed{.height = place.bottom() + (is_last ? around_ : margin_).bottom};
    framed.add(std::move(piece), place.corner());
    // Indexed by `caption_side_`, so the corners must stand in the order of the values of
    // `CaptionSide`. Captions at the left and top begin at the outer margin, the others a gap
    // beyond the object.
    const Point corners[] = {{margin_.left, place.y},
                             {place.right() + caption_gap_, place.y},
                             {place.x, margin_.top},
                             {place.x, place.bottom() + caption_gap_}};
    // The caption is moved out, so this may hold for one piece only.
    if (caption_side_ == CaptionSide::Bottom ? is_last : is_first)
        framed.add(std::move(caption_), corners[static_cast<std::size_t>(caption_side_)]);
    return framed;
}

}  // namespace quirebox::pdf
