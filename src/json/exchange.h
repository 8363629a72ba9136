// The JSON exchange of the described types: RECORDs and UNIONs.
#pragma once

#include <optional>
#include <string>

#include "foundation/describe.h"
#include "json/value.h"

namespace quirebox {

class Schemas;

/// Leads from a value to what differs in it: ".runs[0].content.Text", or "" when the value itself does. None when
/// nothing differs.
using DifferencePath = std::optional<std::string>;

/// What the engines do with a value of one type. Fields are reached through it, so that a new
/// field costs a row in a table and no code.
struct describe::Operations {
    Json (*write)(const void* value);
    void (*read)(const Json& json, void* value);
    Json (*schema)(Schemas& schemas);
    bool (*equal)(const void* left, const void* right);
    DifferencePath (*difference)(const void* left, const void* right, std::string_view except);
};

template <class T>
Json to_json(const T& value) {
    return T::exchange().write(&value);
}

/// Throws JsonError.
template <class T>
T from_json(const Json& json) {
    T value{};
    T::exchange().read(json, &value);
    return value;
}

Json schema_document(const describe::Operations& root);

/// The JSON Schema document whose root is T.
template <class T>
Json json_schema() {
    return schema_document(T::exchange());
}

std::string first_difference(const describe::Operations& type, const void* left, const void* right,
                             std::string_view except);

/// The path of the first difference in the JSON tree, such as "$.runs[0].content.Text" or "$.runs (len 1 vs 2)"; empty
/// when the two are equal. Fields named `except` may differ wherever they stand.
template <class T>
std::string first_difference(const T& left, const T& right, std::string_view except = {}) {
    return first_difference(T::exchange(), &left, &right, except);
}

}  // namespace quirebox
