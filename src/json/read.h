// Reads every kind of type from a JSON tree, with its exact error texts.
// A failure throws JsonError and leaves the value half read.
#pragma once

#include <limits>

#include "json/engine.h"

namespace quirebox {

// The failures. `expected` is the text after "expected ".
[[noreturn]] void fail_type(const Json& found, std::string_view expected);
[[noreturn]] void fail_bare_name(std::string_view expected);

// The kind must match exactly; nothing is converted. The reference points into `json` and lasts no
// longer than the tree.
template <class T>
const T& expect(const Json& json, std::string_view expected) {
    if (const T* value = json.get<T>()) return *value;
    fail_type(json, expected);
}

std::uint64_t read_unsigned(const Json& json, std::uint64_t max, std::string_view expected);
std::int32_t read_signed(const Json& json);
double read_float(const Json& json, std::string_view expected);
HwpUnit read_length(const Json& json);

/// Refuses an array whose `count` of elements is not `size`. Called once they are read, since their faults come first.
void check_length(std::size_t count, std::size_t size, std::string_view expected);

/// "Name", or {"Name": content}.
struct Tagged {
    std::size_t place;              ///< of the name in the list
    const Json* content = nullptr;  ///< null for a bare name
};
Tagged read_tagged(const Json& json, std::span<const describe::Name> names);
void refuse_content(const Tagged& tagged);

// `record` must point to an object of the very type that `type` describes, as fields are reached
// by adding offsets to it.
void read_record(const RecordType& type, const Json& json, void* record);
// For callers that accept the object form only, such as a union alternative with named fields.
// Optional fields without a key keep what `record` holds.
void read_fields(const RecordType& type, const Json::Object& object, void* record);

/// A part of a value, through the table of its type.
template <class T>
void read(const Json& json, T& part) {
    // Goes through the table and not to read_value() directly, so a type with an exchange() of its
    // own is read by that one.
    describe::operations<T>().read(json, &part);
}

// The first branch that fits wins, so the order counts: bool is an unsigned integral type too and
// must be asked for before those. A type that fits none is read as a record.
template <class T>
void read_value(const Json& json, T& value) {
    if constexpr (std::same_as<T, bool>) value = expect<bool>(json, "a boolean");
    else if constexpr (std::same_as<T, std::string>) value = std::string_view(expect<Json::Text>(json, "a string"));
    else if constexpr (std::same_as<T, std::int32_t>) value = read_signed(json);
    else if constexpr (std::unsigned_integral<T>) {
        static constexpr std::string_view expected = sizeof(T) == 1   ? "u8"
                                                     : sizeof(T) == 2 ? "u16"
                                                     : sizeof(T) == 4 ? "u32"
                                                                      : "usize";
        // The limit makes the cast exact: 300 for a one-byte type fails before it.
        value = static_cast<T>(read_unsigned(json, std::numeric_limits<T>::max(), expected));
    } else if constexpr (std::floating_point<T>)
        value = static_cast<T>(read_float(json, sizeof(T) == 4 ? "f32" : "f64"));
    else if constexpr (std::same_as<T, HwpUnit>) value = read_length(json);
    else if constexpr (NamedNumber<T>) {
        using Number = decltype(value.value);
        value.value = static_cast<Number>(read_unsigned(json, std::numeric_limits<Number>::max(), T::form.expected));
    } else if constexpr (Optional<T>) {
        // A null never gets to the inner type. Otherwise emplace() starts from a new value, so
        // fields absent from the JSON do not keep old contents.
        if (json.is_null()) value.reset();
        else read(json, value.emplace());
    } else if constexpr (Boxed<T>) read(json, *value);
    else if constexpr (Pair<T> || FixedArray<T>) {
        static constexpr std::size_t size = std::tuple_size_v<T>;
        static_assert(Pair<T> || size == 4, "the error texts know arrays of four only");
        static constexpr std::string_view expected = Pair<T> ? "a tuple of size 2" : "an array of length 4";
        const auto& array = expect<Json::Array>(json, expected);
        const auto* item = array.begin();
        // The fold reads from left to right and takes no more elements once the array ends. The
        // length is checked afterwards, so [1, "x"] for four numbers fails at the "x" and not for
        // its length.
        std::apply([&](auto&... parts) { ((item != array.end() ? read(*item++, parts) : void()), ...); }, value);
        check_length(array.size(), size, expected);
    } else if constexpr (TextMap<T>) {
        value.clear();
        for (const auto& [key, item] : expect<Json::Object>(json, "a map")) read(item, value[std::string(key)]);
    } else if constexpr (List<T>) {
        const auto& array = expect<Json::Array>(json, "a sequence");
        value.clear();
        value.reserve(array.size());
        for (const Json& item : array) read(item, value.emplace_back());
    } else if constexpr (requires { parse_json_text(std::string_view(), value); }) {
        const auto& text = expect<Json::Text>(json, "a string");
        try {
            parse_json_text(text, value);
        } catch (const FoundationError& error) {
            throw JsonError(error.message);
        }
    } else if constexpr (describe::Enumeration<T>) {
        const Tagged tagged = read_tagged(json, describe::names<T>.list);
        refuse_content(tagged);
        // The place in the list serves as the enumerator's value, so the names must be listed in
        // the order of the values, from 0 without gaps.
        value = static_cast<T>(tagged.place);
    } else if constexpr (OpenEnumeration<T>) {
        using Enum = decltype(value.value);
        const Tagged tagged = read_tagged(json, describe::names<Enum>.list);
        value.value = static_cast<Enum>(tagged.place);
        // An open value needs content for `raw`. For the other names `raw` stays untouched, and
        // null is the only content allowed.
        if (!value.is_open()) return refuse_content(tagged);
        if (!tagged.content) fail_bare_name("newtype variant");
        read(*tagged.content, value.raw);
    } else if constexpr (describe::Union<T>) {
        const Tagged tagged = read_tagged(json, describe::alternatives<T>);
        with_alternative<T>(tagged.place, [&]<std::size_t I> {
            auto& content = value.template emplace<I>();
            using Content = std::remove_reference_t<decltype(content)>;
            constexpr bool named_fields = describe::Alternative<Content>;
            if (!tagged.content) fail_bare_name(named_fields ? "struct variant" : "newtype variant");
            if constexpr (named_fields)
                read_fields(record_type<Content>(), expect<Json::Object>(*tagged.content, "struct variant"), &content);
            else read(*tagged.content, content);
        });
    } else read_record(record_type<T>(), json, &value);
}

}  // namespace quirebox
