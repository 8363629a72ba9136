/*
 * Writes a record field by field from the table of its type, skipping fields that may be omitted
 * while they equal their initial value.
 */
#include "json/write.h"

namespace quirebox {

Json write_record(const RecordType& type, const void* record) {
    Json::Object object;
    object.reserve(type.fields.size());
    for (const auto& field : type.fields) {
        const void* value = member(record, field);
        if (omits_initial(field.presence) && field.operations().equal(value, member(type.initial, field))) continue;
        object.push_back({Json::Text::lasting(field.name), field.operations().write(value)});
    }
    return object;
}

}  // namespace quirebox
