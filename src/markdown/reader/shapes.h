// The character and paragraph shapes of a document that is made from Markdown: those of the template's styles, and
// each variation of them once.
#pragma once

#include <array>
#include <map>
#include <optional>
#include <tuple>

#include "blueprint/template.h"
#include "core/style_registry.h"
#include "markdown/marks.h"

namespace quirebox::md {

/// What a template has a style for. A heading's is its level.
enum class Role : std::uint8_t { Body, Heading1, Heading6 = 6, Code, Quote, ListItem };

/// The bullet or number before a paragraph.
struct ItemHead {
    ResolvedListRef::Kind kind = ResolvedListRef::Kind::Bullet;
    bool is_checked = false;
    std::size_t numbering = 0;  ///< of a Number
    auto operator<=>(const ItemHead&) const = default;
};

struct ParagraphLook {
    Role role = Role::Body;
    std::uint8_t quotes = 0, lists = 0;  ///< how many stand around it
    std::optional<Alignment> alignment;
    std::optional<ItemHead> head;
    auto operator<=>(const ParagraphLook&) const = default;
};

class Shapes {
public:
    Shapes(StyleRegistry registry, const MarkdownMapping& mapping);

    CharShapeIndex char_shape(Role role, Marks marks);
    ParaShapeIndex para_shape(const ParagraphLook& look);

    /// A list that counts for itself. Returns its place among the numberings.
    std::size_t add_numbering(std::uint32_t start);

    /// The id of the numbering for headings, which shows no numbers.
    std::uint32_t outline_numbering() const { return outline_numbering_; }

    StyleRegistry take_registry() { return std::move(registry_); }

private:
    const StyleEntry& style_of(Role role) const { return registry_.styles[styles_[static_cast<std::size_t>(role)]]; }
    ResolvedParaShape make_para_shape(const ParagraphLook& look) const;

    StyleRegistry registry_;
    std::array<std::size_t, static_cast<std::size_t>(Role::ListItem) + 1> styles_{};
    std::uint32_t outline_numbering_;
    std::size_t bullet_;  ///< its place among the bullets; the check box follows it
    std::map<std::pair<Role, Marks>, CharShapeIndex> char_shapes_;
    std::map<ParagraphLook, ParaShapeIndex> para_shapes_;
};

}  // namespace quirebox::md
