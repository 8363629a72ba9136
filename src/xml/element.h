// Elements of XML parts as plain structures. Each structure lists its fields once;
// reading, checking and writing all follow from that list.
//
//     struct HxCaption {
//         std::string side = "LEFT";  // initial values stand for absent attributes
//         std::int32_t gap = 850;
//         HxSubList subList;
//     };
//     template <class V>
//     void fields(HxCaption& s, V& v) {  // in the order of writing
//         v.attr("side", s.side);
//         v.attr("gap", s.gap);
//         v.child("hp:subList", s.subList);
//     }
//
// The member's type says the rest: a plain structure is a required child, std::optional an
// optional one, std::vector a list, bool a child that is only there or not, std::string a child
// that holds one text. Names are written as given; reading compares them without their prefix.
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

namespace quirebox {

struct XmlNode;
class XmlWriter;

/// What a field list can say beyond name and member.
enum class RowRule : std::uint8_t {
    none,
    required,      ///< an attribute that must be there
    skip_empty,    ///< an attribute that is not written while empty
    first_counts,  ///< a single child that may come again: further ones are passed over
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

class ElementRows;

/// The rows of T, listed once per process.
template <class T>
const ElementRows& rows_of();

namespace element {

/// How one type of attribute is read into its member and written.
struct ValueOperations {
    void (*read)(std::string_view text, void* member);
    bool (*write)(const void* member, std::string& text);  ///< appends; false when there is no value
};

enum class ItemKind : std::uint8_t { structure, text, marker, unknown };

/// How children get into a member and out of it again.
struct ChildOperations {
    ItemKind kind;
    bool single, required;
    void* (*add)(void* member);                                   ///< a new item to be read into
    const void* (*item)(const void* member, std::size_t number);  ///< null behind the last
    const ElementRows& (*rows)();                                 ///< of a structure
};

void read_value(std::string_view text, std::string& value);
void read_value(std::string_view text, std::uint8_t& value);
void read_value(std::string_view text, std::uint16_t& value);
void read_value(std::string_view text, std::uint32_t& value);
void read_value(std::string_view text, std::uint64_t& value);
void read_value(std::string_view text, std::int32_t& value);
void read_value(std::string_view text, bool& value);

void write_value(const std::string& value, std::string& text);
void write_value(std::uint8_t value, std::string& text);
void write_value(std::uint16_t value, std::string& text);
void write_value(std::uint32_t value, std::string& text);
void write_value(std::uint64_t value, std::string& text);
void write_value(std::int32_t value, std::string& text);
void write_value(bool value, std::string& text);

template <class T>
struct Holder {  // a member that is the item itself
    using Item = T;
    static constexpr bool single = true, optional = false;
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
    static constexpr bool optional = true;
    static auto* add(std::optional<T>& member) { return Holder<T>::add(member.emplace()); }
    static const typename Holder<T>::Item* item(const std::optional<T>& member, std::size_t number) {
        return member ? Holder<T>::item(*member, number) : nullptr;
    }
};
template <class T>
struct Holder<std::vector<T>> : Holder<T> {
    static constexpr bool single = false, optional = true;
    static auto* add(std::vector<T>& member) { return Holder<T>::add(member.emplace_back()); }
    static const typename Holder<T>::Item* item(const std::vector<T>& member, std::size_t number) {
        return number < member.size() ? Holder<T>::item(member[number], 0) : nullptr;
    }
};
template <>
struct Holder<bool> {
    using Item = bool;
    static constexpr bool single = true, optional = true;
    static bool* add(bool& member) { return member = true, &member; }
    static const bool* item(const bool& member, std::size_t number) {
        return member && number == 0 ? &member : nullptr;
    }
};

template <class T>
constexpr ItemKind item_kind() {
    if constexpr (std::is_same_v<T, std::string>) return ItemKind::text;
    else if constexpr (std::is_same_v<T, bool>) return ItemKind::marker;
    else if constexpr (std::is_same_v<T, UnknownElement>) return ItemKind::unknown;
    else return ItemKind::structure;
}

template <class T>
constexpr auto rows_function() -> const ElementRows& (*)() {
    if constexpr (item_kind<T>() == ItemKind::structure) return rows_of<T>;
    else return nullptr;
}

template <class T>
inline constexpr ValueOperations value_operations{
    [](std::string_view text, void* member) { read_value(text, *static_cast<T*>(member)); },
    [](const void* member, std::string& text) { return write_value(*static_cast<const T*>(member), text), true; }};
template <class T>
inline constexpr ValueOperations value_operations<std::optional<T>>{
    [](std::string_view text, void* member) { read_value(text, static_cast<std::optional<T>*>(member)->emplace()); },
    [](const void* member, std::string& text) {
        auto& value = *static_cast<const std::optional<T>*>(member);
        return value && (write_value(*value, text), true);
    }};

template <class Member, class Held = Holder<Member>>
inline constexpr ChildOperations child_operations{
    item_kind<typename Held::Item>(),
    Held::single,
    !Held::optional && item_kind<typename Held::Item>() == ItemKind::structure,
    [](void* member) -> void* { return Held::add(*static_cast<Member*>(member)); },
    [](const void* member, std::size_t number) -> const void* {
        return Held::item(*static_cast<const Member*>(member), number);
    },
    rows_function<typename Held::Item>()};

/// One alternative of mixed content as if it were a list of its own.
template <std::size_t I, class Variant, class Held = Holder<std::variant_alternative_t<I, Variant>>>
inline constexpr ChildOperations alternative_operations{
    item_kind<typename Held::Item>(),
    false,
    false,
    [](void* member) -> void* {
        auto& content = *static_cast<std::vector<Variant>*>(member);
        return Held::add(std::get<I>(content.emplace_back(std::in_place_index<I>)));
    },
    [](const void* member, std::size_t number) -> const void* {
        auto& content = *static_cast<const std::vector<Variant>*>(member);
        return Held::item(std::get<I>(content[number]), 0);
    },
    rows_function<typename Held::Item>()};

}  // namespace element

/// The field list of one structure as a table; it is the V that `fields` functions see.
class ElementRows {
public:
    struct Attribute {
        std::string_view name;  ///< as written
        std::string_view key;   ///< as compared
        const element::ValueOperations* operations;
        std::uint32_t offset;
        RowRule rule;
    };
    struct Child {
        std::string_view name, key;
        const element::ChildOperations* operations;
        std::uint32_t offset;
        RowRule rule;
    };
    struct Content {
        std::vector<Child> alternatives;
        std::size_t (*alternative)(const void* member, std::size_t number);  ///< npos behind the last
        std::uint32_t offset;
        RowRule rule;
    };
    static constexpr std::size_t npos = -1;

    template <class T>
    void attr(std::string_view name, T& member, RowRule rule = RowRule::none) {
        add_attribute({name, {}, &element::value_operations<T>, offset(&member), rule});
    }
    template <class T>
    void child(std::string_view name, T& member, RowRule rule = RowRule::none) {
        add_child({name, {}, &element::child_operations<T>, offset(&member), rule});
    }
    void text(std::string& member) { text_ = offset(&member); }
    void source(SourceNode& member) { source_ = offset(&member); }

    /// Mixed content in document order: one name for each alternative. "$text" takes loose text,
    /// "*" any element that no other name fits.
    template <class... Alternatives, std::size_t Count>
    void content(std::vector<std::variant<Alternatives...>>& member, const std::string_view (&names)[Count],
                 RowRule rule = RowRule::none) {
        static_assert(Count == sizeof...(Alternatives), "give one name for each alternative");
        using Variant = std::variant<Alternatives...>;
        Content row{{}, nullptr, offset(&member), rule};
        row.alternative = [](const void* member, std::size_t number) {
            auto& content = *static_cast<const std::vector<Variant>*>(member);
            return number < content.size() ? content[number].index() : npos;
        };
        [&]<std::size_t... I>(std::index_sequence<I...>) {
            (row.alternatives.push_back({names[I], {}, &element::alternative_operations<I, Variant>, row.offset, rule}),
             ...);
        }
        (std::index_sequence_for<Alternatives...>{});
        add_content(std::move(row));
    }

private:
    template <class T>
    friend const ElementRows& rows_of();

    explicit ElementRows(const void* sample) : sample_(static_cast<const std::byte*>(sample)) {}
    std::uint32_t offset(const void* member) const {
        return static_cast<std::uint32_t>(static_cast<const std::byte*>(member) - sample_);
    }
    void add_attribute(Attribute row);
    void add_child(Child row);
    void add_content(Content row);

    static constexpr std::uint32_t none = -1;
    const std::byte* sample_;  // the structure whose members are being listed
    std::vector<Attribute> attributes_;
    std::vector<Child> children_;
    std::optional<Content> content_;
    std::uint32_t text_ = none, source_ = none;
};

template <class T>
const ElementRows& rows_of() {
    static const ElementRows rows = [] {
        T sample{};
        ElementRows list(&sample);
        fields(sample, list);
        return list;
    }();
    return rows;
}

void read_element(const XmlNode& node, void* structure, const ElementRows& rows);
void write_element(std::string_view name, const void* structure, const ElementRows& rows, XmlWriter& out);

/// Reads an element, whatever its name, into a T. Throws XmlError; nothing partial is returned.
template <class T>
T read_element(const XmlNode& node) {
    T structure{};
    read_element(node, &structure, rows_of<T>());
    return structure;
}

/// Writes a structure as an element of this name.
template <class T>
void write_element(std::string_view name, const T& structure, XmlWriter& out) {
    write_element(name, &structure, rows_of<T>(), out);
}

}  // namespace quirebox
