// The style store as the layout asks it. What a document names and the store lacks ends the work.
#pragma once

#include <array>
#include <map>
#include <vector>

#include "core/style_store.h"
#include "pdf/budget.h"
#include "pdf/fonts/fonts.h"
#include "pdf/layout/figures.h"
#include "pdf/layout/languages.h"
#include "pdf/pictures/gallery.h"

namespace quirebox::pdf {

struct BorderFill {
    Borders borders;
    Paint paint;
    const HwpxImageFill* picture = nullptr;
    std::uint8_t transparency = 0;

    bool shows() const { return borders.show() || paint.index() != 0 || picture; }
};

/// More make no difference to the eye.
inline constexpr std::size_t most_gradient_colors = 16;

class Styles {
public:
    /// All of them must outlive it.
    Styles(const HwpxStyleStore& store, Fonts& fonts, Gallery& gallery, Faults& faults, Budget& budget);

    bool has(CharShapeIndex index) const { return index.value < store_.char_shapes.size(); }
    bool has(ParaShapeIndex index) const { return index.value < store_.para_shapes.size(); }
    const HwpxCharShape& char_shape(CharShapeIndex index) const;
    const HwpxParaShape& para_shape(ParaShapeIndex index) const;
    const Fonts::Font& font(CharShapeIndex index, Language language);
    CharShapeIndex page_number_shape() const { return page_number_shape_; }

    // Null where there is none.
    const BorderFill* border_fill(std::optional<std::uint64_t> id) const;
    const NumberingDef* numbering(std::uint32_t id) const;
    const BulletDef* bullet(std::uint32_t id) const;

    void draw_fill(const Rect& box, const BorderFill& fill, Marks& marks);
    void draw_borders(const Rect& box, const BorderFill& fill, Marks& marks);
    /// The fill and the borders.
    void draw_box(const Rect& box, const BorderFill& fill, Marks& marks);

private:
    const HwpxStyleStore& store_;
    Fonts& fonts_;
    Gallery& gallery_;
    Faults& faults_;
    Budget& budget_;
    CharShapeIndex page_number_shape_;
    std::map<std::pair<std::string_view, std::uint64_t>, const std::string*> font_names_;  ///< by language and id
    std::vector<std::array<const Fonts::Font*, language_count>> found_fonts_;              ///< by character shape
    std::map<std::uint64_t, BorderFill> border_fills_;
    std::map<std::uint32_t, const NumberingDef*> numberings_;
    std::map<std::uint32_t, const BulletDef*> bullets_;
};

/// In place of a picture that cannot be shown.
Figure grey_frame(const Rect& box);

}  // namespace quirebox::pdf
