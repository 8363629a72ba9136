/*
 * Merges a template with its ancestors by filling gaps. The chain of parents is collected first,
 * which finds cycles, unknown names and too long chains before anything is merged. The ancestors
 * are then folded into a copy of the child, the nearest first; as a value once set is not
 * replaced, that order alone decides which ancestor wins.
 */
#include "blueprint/inheritance.h"

#include <algorithm>

#include "blueprint/error.h"
#include "blueprint/fields.h"

namespace quirebox {
namespace {

constexpr std::size_t max_ancestors = 10;

// Each `inherit` gives `own` what it leaves unset and `base` has.

/// Its values are never mixed with those of another: margins make sense only for their paper.
template <class T>
constexpr bool is_inherited_whole = !describe::HasFields<T> || std::is_same_v<T, PageStyle>;

// Name, version and parent stay the child's own. This overload is chosen over the template for
// records, which would fill them from the ancestor.
void inherit(TemplateMeta&, const TemplateMeta&) {}

// Declared ahead, because it and the overload for optional values call each other.
template <describe::HasFields T>
void inherit(T& own, const T& base);

template <class T>
void inherit(std::optional<T>& own, const std::optional<T>& base) {
    // An unset value takes the base's. If both are set, only a record that may be mixed is
    // searched for further gaps.
    if (!own) own = base;
    else if constexpr (!is_inherited_whole<T>)
        if (base) inherit(*own, *base);
}

void inherit(std::vector<NamedStyle>& own, const std::vector<NamedStyle>& base) {
    std::vector<NamedStyle> styles = base;
    for (NamedStyle& entry : own) {
        const auto same = std::ranges::find(styles, entry.name, &NamedStyle::name);
        // The gaps must be filled before the next line overwrites the base's style. The base's
        // order stays and new names follow: [body, code] with [title, body] gives [body, code,
        // title].
        if (same != styles.end()) inherit(entry.style, same->style);
        (same == styles.end() ? styles.emplace_back() : *same) = std::move(entry);
    }
    own = std::move(styles);
}

/// A definition replaces the one with its id whole.
template <class Definition>
void inherit(std::vector<Definition>& own, const std::vector<Definition>& base) {
    std::vector<Definition> definitions = base;
    for (Definition& definition : own) {
        const auto same = std::ranges::find(definitions, definition.id, &Definition::id);
        (same == definitions.end() ? definitions.emplace_back() : *same) = std::move(definition);
    }
    std::ranges::stable_sort(definitions, {}, &Definition::id);
    own = std::move(definitions);
}

template <describe::HasFields T>
void inherit(T& own, const T& base) {
    for_each_field<T>([&](const auto& field) { inherit(field.of(own), field.of(base)); });
}

/// The nearest first.
std::vector<const Template*> ancestors_of(const Template& child, const TemplateResolver& resolver) {
    std::vector<const Template*> ancestors;
    std::vector<std::string_view> names{child.meta.name};
    std::string chain = child.meta.name;
    for (const Template* current = &child; current->meta.extends;) {
        // Ten ancestors are allowed; if the tenth has a parent too, the error speaks of depth 11.
        if (ancestors.size() == max_ancestors)
            throw BlueprintError(BlueprintError::InheritanceTooDeep,
                                 {std::to_string(max_ancestors + 1), std::to_string(max_ancestors)});
        const std::string& parent = *current->meta.extends;
        chain += " -> " + parent;
        // Tested before the lookup, so a cycle ends here with its whole chain, such as `a -> b ->
        // a`.
        if (std::ranges::count(names, parent)) throw BlueprintError(BlueprintError::CircularInheritance, {chain});
        names.push_back(parent);
        current = resolver.get(parent);
        if (!current) throw BlueprintError(BlueprintError::TemplateNotFound, {parent});
        ancestors.push_back(current);
    }
    return ancestors;
}

}  // namespace

Template resolve_template_inheritance(const Template& child, const TemplateResolver& resolver) {
    Template resolved = child;
    for (const Template* ancestor : ancestors_of(child, resolver)) inherit(resolved, *ancestor);
    // The copy still names the child's parent, though that is now merged in.
    resolved.meta.extends.reset();
    return resolved;
}

}  // namespace quirebox
