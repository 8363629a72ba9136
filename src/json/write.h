// The JSON form of every kind of type.
#pragma once

#include <cmath>

#include "json/engine.h"

namespace quirebox {

// `record` must point to an object of the type that `type` describes, as its fields are reached
// without any type check.
Json write_record(const RecordType& type, const void* record);

/// `name` must last.
inline Json tagged(std::string_view name, Json content) {
    Json::Object object;
    object.reserve(1);
    object.push_back({Json::Text::lasting(name), std::move(content)});
    return object;
}

/// A part of a value, through the table of its type.
template <class T>
Json write(const T& part) {
    return describe::operations<T>().write(&part);
}

// Parts go back through write, so nested values recurse by their own tables. An empty optional
// becomes null, and so do NaN and the infinities, for which JSON has no number.
template <class T>
Json write_value(const T& value) {
    // bool has to be caught here: it also counts as an unsigned integral type and would come out
    // as a number.
    if constexpr (std::same_as<T, bool> || std::same_as<T, std::string>) return value;
    else if constexpr (std::unsigned_integral<T>) return std::uint64_t{value};
    else if constexpr (std::signed_integral<T>) return std::int64_t{value};
    else if constexpr (std::floating_point<T>) return std::isfinite(value) ? Json(double{value}) : Json();
    else if constexpr (NamedNumber<T>) return write(value.value);
    else if constexpr (Optional<T>) return value ? write(*value) : Json();
    else if constexpr (Boxed<T>) return write(*value);
    else if constexpr (Pair<T>) return Json::Array{write(value.first), write(value.second)};
    else if constexpr (TextMap<T>) {
        // The keys belong to the map, which may be gone before the JSON is, so they are not marked
        // as lasting.
        Json::Object object;
        for (const auto& [key, item] : value) object.push_back({key, write(item)});
        return object;
    } else if constexpr (List<T> || FixedArray<T>) {
        Json::Array array;
        array.reserve(value.size());
        for (const auto& item : value) array.push_back(write(item));
        return array;
    } else if constexpr (describe::Enumeration<T>) return Json::Text::lasting(describe::name_of(value));
    else if constexpr (OpenEnumeration<T>) {
        // A listed value is just its name; an open one is an object with the name as its single
        // key and the raw part below it.
        return value.is_open() ? tagged(describe::name_of(value.value), write(value.raw)) : write(value.value);
    } else if constexpr (describe::Union<T>) {
        Json json;
        with_alternative<T>(value.index(), [&]<std::size_t I> {
            json = tagged(describe::alternatives<T>[I].name, write(*std::get_if<I>(&value)));
        });
        return json;
    } else {
        static_assert(describe::HasFields<T>, "this type has no JSON form: describe it, or teach the engines its kind");
        return write_record(record_type<T>(), &value);
    }
}

}  // namespace quirebox
