// From characters to items with their widths. Fitting and drawing them is in line_setting.cpp.
#include "pdf/layout/line.h"

#include <utf8proc.h>

#include <algorithm>

#include "foundation/text.h"

namespace quirebox::pdf {
namespace {

constexpr std::size_t longest_line = 100'000;  // in bytes, and in items
/// In bytes. HarfBuzz goes back over all marks before each mark, and over all that it may skip.
constexpr std::size_t longest_stretch = 512;
/// Of shaping. Letters that join, stack or change places take far longer than Latin ones and those of full width.
constexpr Work price_of_plain_glyph = 100, price_of_other_glyph = 2000;
constexpr double usual_tab_distance = 4000;
constexpr char32_t fixed_blank = 0x1F, unbreakable_blank = 0xA0;

// Malformed or empty input leaves -1 in `code`, which becomes 0 here. As 0 counts as invisible,
// `add_text` drops such bytes without looking for a font.
char32_t first_character(std::string_view text) {
    utf8proc_int32_t code = 0;
    utf8proc_iterate(reinterpret_cast<const utf8proc_uint8_t*>(text.data()), std::ssize(text), &code);
    return std::max(code, 0);
}

/// Those that take no room and that no font needs to have.
bool is_invisible(char32_t code) {
    // The last test catches the two code points that end each plane: 0x1FFFF & 0xFFFE is 0xFFFE.
    // Tab and line break are in the first range, so `add_text` must deal with them before it skips
    // the rest.
    return (code < 0x20 && code != fixed_blank) || (code >= 0x7F && code < 0xA0) || code == 0xAD || code == 0x200B ||
           code == 0xFEFF || (code >= 0xFDD0 && code <= 0xFDEF) || (code & 0xFFFE) == 0xFFFE;
}

bool is_blank(char32_t code) { return code == ' ' || code == unbreakable_blank || code == fixed_blank; }

/// In parts of one, within what the word processor allows.
double percentage(std::int32_t value, std::int32_t least, std::int32_t most) {
    return std::clamp(value, least, most) / 100.0;
}

std::int32_t value_for(Language language, const std::optional<LanguageValues>& values, std::int32_t for_all) {
    return values ? (*values)[static_cast<std::size_t>(language)] : for_all;
}

/// The width of a full character in a font that is not there, in em. Most of its substitutes are narrower.
double full_width_of(const Fonts::Font& font) { return font.name.starts_with("함초롬") ? 0.97 : 1; }

}  // namespace

/// Characters that one face shapes together.
struct Line::Stretch {
    std::string_view text;
    Language language = Language::Latin;
    const Fonts::Font* font = nullptr;
    const Face* face = nullptr;
    std::string shown_as;  ///< in place of the text
};

// Cuts the text into stretches of one language and face. `open` grows as a view into `text`, and
// `close` hands it to `add_stretch`. Whatever takes no part in shaping closes it first, so that a
// stretch stays contiguous and items keep their order.
void Line::add_text(std::string_view text, CharShapeIndex shape, Script script) {
    context_.budget.spend(price::step * text.size());
    check_length(characters_.size() + text.size());
    Stretch open;
    const auto close = [&] {
        if (!open.text.empty()) add_stretch(open, shape, script);
        open = {};
    };
    while (!text.empty()) {
        // At least one byte is taken, so that the loop ends even where no character size can be
        // told.
        const std::string_view character = text.substr(0, std::max<std::size_t>(character_size(text), 1));
        char32_t code = first_character(character);
        text.remove_prefix(character.size());
        if (is_invisible(code)) {
            close();
            if (code == '\t') add_tab({}, shape);
            ends_in_break_ |= code == '\n';
            continue;
        }
        const std::optional<Language> language = language_of(code);
        // A stretch with a replacement takes nothing more, because `shown_as` stands for its whole
        // text. The length is tested before a character joins, so the last one can run a few bytes
        // past the limit.
        const bool goes_on = open.face && open.shown_as.empty() && open.text.size() < longest_stretch;
        // Marks and plain spaces stay with the face that is open, without a font lookup of their
        // own. A mark cut off from its base could not be shaped onto it.
        if (goes_on && (!language || code == ' ')) {
            open.text = {open.text.begin(), character.end()};
            continue;
        }

        Stretch next{character, language.value_or(Language::Other)};
        next.font = &context_.styles.font(shape, next.language);
        // Special blanks are shaped as a plain space, but `text` keeps the original character,
        // from which `add_stretch` tells their width and kind.
        if (code != ' ' && is_blank(code)) {
            append_utf8(code = ' ', next.shown_as);
        } else if (const auto other = look_alike(code);
                   other && (next.font->is_substitute || !context_.fonts.has(*next.font, code))) {
            append_utf8(code = *other, next.shown_as);
        }
        next.face = &context_.fonts.face_for(*next.font, code);
        if (goes_on && next.shown_as.empty() && next.face == open.face && next.language == open.language) {
            open.text = {open.text.begin(), character.end()};
        } else {
            close();
            open = std::move(next);
        }
    }
    close();
}

void Line::add_stretch(const Stretch& stretch, CharShapeIndex index, Script script) {
    const HwpxCharShape& shape = context_.styles.char_shape(index);
    // A script that the caller has already scaled wins over the shape's own, so the two reductions
    // never multiply.
    if (shape.vertical_position != VerticalPosition::Normal && script.scale == 1)
        script = shape.vertical_position == VerticalPosition::Superscript ? superscript : subscript;
    // Rise is taken from `height`, not from the reduced `size`. With a height of 1000 and `rel_sz`
    // 50, a superscript has a height of 500, a size of 320 and a rise of 210.
    const double height = std::clamp(shape.height.value, 10, 409'600) * percentage(shape.rel_sz, 10, 250);
    const double size = height * script.scale;
    const double spacing = percentage(value_for(stretch.language, shape.spacing_by_language, shape.spacing), -50, 50);
    const Item model{
        .shape = &shape,
        .face = stretch.face,
        .em = {size * percentage(value_for(stretch.language, shape.ratio_by_language, shape.ratio), 50, 200), size},
        .rise = height * (script.rise - percentage(shape.char_offset, -100, 100)),
    };
    context_.budget.spend(price::thing);
    const bool is_stand_in = stretch.font->is_substitute || stretch.face != stretch.font->face;
    const bool is_replaced = !stretch.shown_as.empty();
    const std::vector<ShapedGlyph> shaped =
        stretch.face->shape(is_replaced ? stretch.shown_as : stretch.text, shape.use_kerning);

    for (auto first = shaped.begin(); first != shaped.end();) {
        // Glyphs of one cluster become one item, since they cannot be parted. Clusters are byte
        // offsets: for a three-byte syllable and then "A" they are 0 and 3, so the first item gets
        // three bytes. The first item starts at byte 0 and the last runs to the end, which leaves
        // no byte without an item.
        const auto end = std::find_if(first, shaped.end(), [&](auto& glyph) { return glyph.cluster > first->cluster; });
        const std::size_t begin = first == shaped.begin() ? 0 : first->cluster;
        std::string_view text = stretch.text.substr(begin, end == shaped.end() ? text.npos : end->cluster - begin);
        const char32_t code = first_character(text);
        const bool is_plain = end - first == 1 && (code < 0x80 || is_full_width(code));
        context_.budget.spend(is_plain ? price_of_plain_glyph : price_of_other_glyph * (end - first));
        double own = 0;
        for (const ShapedGlyph& glyph : std::span(first, end)) {
            own += glyph.advance;
            // Glyph 0 is the font's box for a missing character.
            if (glyph.id == 0) context_.fonts.report_box(*stretch.font, code);
        }
        double advance = own;
        if (code == fixed_blank) advance = 0.25, text = " ";
        else if (is_blank(code) && !shape.use_font_space) advance = 0.5;
        else if (is_stand_in && is_full_width(code)) advance = full_width_of(*stretch.font);

        // The glyphs are centred in the width chosen: one of 0.9 em in a cell of 1 em starts at
        // 0.05.
        for (double x = is_blank(code) ? 0 : (advance - own) / 2; const ShapedGlyph& glyph : std::span(first, end))
            glyphs_.push_back({glyph.id, glyph.offset + Point{std::exchange(x, x + glyph.advance), 0}});
        characters_ += text;
        Item item = model;
        // Only a plain space is a `Blank`. The other blanks count as letters, so they are neither
        // trimmed at the end of a line nor widened as blanks when it is justified.
        item.kind = code == ' ' ? Item::Blank : Item::Letter;
        item.glyphs = static_cast<std::uint32_t>(end - first);
        item.bytes = static_cast<std::uint32_t>(text.size());
        // Spacing is a part of the character's own advance. A full character at size 1000, ratio
        // 90 and spacing -5 takes 1 * 900 * 0.95 = 855.
        item.advance = advance * item.em.x * (1 + spacing);
        add(item);
        first = end;
    }
}

void Line::add_tab(const InlineTabAttr& tab, CharShapeIndex shape) {
    context_.budget.spend(price::point);
    // From a width of 5200 the next stop is 2800 away. Exactly on a stop, the tab goes a full 4000
    // further.
    const double to_usual_stop = usual_tab_distance - std::fmod(width_, usual_tab_distance);
    add({.kind = Item::Tab,
         .leader = tab.leader,
         .advance = tab.width.value > 0 ? tab.width.value : to_usual_stop,
         .shape = &context_.styles.char_shape(shape)});
}

// `draw_items` takes the objects in the order of their items, so both lists must grow together.
void Line::add_object(Block&& object, double width) {
    objects_.push_back(std::move(object));
    add({.kind = Item::Object, .advance = width});
}

// The gap is an empty object, which no squeezing narrows. Everything added so far falls outside
// `fitted_items`, so this must come after the head's text and before the paragraph's.
void Line::end_head(double gap) {
    add_object({}, gap);
    head_items_ = items_.size();
}

void Line::check_length(std::size_t length) const {
    if (length > longest_line) context_.faults.fail(RenderFault::INVALID_CACHE, "a line is too long");
}

// `width_` has to stay the sum of all advances, as `add_tab` finds its stop from it.
void Line::add(const Item& item) {
    constexpr std::size_t beyond_caches = 1000;
    check_length(items_.size() + 1);
    if (items_.size() > beyond_caches) context_.budget.spend(2 * price::point);
    items_.push_back(item);
    width_ += item.advance;
}

}  // namespace quirebox::pdf
