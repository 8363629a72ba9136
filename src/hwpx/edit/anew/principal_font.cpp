/*
 * Adds up the characters of a document by the Hangul font of each run's character shape and
 * returns the face with the highest sum. Counts go first by font id, as the shapes refer to fonts
 * that way, and are then merged by face name. A memo's anchor runs are counted as well.
 */
#include "hwpx/edit/anew/principal_font.h"

#include <algorithm>
#include <map>
#include <utility>

#include "core/walk.h"
#include "foundation/text.h"

namespace quirebox {
namespace {

/// The text of a run, or what a field or a link shows in its place.
std::string shown_text(const RunContent& content) {
    const auto* held = std::get_if<Box<Control>>(&content);
    if (!held) return as_text(content).value_or("");
    const auto shown = [](const auto& control) -> std::string {
        if constexpr (requires { control.display_text; }) return control.display_text;
        else if constexpr (requires { control.url; }) return control.text;
        else return {};
    };
    return std::visit(shown, **held);
}

using CountsByFont = std::map<std::uint64_t, std::size_t>;

void count_characters(const std::vector<Run>& runs, const std::vector<HwpxCharShape>& shapes, CountsByFont& counts) {
    for (const Run& run : runs) {
        if (const auto* memo = get_control<control::Memo>(run.content))
            count_characters(memo->anchor_runs, shapes, counts);
        // A run whose shape id lies past the store's list adds nothing.
        if (run.char_shape_id.value >= shapes.size()) continue;
        counts[shapes[run.char_shape_id.value].font_ref.hangul] +=
            static_cast<std::size_t>(std::ranges::count_if(shown_text(run.content), starts_character));
    }
}

}  // namespace

std::string principal_font_face(const Document& document, const HwpxStyleStore& styles) {
    CountsByFont by_id;
    for_each_paragraph(
        document, [&](const Paragraph& paragraph) { count_characters(paragraph.runs, styles.char_shapes, by_id); });
    std::map<std::string_view, std::size_t> by_face;  // a list may name a face twice
    // Taking the count out leaves 0 behind, so a font id listed twice counts once: 40 characters
    // under id 3 add 40, then 0. Fonts of other languages are passed over, since the counts were
    // made by Hangul references.
    for (const HwpxFont& font : styles.fonts)
        if (font.lang == "HANGUL") by_face[font.face_name] += std::exchange(by_id[font.id], 0);
    const auto characters = [&](const HwpxFont& font) { return by_face[font.face_name]; };
    return std::ranges::max_element(styles.fonts, {}, characters)->face_name;
}

}  // namespace quirebox
