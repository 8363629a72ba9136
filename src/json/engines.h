// Joins the engines. Only the source files that hold EXCHANGE lines include this.
#pragma once

#include "json/difference.h"
#include "json/read.h"
#include "json/schema.h"
#include "json/write.h"

namespace quirebox {

template <class T>
bool are_equal(const void* left, const void* right) {
    return *static_cast<const T*>(left) == *static_cast<const T*>(right);
}

template <class T>
const describe::Operations& make_operations() {
    static constexpr describe::Operations operations{
        .write = [](const void* value) { return write_value(*static_cast<const T*>(value)); },
        .read = [](const Json& json, void* value) { read_value(json, *static_cast<T*>(value)); },
        .schema = schema_of<T>,
        .equal = are_equal<T>,
        .difference =
            [](const void* left, const void* right, std::string_view except) {
                return value_difference(*static_cast<const T*>(left), *static_cast<const T*>(right), except);
            },
    };
    return operations;
}

/// Of a type that is only kept: a difference within it has no path.
template <class T>
const describe::Operations& make_kept_operations() {
    static constexpr describe::Operations operations{
        .equal = are_equal<T>,
        .difference = [](const void* left, const void* right, std::string_view) -> DifferencePath {
            if (are_equal<T>(left, right)) return {};
            return "";
        },
    };
    return operations;
}

template <class T, bool Exchanged>
const describe::Operations& describe::operations() {
    if constexpr (!Exchanged) return make_kept_operations<T>();
    else if constexpr (requires { T::exchange(); }) return T::exchange();
    else return make_operations<T>();
}

/// Gives a RECORD or UNION its JSON form. Each needs this line once.
#define EXCHANGE(Type)                                                               \
    const describe::Operations& Type::exchange() { return make_operations<Type>(); } \
    static_assert(true)

}  // namespace quirebox
