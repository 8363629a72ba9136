#include "markdown/front_matter.h"

#include <algorithm>
#include <set>

#include "blueprint/yaml.h"
#include "foundation/text.h"
#include "markdown/error.h"

namespace quirebox {
namespace {

struct TextKey {
    std::string_view name;
    std::optional<std::string> Metadata::*member;
};
constexpr TextKey text_keys[] = {
    {"title", &Metadata::title},
    {"author", &Metadata::author},
    {"subject", &Metadata::subject},
    {"description", &Metadata::description},
    {"last_saved_by", &Metadata::last_saved_by},
    {"created", &Metadata::created},
    {"modified", &Metadata::modified},
};

const TextKey* find_text_key(std::string_view name) {
    const TextKey* found = std::ranges::find(text_keys, name, &TextKey::name);
    return found == std::end(text_keys) ? nullptr : found;
}

// ---- Reading

/// Takes a line off the text; the answer is without the blanks at its end.
std::string_view take_line(std::string_view& text) {
    const std::string_view line = take_until('\n', text);
    return line.substr(0, line.find_last_not_of(" \t\r") + 1);
}

/// A list or a mapping becomes one text, "Kim, Lee" or "name: Kim, roles: [author, editor]".
void append_text(const YamlNode& node, bool nested, std::string& text) {
    const bool is_mapping = node.kind == YamlNode::Mapping;
    const bool bracketed = nested && node.kind != YamlNode::Scalar;
    if (bracketed) text += is_mapping ? '{' : '[';
    text += node.text;
    for (std::size_t i = 0; i < node.items.size(); ++i) {
        if (i > 0) text += is_mapping && i % 2 ? ": " : ", ";
        append_text(node.items[i], true, text);
    }
    if (bracketed) text += is_mapping ? '}' : ']';
}

std::string text_of(const YamlNode& node) {
    std::string text;
    append_text(node, false, text);
    return text;
}

/// A list, or one text with commas.
std::vector<std::string> keywords_of(const YamlNode& node) {
    std::vector<std::string> words;
    if (node.kind == YamlNode::Sequence) {
        for (const YamlNode& item : node.items) words.push_back(text_of(item));
        return words;
    }
    const std::string text = text_of(node);
    for (std::string_view rest = text; !rest.empty();)
        if (const std::string_view word = trimmed(take_until(',', rest)); !word.empty()) words.emplace_back(word);
    return words;
}

[[noreturn]] void duplicate_key(const YamlNode& key) {
    throw YamlError("duplicate key " + quoted(text_of(key)), key.place);
}

void add_extra(const YamlNode& key, const YamlNode& value, Properties& extras) {
    if (!value.is_null() && !extras.emplace(text_of(key), text_of(value)).second) duplicate_key(key);
}

void add_property(const YamlNode& key, const YamlNode& value, Metadata& metadata) {
    if (value.is_null()) return;
    if (const TextKey* known = find_text_key(key.text)) metadata.*known->member = text_of(value);
    else if (key.text == "keywords") metadata.keywords = keywords_of(value);
    else if (key.text != "extras" || value.kind != YamlNode::Mapping) add_extra(key, value, metadata.extras);
    else
        for (std::size_t i = 0; i < value.items.size(); i += 2)
            add_extra(value.items[i], value.items[i + 1], metadata.extras);
}

/// `yaml` starts with the opening line, so that lines are counted as in the whole text.
Metadata read_metadata(std::string_view yaml) try {
    const YamlNode root = read_yaml(yaml).value();
    if (root.kind != YamlNode::Mapping && !root.is_empty()) throw YamlError("expected a mapping", root.place);
    Metadata metadata;
    std::set<std::string> seen;
    for (std::size_t i = 0; i < root.items.size(); i += 2) {
        if (!seen.insert(text_of(root.items[i])).second) duplicate_key(root.items[i]);
        add_property(root.items[i], root.items[i + 1], metadata);
    }
    return metadata;
} catch (const YamlError& error) {
    throw MdError(MdError::InvalidFrontMatter, {error.message});
}

// ---- Writing

std::string entry(std::string_view indent, std::string_view name, std::string_view value) {
    constexpr std::size_t longest_simple_key = 1000;
    std::string key = write_yaml_scalar(name);
    if (key.size() > longest_simple_key) key = "? " + key + "\n" + std::string(indent);
    return std::string(indent) + key + ": " + write_yaml_scalar(value) + "\n";
}

}  // namespace

FrontMatter read_front_matter(std::string_view text) {
    constexpr std::string_view byte_order_mark = "\uFEFF";
    if (text.starts_with(byte_order_mark)) text.remove_prefix(byte_order_mark.size());
    std::string_view rest = text;
    if (!text.starts_with("---") || take_line(rest) != "---") return {.body = text};

    std::string_view second = rest;
    const bool stands_apart = take_line(second).empty();  // as a rule does
    bool has_comments = false, has_values = false;
    while (!rest.empty()) {
        const std::string_view yaml = text.substr(0, text.size() - rest.size());
        const std::string_view line = take_line(rest);
        if (line != "---" && line != "...") {
            if (!line.empty()) (line.starts_with('#') ? has_comments : has_values) = true;
        } else if (has_comments && (stands_apart || !has_values)) {
            break;  // headings between two rules, which YAML would drop as comments
        } else {
            return {read_metadata(yaml), rest};
        }
    }
    return {.body = text};
}

std::string write_front_matter(const Metadata& metadata) {
    std::string text;
    for (const auto& [name, member] : text_keys)
        if (metadata.*member) text += entry("", name, *(metadata.*member));
    if (!metadata.keywords.empty()) text += "keywords:\n";
    for (const std::string& word : metadata.keywords) text += "  - " + write_yaml_scalar(word) + "\n";

    std::string namesakes;  // of the keys that have a meaning
    for (const auto& [name, value] : metadata.extras) {
        if (find_text_key(name) || name == "keywords" || name == "extras") namesakes += entry("  ", name, value);
        else text += entry("", name, value);
    }
    if (!namesakes.empty()) text += "extras:\n" + namesakes;
    return text.empty() ? text : "---\n" + text + "---\n";
}

Metadata styled_metadata(const Metadata& metadata, Properties further) {
    return {.title = metadata.title,
            .author = metadata.author,
            .subject = metadata.subject,
            .keywords = metadata.keywords,
            .created = metadata.created,
            .modified = metadata.modified,
            .extras = std::move(further)};
}

}  // namespace quirebox
