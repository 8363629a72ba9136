// The styles of a resolved style template, each with complete shapes.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/style_store.h"

namespace quirebox {

struct TemplateTabStop {
    HwpUnit position;
    TabAlign align = TabAlign::Left;
    std::string leader;
    bool operator==(const TemplateTabStop&) const = default;
};

struct TemplateTabDef {
    std::uint32_t id = 0;
    bool auto_tab_left = false;
    bool auto_tab_right = false;
    std::vector<TemplateTabStop> stops;
    bool operator==(const TemplateTabDef&) const = default;
};

struct ResolvedCharShape {
    std::string font;
    HwpUnit size;
    Color color;
    std::optional<Color> underline_color;
    std::optional<Color> strikeout_color;
    std::optional<Color> shade_color;
    std::optional<std::uint32_t> char_border_fill_id;
    std::int32_t ratio = 100;
    std::int32_t spacing = 0;
    std::int32_t rel_sz = 100;
    std::int32_t offset = 0;
    bool bold = false;
    bool italic = false;
    bool use_kerning = false;
    bool use_font_space = false;
    OutlineType outline = OutlineType::None;
    ShadowType shadow = ShadowType::None;
    EmbossType emboss = EmbossType::None;
    EngraveType engrave = EngraveType::None;
    VerticalPosition vertical_position = VerticalPosition::Normal;
    UnderlineType underline_type = UnderlineType::None;
    UnderlineShape underline_shape = UnderlineShape::Solid;
    StrikeoutShape strikeout_shape = StrikeoutShape::None;
    EmphasisType emphasis = EmphasisType::None;
    bool operator==(const ResolvedCharShape&) const = default;
};

struct ResolvedListRef {
    enum class Kind : std::uint8_t { Outline, Number, Bullet, CheckBullet };

    Kind kind = Kind::Outline;
    std::uint8_t level = 0;      ///< 0 to 9
    bool checked = false;        ///< of a CheckBullet
    std::size_t definition = 0;  ///< position in the registry's numberings or bullets
    bool operator==(const ResolvedListRef&) const = default;
};

struct ResolvedParaShape {
    Alignment alignment = Alignment::Left;
    LineSpacingType line_spacing_type = LineSpacingType::Percentage;
    double line_spacing = 160;
    HwpUnit spacing_before;
    HwpUnit spacing_after;
    HwpUnit indent_left;
    HwpUnit indent_right;
    HwpUnit indent_first_line;
    BreakType break_type = BreakType::None;
    bool keep_with_next = false;
    bool keep_lines_together = false;
    bool widow_orphan = true;
    std::optional<std::uint64_t> border_fill_id;
    std::uint32_t tab_def_id = 0;
    std::optional<ResolvedListRef> list;
    bool operator==(const ResolvedParaShape&) const = default;
};

struct StyleEntry {
    std::string name;
    CharShapeIndex char_shape_id;
    ParaShapeIndex para_shape_id;
    std::size_t font_id = 0;  ///< position in the registry's fonts
    bool operator==(const StyleEntry&) const = default;
};

struct StyleRegistry {
    std::vector<std::string> fonts;  ///< each face name once, in order of first use
    std::vector<ResolvedCharShape> char_shapes;
    std::vector<ResolvedParaShape> para_shapes;
    std::vector<TemplateTabDef> tabs;
    std::vector<NumberingDef> numberings;
    std::vector<BulletDef> bullets;
    std::vector<StyleEntry> styles;  ///< in the template's order
    bool operator==(const StyleRegistry&) const = default;
};

}  // namespace quirebox
