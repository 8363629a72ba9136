/*
 * Answers lookups on a parsed tree by following its links, and ties the tree to the source it
 * looks into.
 */
#include "xml/tree.h"

#include <algorithm>

#include "xml/characters.h"
#include "xml/parser.h"

namespace quirebox {

// Without a colon, find gives npos, and npos + 1 wraps to 0, so the whole name is returned.
std::string_view local_name(std::string_view name) { return name.substr(name.find(':') + 1); }

std::string_view XmlNode::local_name() const { return quirebox::local_name(name()); }

bool XmlNode::is_blank() const { return is_text() && quirebox::is_blank(characters); }

const XmlNode* XmlNode::child(std::string_view name) const {
    const XmlNode* found = first_child;
    while (found && found->local_name() != name) found = found->next;
    return found;
}

// Compares the name as written, prefix included, unlike child.
const XmlAttribute* XmlNode::attribute(std::string_view name) const {
    const auto found = std::ranges::find(attributes, name, &XmlAttribute::name);
    return found == attributes.end() ? nullptr : &*found;
}

std::optional<std::string_view> XmlNode::namespace_of(std::string_view prefix) const {
    for (const XmlNamespace* bound = namespaces; bound; bound = bound->outer)
        if (bound->prefix == prefix) return bound->uri;
    return std::nullopt;
}

std::optional<std::string_view> XmlNode::prefix_of(std::string_view uri) const {
    // A binding counts only if its prefix still leads to this URI from here; an inner declaration
    // may have bound the prefix to another one.
    for (const XmlNamespace* bound = namespaces; bound; bound = bound->outer)
        if (bound->uri == uri && namespace_of(bound->prefix) == uri) return bound->prefix;
    return std::nullopt;
}

XmlDocument::XmlDocument(std::string source, std::string_view root_type) : source_(std::move(source)) {
    source_.reserve(sizeof source_);  // short strings would move their bytes away from under the tree
    const XmlTree tree = parse_xml(source_, arena_, root_type);
    root_ = tree.root;
    node_count_ = tree.node_count;
}

// Searches the source again, since the attribute may point to a copy in the arena. The attribute
// must be the element's own object, as it is found by address. In a b="1" c='2' with the tag's
// start at 0, c passes the quotes at 5 and 7 and gives 12 to 13.
XmlSpan XmlDocument::value_span(const XmlNode& element, const XmlAttribute& attribute) const {
    std::size_t quote = 0, end = element.begin;
    for (const XmlAttribute& next : element.attributes) {
        quote = source_.find_first_of("\"'", end);
        end = source_.find(source_[quote], quote + 1) + 1;
        if (&next == &attribute) break;
    }
    return {static_cast<std::uint32_t>(quote + 1), static_cast<std::uint32_t>(end - 1)};
}

}  // namespace quirebox
