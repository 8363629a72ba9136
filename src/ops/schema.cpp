/*
 * Gives the JSON Schema of one of three exchange trees, chosen by name. The schema is generated
 * from the C++ type and then completed with the `addr` property of table cells, which the types do
 * not have.
 */
#include "ops/schema.h"

#include "core/exchange.h"
#include "json/exchange.h"
#include "ops/error.h"

namespace quirebox::ops {

namespace {

// The writer adds the place of a cell to the finished tree, so the model and its description do not know it.
void add_cell_address(Json& schema) {
    const Json number = Json::Object{{"type", "integer"}, {"format", "uint32"}, {"minimum", std::uint64_t{0}}};
    // `row` and `col` are both required inside `addr`, but `addr` itself is not put on the cell's
    // required list, so a cell may go without it.
    Json address = Json::Object{
        {"description",
         "Pre-merge logical grid anchor of this cell (0-based), added by to-json when the table tiles a well-formed "
         "grid. Optional on import: absent = unchecked, present = must match the derived grid."},
        {"type", "object"},
        {"properties", Json::Object{{"row", number}, {"col", number}}},
        {"required", Json::Array{"row", "col"}},
    };
    // The path is followed without checks: a kind added to the table below must have a TableCell
    // under "$defs" with properties.
    schema.find("$defs")
        ->find("TableCell")
        ->find("properties")
        ->get<Json::Object>()
        ->push_back({"addr", std::move(address)});
}

}  // namespace

Json schema(std::string_view kind) {
    static constexpr struct {
        std::string_view name;
        Json (*schema)();
    } kinds[] = {
        {"document", json_schema<Document>},
        {"exported-document", json_schema<ExportedDocument>},
        {"exported-section", json_schema<ExportedSection>},
    };
    for (const auto& known : kinds) {
        if (known.name != kind) continue;
        // A fresh tree for this call, so `addr` is added to it once.
        Json schema = known.schema();
        add_cell_address(schema);
        return schema;
    }
    // The names are written out here, so a new kind has to be added to this text too.
    throw invalid_input("unknown schema type '" + std::string(kind) +
                        "' — available types: document, exported-document, exported-section");
}

}  // namespace quirebox::ops
