// One reader for each kind of value; records are read by their descriptions.
#include "blueprint/load.h"

#include <algorithm>
#include <limits>
#include <span>

#include "blueprint/error.h"
#include "blueprint/fields.h"
#include "blueprint/values.h"
#include "blueprint/yaml.h"
#include "foundation/text.h"

namespace quirebox {
namespace {

// ---- Failures

[[noreturn]] void fail(const YamlNode& node, std::string_view message, std::initializer_list<std::string> values) {
    throw YamlError(fill_message(message, values), node.place);
}

// Plain and quoted scalars are described differently, so a message shows why '12' in quotes is no
// number although 12 is.
std::string description_of(const YamlNode& node) {
    if (node.kind != YamlNode::Scalar) return node.kind == YamlNode::Mapping ? "map" : "sequence";
    if (node.is_null()) return "null";
    return node.plain ? "`" + node.text + "`" : "string " + quoted(node.text);
}

[[noreturn]] void invalid_type(const YamlNode& node, std::string_view expected) {
    fail(node, "invalid type: {}, expected {}", {description_of(node), std::string(expected)});
}

[[noreturn]] void invalid_value(const YamlNode& node, std::string_view expected) {
    fail(node, "invalid value: {}, expected {}", {description_of(node), std::string(expected)});
}

[[noreturn]] void duplicate_field(const YamlNode& key) { fail(key, "duplicate field `{}`", {key.text}); }

[[noreturn]] void missing_field(const YamlNode& record, std::string_view name) {
    fail(record, "missing field `{}`", {std::string(name)});
}

// ---- Scalars

const std::string& text_of(const YamlNode& node, std::string_view expected = "a string") {
    if (node.kind != YamlNode::Scalar) invalid_type(node, expected);
    return node.text;
}

/// Nothing written stands for a mapping or sequence without items.
const std::vector<YamlNode>& items_of(const YamlNode& node, YamlNode::Kind kind, std::string_view expected) {
    if (node.kind != kind && !node.is_empty()) invalid_type(node, expected);
    return node.items;
}

// Keeps sign and amount apart, so that a number too large for 64 bits can still be told from text
// that is no number.
struct Integer {
    bool negative = false;
    std::optional<std::uint64_t> amount;  ///< none when it is larger still
};

// None means that the text is not an integer: it is quoted, has no digits or has something behind
// them. `-0x10` gives a negative 16, while a bare `0x` gives none.
std::optional<Integer> integer_of(const YamlNode& node) {
    std::string_view digits = node.text;
    const bool minus = digits.starts_with('-');
    if (minus || digits.starts_with('+')) digits.remove_prefix(1);
    const int base = digits.starts_with("0x") ? 16 : digits.starts_with("0o") ? 8 : digits.starts_with("0b") ? 2 : 10;
    if (base != 10) digits.remove_prefix(2);
    std::uint64_t amount = 0;
    const auto [end, error] = std::from_chars(digits.begin(), digits.end(), amount, base);
    // On overflow from_chars still moves past all the digits, so the end shows the form and the
    // error only the size. `12ab` stops early and gives none; twenty nines give an Integer without
    // an amount.
    if (!node.plain || digits.empty() || end != digits.end()) return {};
    return Integer{minus, error == std::errc{} ? std::optional(amount) : std::nullopt};
}

// The names are for messages only. A signed type is called i32 whatever its size.
template <std::integral Number>
constexpr std::string_view number_name = std::is_signed_v<Number> ? "i32"
                                         : sizeof(Number) == 1    ? "u8"
                                         : sizeof(Number) == 4    ? "u32"
                                                                  : "usize";

/// The position of a name among those of an enumeration.
std::size_t variant_of(const YamlNode& node, const std::string& name, std::span<const describe::Name> names) {
    const auto found = std::ranges::find(names, name, &describe::Name::name);
    if (found != names.end()) return static_cast<std::size_t>(found - names.begin());
    // Two names are listed as "`a` or `b`", three as "one of `a`, `b`, `c`".
    std::string expected = names.size() > 2 ? "one of " : "";
    for (const describe::Name& known : names) {
        if (&known != &names.front()) expected += names.size() > 2 ? ", " : " or ";
        expected += "`" + std::string(known.name) + "`";
    }
    fail(node, "unknown variant `{}`, expected {}", {name, expected});
}

/// A value of an enumeration is written as its name, or as a tag of that name on nothing.
std::size_t enumerator_of(const YamlNode& node, std::span<const describe::Name> names) {
    // `Left` and `!Left` mean the same. With a tag the name is checked first, and then nothing may
    // follow it: a mapping or sequence is of the wrong type, other text is a wrong value.
    if (node.tag.empty()) return variant_of(node, text_of(node, "a YAML tag starting with '!'"), names);
    const std::size_t position = variant_of(node, node.tag, names);
    if (node.kind != YamlNode::Scalar) invalid_type(node, "null");
    if (!node.is_null()) invalid_value(node, "null");
    return position;
}

// The value parsers know nothing of the document. Their error is thrown again as a YamlError to
// add the place of the node.
auto parsed(const YamlNode& node, auto parse) try { return parse(text_of(node)); } catch (const BlueprintError& error) {
    throw YamlError(error.message, node.place);
}

// ---- Values by their types

void read(const YamlNode& node, std::string& text) { text = text_of(node); }
void read(const YamlNode& node, HwpUnit& length) { length = parsed(node, parse_dimension); }
void read(const YamlNode& node, Color& color) { color = parsed(node, parse_color); }
void read(const YamlNode& node, double& percentage) { percentage = parsed(node, parse_percentage); }

void read(const YamlNode& node, bool& flag) {
    if (!node.boolean()) invalid_type(node, "a boolean");
    flag = *node.boolean();
}

template <std::integral Number>
void read(const YamlNode& node, Number& number) {
    const auto integer = integer_of(node);
    // A minus sign rules out an unsigned field, even in `-0`.
    if (!integer || (integer->negative && std::is_unsigned_v<Number>)) invalid_type(node, number_name<Number>);
    // A negative number may be larger by one: for 32 bits 2147483647 is the limit, but -2147483648
    // still fits.
    const std::uint64_t largest = std::uint64_t{std::numeric_limits<Number>::max()} + integer->negative;
    if (!integer->amount || *integer->amount > largest) invalid_value(node, number_name<Number>);
    // The amount is negated as an unsigned number, which wraps without overflow, and the cast then
    // yields the negative value.
    number = static_cast<Number>(integer->negative ? -*integer->amount : *integer->amount);
}

template <describe::Enumeration Enum>
void read(const YamlNode& node, Enum& value) {
    // The cast holds only if the names are listed in the order of the enumerators, counted from
    // zero.
    value = static_cast<Enum>(enumerator_of(node, describe::names<Enum>.list));
}

template <describe::HasFields T>
void read(const YamlNode& node, T& record);
void read(const YamlNode& node, PartialParagraphListRef& list);

template <class T>
void read(const YamlNode& node, std::optional<T>& value) {
    // Null leaves the value unset, so that it can be inherited later. A tag on nothing is a value,
    // though, namely the name of an enumerator.
    if (!node.is_null() || !node.tag.empty()) read(node, value.emplace());
}

template <class T>
void read(const YamlNode& node, std::vector<T>& list) {
    for (const YamlNode& item : items_of(node, YamlNode::Sequence, "a sequence")) read(item, list.emplace_back());
}

/// A name that is written again keeps its place and takes the later style.
void read(const YamlNode& node, std::vector<NamedStyle>& styles) {
    const auto& items = items_of(node, YamlNode::Mapping, "a map");
    // Keys and values alternate in `items`, so a pair is `i` and `i + 1`.
    for (std::size_t i = 0; i < items.size(); i += 2) {
        NamedStyle entry{text_of(items[i])};
        read(items[i + 1], entry.style);
        const auto earlier = std::ranges::find(styles, entry.name, &NamedStyle::name);
        (earlier == styles.end() ? styles.emplace_back() : *earlier) = std::move(entry);
    }
}

/// In a list reference a negative number is out of range; elsewhere it is of the wrong type.
template <class T, class Value>
void read_field(const YamlNode& node, const TypedField<T, Value>& field, T& record) {
    if constexpr (describe::Alternative<T> && !std::is_same_v<Value, bool>)
        if (const auto integer = integer_of(node); integer && integer->negative)
            invalid_value(node, number_name<Value>);
    read(node, field.of(record));
}

template <describe::HasFields T>
void read(const YamlNode& node, T& record) {
    // An empty node reads as a record without keys, which passes unless a field is required.
    const auto& items = items_of(node, YamlNode::Mapping, "struct " + std::string(T::heading.name));
    std::vector<std::string_view> seen;
    for (std::size_t i = 0; i < items.size(); i += 2) {
        const std::string& key = text_of(items[i], "field identifier");
        if (std::ranges::count(seen, key)) duplicate_field(items[i]);
        // A key that matches no field is passed over silently, and may even be repeated, since
        // only known names enter `seen`.
        for_each_field<T>([&](const auto& field) {
            if (field.name != key) return;
            seen.push_back(field.name);
            read_field(items[i + 1], field, record);
        });
    }
    // This waits for the end of the mapping, because keys may come in any order.
    for_each_field<T>([&](const auto& field) {
        if (field.presence == describe::Presence::required && !std::ranges::count(seen, field.name))
            missing_field(node, field.name);
    });
}

// ---- List references: {kind: number, numbering_id: 3, level: 0} or [number, 3, 0]

const YamlNode& kind_of(const YamlNode& list) {
    // Unlike other mappings, a list cannot be left empty: even null is refused here, and an empty
    // mapping or sequence lacks its kind.
    if (list.kind == YamlNode::Scalar) invalid_type(list, "internally tagged enum PartialParagraphListRef");
    if (list.kind == YamlNode::Sequence && !list.items.empty()) return list.items.front();
    const YamlNode* kind = nullptr;
    for (std::size_t i = 0; i < list.items.size(); i += 2) {
        if (list.items[i].text != "kind") continue;
        if (kind) duplicate_field(list.items[i]);
        kind = &list.items[i + 1];
    }
    if (!kind) missing_field(list, "kind");
    return *kind;
}

/// A key may be the position of its field.
YamlNode with_named_keys(YamlNode mapping, const std::vector<std::string_view>& names) {
    // The mapping is taken by value, so the keys are renamed in a copy. `{kind: number, 0: 3, 1:
    // 0}` becomes numbering_id 3 and level 0.
    for (std::size_t i = 0; i < mapping.items.size(); i += 2) {
        YamlNode& key = mapping.items[i];
        const auto position = integer_of(key);
        const bool is_fraction = key.plain && !position && read_number<double>(key.text);
        if (key.is_null() || key.boolean().has_value() || is_fraction || (position && position->negative))
            invalid_type(key, "field identifier");
        // A number past the last field stays as it is and is then ignored as an unknown key. A
        // field given both by name and by position is a duplicate after the renaming.
        if (position && position->amount && *position->amount < names.size()) key.text = names[*position->amount];
    }
    return mapping;
}

template <describe::Alternative T>
void read_in_order(const YamlNode& sequence, T& list) {
    // The first item is the kind and does not count. The subtraction cannot wrap, as `kind_of` has
    // refused an empty sequence.
    const std::size_t given = sequence.items.size() - 1, wanted = describe::field_lines<T>.size();
    std::size_t next = 1;
    for_each_field<T>([&](const auto& field) {
        // What is there is read before the length is judged, so a faulty item is reported before a
        // missing or surplus one. `[number, 3, 0, 9]` ends with "invalid length 3, expected 2
        // elements in sequence".
        if (next <= given) read_field(sequence.items[next++], field, list);
    });
    if (given == wanted) return;
    const std::string elements = std::to_string(wanted) + (wanted == 1 ? " element" : " elements");
    const std::string variant = "struct variant PartialParagraphListRef::" + std::string(T::heading.name);
    fail(sequence, "invalid length {}, expected {}",
         {std::to_string(given), given < wanted ? variant + " with " + elements : elements + " in sequence"});
}

template <describe::Alternative T>
void read_list_fields(const YamlNode& node, T& list) {
    if (node.kind == YamlNode::Sequence) return read_in_order(node, list);
    std::vector<std::string_view> names;
    for_each_field<T>([&](const auto& field) { names.push_back(field.name); });
    read(with_named_keys(node, names), list);
}

void read(const YamlNode& node, PartialParagraphListRef& list) {
    using namespace list_ref;
    static constexpr describe::Name kinds[] = {{"outline"}, {"number"}, {"bullet"}, {"check_bullet"}};
    // Runs parallel to `kinds`: the position of a name picks the alternative, so both must be
    // changed together. `number` is at position 1 and yields an empty Number, whose fields the
    // visit then fills.
    static constexpr PartialParagraphListRef lists[] = {Outline{}, Number{}, Bullet{}, CheckBullet{}};
    const YamlNode& kind = kind_of(node);
    list = lists[variant_of(kind, text_of(kind, "variant identifier"), kinds)];
    std::visit([&](auto& fields) { read_list_fields(node, fields); }, list);
}

}  // namespace

// Each YamlError leaves as the kind YamlParse, including those that began as a BlueprintError for
// a bad length, color or percentage. Callers cannot tell these apart by kind.
Template load_template_yaml(std::string_view text) try {
    const auto root = read_yaml(text);
    // Thrown inside the function's own try block, so a text without a document is converted below
    // like the other faults.
    if (!root) throw YamlError("EOF while parsing a value");
    Template loaded;
    read(*root, loaded);
    return loaded;
} catch (const YamlError& error) {
    throw BlueprintError(BlueprintError::YamlParse, {error.message});
}

}  // namespace quirebox
