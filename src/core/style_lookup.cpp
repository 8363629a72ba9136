/*
 * Decides whether a paragraph is a heading, a list item or body text. The paragraph's own shape
 * goes first, then its style's outline level, and last a guess from words in the style's name.
 */
#include "core/style_lookup.h"

namespace quirebox {

std::optional<ListClass> classify_list_paragraph(const Paragraph& paragraph, const StyleLookup& styles) {
    const ParaShapeIndex shape = paragraph.para_shape_id;
    if (const auto level = styles.para_outline_level(shape)) return ListClass{ListClass::Heading, *level, false, {}};
    if (const auto kind = styles.para_heading_kind(shape))
        return ListClass{*kind == HeadingType::Number ? ListClass::Numbered : ListClass::Bullet,
                         styles.para_list_level(shape).value_or(0), false, styles.para_checked(shape)};

    if (!paragraph.style_id) return {};
    if (const auto level = styles.style_outline_level(*paragraph.style_id))
        return ListClass{ListClass::Heading, *level, true, {}};
    // Longer than any name that the word processor takes. A hostile one would be searched for each paragraph.
    constexpr std::size_t longest_name = 1024;
    // An unknown style gives an empty name, which matches nothing below.
    const std::string_view name = styles.style_name(*paragraph.style_id).value_or("").substr(0, longest_name);
    // Tested before numbers, so a name with both words is a bullet. Names tell no depth, hence
    // level 0.
    if (name.contains("글머리") || name.contains("개조")) return ListClass{ListClass::Bullet, 0, true, {}};
    if (name.contains("번호")) return ListClass{ListClass::Numbered, 0, true, {}};
    return {};
}

}  // namespace quirebox
