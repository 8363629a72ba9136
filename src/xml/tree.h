// One XML part as a tree that looks into the part's bytes and knows where everything stands.
//
//     XmlDocument part(std::move(bytes));
//     for (const XmlNode* child = part.root().first_child; child; child = child->next)
//         if (!child->is_text() && child->local_name() == "p") ...
//
// Nesting is not limited: walk with loops, or test a limit before you recurse.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "xml/arena.h"

namespace quirebox {

/// The bytes [begin, end) of a part.
struct XmlSpan {
    std::uint32_t begin = 0, end = 0;
    std::uint32_t size() const { return end - begin; }
    bool operator==(const XmlSpan&) const = default;
};

/// Refers to `name="value"` in the part, or to a copy where that has another form: blanks, or references in the value.
/// There are more of them than of anything else, and their size decides how long the tree takes.
class XmlAttribute {
public:
    XmlAttribute(const char* text, std::size_t name_size, std::size_t value_size)
        : text_(text),
          name_size_(static_cast<std::uint32_t>(name_size)),
          value_size_(static_cast<std::uint32_t>(value_size)) {}

    std::string_view name() const { return {text_, name_size_}; }  ///< as written, prefix included
    /// References replaced, line ends and tabs as blanks.
    std::string_view value() const { return {text_ + name_size_ + 2, value_size_}; }

private:
    const char* text_;
    std::uint32_t name_size_, value_size_;
};

/// One of the declarations in scope, which lead from the innermost to the outermost.
struct XmlNamespace {
    std::string_view prefix, uri;
    const XmlNamespace* outer = nullptr;
    std::uint32_t count = 1;  ///< with all outer ones
};

/// An element, or all text between two tags.
struct XmlNode {
    std::string_view characters;  ///< the element's name as written, or the text with references replaced
    std::span<const XmlAttribute> attributes;
    const XmlNode* parent = nullptr;
    const XmlNode* first_child = nullptr;
    const XmlNode* next = nullptr;
    const XmlNamespace* namespaces = nullptr;  ///< in scope; of elements only
    std::uint32_t begin = 0, content_begin = 0, content_end = 0, end = 0;

    bool is_text() const { return content_begin == 0; }
    std::string_view name() const { return is_text() ? std::string_view{} : characters; }
    std::string_view local_name() const;
    std::string_view text() const { return is_text() ? characters : std::string_view{}; }
    bool is_blank() const;  ///< a text of white space only

    XmlSpan span() const { return {begin, end}; }
    XmlSpan content() const { return {content_begin, content_end}; }  ///< empty at the end of <a/>
    bool is_self_closing() const { return content_end == end; }

    const XmlNode* child(std::string_view local_name) const;     ///< the first element of this name, or null
    const XmlAttribute* attribute(std::string_view name) const;  ///< by its name as written, or null
    /// As it is bound here; nothing when it is not.
    std::optional<std::string_view> namespace_of(std::string_view prefix) const;
    std::optional<std::string_view> prefix_of(std::string_view uri) const;
};

/// The name without the prefix before its first colon.
std::string_view local_name(std::string_view name);

class XmlDocument {
public:
    /// Throws XmlError. What follows the root element is not read. `root_type` stands for the root in
    /// the message about text before it.
    explicit XmlDocument(std::string source, std::string_view root_type = "an element");

    const XmlNode& root() const { return *root_; }
    std::uint32_t node_count() const { return node_count_; }
    std::string_view source() const { return source_; }
    std::string_view source(XmlSpan span) const { return source().substr(span.begin, span.size()); }

    /// What stands between the quotes of an attribute's value.
    XmlSpan value_span(const XmlNode& element, const XmlAttribute& attribute) const;

private:
    std::string source_;
    Arena arena_;
    const XmlNode* root_ = nullptr;
    std::uint32_t node_count_ = 0;
};

}  // namespace quirebox
