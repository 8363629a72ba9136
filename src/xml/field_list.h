// The field list of one structure as a table that reading and writing walk through.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

#include "foundation/values.h"
#include "xml/writer.h"

namespace quirebox {

struct XmlNode;

/// What a field list can say beyond name and member.
enum class RowRule : std::uint8_t {
    none,
    required,      ///< an attribute, or a child that holds one text, that must be there
    skip_empty,    ///< an attribute that is not written while empty
    first_counts,  ///< a single child or text that may come again: further ones are passed over
    keep_blanks,   ///< mixed content whose white space is text, unless it is indentation
};
inline constexpr RowRule required = RowRule::required;
inline constexpr RowRule skip_empty = RowRule::skip_empty;
inline constexpr RowRule first_counts = RowRule::first_counts;
inline constexpr RowRule keep_blanks = RowRule::keep_blanks;

/// The tree node that a structure was read from; null in one built by hand. Says nothing about
/// the structure's value, so all are equal.
struct SourceNode {
    const XmlNode* node = nullptr;
    bool operator==(const SourceNode&) const { return true; }
};

/// An element of mixed content that no other alternative takes. It is not written.
struct UnknownElement {
    std::string name;  ///< as it stands in the part, prefix included
    bool operator==(const UnknownElement&) const = default;
};

class FieldList;

/// The fields of T, listed once per process.
template <class T>
const FieldList& field_list();

/// One line of a field list.
template <class Type>
struct FieldRow {
    std::string_view name;  ///< as written
    std::string_view key;   ///< as compared: the name without its prefix
    RowRule rule;
    std::uint32_t offset;  ///< of the member in the structure
    const Type* type;
};

/// How one type of attribute is read into its member and written.
struct AttributeType {
    void (*read)(std::string_view text, void* member);
    void (*write)(const FieldRow<AttributeType>& row, const void* member, XmlWriter& out);
};

/// How children get into a member and out of it again.
struct ChildType {
    enum Content : std::uint8_t { structure, later, text, marker, unknown } content;
    enum Count : std::uint8_t { one, optional, any } count;
    void* (*add)(void* member);                                   ///< a new item to be read into
    const void* (*item)(const void* member, std::size_t number);  ///< null behind the last
    const FieldList& (*fields)();                                 ///< of a structure
};

void read_value(std::string_view text, std::string& value);
void read_value(std::string_view text, std::uint8_t& value);
void read_value(std::string_view text, std::uint16_t& value);
void read_value(std::string_view text, std::uint32_t& value);
void read_value(std::string_view text, std::uint64_t& value);
void read_value(std::string_view text, std::int32_t& value);  ///< also takes the unsigned form of the same 32 bits
void read_value(std::string_view text, bool& value);
template <class T>
void read_value(std::string_view text, std::optional<T>& value) {
    read_value(text, value.emplace());
}

void write_value(const FieldRow<AttributeType>& row, const std::string& value, XmlWriter& out);
void write_value(const FieldRow<AttributeType>& row, bool value, XmlWriter& out);
void write_value(const FieldRow<AttributeType>& row, std::integral auto value, XmlWriter& out) {
    out.attribute(row.name, value);
}
template <class T>
void write_value(const FieldRow<AttributeType>& row, const std::optional<T>& value, XmlWriter& out) {
    if (value) write_value(row, *value, out);
}

template <class T>
inline constexpr AttributeType attribute_type{
    [](std::string_view text, void* member) { read_value(text, *static_cast<T*>(member)); },
    [](const FieldRow<AttributeType>& row, const void* member, XmlWriter& out) {
        write_value(row, *static_cast<const T*>(member), out);
    }};

void read_element(const XmlNode& node, void* structure, const FieldList& fields);

template <class T>
struct Holder;

/// The element of a structure that nobody has looked at.
struct Unread {
    const XmlNode* node = nullptr;
    const FieldList& (*fields)() = nullptr;
};

/// A structure that is read when somebody looks at it. It can be a hundred times larger than its element, and one
/// paragraph can hold a million: who takes each by value has one of them at a time.
template <class T>
class Later {
public:
    Later() = default;
    Later(Box<T> value) : value_(std::move(value)) {}

    T& operator*() { return const_cast<T&>(*std::as_const(*this)); }
    const T& operator*() const {
        if (!value_) {
            value_.emplace();
            if (unread_.node) read_element(*unread_.node, &**value_, unread_.fields());
        }
        return **value_;
    }
    T* operator->() { return &**this; }
    const T* operator->() const { return &**this; }
    bool operator==(const Later& other) const { return **this == *other; }

private:
    friend struct Holder<Later>;

    Unread unread_;
    mutable std::optional<Box<T>> value_;
};

/// How a member holds its items.
template <class T>
struct Holder {
    using Item = T;
    static constexpr ChildType::Count count = ChildType::one;
    static T* add(T& member) { return &member; }
    static const T* item(const T& member, std::size_t number) { return number == 0 ? &member : nullptr; }
};
template <class T>
struct Holder<Box<T>> : Holder<T> {
    static T* add(Box<T>& member) { return &*member; }
    static const T* item(const Box<T>& member, std::size_t number) { return number == 0 ? &*member : nullptr; }
};
template <class T>
struct Holder<std::optional<T>> : Holder<T> {
    static constexpr ChildType::Count count = ChildType::optional;
    static auto* add(std::optional<T>& member) { return Holder<T>::add(member.emplace()); }
    static const typename Holder<T>::Item* item(const std::optional<T>& member, std::size_t number) {
        return member ? Holder<T>::item(*member, number) : nullptr;
    }
};
template <class T>
struct Holder<std::vector<T>> : Holder<T> {
    static constexpr ChildType::Count count = ChildType::any;
    static auto* add(std::vector<T>& member) { return Holder<T>::add(member.emplace_back()); }
    static const typename Holder<T>::Item* item(const std::vector<T>& member, std::size_t number) {
        return number < member.size() ? Holder<T>::item(member[number], 0) : nullptr;
    }
};
template <class T>
struct Holder<Later<T>> : Holder<T> {
    static constexpr ChildType::Content content = ChildType::later;
    static Unread* add(Later<T>& member) { return &member.unread_; }
    static const T* item(const Later<T>& member, std::size_t number) { return number == 0 ? &*member : nullptr; }
};
template <>
struct Holder<bool> {
    using Item = bool;
    static constexpr ChildType::Count count = ChildType::optional;
    static bool* add(bool& member) { return member = true, &member; }
    static const bool* item(const bool& member, std::size_t number) {
        return member && number == 0 ? &member : nullptr;
    }
};

template <class Held, class Item = typename Held::Item>
constexpr ChildType::Content child_content() {
    if constexpr (requires { Held::content; }) return Held::content;
    else if constexpr (std::is_same_v<Item, std::string>) return ChildType::text;
    else if constexpr (std::is_same_v<Item, bool>) return ChildType::marker;
    else if constexpr (std::is_same_v<Item, UnknownElement>) return ChildType::unknown;
    else return ChildType::structure;
}

template <class Held>
constexpr auto child_fields() -> const FieldList& (*)() {
    if constexpr (child_content<Held>() <= ChildType::later) return field_list<typename Held::Item>;
    else return nullptr;
}

template <class Member, class Held = Holder<Member>>
inline constexpr ChildType child_type{child_content<Held>(), Held::count,
                                      [](void* member) -> void* { return Held::add(*static_cast<Member*>(member)); },
                                      [](const void* member, std::size_t number) -> const void* {
                                          return Held::item(*static_cast<const Member*>(member), number);
                                      },
                                      child_fields<Held>()};

/// Puts a new item into mixed content. That it comes from a function lets all alternatives share the
/// compiled growth of the vector.
template <class Variant>
struct NewItem {
    Variant (*make)();
    operator Variant() const { return make(); }
};

/// One alternative of mixed content; its member is the whole content.
template <class Variant, std::size_t I, class Held = Holder<std::variant_alternative_t<I, Variant>>>
inline constexpr ChildType alternative_type{
    child_content<Held>(), ChildType::any,
    [](void* member) -> void* {
        auto& content = *static_cast<std::vector<Variant>*>(member);
        content.emplace_back(NewItem<Variant>{[] { return Variant(std::in_place_index<I>); }});
        return Held::add(*std::get_if<I>(&content.back()));
    },
    [](const void* member, std::size_t number) -> const void* {
        auto& content = *static_cast<const std::vector<Variant>*>(member);
        return Held::item(*std::get_if<I>(&content[number]), 0);
    },
    child_fields<Held>()};

/// What `fields` functions see as V. It learns where the members are in the structure at `sample`, which
/// need not have been made: nothing reads it.
class FieldList {
public:
    using Attribute = FieldRow<AttributeType>;
    using Child = FieldRow<ChildType>;
    struct Content {
        std::vector<Child> alternatives;
        RowRule rule;
        std::uint32_t offset;
        /// The alternative of item `number`, or `end` behind the last.
        std::size_t (*alternative)(const void* member, std::size_t number);
        std::size_t place;  ///< the number of child rows before it
    };
    static constexpr std::size_t end = -1;
    static constexpr std::size_t max_fields = 64;

    explicit FieldList(void* sample) : sample_(static_cast<std::byte*>(sample)) {}

    template <class T>
    void attr(std::string_view name, T& member, RowRule rule = RowRule::none) {
        add(name, rule, &member, attribute_type<T>);
    }
    template <class T>
    void child(std::string_view name, T& member, RowRule rule = RowRule::none) {
        add(name, rule, &member, child_type<T>);
    }
    void text(std::string& member, RowRule rule = RowRule::none) { text_ = offset(&member), text_rule_ = rule; }
    void source(SourceNode& member) { source_ = offset(&member); }

    /// Mixed content in document order: one name for each alternative. "$text" takes loose text,
    /// "*" any element that no other name fits.
    template <class... Alternatives, std::size_t Count>
    void content(std::vector<std::variant<Alternatives...>>& member, const std::string_view (&names)[Count],
                 RowRule rule = RowRule::none) {
        static_assert(Count == sizeof...(Alternatives), "give one name for each alternative");
        using Variant = std::variant<Alternatives...>;
        constexpr auto alternative = [](const void* member, std::size_t number) {
            auto& content = *static_cast<const std::vector<Variant>*>(member);
            return number < content.size() ? content[number].index() : end;
        };
        content_ = {{}, rule, offset(&member), alternative, children_.size()};
        [&]<std::size_t... I>(std::index_sequence<I...>) {
            (add_alternative(names[I], alternative_type<Variant, I>), ...);
        }
        (std::index_sequence_for<Alternatives...>{});
    }

    const std::vector<Attribute>& attributes() const { return attributes_; }
    const std::vector<Child>& children() const { return children_; }
    const std::optional<Content>& content() const { return content_; }
    std::optional<std::uint32_t> text() const { return text_; }
    RowRule text_rule() const { return text_rule_; }
    std::optional<std::uint32_t> source() const { return source_; }

private:
    std::uint32_t offset(void* member) const {
        return static_cast<std::uint32_t>(static_cast<std::byte*>(member) - sample_);
    }
    void add(std::string_view name, RowRule rule, void* member, const AttributeType& type);
    void add(std::string_view name, RowRule rule, void* member, const ChildType& type);
    void add_alternative(std::string_view name, const ChildType& type);

    std::byte* sample_;
    std::vector<Attribute> attributes_;
    std::vector<Child> children_;
    std::optional<Content> content_;
    std::optional<std::uint32_t> text_, source_;  // offsets of their members
    RowRule text_rule_ = RowRule::none;
};

template <class T>
const FieldList& field_list() {
    static const FieldList list = [] {
        union Place {
            Place() {}
            ~Place() {}
            T sample;
        } place;
        FieldList made(&place);
        fields(place.sample, made);
        return made;
    }();
    return list;
}

}  // namespace quirebox
