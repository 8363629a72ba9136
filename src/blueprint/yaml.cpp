/*
 * Reads one YAML document into a tree of YamlNode, and writes single scalars back. The text is
 * searched for tag directives before libyaml sees it; TreeReader then pulls one event at a time
 * and calls itself for each nested value. Aliases become full copies, so the tree has no links,
 * and one budget pays for all nodes, read or copied. Bad input ends in a YamlError that tells the
 * place, a lack of memory in std::bad_alloc.
 */
#include "blueprint/yaml.h"

#include <utf8proc.h>
#include <yaml.h>

#include <algorithm>
#include <map>
#include <new>

#include "foundation/text.h"

namespace quirebox {
namespace {

// Bounds the recursion of node and copy, and with it the use of the stack. Levels count from 0, so
// 128 nested collections fit and one more is refused.
constexpr std::size_t max_levels = 128;
constexpr std::size_t spare_bytes = 16 << 20;  // that a tree may take beyond its text

// libyaml counts lines and columns from 0, people from 1.
YamlPlace place_of(const yaml_mark_t& mark) { return {mark.line + 1, mark.column + 1}; }

// libyaml gives null for an absent anchor or tag, and a string_view must not be made from null.
std::string_view text_of(const yaml_char_t* text) { return text ? reinterpret_cast<const char*>(text) : ""; }

/// libyaml compares each of them with all others, and copies a prefix for each of its uses.
void refuse_tag_directives(std::string_view text) {
    // A directive counts only at the start of a line, so "%TAG" after other characters passes. The
    // search does not parse, so such a line inside a block of text is refused too.
    static constexpr std::string_view line_starts[] = {"\n", "\r", "\u0085", "\u2028", "\u2029", "\uFEFF"};
    for (auto found = text.find("%TAG"); found != text.npos; found = text.find("%TAG", found + 1)) {
        const std::string_view before = text.substr(0, found);
        if (before.empty() || std::ranges::any_of(line_starts, [&](auto start) { return before.ends_with(start); }))
            throw YamlError("%TAG directives are not supported",
                            {1 + static_cast<std::size_t>(std::ranges::count(before, '\n'))});
    }
}

class TreeReader {
public:
    // Reads once, from start to end. The parser keeps a pointer to the text, which must outlive
    // the reader. A text of 1 MiB gets a budget of 2 + 16 = 18 MiB.
    explicit TreeReader(std::string_view text) : text_(text), budget_(2 * text.size() + spare_bytes) {
        if (!yaml_parser_initialize(&parser_)) throw std::bad_alloc();
        yaml_parser_set_input_string(&parser_, reinterpret_cast<const yaml_char_t*>(text.empty() ? "" : text.data()),
                                     text.size());
    }
    // The parser owns its buffers, and a copy would free them twice.
    TreeReader(const TreeReader&) = delete;
    ~TreeReader() {
        yaml_event_delete(&event_);
        yaml_parser_delete(&parser_);
    }

    // Each call of next is one step of the fixed frame of events: stream start, document start,
    // root, document end, stream end. A text without a document gives an empty result.
    std::optional<YamlNode> document() {
        next();  // the start of the stream
        if (next() == YAML_STREAM_END_EVENT) return {};
        next();
        YamlNode root = node(0);
        next();  // the end of the document
        if (next() != YAML_STREAM_END_EVENT)
            throw YamlError("deserializing from YAML containing more than one document is not supported");
        return root;
    }

private:
    yaml_event_type_t next() {
        // Frees the strings of the previous event, so whatever is needed from it must be copied
        // before this call.
        yaml_event_delete(&event_);
        if (yaml_parser_parse(&parser_, &event_)) return event_.type;
        if (parser_.error == YAML_MEMORY_ERROR) throw std::bad_alloc();
        if (parser_.error != YAML_READER_ERROR) throw YamlError(parser_.problem, place_of(parser_.problem_mark));
        // Of a character that YAML forbids only the offset is told.
        const std::string_view before = text_.substr(0, parser_.problem_offset);
        // With no line break before, rfind gives npos, and npos + 1 wraps to 0, so the line starts
        // at the beginning of the text.
        const std::string_view line = before.substr(before.rfind('\n') + 1);
        throw YamlError(parser_.problem, {1 + static_cast<std::size_t>(std::ranges::count(before, '\n')),
                                          1 + static_cast<std::size_t>(std::ranges::count_if(line, starts_character))});
    }

    // Points at the present event, so a copy that fails is reported where the alias stands, not
    // where its anchor does.
    [[noreturn]] void fail(const std::string& problem) const { throw YamlError(problem, place_of(event_.start_mark)); }

    /// The value that starts with the present event, inside `levels` mappings and sequences.
    YamlNode node(std::size_t levels) {
        YamlNode made{.place = place_of(event_.start_mark)};
        std::string anchor;
        const auto take_names = [&](const auto& start) {
            anchor = text_of(start.anchor);
            // Keeps "!Name" as "Name". libyaml expands a standard tag such as "!!str" to a form
            // that starts with "tag:", so it is dropped.
            if (text_of(start.tag).starts_with('!')) made.tag = text_of(start.tag).substr(1);
        };
        switch (event_.type) {
            // The copy keeps the place of the original, but its depth counts from where the alias
            // stands.
            case YAML_ALIAS_EVENT: return copy(anchored(text_of(event_.data.alias.anchor)), levels);
            case YAML_SEQUENCE_START_EVENT:
                made.kind = YamlNode::Sequence;
                take_names(event_.data.sequence_start);
                break;
            case YAML_MAPPING_START_EVENT:
                made.kind = YamlNode::Mapping;
                take_names(event_.data.mapping_start);
                break;
            default:
                // Remembered because is_null and boolean must tell a bare true from a quoted
                // "true", which is text.
                made.plain = event_.data.scalar.style == YAML_PLAIN_SCALAR_STYLE;
                made.text.assign(reinterpret_cast<const char*>(event_.data.scalar.value), event_.data.scalar.length);
                take_names(event_.data.scalar);
        }
        // Comes before the children are read, so that the recursion stops at the limit rather than
        // beyond it.
        admit(made, levels);
        // Keys and values of a mapping alternate in items, so "a: 1" adds two. The loop stops on
        // the end event of this very collection, as the nested calls use up their own.
        if (made.kind != YamlNode::Scalar)
            while (next() != YAML_SEQUENCE_END_EVENT && event_.type != YAML_MAPPING_END_EVENT)
                made.items.push_back(node(levels + 1));
        // Stored only once the value is complete, so an alias inside its own anchor does not find
        // it. A later anchor of the same name replaces the earlier one for the aliases that
        // follow.
        if (!anchor.empty()) anchors_[anchor] = copy(made, 0);
        return made;
    }

    const YamlNode& anchored(std::string_view name) const {
        const auto found = anchors_.find(name);
        if (found == anchors_.end()) fail("unknown anchor");
        return found->second;
    }

    // Done by hand and not by the copy constructor, so that each repeated node is charged. A list
    // of 10 short scalars is 11 nodes; with an anchor and three aliases it costs 55: read once,
    // stored once, copied three times.
    YamlNode copy(const YamlNode& original, std::size_t levels) {
        admit(original, levels);
        YamlNode made{original.kind, original.plain, original.place, original.text, original.tag};
        made.items.reserve(original.items.size());
        for (const YamlNode& item : original.items) made.items.push_back(copy(item, levels + 1));
        return made;
    }

    void admit(const YamlNode& node, std::size_t levels) {
        if (node.kind != YamlNode::Scalar && levels >= max_levels) fail("recursion limit exceeded");
        const std::size_t bytes = sizeof node + node.text.size() + node.tag.size();
        // Compared before the subtraction, because an unsigned budget would wrap round to a huge
        // one.
        if (bytes > budget_) fail("too many values, or too much repeated by aliases");
        budget_ -= bytes;
    }

    std::string_view text_;
    std::size_t budget_;
    yaml_parser_t parser_{};
    yaml_event_t event_{};
    // The transparent comparison lets anchored look up a string_view without building a string.
    std::map<std::string, YamlNode, std::less<>> anchors_;
};

bool is_one_of(std::string_view text, std::initializer_list<std::string_view> words) {
    return std::ranges::find(words, text) != words.end();
}

/// Controls, and what YAML takes for a line break or does not admit.
bool needs_escape(char32_t code) {
    return code < ' ' || (code >= 0x7F && code <= 0x9F) || code == 0x2028 || code == 0x2029 || code == 0xFEFF ||
           code == 0xFFFE || code == 0xFFFF;
}

/// U+FFFD for a byte that starts no character.
char32_t take_character(std::string_view& text) {
    const std::size_t size = character_size(text);
    utf8proc_int32_t code = 0xFFFD;
    if (size) utf8proc_iterate(reinterpret_cast<const utf8proc_uint8_t*>(text.data()), 4, &code);
    // Removes at least one byte even when no character starts here, or the loop in escaped would
    // never end.
    text.remove_prefix(std::max<std::size_t>(size, 1));
    return static_cast<char32_t>(code);
}

std::string escaped(std::string_view text) {
    std::string out;
    while (!text.empty()) {
        const char32_t code = take_character(text);
        if (code == '\n') out += "\\n";
        else if (code == '"' || code == '\\') out += {'\\', static_cast<char>(code)};
        else if (!needs_escape(code)) append_utf8(code, out);
        else {
            out += "\\u";
            for (const int shift : {12, 8, 4, 0}) out += "0123456789ABCDEF"[code >> shift & 15];
        }
    }
    return out;
}

/// Words that start with a letter are text, but for those that YAML 1.1 gives a meaning.
bool is_text_without_quotes(std::string_view text) {
    // Bytes from 0x80 up belong to characters beyond ASCII and count as letters.
    const auto is_letter = [](char c) { return (c & 0x80) || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); };
    // Expects text that has been through escaped: a backslash then shows that something was
    // escaped, and YAML reads escapes only within double quotes. A trailing space would be lost
    // without quotes.
    return !text.empty() && is_letter(text.front()) && text.back() != ' ' && text.find_first_of(":#\\") == text.npos &&
           !is_one_of(lower_case(text), {"null", "true", "false", "yes", "no", "y", "n", "on", "off"});
}

}  // namespace

YamlError::YamlError(const std::string& problem, YamlPlace place)
    : Failure(problem + " at line " + std::to_string(place.line) + " column " + std::to_string(place.column)) {}

// A key with nothing after it has an empty plain value, which is null; a quoted empty string is
// not.
bool YamlNode::is_null() const { return plain && is_one_of(text, {"", "~", "null", "Null", "NULL"}); }

// Words such as yes and on are no booleans here, though the writer quotes them for readers that
// take them so.
std::optional<bool> YamlNode::boolean() const {
    if (plain && is_one_of(text, {"true", "True", "TRUE"})) return true;
    if (plain && is_one_of(text, {"false", "False", "FALSE"})) return false;
    return {};
}

std::optional<YamlNode> read_yaml(std::string_view text) {
    refuse_tag_directives(text);
    return TreeReader(text).document();
}

std::string write_yaml_scalar(std::string_view text) {
    // Heading 1 stays bare, while 16pt gets quotes because it starts with a digit.
    std::string written = escaped(text);
    return is_text_without_quotes(written) ? written : '"' + written + '"';
}

}  // namespace quirebox
