// The JSON Schema (draft 2020-12) of every kind of type.
#pragma once

#include "json/engine.h"

namespace quirebox {

Json with_text(Json schema, std::string_view text);

/// Collects the named definitions while schemas are built.
class Schemas {
public:
    /// A reference to the definition of a type, which `build` makes when the name is new.
    template <class Build>
    Json refer(describe::Name type, Build build) {
        // Adding the name before its definition is built keeps the root in front: the types found
        // inside it are appended after it.
        Json::Object& definitions = *definitions_.get<Json::Object>();
        if (!definitions_.find(type.name)) {
            definitions.push_back({type.name, {}});  // holds the place: the type may meet itself
            // Building may add further definitions to the same object, so the entry is looked up
            // again by name afterwards instead of being held by reference across the call.
            Json definition = with_text(build(), type.text);
            *definitions_.find(type.name) = std::move(definition);
        } else if (definitions.front().key == type.name) root_is_referred_to_ = true;
        return Json::Object{{"$ref", "#/$defs/" + std::string(type.name)}};
    }

    /// The document whose root is the type that was referred to first.
    Json document() &&;

private:
    // In the order of first reference, so the front entry is the root that document lifts out.
    Json definitions_ = Json::Object();
    // Set when the root's name comes up again, for example in a node type that holds a list of
    // such nodes. The root then keeps its entry under "$defs", so that those references lead
    // somewhere.
    bool root_is_referred_to_ = false;
};

Json number_schema(std::string_view type, std::string_view format, std::optional<std::uint64_t> max = {});
// The schema must either hold a "$ref" or have "type" as its first key, whose value is replaced.
Json nullable(Json schema);
Json tagged_schema(describe::Name name, Json content);
Json names_schema(std::span<const describe::Name> names, std::optional<Json> last_content = {});
Json record_schema(const RecordType& type, Schemas& schemas);

/// A part of a schema, through the table of its type.
template <class T>
Json schema(Schemas& schemas) {
    return describe::operations<T>().schema(schemas);
}

// The first case that fits decides. Named numbers, enumerations, unions and ordinary records
// become references, which is what ends the recursion for a type that contains itself; the other
// kinds are written in place.
template <class T>
Json schema_of(Schemas& schemas) {
    // The two narrow unsigned types state their largest value, 255 and 65535. The wider integers
    // leave the upper bound to the format.
    if constexpr (std::same_as<T, bool>) return Json::Object{{"type", "boolean"}};
    else if constexpr (std::same_as<T, std::string>) return Json::Object{{"type", "string"}};
    else if constexpr (std::same_as<T, std::uint8_t>) return number_schema("integer", "uint8", 255);
    else if constexpr (std::same_as<T, std::uint16_t>) return number_schema("integer", "uint16", 65535);
    else if constexpr (std::same_as<T, std::uint32_t>) return number_schema("integer", "uint32");
    else if constexpr (std::same_as<T, std::uint64_t>) return number_schema("integer", "uint");
    else if constexpr (std::same_as<T, std::int32_t>) return number_schema("integer", "int32");
    else if constexpr (std::floating_point<T>) return number_schema("number", sizeof(T) == 4 ? "float" : "double");
    else if constexpr (NamedNumber<T>) {
        const auto build = [] { return number_schema("integer", T::form.format); };
        return schemas.refer({T::form.name, T::form.text}, build);
    } else if constexpr (Optional<T>) return nullable(schema<typename T::value_type>(schemas));
    else if constexpr (Boxed<T>) return schema<typename T::value_type>(schemas);
    else if constexpr (Pair<T>) {
        Json::Array items{schema<typename T::first_type>(schemas), schema<typename T::second_type>(schemas)};
        // prefixItems alone would admit shorter and longer arrays; the two equal bounds demand
        // exactly two elements.
        return Json::Object{{"type", "array"},
                            {"prefixItems", std::move(items)},
                            {"minItems", std::uint64_t{2}},
                            {"maxItems", std::uint64_t{2}}};
    } else if constexpr (FixedArray<T>) {
        // The length is part of the type, so an array of 3 gets 3 as both its lower and its upper
        // bound.
        const std::uint64_t size = std::tuple_size_v<T>;
        return Json::Object{{"type", "array"},
                            {"items", schema<typename T::value_type>(schemas)},
                            {"minItems", size},
                            {"maxItems", size}};
    } else if constexpr (TextMap<T>)
        return Json::Object{{"type", "object"}, {"additionalProperties", schema<typename T::mapped_type>(schemas)}};
    else if constexpr (List<T>)
        return Json::Object{{"type", "array"}, {"items", schema<typename T::value_type>(schemas)}};
    else if constexpr (describe::Enumeration<T>) {
        constexpr auto& names = describe::names<T>;
        return schemas.refer(names.type, [&] { return names_schema(names.list); });
    } else if constexpr (OpenEnumeration<T>) {
        constexpr auto& names = describe::names<decltype(T::value)>;
        // The schema of the raw part becomes the content under the last name, to match
        // write_value, which writes an open value as an object with the raw part under a name.
        return schemas.refer(names.type, [&] { return names_schema(names.list, schema<decltype(T::raw)>(schemas)); });
    } else if constexpr (describe::Union<T>) {
        return schemas.refer(T::heading, [&] {
            Json::Array list;
            for (std::size_t i = 0; i < describe::alternatives<T>.size(); ++i) {
                // The index is known only at run time, but the type of the content needs a
                // constant; with_alternative supplies it as I.
                with_alternative<T>(i, [&]<std::size_t I> {
                    using Content = std::variant_alternative_t<I, typename T::variant>;
                    list.push_back(tagged_schema(describe::alternatives<T>[I], schema<Content>(schemas)));
                });
            }
            // Each entry demands its own name as a key and admits no other, so a value fits
            // exactly one of them as long as the names differ.
            return Json::Object{{"oneOf", std::move(list)}};
        });
    } else if constexpr (describe::Alternative<T>) return record_schema(record_type<T>(), schemas);
    else return schemas.refer(T::heading, [&] { return record_schema(record_type<T>(), schemas); });
}

}  // namespace quirebox
