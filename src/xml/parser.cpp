/*
 * Turns the source of one XML part into a tree of nodes in a single pass, after a check that the
 * whole text is UTF-8. The loop in parse alternates between text and tag until the stack of open
 * elements is empty. The reading methods share place_ and go on where the one before stopped; the
 * zero byte behind the source stops their character runs. Text that needs no decoding stays a view
 * into the source, the rest is copied into the arena. New nodes are linked by means of open_ and
 * previous_, so both must be right before the next append.
 */
#include "xml/parser.h"

#include <algorithm>
#include <array>
#include <limits>
#include <utility>
#include <vector>

#include "foundation/text.h"
#include "xml/characters.h"
#include "xml/error.h"

namespace quirebox {
namespace {

constexpr std::uint32_t max_namespaces = 128;  // declarations in scope at once

// Single bits, because a character can be in several classes: a letter both starts and continues a
// name.
enum CharacterClass : std::uint8_t { blank = 1, name_start = 2, name_part = 4, ends_value_run = 8, ends_text_run = 16 };

constexpr auto character_classes = [] {
    std::array<std::uint8_t, 256> classes{};
    const auto add = [&](std::string_view characters, int more) {
        for (const char c : characters) classes[static_cast<std::uint8_t>(c)] |= more;
    };
    add("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz_:", name_start | name_part);
    add("0123456789-.", name_part);
    add(xml_blanks, blank);
    // The lengths are given because these literals start with a zero byte, which would otherwise
    // leave them empty.
    add(std::string_view("\0<&\r\n\t\"'", 8), ends_value_run);
    add(std::string_view("\0<&\r]", 5), ends_text_run);
    // Bytes from 0x80 up belong to multi-byte UTF-8 characters, and all of them count as name
    // characters.
    for (int c = 0x80; c < 0x100; ++c) classes[c] = name_start | name_part;
    return classes;
}();

/// The source ends in a zero byte, and every run of characters ends at one.
class Parser {
public:
    // The initialisers of place_ and end_ use begin_, so begin_ must stay declared before them.
    Parser(const std::string& source, Arena& arena, std::string_view root_type)
        : arena_(arena), root_type_(root_type), begin_(source.data()), place_(begin_), end_(begin_ + source.size()) {}

    XmlTree parse() {
        // Offsets are kept in 32 bits, so a larger source could not be addressed.
        if (end_ - begin_ >= std::numeric_limits<std::uint32_t>::max()) fail("more than 4 GB");
        check_characters();
        consume("\xEF\xBB\xBF");
        read_prolog();
        read_start_tag();
        while (!open_.empty()) {
            read_text();
            // read_text returns only at a tag, so place_[1] is at worst the zero byte behind the
            // source.
            if (place_[1] == '/') read_end_tag();
            else read_start_tag();
        }
        return {root_, nodes_};
    }

private:
    // Reports the current place, so a caller that knows the exact byte moves place_ there first,
    // as check_characters does.
    [[noreturn]] void fail(const char* what) const {
        throw XmlError(XmlError::Malformed, {what, std::to_string(place_ - begin_)});
    }
    std::uint32_t offset() const { return static_cast<std::uint32_t>(place_ - begin_); }
    std::string_view rest() const { return {place_, end_}; }
    // Without the cast, bytes from 0x80 up would become negative indexes where char is signed.
    bool is(CharacterClass wanted) const { return character_classes[static_cast<std::uint8_t>(*place_)] & wanted; }
    bool consume(std::string_view text) { return rest().starts_with(text) && (place_ += text.size(), true); }
    void expect(char character, const char* otherwise) {
        if (*place_ != character) fail(otherwise);
        ++place_;
    }
    // Tells whether there was a blank; read_start_tag needs this to demand one before each
    // attribute.
    bool skip_blanks() {
        const char* begin = place_;
        while (is(blank)) ++place_;
        return place_ != begin;
    }
    std::string_view read_until(std::string_view stop) {  // and past it
        const std::size_t size = rest().find(stop);
        if (size == std::string_view::npos) fail("markup without an end");
        return {std::exchange(place_, place_ + size + stop.size()), size};
    }
    std::string_view read_run(CharacterClass stop) {
        const char* begin = place_;
        while (!is(stop)) ++place_;
        return {begin, place_};
    }
    std::string_view read_name() {
        if (!is(name_start)) fail("no name");
        const char* begin = place_;
        while (is(name_part)) ++place_;
        return {begin, place_};
    }

    void check_characters() {
        const std::size_t fault = find_broken_utf8(rest());
        if (fault == std::string_view::npos) return;
        place_ += fault;
        fail("broken UTF-8");
    }

    // Passes over blanks, comments, instructions and document types in any order. Other text
    // before the root is decoded up to the next tag or the end, so that the error can quote it: a
    // source of abc gives an invalid type with the string abc, expected root_type_.
    void read_prolog() {
        do skip_blanks();
        while (skip_comment_or_instruction() || skip_doctype());
        if (place_ == end_) throw XmlError(XmlError::NoRoot);
        if (*place_ == '<') return;
        while (*place_ != '<' && place_ != end_) decode_next();
        throw invalid_type(buffer_, root_type_);
    }
    bool skip_comment_or_instruction() {
        if (consume("<!--")) {
            // The search stops at the first double hyphen, which must belong to the end of the
            // comment; one in the middle is an error.
            read_until("--");
            expect('>', "-- in a comment");
            return true;
        }
        if (!consume("<?")) return false;
        read_name();
        if (!is(blank) && !rest().starts_with("?>")) fail("bad processing instruction");
        read_until("?>");
        return true;
    }
    bool skip_doctype() {  // nothing in it is interpreted
        if (!consume("<!DOCTYPE")) return false;
        for (int brackets = 0;;) {
            if (place_ == end_) fail("document type without an end");
            // Comments and instructions go first, so that quotes and brackets in them are not
            // counted. Quoted strings are skipped below for the same reason, and a closing angle
            // bracket ends the document type only outside square brackets.
            if (skip_comment_or_instruction()) continue;
            const char c = *place_++;
            if (c == '"' || c == '\'') read_until({&c, 1});
            if (c == '[') ++brackets;
            if (c == ']') --brackets;
            if (c == '>' && brackets == 0) return true;
        }
    }

    void read_start_tag() {
        XmlNode element{.begin = offset()};
        ++place_;
        element.characters = read_name();
        attributes_.clear();
        while (skip_blanks() && is(name_start)) attributes_.push_back(read_attribute());
        const bool self_closing = consume("/");
        expect('>', "bad start tag");
        check_duplicates();
        // Already final for a self-closing element; read_end_tag sets content_end and end again
        // for the others.
        element.content_begin = element.content_end = element.end = offset();
        element.attributes = arena_.create_all(std::span(std::as_const(attributes_)));
        element.namespaces = bind_namespaces();
        // Must come before the push, or the element would become its own parent.
        XmlNode* placed = append(element);
        if (self_closing) return;
        open_.push_back(placed);
        // The next node is then linked as first child. After a self-closing element previous_
        // stays on it, so the next node becomes its sibling.
        previous_ = nullptr;
    }
    XmlAttribute read_attribute() {
        const std::string_view name = read_name();
        skip_blanks();
        expect('=', "attribute without a value");
        skip_blanks();
        const std::string_view value = read_value();
        const char* text = name.data();
        // An attribute is one pointer and two sizes, so its value must start two bytes behind its
        // name, after the equals sign and the quote. Blanks around the equals sign or a decoded
        // value break this layout, and a copy in the arena restores it: gap = "850" is stored as
        // gap="850 with sizes 3 and 3.
        if (value.data() != name.data() + name.size() + 2)
            text = arena_.create_text(std::string(name).append("=\"").append(value)).data();
        return {text, name.size(), value.size()};
    }
    std::string_view read_value() {
        const char quote = *place_;
        if (quote != '"' && quote != '\'') fail("value without quotes");
        ++place_;
        std::string_view value = read_run(ends_value_run);
        // The run also stops at the other kind of quote, at references and at line breaks. The
        // decoded value is a view of buffer_, good only until the next decoding; read_attribute
        // copies it at once.
        if (*place_ != quote) value = decode_value(value, quote);
        ++place_;
        return value;
    }
    std::string_view decode_value(std::string_view start, char quote) {
        buffer_ = start;
        while (*place_ != quote) {
            if (place_ == end_ || *place_ == '<') fail("value without an end");
            // Each blank becomes a space, and a carriage return with its line feed only one.
            if (is(blank)) buffer_ += ' ', place_ += rest().starts_with("\r\n") ? 2 : 1;
            else decode_next();
            buffer_ += read_run(ends_value_run);
        }
        return buffer_;
    }
    // Equal names get the same bit, so if no bit comes twice, all names differ and sorting is
    // spared. The name id has 2 * 33 + 105 * 13 + 100 * 5 = 1931, which is bit 11. Different names
    // can share a bit, so a repeated one only leads to the exact comparison.
    void check_duplicates() {
        std::uint64_t marks = 0;  // a bit for each name, seldom the same for two of one element
        bool may_repeat = false;
        for (const XmlAttribute& attribute : attributes_) {
            const std::string_view name = attribute.name();
            const std::uint64_t bit = std::uint64_t{1}
                                      << (name.size() * 33 + name.front() * 13u + name.back() * 5u) % 64;
            may_repeat |= (marks & bit) != 0;
            marks |= bit;
        }
        if (!may_repeat) return;
        auto sorted = attributes_;
        std::ranges::sort(sorted, {}, &XmlAttribute::name);
        if (std::ranges::adjacent_find(sorted, {}, &XmlAttribute::name) != sorted.end()) fail("attribute given twice");
    }
    const XmlNamespace* bind_namespaces() {
        // New bindings are put in front of the parent's chain, which stays as it is; an element
        // without declarations shares it.
        const XmlNamespace* bound = open_.empty() ? nullptr : open_.back()->namespaces;
        for (const XmlAttribute& attribute : attributes_) {
            const std::string_view name = attribute.name(), uri = attribute.value();
            if (!name.starts_with("xmlns") || (name.size() > 5 && name[5] != ':')) continue;
            // Leaves an empty prefix for plain xmlns, the default namespace, and hp for xmlns:hp.
            const std::string_view prefix = name.substr(std::min<std::size_t>(name.size(), 6));
            if (prefix == "xml" && uri == "http://www.w3.org/XML/1998/namespace") continue;
            if (prefix == "xml" || prefix == "xmlns" || uri == "http://www.w3.org/2000/xmlns/")
                fail("forbidden namespace declaration");
            const std::uint32_t count = bound ? bound->count + 1 : 1;
            if (count > max_namespaces) throw XmlError(XmlError::TooManyNamespaces, {std::to_string(max_namespaces)});
            bound = arena_.create(XmlNamespace{prefix, uri, bound, count});
        }
        return bound;
    }

    void read_end_tag() {
        XmlNode& element = *open_.back();
        element.content_end = offset();
        place_ += 2;
        const std::string_view name = read_name();
        if (name != element.characters)
            throw XmlError(XmlError::MismatchedEndTag, {excerpt(element.characters), excerpt(name)});
        skip_blanks();
        expect('>', "bad end tag");
        element.end = offset();
        // What follows is a sibling of the closed element, not of its last child.
        previous_ = &element;
        open_.pop_back();
    }

    /// All text up to the next tag becomes one node: comments and instructions do not split it.
    void read_text() {
        const std::uint32_t begin = offset();
        std::string_view text = read_text_run();
        if (!at_tag()) text = decode_text(text);
        // The offsets cover the source as written, comments included, so their distance can differ
        // from the length of the text. Empty text gets no node.
        if (!text.empty()) append({.characters = text, .begin = begin, .end = offset()});
    }
    std::string_view read_text_run() {
        const char* begin = place_;
        // A lone closing square bracket is ordinary text and the run goes on; at ]]> it stops, and
        // decode_next rejects that.
        do read_run(ends_text_run);
        while (*place_ == ']' && !rest().starts_with("]]>") && ++place_);
        return {begin, place_};
    }
    bool at_tag() const { return *place_ == '<' && place_[1] != '!' && place_[1] != '?'; }
    std::string_view decode_text(std::string_view start) {
        buffer_ = start;
        while (!at_tag()) {
            if (place_ == end_) throw XmlError(XmlError::MissingEndTag, {excerpt(open_.back()->characters)});
            // CDATA must be tried first, since it too starts with an angle bracket and would end
            // as bad markup.
            if (consume("<![CDATA[")) append_lines(read_until("]]>"));
            else if (*place_ != '<') decode_next();
            else if (!skip_comment_or_instruction()) fail("bad markup");
            buffer_ += read_text_run();
        }
        return arena_.create_text(buffer_);
    }
    void decode_next() {
        if (rest().starts_with("]]>")) fail("]]> in text");
        const std::size_t size = decode_character(rest(), buffer_);
        if (size == 0) fail("unknown reference");
        place_ += size;
    }
    void append_lines(std::string_view text) {  // of a CDATA section, where only line ends are not literal
        for (std::size_t i = 0; i < text.size(); ++i) {
            // A carriage return before a line feed is dropped, a lone one becomes a line feed:
            // a\r\nb\rc gives a\nb\nc.
            if (text[i] != '\r') buffer_ += text[i];
            else if (!text.substr(i).starts_with("\r\n")) buffer_ += '\n';
        }
    }

    // Links a node behind previous_, or as first child if that is null. With no element open it is
    // the root.
    XmlNode* append(const XmlNode& node) {
        if (++nodes_ > max_part_nodes) throw XmlError(XmlError::TooManyNodes, {std::to_string(max_part_nodes)});
        XmlNode* placed = arena_.create(node);
        XmlNode* parent = open_.empty() ? nullptr : open_.back();
        placed->parent = parent;
        if (!parent) root_ = placed;
        else if (previous_) previous_->next = placed;
        else parent->first_child = placed;
        return previous_ = placed;
    }

    Arena& arena_;
    std::string_view root_type_;
    const char *begin_, *place_, *end_;
    std::vector<XmlNode*> open_;  // the elements around place_
    XmlNode* root_ = nullptr;
    XmlNode* previous_ = nullptr;  // the last node in the innermost open element
    std::uint32_t nodes_ = 0;
    std::vector<XmlAttribute> attributes_;  // of the tag being read
    std::string buffer_;                    // what is being decoded
};

}  // namespace

XmlTree parse_xml(const std::string& source, Arena& arena, std::string_view root_type) {
    return Parser(source, arena, root_type).parse();
}

}  // namespace quirebox
