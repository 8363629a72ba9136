// The styles of a resolved style template, by name.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/style_store.h"

namespace quirebox {

struct ResolvedCharShape {
    std::string font;     ///< its face name
    HwpxCharShape shape;  ///< but for the fonts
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
    HwpxParaShape shape;  ///< but for the heading and the line spacing's amount
    double line_spacing = 160;
    std::optional<ResolvedListRef> list;
    bool operator==(const ResolvedParaShape&) const = default;
};

struct StyleEntry {
    std::string name;
    CharShapeIndex char_shape_id;  ///< position in the registry, like the next two
    ParaShapeIndex para_shape_id;
    std::size_t font_id = 0;
    bool operator==(const StyleEntry&) const = default;
};

struct StyleRegistry {
    std::vector<std::string> fonts;  ///< each face name once, in order of first use
    std::vector<ResolvedCharShape> char_shapes;
    std::vector<ResolvedParaShape> para_shapes;
    std::vector<TabDef> tabs;
    std::vector<NumberingDef> numberings;
    std::vector<BulletDef> bullets;
    std::vector<StyleEntry> styles;  ///< in the template's order
    bool operator==(const StyleRegistry&) const = default;

    /// Null when there is none of that name.
    const StyleEntry* get_style(std::string_view name) const {
        for (const StyleEntry& entry : styles)
            if (entry.name == name) return &entry;
        return nullptr;
    }
};

}  // namespace quirebox
