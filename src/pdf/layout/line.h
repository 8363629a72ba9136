// One line: its characters, tabs and objects side by side, fitted into the width that was saved.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "pdf/layout/context.h"

namespace quirebox::pdf {

/// The part of a line or of an object in it that lies above the baseline.
inline constexpr double ascent = 0.85;

/// Text that is smaller than its shape says, or off the baseline. Both in parts of the shape's height.
struct Script {
    double scale = 1, rise = 0;
};
inline constexpr Script superscript{0.64, 0.42}, subscript{0.64, -0.12};

class Line {
public:
    explicit Line(Context& context) : context_(context) {}

    void add_text(std::string_view text, CharShapeIndex shape, Script script = {});
    void add_tab(const InlineTabAttr& tab, CharShapeIndex shape);
    /// The object's origin goes onto the baseline.
    void add_object(Block&& object, double width);
    /// Ends the number or bullet, which keeps its width whatever the rest needs.
    void end_head(double gap);

    double width() const { return width_; }

    /// Starts at x = 0 on the baseline y = 0. The last line of a justified paragraph is not spread.
    Block set(double room, Alignment alignment, bool is_last) &&;
    Block set() && { return std::move(*this).set(0, Alignment::Left, true); }

private:
    /// What cannot be taken apart.
    struct Item {
        enum Kind : std::uint8_t { Letter, Blank, Tab, Object };

        Kind kind;
        std::uint8_t leader = 0;
        std::uint32_t glyphs = 0, bytes = 0;  ///< how many of those of the line are its own
        double advance = 0;
        const HwpxCharShape* shape = nullptr;
        const Face* face = nullptr;
        Point em;
        double rise = 0;
    };
    struct Stretch;

    void add_stretch(const Stretch& stretch, CharShapeIndex shape, Script script);
    void check_length(std::size_t length) const;
    void add(const Item& item);
    std::span<Item> fitted_items();
    static void squeeze(std::span<Item> items, double excess);
    void draw_items(double x, Block& block);
    void draw_decorations(double x, double room, Block& block) const;

    Context& context_;
    std::vector<Item> items_;
    std::vector<Text::Glyph> glyphs_;  ///< each from the start of its item, in em
    std::string characters_;
    std::vector<Block> objects_;
    std::size_t head_items_ = 0;
    double width_ = 0;
    bool ends_in_break_ = false;
};

}  // namespace quirebox::pdf
