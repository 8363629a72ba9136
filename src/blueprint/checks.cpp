/*
 * Checks a merged template and turns the references between its parts into positions. Definitions
 * are checked for themselves first: names, unique ids, and the content of bullets and tabs. The
 * functions for one style then look up the lists and tabs that it mentions, and the last compares
 * the Markdown mapping with the finished registry. Nothing is repaired, and the first fault ends
 * the check by an exception.
 */
#include "blueprint/checks.h"

#include <algorithm>
#include <set>

#include "blueprint/error.h"
#include "blueprint/fields.h"

namespace quirebox {
namespace {

using std::to_string;
using enum BlueprintError::Kind;

// Ids 0, 1 and 2 may be referred to without a definition and may not be defined, so a template's
// own tabs start at 3.
constexpr std::uint32_t last_builtin_tab = 2;
// Levels count from 0, which makes ten of them.
constexpr std::uint8_t deepest_level = 9;

// The order matters: `front` needs a name that is not empty, and `fail` has thrown by then if it
// is.
void check_style_name(const std::string& name) {
    const auto is_digit = [](char c) { return c >= '0' && c <= '9'; };
    const auto is_allowed = [&](char c) {
        return is_digit(c) || c == '_' || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
    };
    const auto fail = [&](const char* reason) { throw BlueprintError(InvalidStyleName, {name, reason}); };
    if (name.empty()) fail("style name cannot be empty");
    if (!std::ranges::all_of(name, is_allowed)) fail("must contain only ASCII alphanumeric characters and underscores");
    if (is_digit(name.front())) fail("must not start with a digit");
}

void check_bullet(const BulletDef& bullet) {
    // The two must agree: a checkable bullet needs a character for its checked state, and a plain
    // one must not have it.
    if (bullet.para_head.checkable == bullet.checked_char.has_value()) return;
    throw BlueprintError(
        InvalidBulletDefinition,
        {to_string(bullet.id), bullet.checked_char ? "checked_char requires para_head.checkable=true"
                                                   : "checkable bullet definitions must provide checked_char"});
}

void check_tab(const TemplateTabDef& tab) {
    const auto fail = [&](std::string_view reason, std::initializer_list<std::string> values) {
        throw BlueprintError(InvalidTabDefinition, {to_string(tab.id), fill_message(reason, values)});
    };
    if (tab.id <= last_builtin_tab)
        fail("ids 0..={} are reserved for built-in 한글 tab definitions", {to_string(last_builtin_tab)});
    // Starting at -1 lets the first stop stand at 0. Stops at 0, 4000 and 4000 fail at index 2,
    // because equal positions are refused as well.
    std::int32_t previous = -1;
    for (std::size_t i = 0; i < tab.stops.size(); ++i) {
        const std::int32_t position = tab.stops[i].position.value;
        // Tested before the order, or a first stop at -5 would be reported as not greater than a
        // stop at -1 that does not exist.
        if (position < 0) fail("tab stop {} has negative position {}", {to_string(i), to_string(position)});
        if (position <= previous)
            fail("tab stop {} at {} must be strictly greater than previous stop at {}",
                 {to_string(i), to_string(position), to_string(previous)});
        previous = position;
    }
}

void check_each(const auto& definitions, BlueprintError::Kind duplicate, auto check) {
    std::set<std::uint32_t> ids;
    for (const auto& definition : definitions) {
        // A repeated id is reported before any fault within the second definition. Unique ids also
        // mean that `position_in` has just one definition to find.
        if (!ids.insert(definition.id).second) throw BlueprintError(duplicate, {to_string(definition.id)});
        check(definition);
    }
}

/// Finds the definition that each kind of list refers to.
struct ListResolver {
    using Kind = ResolvedListRef::Kind;

    // Both members are references, so a resolver must not outlive the call that it is made for.
    const std::string& style;
    const Template& resolved;

    ResolvedListRef operator()(const list_ref::Outline& list) const { return {Kind::Outline, list.level}; }
    ResolvedListRef operator()(const list_ref::Number& list) const {
        // The result holds a position in the vector, not the id: with numberings 3 and 7, id 7
        // becomes position 1. It is valid only for this order of the definitions.
        return {Kind::Number, list.level, false, position_in(resolved.numberings, "numbering", list.numbering_id)};
    }
    ResolvedListRef operator()(const list_ref::Bullet& list) const {
        return {Kind::Bullet, list.level, false, bullet(list.bullet_id, false)};
    }
    ResolvedListRef operator()(const list_ref::CheckBullet& list) const {
        return {Kind::CheckBullet, list.level, list.checked, bullet(list.bullet_id, true)};
    }

    // The kind of reference must fit the kind of bullet, and the error tells which way round it
    // failed.
    std::size_t bullet(std::uint32_t id, bool checkable) const {
        const std::size_t position = position_in(resolved.bullets, "bullet", id);
        if (is_checkable(resolved.bullets[position]) == checkable) return position;
        throw BlueprintError(checkable ? NonCheckableBullet : CheckableBulletAsPlain, {style, to_string(id)});
    }

    template <class Definition>
    std::size_t position_in(const std::vector<Definition>& definitions, const char* kind, std::uint32_t id) const {
        const auto found = std::ranges::find(definitions, id, &Definition::id);
        if (found == definitions.end()) throw BlueprintError(UnknownDefinition, {style, kind, to_string(id)});
        return static_cast<std::size_t>(found - definitions.begin());
    }
};

}  // namespace

void check_definitions(const Template& resolved) {
    for (const NamedStyle& entry : resolved.styles) check_style_name(entry.name);
    check_each(resolved.numberings, DuplicateNumberingId, [](const NumberingDef&) {});
    check_each(resolved.bullets, DuplicateBulletId, check_bullet);
    check_each(resolved.tabs, DuplicateTabId, check_tab);
}

std::optional<ResolvedListRef> checked_list(const std::string& style, const PartialParaShape& shape,
                                            const Template& resolved) {
    const HeadingType heading = shape.heading_type.value_or(HeadingType::None);
    if (!shape.list) {
        if (heading == HeadingType::None) return {};
        // The older heading type carries no level, so the result keeps the default one.
        if (heading == HeadingType::Outline) return ResolvedListRef{ResolvedListRef::Kind::Outline};
        throw BlueprintError(LegacyHeadingType, {style, std::string(describe::name_of(heading))});
    }
    if (heading != HeadingType::None) throw BlueprintError(MixedHeadingType, {style});
    // Each alternative has a level, so one test before the lookup covers them all; a level of 10
    // is refused even if the id is unknown too.
    const std::uint8_t level = std::visit([](const auto& list) { return list.level; }, *shape.list);
    if (level > deepest_level)
        throw BlueprintError(InvalidListLevel, {style, to_string(level), to_string(deepest_level)});
    return std::visit(ListResolver{style, resolved}, *shape.list);
}

void check_tab_reference(const std::string& style, std::uint32_t id, const Template& resolved) {
    // Built-in ids pass without a lookup, so they work in a template that defines no tabs.
    if (id <= last_builtin_tab || std::ranges::count(resolved.tabs, id, &TemplateTabDef::id)) return;
    throw BlueprintError(InvalidTabReference,
                         {style, to_string(id), "no matching tab definition exists in template.tabs"});
}

void check_markdown_mapping(const MarkdownMapping& mapping, const StyleRegistry& registry) {
    for_each_field<MarkdownMapping>([&](const auto& field) {
        const std::optional<std::string>& style = field.of(mapping);
        // An element without a mapping passes. The registry must already hold the styles, or each
        // mapped name would count as unknown.
        if (style && !registry.get_style(*style))
            throw BlueprintError(UnknownMappingStyle, {std::string(field.name), *style});
    });
}

}  // namespace quirebox
