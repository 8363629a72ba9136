/*
 * Builds JSON Schema objects for records, enumerations, numbers and tagged contents, and joins
 * them into one document. schema_document starts at the table of the root type; the builders
 * register named types in one shared Schemas while they recurse. When that is done,
 * Schemas::document lifts the root definition to the top level, and ordered rearranges the keys of
 * the whole tree. So the builders may append keys in any convenient order, but nullable counts on
 * "type" being the first.
 */
#include "json/schema.h"

namespace quirebox {

Json with_text(Json schema, std::string_view text) {
    if (!text.empty()) schema.get<Json::Object>()->push_back({"description", text});
    return schema;
}

namespace {

// Puts the keys of a schema, and of every schema in it, into their fixed order.
Json ordered(Json json) {
    if (auto* list = json.get<Json::Array>())
        for (auto& item : *list) item = ordered(std::move(item));
    auto* schema = json.get<Json::Object>();
    if (!schema) return json;
    for (auto& [key, value] : *schema) {
        // The keys inside these two are names of fields and types, not keywords, so just their
        // values are ordered: a field called "title" keeps its place among the fields. A default
        // is a plain value and must stay as it was written.
        if (key == "properties" || key == "$defs") {
            for (auto& entry : *value.get<Json::Object>()) entry.value = ordered(std::move(entry.value));
        } else if (key != "default") value = ordered(std::move(value));
    }
    const auto rank = [](const Json::Member& entry) {
        static constexpr std::string_view first[] = {"$id",  "$schema", "title",     "description",
                                                     "type", "format",  "properties"};
        // A key outside the list ranks 7, since find then gives the end, and "$defs" ranks 8 and
        // goes last. The sort is stable, so "required" and "additionalProperties", both 7, stay as
        // they were added.
        return entry.key == "$defs"
                   ? std::size(first) + 1
                   : static_cast<std::size_t>(std::ranges::find(first, std::string_view(entry.key)) - first);
    };
    std::ranges::stable_sort(*schema, {}, rank);
    return json;
}

}  // namespace

Json schema_document(const describe::Operations& root) {
    Schemas schemas;
    root.schema(schemas);
    return ordered(std::move(schemas).document());
}

Json Schemas::document() && {
    Json::Object& definitions = *definitions_.get<Json::Object>();
    // A copy, because the definition may have to stay under "$defs" as well. There must be at
    // least one definition, so the root has to be a type that goes through refer.
    Json schema = definitions.front().value;
    auto& keys = *schema.get<Json::Object>();
    keys.push_back({"title", definitions.front().key});
    keys.push_back({"$schema", "https://json-schema.org/draft/2020-12/schema"});
    keys.push_back({"$defs", definitions.split(root_is_referred_to_ ? 0 : 1)});
    return schema;
}

Json number_schema(std::string_view type, std::string_view format, std::optional<std::uint64_t> max) {
    Json::Object schema{{"type", type}, {"format", format}};
    if (format.starts_with('u')) schema.push_back({"minimum", std::uint64_t{0}});
    if (max) schema.push_back({"maximum", *max});
    return schema;
}

Json nullable(Json schema) {
    // A reference has no "type" to widen, so it becomes one branch of an anyOf. Otherwise {"type":
    // "string"} turns into {"type": ["string", "null"]}.
    if (schema.find("$ref"))
        return Json::Object{{"anyOf", Json::Array{std::move(schema), Json::Object{{"type", "null"}}}}};
    Json& type = schema.get<Json::Object>()->front().value;
    type = Json::Array{std::move(type), "null"};
    return schema;
}

Json tagged_schema(describe::Name name, Json content) {
    Json::Object properties{{name.name, std::move(content)}};
    Json::Object schema{{"type", "object"},
                        {"properties", std::move(properties)},
                        {"required", Json::Array{name.name}},
                        {"additionalProperties", false}};
    return with_text(std::move(schema), name.text);
}

// The foundation's enumerations give no texts, and their schema does not list the names.
Json names_schema(std::span<const describe::Name> names, std::optional<Json> last_content) {
    if (names.front().text.empty()) return Json::Object{{"type", "string"}};
    Json::Array list;
    for (const auto& name : names)
        list.push_back(with_text(Json::Object{{"type", "string"}, {"const", name.name}}, name.text));
    if (last_content) list.back() = tagged_schema(names.back(), std::move(*last_content));
    return Json::Object{{"oneOf", std::move(list)}};
}

Json record_schema(const RecordType& type, Schemas& schemas) {
    using enum describe::Presence;
    Json::Object properties;
    Json::Array required_names;
    for (const auto& field : type.fields) {
        if (field.presence == unlisted) continue;
        Json schema = with_text(field.operations().schema(schemas), field.text);
        // The default is written by the field's own write function, so it has the form that the
        // value has in a written record.
        if (field.presence == defaulted)
            schema.get<Json::Object>()->push_back({"default", field.operations().write(member(type.initial, field))});
        if (field.presence == required) required_names.push_back(field.name);
        properties.push_back({field.name, std::move(schema)});
    }
    Json::Object schema{{"type", "object"}, {"properties", std::move(properties)}};
    if (!required_names.empty()) schema.push_back({"required", std::move(required_names)});
    return schema;
}

}  // namespace quirebox
