/*
 * Builds the manifest by joining the fields found in the output with the stamps that made them.
 * Origins are first gathered by field name, then each field takes the one under its own name.
 * Fields that were there before are listed too, without a "stamp" entry.
 */
#include "hwpx/edit/stamp/manifest.h"

#include <map>

#include "foundation/sha256.h"
#include "json/write.h"

namespace quirebox {
namespace {

Json origin_of(const StampedText& stamp) {
    return Json::Object{{"pattern", "builtin:" + std::string(describe::name_of(stamp.pattern))},
                        {"marker", stamp.marker},
                        {"source_location", stamp.path},
                        {"span", Json::Array{stamp.span.start, stamp.span.end}}};
}

Json origin_of(const StampedCell& stamp) {
    Json::Object origin{{"table", stamp.table}, {"at", to_json(stamp.at)}};
    if (stamp.label) origin.push_back({"label", to_json(*stamp.label)});
    return origin;
}

}  // namespace

Json build_stamp_manifest(std::string_view source, const StampRequest& map, const StampedPackage& stamped,
                          const std::vector<FieldRecord>& fields) {
    // The keys are views of names held by `stamped`, which outlives this map.
    std::map<std::string_view, Json> origins;
    // Version 1 has text stamps alone, so their origin stands untagged; version 2 needs the tag to
    // tell text from cells.
    for (const StampedText& stamp : stamped.text.stamped)
        origins[stamp.name] = map.is_legacy() ? origin_of(stamp) : tagged("text", origin_of(stamp));
    for (const StampedCell& stamp : stamped.cells.stamped) origins[stamp.name] = tagged("cell", origin_of(stamp));

    Json::Array list;
    for (const FieldRecord& field : fields) {
        Json entry = to_json(field);
        // Moving the origin out presumes that one field at most bears a stamped name, which
        // check_stamped_fields in the stamper enforces.
        if (const auto origin = field.name ? origins.find(*field.name) : origins.end(); origin != origins.end())
            entry.get<Json::Object>()->push_back({"stamp", std::move(origin->second)});
        list.push_back(std::move(entry));
    }
    Json::Object manifest{{"schema_version", map.schema_version},
                          {"source_sha256", sha256_hex(source)},
                          {"output_sha256", sha256_hex(stamped.output.bytes)}};
    manifest.push_back({"fields", std::move(list)});
    return manifest;
}

}  // namespace quirebox
