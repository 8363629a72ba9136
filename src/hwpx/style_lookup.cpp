/*
 * Answers questions about characters, paragraphs, styles, borders and pictures from the lists of a
 * style store. Shapes and styles are found by their position, borders by their id, and numberings
 * and bullets through maps that the constructor fills. An unknown position or id gives an empty
 * result, not an error. The maps hold pointers into the store and the pictures, so both must
 * outlive the lookup and keep their entries in place.
 */
#include "hwpx/style_lookup.h"

#include <algorithm>
#include <functional>

#include "core/style_defaults.h"
#include "foundation/text.h"
#include "hwpx/mapping/words/style.h"
#include "hwpx/package_names.h"

namespace quirebox {
namespace {

template <class T>
const T* at(const std::vector<T>& list, std::uint64_t position) {
    // The one bounds check behind the queries by position; callers must handle the null it gives
    // for a position past the end.
    return position < list.size() ? &list[position] : nullptr;
}

/// What `question`, a member or a function, says about the entry at a position.
template <class T, class Question>
auto ask(const std::vector<T>& list, std::uint64_t position, Question question) {
    const T* entry = at(list, position);
    // The optional holds a copy of the answer, not a reference into the list. A question that
    // should yield a view has to return the view itself.
    return entry ? std::optional(std::invoke(question, *entry)) : std::nullopt;
}

template <class T, class Test>
const T* first(const std::vector<T>& list, Test test) {
    const auto found = std::ranges::find_if(list, test);
    return found == list.end() ? nullptr : &*found;
}

const HwpxBorderFill* find_border_fill(const HwpxStyleStore& store, std::uint32_t id) {
    // The id is compared, not used as an index, so gaps and any order are fine. Of two entries
    // with the same id the first answers.
    return first(store.border_fills, [id](const HwpxBorderFill& border) { return border.id == id; });
}

// Deeper levels are drawn up to this one, both those from style names and those from paragraph
// shapes.
constexpr std::uint32_t max_heading = 6;

/// The word processor's own outline styles are called "개요 1" to "개요 10"; people call theirs "제목".
std::optional<std::uint8_t> outline_level_from_style_name(std::string_view style_name) {
    static constexpr std::string_view outline = "개요 ", titles[] = {"제목", "+제목", "타이들", "큰제목"};
    // "개요 3" gives 3, "개요 9" is cut to 6 and "개요 0" is raised to 1. "개요" alone lacks the blank of
    // the prefix and gives nothing.
    const std::string_view name = trimmed(style_name);
    if (name.starts_with(outline))
        if (const auto level = read_number<std::uint8_t>(trimmed(name.substr(outline.size()))))
            return std::clamp<std::uint32_t>(*level, 1, max_heading);
    // The whole name has to match, so "제목 1" gets no level from here.
    if (std::ranges::find(titles, name) != std::end(titles)) return 1;
    return {};
}

BorderSide parse_border_line(const HwpxBorderLine& line) {
    using enum BorderSideKind;
    // Comes before width and colour are read, so a side without a line stays empty even if those
    // are unreadable.
    if (equal_but_for_case(line.line_type, "none")) return {};
    const auto width = parse_line_width(line.width);
    const auto color = parse_hwpx_color(line.color);
    // An unreadable width or colour does not make the line vanish: it is reported as Other,
    // without measures.
    if (!width || !color) return {.kind = Other};
    return {equal_but_for_case(line.line_type, "solid") ? Solid : Other, *width, *color};
}

}  // namespace

StoreLookup::StoreLookup(const HwpxStyleStore& store) : store_(store) {
    // With emplace the first of several entries with the same id stays; later ones are ignored.
    for (const BulletDef& bullet : store.bullets) checkable_bullets_.emplace(bullet.id, is_checkable(bullet));
    for (const NumberingDef& numbering : store.numberings) numberings_.emplace(numbering.id, &numbering);
    // Adds one entry for each style, empty or not, so that style_levels_ can be indexed by the
    // same position as store.styles. The paragraph shape has the first word, and the name is asked
    // when the shape gives no level.
    for (const HwpxStyle& style : store.styles) {
        const auto level = para_outline_level({style.para_pr_id_ref});
        style_levels_.push_back(level ? level : outline_level_from_style_name(style.name));
    }
}

// ---- Characters

std::optional<bool> StoreLookup::char_bold(CharShapeIndex shape) const {
    // Empty means that there is no such shape; false means that the shape is there and not bold.
    // The other character queries make the same difference.
    return ask(store_.char_shapes, shape.value, &HwpxCharShape::bold);
}

std::optional<bool> StoreLookup::char_italic(CharShapeIndex shape) const {
    return ask(store_.char_shapes, shape.value, &HwpxCharShape::italic);
}

std::optional<UnderlineType> StoreLookup::char_underline_type(CharShapeIndex shape) const {
    return ask(store_.char_shapes, shape.value, &HwpxCharShape::underline_type);
}

std::optional<bool> StoreLookup::char_strikeout(CharShapeIndex shape) const {
    return ask(store_.char_shapes, shape.value,
               [](const HwpxCharShape& found) { return found.strikeout_shape != StrikeoutShape::None; });
}

std::optional<bool> StoreLookup::char_superscript(CharShapeIndex shape) const {
    return ask(store_.char_shapes, shape.value,
               [](const HwpxCharShape& found) { return found.vertical_position == VerticalPosition::Superscript; });
}

std::optional<bool> StoreLookup::char_subscript(CharShapeIndex shape) const {
    return ask(store_.char_shapes, shape.value,
               [](const HwpxCharShape& found) { return found.vertical_position == VerticalPosition::Subscript; });
}

std::optional<std::string_view> StoreLookup::char_font_name(CharShapeIndex shape) const {
    const HwpxCharShape* found = at(store_.char_shapes, shape.value);
    const HwpxFont* font = found ? at(store_.fonts, found->font_ref.hangul) : nullptr;
    if (!font) return {};
    return font->face_name;
}

std::vector<std::string_view> StoreLookup::char_font_names(CharShapeIndex shape) const {
    const auto ref = ask(store_.char_shapes, shape.value, &HwpxCharShape::font_ref);
    if (!ref) return {};
    // Must follow the order of font_langs, as the loop below reads both with the same index.
    const std::uint64_t ids[] = {ref->hangul, ref->latin,  ref->hanja, ref->japanese,
                                 ref->other,  ref->symbol, ref->user};
    std::vector<std::string_view> names;
    for (std::size_t i = 0; i < font_langs.size(); ++i) {
        const HwpxFont* font =
            first(store_.fonts, [&](const HwpxFont& font) { return font.lang == font_langs[i] && font.id == ids[i]; });
        // Languages without a matching font are passed over, and a name is listed once, where it
        // first occurs: A for hangul and latin and B for hanja give A, B.
        if (font && std::ranges::find(names, font->face_name) == names.end()) names.push_back(font->face_name);
    }
    return names;
}

std::optional<HwpUnit> StoreLookup::char_height(CharShapeIndex shape) const {
    return ask(store_.char_shapes, shape.value, &HwpxCharShape::height);
}

std::optional<CharShapeIndex> StoreLookup::char_style_char_shape(std::string_view name) const {
    // Either name will do, and the first match in the store's order wins. The index is handed on
    // unchecked; if it lies past the end, the queries above answer it with nothing.
    for (const HwpxStyle& style : store_.styles)
        if (style.style_type == "CHAR" && (style.name == name || style.eng_name == name))
            return CharShapeIndex{style.char_pr_id_ref};
    return {};
}

std::optional<Color> StoreLookup::char_text_color(CharShapeIndex shape) const {
    return ask(store_.char_shapes, shape.value, &HwpxCharShape::text_color);
}

// ---- Paragraphs and styles

std::optional<Alignment> StoreLookup::para_alignment(ParaShapeIndex shape) const {
    return ask(store_.para_shapes, shape.value, &HwpxParaShape::alignment);
}

std::optional<HeadingType> StoreLookup::para_heading_kind(ParaShapeIndex shape) const {
    const auto kind = ask(store_.para_shapes, shape.value, &HwpxParaShape::heading_type);
    // Outline headings count as no list here; para_outline_level answers for them.
    return kind == HeadingType::Number || kind == HeadingType::Bullet ? kind : std::nullopt;
}

std::optional<std::uint8_t> StoreLookup::para_list_level(ParaShapeIndex shape) const {
    // A kind that is not empty proves that the position is within the list, which is why the plain
    // indexing after it holds. The test must therefore come first. Levels above 255 do not fit the
    // result and give nothing.
    if (!para_heading_kind(shape) || store_.para_shapes[shape.value].heading_level > UINT8_MAX) return {};
    return store_.para_shapes[shape.value].heading_level;
}

std::optional<ListNumbering> StoreLookup::para_numbering(ParaShapeIndex shape) const {
    if (para_heading_kind(shape) != HeadingType::Number) return {};
    const HwpxParaShape& found = store_.para_shapes[shape.value];
    const auto numbering = numberings_.find(found.heading_id_ref);
    if (numbering == numberings_.end()) return {};
    // Numbering starts where the level of the paragraph says, or at 1 if the definition has no
    // such level.
    return ListNumbering{numbering->first,
                         ask(numbering->second->levels, found.heading_level, &ParaHead::start).value_or(1)};
}

std::optional<bool> StoreLookup::para_checked(ParaShapeIndex shape) const {
    if (para_heading_kind(shape) != HeadingType::Bullet) return {};
    const HwpxParaShape& found = store_.para_shapes[shape.value];
    const auto bullet = checkable_bullets_.find(found.heading_id_ref);
    // Empty for an unknown bullet or one that cannot be checked, so false is left to mean a box
    // that is there but not ticked.
    if (bullet == checkable_bullets_.end() || !bullet->second) return {};
    return found.checked;
}

std::optional<std::string_view> StoreLookup::para_style_name(ParaShapeIndex shape) const {
    // Several styles may use one paragraph shape; the first of them in the store gives the name.
    for (const HwpxStyle& style : store_.styles)
        if (style.style_type == "PARA" && style.para_pr_id_ref == shape.value) return style.name;
    return {};
}

std::optional<std::uint8_t> StoreLookup::para_outline_level(ParaShapeIndex shape) const {
    const HwpxParaShape* found = at(store_.para_shapes, shape.value);
    if (!found || found->heading_type != HeadingType::Outline) return {};
    // Levels are stored from 0 and returned from 1: 0 becomes 1, 2 becomes 3 and 8 is cut to 6.
    // The remainder keeps the addition from overflowing, and the result fits into a byte.
    return std::min(found->heading_level % 256 + 1, max_heading);
}

std::optional<std::string_view> StoreLookup::style_name(StyleIndex style) const {
    // The function returns a view of the name in the store. Asking for the member itself would
    // copy the name, and the returned view would point into that short-lived copy.
    return ask(store_.styles, style.value, [](const HwpxStyle& found) { return std::string_view(found.name); });
}

std::optional<std::uint8_t> StoreLookup::style_outline_level(StyleIndex style) const {
    // A style past the end and a style without a level give the same empty answer.
    return style.value < style_levels_.size() ? style_levels_[style.value] : std::nullopt;
}

// ---- Borders and backgrounds

std::optional<std::array<BorderSide, 4>> StoreLookup::border_fill_sides(std::uint32_t id) const {
    const HwpxBorderFill* border = find_border_fill(store_, id);
    if (!border) return {};
    // Callers get the sides by position: left, right, top, bottom.
    return std::array{parse_border_line(border->left), parse_border_line(border->right), parse_border_line(border->top),
                      parse_border_line(border->bottom)};
}

std::optional<FillSpec> StoreLookup::border_fill_background(std::uint32_t id) const {
    using enum BackgroundKind;
    const HwpxBorderFill* border = find_border_fill(store_, id);
    if (!border) return {};
    // Gradients and images are tested first, so they win over a plain fill in the same entry.
    if (border->gradient_fill || border->image_fill) return FillSpec{Other};
    if (!border->fill) return FillSpec{None};
    // A hatched fill is more than its face colour and so must not pass for Solid.
    if (border->fill_hatch_style && !equal_but_for_case(*border->fill_hatch_style, "none")) return FillSpec{Other};
    const std::string_view face = trimmed(std::get<WinBrush>(*border->fill).face_color);
    if (face.empty() || equal_but_for_case(face, "none")) return FillSpec{None};
    const auto color = parse_hwpx_color(face);
    // An unreadable colour gives Other and not None, as there is a background even if its colour
    // is unknown.
    return color ? FillSpec{Solid, *color} : FillSpec{Other};
}

// ---- Pictures

OpsStyleView::OpsStyleView(const HwpxStyleStore& store, const std::map<std::string, std::string>& pictures)
    : StoreLookup(store) {
    for (const Picture& picture : pictures) {
        const std::string_view name = picture.first;
        // Lets a picture be found without its extension: "image1.png" is entered as "image1". A
        // name without a dot is entered whole, since substr then takes all of it.
        const auto [stem, is_new] = pictures_.emplace(name.substr(0, name.rfind('.')), &picture);
        // With "image1.png" and "image1.jpg" the stem "image1" is ambiguous. Its entry stays as
        // null, so that neither is picked by chance.
        if (!is_new) stem->second = nullptr;
    }
    // Needs a loop of its own after the stems: full names overwrite what is there, so a picture
    // named just "image1" wins over the stem of "image1.png".
    for (const Picture& picture : pictures) pictures_[picture.first] = &picture;
}

const OpsStyleView::Picture* OpsStyleView::find_picture(std::string_view path) const {
    if (path.starts_with(binary_folder)) path.remove_prefix(binary_folder.size());
    const auto found = pictures_.find(path);
    // Null stands for an unknown name as well as for an ambiguous stem.
    return found == pictures_.end() ? nullptr : found->second;
}

std::optional<std::string_view> OpsStyleView::image_name(std::string_view path) const {
    // Gives the full name even when asked by stem or with the folder in front.
    if (const Picture* picture = find_picture(path)) return picture->first;
    return {};
}

std::optional<std::string_view> OpsStyleView::image_bytes(std::string_view path) const {
    if (const Picture* picture = find_picture(path)) return picture->second;
    return {};
}

}  // namespace quirebox
