// What a template leaves unset keeps the value that it has in a new shape or page of the model.
#include "blueprint/registry.h"

#include <algorithm>

#include "blueprint/checks.h"
#include "blueprint/error.h"

namespace quirebox {
namespace {

// Tests whether a value is present, not what it is, so a written false or 0 still replaces the
// default.
void take(const auto& written, auto& value) {
    if (written) value = *written;
}

// A style must end up with a char_shape, a font and a size; each other field may stay unset. The
// font goes back as a name beside the shape, because its index is known only once add_font has
// seen it.
ResolvedCharShape resolve_char_shape(const NamedStyle& entry) {
    const auto missing = [&](const char* field) {
        return BlueprintError(BlueprintError::MissingField, {entry.name, field});
    };
    // These checks come before the dereferences that rely on them. A style without the whole group
    // is reported as lacking char_shape, not font.
    if (!entry.style.char_shape) throw missing("char_shape");
    const PartialCharShape& own = *entry.style.char_shape;
    if (!own.font) throw missing("font");
    if (!own.size) throw missing("size");

    HwpxCharShape shape{.height = *own.size};
    take(own.bold, shape.bold);
    take(own.italic, shape.italic);
    take(own.color, shape.text_color);
    take(own.underline_type, shape.underline_type);
    take(own.underline_shape, shape.underline_shape);
    take(own.underline_color, shape.underline_color);
    take(own.strikeout_shape, shape.strikeout_shape);
    take(own.strikeout_color, shape.strikeout_color);
    take(own.outline, shape.outline_type);
    take(own.shadow, shape.shadow_type);
    take(own.emboss, shape.emboss_type);
    take(own.engrave, shape.engrave_type);
    take(own.vertical_position, shape.vertical_position);
    take(own.shade_color, shape.shade_color);
    take(own.emphasis, shape.emphasis);
    take(own.ratio, shape.ratio);
    take(own.spacing, shape.spacing);
    take(own.rel_sz, shape.rel_sz);
    take(own.offset, shape.char_offset);
    take(own.use_kerning, shape.use_kerning);
    take(own.use_font_space, shape.use_font_space);
    take(own.char_border_fill_id, shape.border_fill_id);
    return {*own.font, shape};
}

// Nothing is required here, unlike in resolve_char_shape. An absent group becomes an empty one, so
// each take from it does nothing.
ResolvedParaShape resolve_para_shape(const NamedStyle& entry, const Template& resolved) {
    const PartialParaShape own = entry.style.para_shape.value_or(PartialParaShape{});
    const LineSpacing lines = own.line_spacing.value_or(LineSpacing{});
    const Spacing spacing = own.spacing.value_or(Spacing{});
    const Indent indent = own.indent.value_or(Indent{});

    ResolvedParaShape result{.list = checked_list(entry.name, own, resolved)};
    HwpxParaShape& shape = result.shape;
    take(own.alignment, shape.alignment);
    take(lines.spacing_type, shape.line_spacing_type);
    // The amount goes into the result beside the shape, while its type goes into the shape itself.
    take(lines.value, result.line_spacing);
    take(spacing.before, shape.spacing_before);
    take(spacing.after, shape.spacing_after);
    take(indent.left, shape.margin_left);
    take(indent.right, shape.margin_right);
    take(indent.first_line, shape.indent);
    take(own.break_type, shape.break_type);
    take(own.keep_with_next, shape.keep_with_next);
    take(own.keep_lines_together, shape.keep_lines_together);
    take(own.widow_orphan, shape.widow_orphan);
    take(own.border_fill_id, shape.border_fill_id);
    take(own.tab_def_id, shape.tab_pr_id_ref);
    // Runs after the take above, so that it sees the reference the shape really ends up with, the
    // default included.
    check_tab_reference(entry.name, shape.tab_pr_id_ref, resolved);
    return result;
}

TabDef resolve_tab(const TemplateTabDef& own) {
    TabDef tab{own.id, own.auto_tab_left, own.auto_tab_right};
    for (const TemplateTabStop& stop : own.stops) tab.stops.push_back({stop.position, stop.align, stop.leader});
    return tab;
}

// Gives the index of the font in the list and appends it at its first use: A, B, A yield 0, 1, 0
// and a list of two. Names are compared exactly, so another case makes another entry.
std::size_t add_font(const std::string& font, std::vector<std::string>& fonts) {
    // A font that is written but empty passes the presence check in resolve_char_shape and is
    // stopped here.
    if (font.empty())
        throw BlueprintError(BlueprintError::Foundation,
                             {FoundationError(FoundationError::EmptyValue, {"FontId"}).message});
    // For a new name, find gives the end, whose distance is the old size, which is just the index
    // that push_back then fills.
    const auto position = static_cast<std::size_t>(std::ranges::find(fonts, font) - fonts.begin());
    if (position == fonts.size()) fonts.push_back(font);
    return position;
}

}  // namespace

// Expects inheritance to be merged in already, since a field missing here is either an error or a
// default.
StyleRegistry build_style_registry(const Template& resolved) {
    if (resolved.styles.empty()) throw BlueprintError(BlueprintError::NoStyles, {});
    check_definitions(resolved);

    StyleRegistry registry{.numberings = resolved.numberings, .bullets = resolved.bullets};
    for (const TemplateTabDef& tab : resolved.tabs) registry.tabs.push_back(resolve_tab(tab));
    for (const NamedStyle& entry : resolved.styles) {
        // Taken before the pushes. The styles, char_shapes and para_shapes grow by one each per
        // round, so one position serves all three; fonts are shared and need an index of their
        // own.
        const std::size_t position = registry.styles.size();
        registry.char_shapes.push_back(resolve_char_shape(entry));
        registry.para_shapes.push_back(resolve_para_shape(entry, resolved));
        const std::size_t font = add_font(registry.char_shapes.back().font, registry.fonts);
        registry.styles.push_back({entry.name, {position}, {position}, font});
    }
    // Comes last, as the mapping is checked against the registry with all its styles in place.
    if (resolved.markdown_mapping) check_markdown_mapping(*resolved.markdown_mapping, registry);
    return registry;
}

PageSettings PageStyle::to_page_settings() const {
    PageSettings page;
    take(width, page.width);
    take(height, page.height);
    take(margin_top, page.margin_top);
    take(margin_bottom, page.margin_bottom);
    take(margin_left, page.margin_left);
    take(margin_right, page.margin_right);
    take(header_margin, page.header_margin);
    take(footer_margin, page.footer_margin);
    return page;
}

}  // namespace quirebox
