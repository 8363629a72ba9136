// Each edit, with arguments that suit the package at hand.
#include "harness.h"
#include "ops/fields.h"
#include "ops/fill.h"
#include "ops/insert_delete_para.h"
#include "ops/patch.h"
#include "ops/restyle.h"
#include "ops/set_cell.h"
#include "ops/stamp.h"
#include "ops/to_json.h"

namespace quirebox::fuzz {
namespace {

// Runs one of ten edits on a package, chosen by a number from the caller. Fixed arguments serve
// the simple edits, while the helpers first ask the package for its fields, its exported section
// or its stamp plan and build arguments from the answer. The text has markup characters and
// Hangul, so that writing it into XML takes escaping and multibyte characters.
constexpr const char* new_text = "새 <글> & more";

ops::Output fill_all(ops::Bytes package) {
    const Json report = ops::fields(package);
    std::map<std::string, std::string> values;
    // Fields without a textual name are passed over, and those that share a name share one entry.
    for (const Json& field : *report.find("fields")->get<Json::Array>())
        if (const auto* name = field.find("name")->get<Json::Text>()) values[std::string(*name)] = new_text;
    return ops::fill(package, values);
}

// Walks the whole tree and replaces each string under a "Text" key, in place. A "Text" that holds
// an object or array is searched like other values; remaining scalars stay as they are.
void change_texts(Json& tree) {
    if (auto* array = tree.get<Json::Array>())
        for (Json& item : *array) change_texts(item);
    if (auto* object = tree.get<Json::Object>())
        for (auto& [key, value] : *object) {
            if (std::string_view(key) == "Text" && value.get<Json::Text>()) value = new_text;
            else change_texts(value);
        }
}

ops::Output patch_all(ops::Bytes package) {
    Json report = ops::export_section(package, 0, false);
    change_texts(*report.find("section"));
    return ops::patch(package, 0, json_text(*report.find("section")));
}

ops::Output stamp_all(ops::Bytes package) {
    Json plan = ops::stamp_plan(package);
    // Shared by both calls of specs, so the cells go on counting where the texts stopped and names
    // stay unique.
    int count = 0;
    const auto specs = [&](std::string_view list, std::initializer_list<std::string_view> keys) {
        Json::Array all;
        for (const Json& candidate : *plan.find(list)->get<Json::Array>()) {
            Json::Object spec;
            for (const std::string_view key : keys) spec.push_back({key, *candidate.find(key)});
            const std::string name = std::to_string(++count);
            // The first name gives {"field": {"hint": "h", "name": "1"}}; names are digits and
            // need no escaping.
            spec.push_back({"action", parse_json(R"({"field": {"hint": "h", "name": ")" + name + "\"}}")});
            all.push_back(std::move(spec));
        }
        return all;
    };
    Json::Object map;
    for (const char* key : {"schema_version", "source_sha256"}) map.push_back({key, *plan.find(key)});
    map.push_back({"text", specs("text", {"section", "path", "span", "marker"})});
    map.push_back({"cells", specs("cells", {"table", "at"})});
    return ops::stamp(package, {json_text(std::move(map))}, true);
}

// Lambdas without captures convert to function pointers, so they can stand beside the named
// helpers. Inserting or moving an entry changes which edit a given choice selects.
constexpr ops::Output (*edits[])(ops::Bytes) = {
    fill_all,
    patch_all,
    stamp_all,
    [](ops::Bytes package) { return ops::restyle(package, "default"); },
    [](ops::Bytes package) { return ops::set_cell(package, 0, "0,0", {}, {}, new_text, {}); },
    [](ops::Bytes package) { return ops::set_cell(package, 0, {}, "A", {}, "", {}); },
    [](ops::Bytes package) { return ops::insert_para(package, 0, 0, {{new_text}}, true); },
    [](ops::Bytes package) { return ops::insert_para(package, 0, 1, {{new_text}}, false); },
    [](ops::Bytes package) { return ops::delete_para(package, 0, {0}); },
    [](ops::Bytes package) { return ops::delete_para(package, 0, {1}); },
};

}  // namespace

void try_an_edit(ops::Bytes package, std::size_t choice) {
    // The remainder keeps any choice within the table: 23 % 10 = 3 selects the restyle.
    try_writing([&] { return edits[choice % std::size(edits)](package); });
}

}  // namespace quirebox::fuzz
