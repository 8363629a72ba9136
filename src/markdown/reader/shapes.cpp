/*
 * Extends a template's registry with the shapes that Markdown text needs. The constructor picks a
 * style for each role and appends the heading numbering and two bullets. Later requests start from
 * the role's style, vary a copy and append it if it differs, while two maps remember the index
 * given for each request. Entries are only appended, so indices handed out stay right in the
 * registry that take_registry finally moves out, after which no shape can be asked for.
 */
#include "markdown/reader/shapes.h"

#include <algorithm>

#include "markdown/limits.h"

namespace quirebox::md {
namespace {

bool is_heading(Role role) { return role >= Role::Heading1 && role <= Role::Heading6; }

// One above the highest id in use, or 1 when there are none; gaps are not filled.
std::uint32_t free_id(const auto& definitions) {
    std::uint32_t id = 1;
    for (const auto& definition : definitions) id = std::max(id, definition.id + 1);
    return id;
}

/// Each level is "1." or shows nothing.
NumberingDef numbering(std::uint32_t id, std::uint32_t start, bool shows_numbers) {
    // Goes one level past the deepest list. Level 3 gets the text "^3." if numbers are shown.
    NumberingDef definition{.id = id, .start = std::max(start, 1U)};  // 0 would go on from the list before
    for (std::uint32_t level = 1; level <= deepest_list_level + 1; ++level) {
        ParaHead& head = definition.levels.emplace_back(ParaHead{.start = start, .level = level});
        if (shows_numbers) head.text = "^" + std::to_string(level) + ".";
        else head.text_offset = 0;
    }
    return definition;
}

// Later lines win: with both Superscript and Subscript the result is a subscript. Code is left to
// char_shape, which has the font of the code style at hand.
void apply(Marks marks, HwpxCharShape& shape) {
    if (marks & Bold) shape.bold = true;
    if (marks & Italic) shape.italic = true;
    if (marks & Struck) shape.strikeout_shape = StrikeoutShape::Solid;
    if (marks & (Underlined | Linked)) shape.underline_type = UnderlineType::Bottom;
    if (marks & Superscript) shape.vertical_position = VerticalPosition::Superscript;
    if (marks & Subscript) shape.vertical_position = VerticalPosition::Subscript;
    if (marks & Linked) shape.underline_color = shape.text_color = Color::from_rgb(0, 0, 255);
}

}  // namespace

// The initializers read registry_, so it must stay declared before the members that use it.
// bullet_ is the count before the two bullets are appended, hence the place of the first.
Shapes::Shapes(StyleRegistry registry, const MarkdownMapping& mapping)
    : registry_(std::move(registry)),
      outline_numbering_(free_id(registry_.numberings)),
      bullet_(registry_.bullets.size()) {
    using Map = MarkdownMapping;
    // In the order of Role, whose value is the index here.
    constexpr std::array names{&Map::body,     &Map::heading1, &Map::heading2, &Map::heading3,   &Map::heading4,
                               &Map::heading5, &Map::heading6, &Map::code,     &Map::blockquote, &Map::list_item};
    for (std::size_t role = 0; role < names.size(); ++role) {
        const auto& name = mapping.*names[role];
        const auto style = std::ranges::find(registry_.styles, name, &StyleEntry::name);
        // A heading without a style takes that of the level above, already settled as roles go
        // upwards: without heading3, it looks like heading2. Other roles fall back to the body,
        // and a missing body to the first style.
        if (style != registry_.styles.end()) styles_[role] = static_cast<std::size_t>(style - registry_.styles.begin());
        else styles_[role] = styles_[is_heading(static_cast<Role>(role)) ? role - 1 : 0];
    }
    registry_.numberings.push_back(numbering(outline_numbering_, 1, false));
    const std::uint32_t id = free_id(registry_.bullets);
    registry_.bullets.push_back({.id = id, .bullet_char = "•"});
    registry_.bullets.push_back({.id = id + 1, .bullet_char = "☐", .checked_char = "☑"});
}

CharShapeIndex Shapes::char_shape(Role role, Marks marks) {
    // The style's own index is stored first, which is already the answer when there are no marks.
    const auto [known, is_new] = char_shapes_.try_emplace({role, marks}, style_of(role).char_shape_id);
    if (!is_new || marks == 0) return known->second;
    auto& shapes = registry_.char_shapes;
    // A copy, since the style's shape must not change and the append below may move the elements.
    ResolvedCharShape shape = shapes[known->second.value];
    if (marks & Code) shape.font = shapes[style_of(Role::Code).char_shape_id.value].font;
    apply(marks, shape.shape);
    // Searches the template's shapes too, so bold in a style that is bold already adds nothing. If
    // none is equal, the index is the size, exactly where the new shape then lands.
    known->second = {static_cast<std::size_t>(std::ranges::find(shapes, shape) - shapes.begin())};
    if (known->second.value == shapes.size()) shapes.push_back(std::move(shape));
    return known->second;
}

ParaShapeIndex Shapes::para_shape(const ParagraphLook& look) {
    const auto [known, is_new] = para_shapes_.try_emplace(look, style_of(look.role).para_shape_id);
    if (!is_new) return known->second;
    ResolvedParaShape shape = make_para_shape(look);
    // Compared with the style's own shape alone, not with the whole registry.
    if (shape == registry_.para_shapes[known->second.value]) return known->second;
    registry_.para_shapes.push_back(std::move(shape));
    return known->second = {registry_.para_shapes.size() - 1};
}

ResolvedParaShape Shapes::make_para_shape(const ParagraphLook& look) const {
    using enum ResolvedListRef::Kind;
    const auto shape_of = [&](Role role) { return registry_.para_shapes[style_of(role).para_shape_id.value]; };
    ResolvedParaShape resolved = shape_of(look.role);
    HwpxParaShape& shape = resolved.shape;
    // The margins of quotes and items are counted by depth below, so their own would count twice.
    // With a quote margin of 10 and an item margin of 20, an item in one quote and one list gets 0
    // + 10 + 20 = 30.
    const std::int64_t own = look.role == Role::Quote || look.role == Role::ListItem ? 0 : shape.margin_left.value;
    shape.margin_left = own + std::int64_t{look.quotes} * shape_of(Role::Quote).shape.margin_left.value +
                        std::int64_t{look.lists} * shape_of(Role::ListItem).shape.margin_left.value;
    shape.alignment = look.alignment.value_or(shape.alignment);

    // Comes first, so a heading inside an item shows no bullet. List levels count from 0, and
    // Heading1 gives 0.
    if (is_heading(look.role)) {
        resolved.list = {Outline, static_cast<std::uint8_t>(static_cast<int>(look.role) - 1)};
    } else if (const auto& head = look.head) {
        // The comparison adds 1 for a check box, whose bullet follows the plain one.
        const std::size_t definition = head->kind == Number ? head->numbering : bullet_ + (head->kind == CheckBullet);
        resolved.list = {head->kind, static_cast<std::uint8_t>(std::max(look.lists - 1, 0)), head->is_checked,
                         definition};
    } else if (look.role == Role::ListItem) {  // a further paragraph of an item
        // The style's own bullet would otherwise appear again before this paragraph.
        resolved.list.reset();
        shape.indent = 0;
    }
    return resolved;
}

// The constructor's numbering makes back() valid, and as its id was the highest, each further one
// is free. The result is an index for ItemHead::numbering, not an id.
std::size_t Shapes::add_numbering(std::uint32_t start) {
    registry_.numberings.push_back(numbering(registry_.numberings.back().id + 1, start, true));
    return registry_.numberings.size() - 1;
}

}  // namespace quirebox::md
