/*
 * Moves data between XML nodes and plain structures, guided by field lists that give each member's
 * name, offset, rule and type. ElementReader walks a node, finds the row for each attribute and
 * child, and lets the row's type fill the member; nested structures lead back into read.
 * ElementWriter walks the rows instead, so the output follows their order and not that of the
 * document read. The read_value and write_value functions handle single attribute values.
 */
#include "xml/element.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <stdexcept>

#include "xml/characters.h"
#include "xml/error.h"
#include "xml/tree.h"
#include "xml/writer.h"

namespace quirebox {
namespace {

constexpr std::string_view schema_instance = "http://www.w3.org/2001/XMLSchema-instance";

/// Attributes of XML itself keep their prefix: xmlns, xmlns:hp and xml:space match no other name.
std::string_view attribute_key(std::string_view name) {
    return name.starts_with("xml:") || name.starts_with("xmlns:") ? name : local_name(name);
}

// Nothing checks the offset or T: the structure must be of the very type that the field list was
// made for.
template <class T>
T& member(void* structure, std::uint32_t offset) {
    return *reinterpret_cast<T*>(static_cast<std::byte*>(structure) + offset);
}
void* member(void* structure, std::uint32_t offset) { return static_cast<std::byte*>(structure) + offset; }
const void* member(const void* structure, std::uint32_t offset) {
    return static_cast<const std::byte*>(structure) + offset;
}

// ---- Reading

/// An optional child can say that it is absent.
bool is_nil(const XmlNode& node) {
    for (const XmlAttribute& attribute : node.attributes) {
        if (!attribute.name().ends_with(":nil") || (attribute.value() != "true" && attribute.value() != "1")) continue;
        const std::string_view prefix = attribute.name().substr(0, attribute.name().find(':'));
        // The prefix may be any, so its namespace decides. The sizes make sure that there is a
        // single colon: "xsi:nil" has 3 + 4 = 7 characters, while "a:b:nil" does not fit.
        if (prefix.size() + 4 == attribute.name().size() && node.namespace_of(prefix) == schema_instance) return true;
    }
    return false;
}

/// White space beside an element that holds a line end was put there by a tool to indent the part.
bool is_indentation(const XmlNode& text) {
    // Does not test for white space itself; read_text has done so before. A text that is the only
    // child of its parent is never indentation.
    return (text.next || text.parent->first_child != &text) && text.characters.find('\n') != std::string_view::npos;
}

class ElementReader {
public:
    void read(const XmlNode& node, void* structure, const FieldList& fields) {
        // Each nested structure comes back here through read_item, so this bounds the recursion on
        // deeply nested input. After a throw depth_ stays raised, which does no harm as
        // read_element makes a new reader for each call.
        if (depth_ == max_structure_depth) throw XmlError(XmlError::TooDeep, {std::to_string(max_structure_depth)});
        ++depth_;
        if (fields.source()) member<SourceNode>(structure, *fields.source()).node = &node;
        read_attributes(node, structure, fields);
        read_children(node, structure, fields);
        --depth_;
    }

private:
    static void read_attributes(const XmlNode& node, void* structure, const FieldList& fields) {
        const auto& rows = fields.attributes();
        // One bit for each row that has been met, so a list can have no more than 64 attributes.
        std::uint64_t met = 0;
        std::size_t next = 0;  // documents mostly hold the attributes in the order of the rows
        for (const XmlAttribute& attribute : node.attributes) {
            const std::size_t found = find_row(rows, next, attribute.name(), attribute_key);
            // An attribute without a row is ignored.
            if (found == rows.size()) continue;
            const FieldList::Attribute& row = rows[found];
            // Rows are found by key, so two attributes that differ only in their prefix can meet
            // in one row and count as duplicates.
            if (met >> found & 1) throw XmlError(XmlError::DuplicateField, {"@" + std::string(row.key)});
            met |= std::uint64_t{1} << found;
            row.type->read(attribute.value(), member(structure, row.offset));
            next = found + 1;
        }
        for (std::size_t i = 0; i < rows.size(); ++i)
            if (rows[i].rule == required && !(met >> i & 1))
                throw XmlError(XmlError::MissingField, {"@" + std::string(rows[i].key)});
    }

    /// Searches from `start` on and then from the beginning; the number of rows when there is none.
    template <class Row>
    static std::size_t find_row(const std::vector<Row>& rows, std::size_t start, std::string_view name,
                                std::string_view key_of(std::string_view)) {
        // With start at 2 of three rows, the third is tried first, then the first two. The start
        // may equal the number of rows, after a match in the last one; then only the search from
        // the beginning is left.
        if (start < rows.size() && rows[start].name == name) return start;  // mostly so, with the usual prefix
        const std::string_view key = key_of(name);
        for (std::size_t i = start; i < rows.size(); ++i)
            if (rows[i].key == key) return i;
        for (std::size_t i = 0; i < start; ++i)
            if (rows[i].key == key) return i;
        return rows.size();
    }

    void read_children(const XmlNode& node, void* structure, const FieldList& fields) {
        const auto& rows = fields.children();
        // Left uninitialized at first; only the part that the rows use is filled, and nothing past
        // it may be read.
        std::array<const XmlNode*, FieldList::max_fields> first;  // the first child that each row took
        std::fill_n(first.begin(), rows.size(), nullptr);
        bool text_met = false;
        std::size_t next = 0;
        for (const XmlNode* child = node.first_child; child; child = child->next) {
            if (child->is_text()) {
                read_text(*child, structure, fields, text_met);
                continue;
            }
            const std::size_t found = find_row(rows, next, child->name(), local_name);
            if (found == rows.size()) {
                // A child with no row of its own may still belong to the mixed content. Without
                // content it is ignored.
                if (fields.content()) read_content(*child, structure, *fields.content());
                continue;
            }
            // Unlike with attributes, the search stays on this row, because the items of a list
            // follow each other under one name.
            next = found;
            if (takes_child(rows[found], first[found], *child)) read_child(*child, structure, rows[found]);
        }
        for (std::size_t i = 0; i < rows.size(); ++i)
            if (!first[i] && is_required(rows[i])) throw XmlError(XmlError::MissingField, {std::string(rows[i].key)});
    }
    // A single nested structure must be there even when its rule does not say so. Other kinds of
    // content may be missing unless the rule requires them.
    static bool is_required(const FieldList::Child& row) {
        return row.rule == required || (row.type->count == ChildType::one && row.type->content == ChildType::structure);
    }

    /// Decides about a further child of the same row, and remembers the first.
    static bool takes_child(const FieldList::Child& row, const XmlNode*& first, const XmlNode& child) {
        if (!first) {
            first = &child;
            return true;
        }
        // Later children are dropped here without being read, so errors inside them go unnoticed.
        if (row.rule == first_counts) return false;
        // The items of a list share their prefix.
        if (row.type->count == ChildType::any && first->characters == child.characters) return true;
        // Reached by a second child of a row that is no list, and by a list item whose full name
        // differs from the first one's, as with another prefix.
        throw XmlError(XmlError::DuplicateField, {std::string(row.key)});
    }

    void read_child(const XmlNode& child, void* structure, const FieldList::Child& row) {
        // The holder stays as it is. The child has already been noted by takes_child, so a nil
        // child satisfies a required row, and a second one is still a duplicate.
        if (row.type->count == ChildType::optional && is_nil(child)) return;
        read_item(child, member(structure, row.offset), *row.type);
    }

    void read_item(const XmlNode& node, void* holder, const ChildType& type) {
        void* item = type.add(holder);
        switch (type.content) {
            case ChildType::structure: return read(node, item, type.fields());
            // Keeps only the node's address and the function that gives its fields. The tree must
            // therefore live until the element is read, and errors inside it do not show before
            // then.
            case ChildType::later: *static_cast<Unread*>(item) = {&node, type.fields}; return;
            case ChildType::unknown: static_cast<UnknownElement*>(item)->name = node.characters; return;
            case ChildType::marker: return;
            case ChildType::text:
                auto& text = *static_cast<std::string*>(item);
                // The item may already hold a text, and the pieces below are appended.
                text.clear();
                for (const XmlNode* piece = node.first_child; piece; piece = piece->next) text += piece->text();
        }
    }

    static void read_text(const XmlNode& text, void* structure, const FieldList& fields, bool& met) {
        const auto& content = fields.content();
        const bool keeps_blanks = content && content->rule == keep_blanks;
        // Blank text counts only where the content keeps blanks, and even there not when it is
        // indentation. As this comes before the test for duplicates, blanks around the real text
        // do not count as a second text.
        if (text.is_blank() && (!keeps_blanks || is_indentation(text))) return;
        if (fields.text()) {
            // The first text that is not dropped above is stored. A further one, such as after a
            // child element, is an error unless the rule lets the first count.
            if (!std::exchange(met, true)) member<std::string>(structure, *fields.text()) = text.characters;
            else if (fields.text_rule() != first_counts) throw XmlError(XmlError::DuplicateField, {"$text"});
        } else if (content) {
            // In mixed content each piece of text becomes an item of its own, in its place among
            // the elements. Without a "$text" alternative it is ignored.
            const std::size_t found = find_row(content->alternatives, 0, "$text", local_name);
            if (found == content->alternatives.size()) return;
            void* item = content->alternatives[found].type->add(member(structure, content->offset));
            *static_cast<std::string*>(item) = text.characters;
        }
    }

    void read_content(const XmlNode& child, void* structure, const FieldList::Content& content) {
        const auto& rows = content.alternatives;
        std::size_t found = find_row(rows, 0, child.name(), local_name);
        // The wildcard comes second, so it gets only elements that no alternative names. With no
        // wildcard either, the element is dropped.
        if (found == rows.size()) found = find_row(rows, 0, "*", local_name);
        if (found != rows.size()) read_item(child, member(structure, content.offset), *rows[found].type);
    }

    int depth_ = 0;
};

// ---- Writing

class ElementWriter {
public:
    explicit ElementWriter(XmlWriter& out) : out_(out) {}

    void write(std::string_view name, const void* structure, const FieldList& fields) {
        out_.open(name);
        for (const FieldList::Attribute& row : fields.attributes())
            row.type->write(row, member(structure, row.offset), out_);
        // Runs one step past the last child, because content may stand after all of them: with two
        // children, place 0 is before both, 1 between them and 2 after both.
        for (std::size_t i = 0; i <= fields.children().size(); ++i) {
            if (fields.content() && fields.content()->place == i)
                write_content(*fields.content(), member(structure, fields.content()->offset));
            if (i < fields.children().size()) write_child(fields.children()[i], structure);
        }
        if (fields.text()) out_.text(*static_cast<const std::string*>(member(structure, *fields.text())));
        out_.close();
    }

private:
    void write_child(const FieldList::Child& row, const void* structure) {
        const void* holder = member(structure, row.offset);
        // The type returns null after its last item. If the first answer is null, no element is
        // written at all.
        for (std::size_t i = 0; const void* item = row.type->item(holder, i); ++i)
            write_item(row.name, item, *row.type);
    }

    void write_item(std::string_view name, const void* item, const ChildType& type) {
        // Reading kept just the name of such an element, too little to write it again, so it is
        // left out.
        if (type.content == ChildType::unknown) return;
        // Relies on the order in which the content kinds are declared: those up to later must be
        // the ones that have fields.
        if (type.content <= ChildType::later) return write(name, item, type.fields());
        out_.open(name);
        if (type.content == ChildType::text) out_.text(*static_cast<const std::string*>(item));
        out_.close();
    }

    void write_content(const FieldList::Content& content, const void* holder) {
        // Asks for each item which alternative it belongs to, so elements and text come out in the
        // order in which the holder keeps them.
        for (std::size_t i = 0, found; (found = content.alternative(holder, i)) != FieldList::end; ++i) {
            const FieldList::Child& row = content.alternatives[found];
            const void* item = row.type->item(holder, i);
            // The name "$text" marks bare characters, which get no tags around them.
            if (row.name == "$text") out_.text(*static_cast<const std::string*>(item));
            else write_item(row.name, item, *row.type);
        }
    }

    XmlWriter& out_;
};

// ---- Values

std::string_view trim(std::string_view text) {
    const std::size_t begin = text.find_first_not_of(xml_blanks);
    // A text of nothing but blanks has no last character to measure from and becomes empty.
    if (begin == text.npos) return {};
    return text.substr(begin, text.find_last_not_of(xml_blanks) - begin + 1);
}

/// Takes one "+", unlike std::from_chars. Says what is wrong, or nothing.
template <class Number>
std::errc parse_integer(std::string_view text, Number& value) {
    // "+5" is read as 5. "+-5" keeps its plus and fails there, and so does a lone "+".
    if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // Characters left over outweigh an overflow: for a u8, "300" is out of range, but "300x" is an
    // invalid argument.
    return end == text.data() + text.size() ? error : std::errc::invalid_argument;
}

template <class Number>
void read_unsigned(std::string_view text, Number& value, const char* type) {
    if (parse_integer(text, value) == std::errc{}) return;  // few numbers have blanks around them
    // The first attempt may already have stored a number: "12 " sets 12 before the blank makes it
    // fail. After a throw the value must not be relied on.
    if (parse_integer(trim(text), value) != std::errc{}) throw invalid_type(text, type);
}

}  // namespace

void read_value(std::string_view text, std::string& value) { value = text; }
void read_value(std::string_view text, std::uint8_t& value) { read_unsigned(text, value, "u8"); }
void read_value(std::string_view text, std::uint16_t& value) { read_unsigned(text, value, "u16"); }
void read_value(std::string_view text, std::uint32_t& value) { read_unsigned(text, value, "u32"); }
void read_value(std::string_view text, std::uint64_t& value) { read_unsigned(text, value, "u64"); }

void read_value(std::string_view text, std::int32_t& value) {
    // Tested first, since an empty text would otherwise be reported as an invalid digit.
    if (text.empty()) throw XmlError(XmlError::EmptyInteger);
    if (parse_integer(text, value) == std::errc{}) return;
    // Goes through the same 32 bits: 4294967295 becomes -1, and 2147483648 becomes -2147483648.
    // Anything above 4294967295 is too large. Blanks are not trimmed here, so " 5" is an invalid
    // digit.
    std::uint32_t bits = 0;  // real documents also hold -1 as 4294967295
    const std::errc error = parse_integer(text, bits);
    if (error == std::errc::result_out_of_range) throw XmlError(XmlError::IntegerTooLarge);
    if (error != std::errc{}) throw XmlError(XmlError::InvalidDigit);
    value = static_cast<std::int32_t>(bits);
}

void read_value(std::string_view text, bool& value) {
    const std::string_view word = trim(text);
    // Stored before the check, so an unknown word leaves false behind when it throws.
    value = word == "true" || word == "1";
    if (!value && word != "false" && word != "0") throw invalid_type(text, "a boolean");
}

void write_value(const FieldRow<AttributeType>& row, const std::string& value, XmlWriter& out) {
    if (row.rule != skip_empty || !value.empty()) out.attribute(row.name, value);
}
void write_value(const FieldRow<AttributeType>& row, bool value, XmlWriter& out) {
    out.attribute(row.name, value ? "true" : "false");
}

void FieldList::add(std::string_view name, RowRule rule, void* member, const AttributeType& type) {
    if (attributes_.size() == max_fields) throw std::length_error("too many attributes in a field list");
    // The key is worked out once, by the same function that the reader applies to names in
    // documents; the two must agree or no row is found. Only the address of the type is kept, so
    // the type must outlive the list.
    attributes_.push_back({name, attribute_key(name), rule, offset(member), &type});
}

void FieldList::add(std::string_view name, RowRule rule, void* member, const ChildType& type) {
    // The reader's array of first children has max_fields places, so a longer list would write
    // past its end.
    if (children_.size() == max_fields) throw std::length_error("too many children in a field list");
    children_.push_back({name, local_name(name), rule, offset(member), &type});
}

void FieldList::add_alternative(std::string_view name, const ChildType& type) {
    // An alternative shares the rule and the offset of the content, which must therefore be set
    // before the first one is added.
    content_->alternatives.push_back({name, local_name(name), content_->rule, content_->offset, &type});
}

void read_element(const XmlNode& node, void* structure, const FieldList& fields) {
    // A new reader starts at depth 0, so each call has the full depth to itself.
    ElementReader().read(node, structure, fields);
}

void write_element(std::string_view name, const void* structure, const FieldList& fields, XmlWriter& out) {
    ElementWriter(out).write(name, structure, fields);
}

}  // namespace quirebox
