/*
 * Fills described values from JSON trees and words the errors for what does not fit. read_record()
 * takes a record as an object or an array and hands each part to the `read` operation of its
 * field, which writes straight into the record's memory; a nested record comes back here the same
 * way. The number readers check kind and range, and read_tagged() finds the place of a name for
 * enumerations and unions. Nothing is kept between calls, and a misfit is thrown as a JsonError.
 */
#include "json/read.h"

#include <bitset>

#include "foundation/text.h"

namespace quirebox {

namespace {

std::string described(const Json& value) {
    switch (value.kind()) {
        case Json::Kind::text: return "string " + quoted(*value.get<Json::Text>());
        case Json::Kind::null: return "null";
        case Json::Kind::boolean: return "boolean `" + json_text(value) + "`";
        case Json::Kind::natural:
        case Json::Kind::negative: return "integer `" + json_text(value) + "`";
        case Json::Kind::real: return "floating point `" + float_text(*value.get<double>()) + "`";
        case Json::Kind::array: return "sequence";
        case Json::Kind::object: return "map";
    }
    return {};
}

[[noreturn]] void fail(std::string_view problem, std::string_view found, std::string_view expected) {
    throw JsonError(std::string(problem).append(found).append(", expected ").append(expected));
}

[[noreturn]] void fail_value(const Json& found, std::string_view expected) {
    fail("invalid value: ", described(found), expected);
}
[[noreturn]] void fail_length(std::size_t count, std::string_view expected) {
    fail("invalid length ", std::to_string(count), expected);
}

// An integer here has the right type but is out of range; anything else has the wrong type. For a
// u8, 300 is an `invalid value` and 3.0 an `invalid type`.
[[noreturn]] void fail_number(const Json& found, std::string_view expected) {
    const bool integer = found.get<std::uint64_t>() || found.get<std::int64_t>();
    integer ? fail_value(found, expected) : fail_type(found, expected);
}

[[noreturn]] void fail_name(std::string_view found, std::span<const describe::Name> names) {
    // One name stands alone, two are joined as `A` or `B`, and from three on the list reads one of
    // `A`, `B`, `C`.
    std::string list = names.size() > 2 ? "one of " : "";
    for (const auto& entry : names) {
        if (&entry != &names.front()) list += names.size() == 2 ? " or " : ", ";
        list.append("`").append(entry.name).append("`");
    }
    throw JsonError("unknown variant `" + std::string(found) + "`, expected " + list);
}

[[noreturn]] void fail_field(std::string_view problem, std::string_view field) {
    throw JsonError(std::string(problem).append(" field `").append(field).append("`"));
}

}  // namespace

void fail_type(const Json& found, std::string_view expected) { fail("invalid type: ", described(found), expected); }
void fail_bare_name(std::string_view expected) { fail("invalid type: ", "unit variant", expected); }

std::uint64_t read_unsigned(const Json& json, std::uint64_t max, std::string_view expected) {
    // A number below zero has another kind and fails here too, as does a real one, even if it is
    // whole.
    if (const auto* value = json.get<std::uint64_t>(); value && *value <= max) return *value;
    fail_number(json, expected);
}

std::int32_t read_signed(const Json& json) {
    using Limits = std::numeric_limits<std::int32_t>;
    if (const auto* value = json.get<std::uint64_t>(); value && *value <= Limits::max())
        return static_cast<std::int32_t>(*value);
    // The parser stores only numbers below zero in this kind, so for its trees the lower bound is
    // enough.
    if (const auto* value = json.get<std::int64_t>(); value && *value >= Limits::min())
        return static_cast<std::int32_t>(*value);
    fail_number(json, "i32");
}

double read_float(const Json& json, std::string_view expected) {
    if (const auto* value = json.get<double>()) return *value;
    if (const auto* value = json.get<std::uint64_t>()) return static_cast<double>(*value);
    if (const auto* value = json.get<std::int64_t>()) return static_cast<double>(*value);
    fail_type(json, expected);
}

HwpUnit read_length(const Json& json) {
    const std::int32_t value = read_signed(json);
    if (value >= HwpUnit::min && value <= HwpUnit::max) return {value};
    const auto text = [](std::int32_t number) { return std::to_string(number); };
    throw JsonError("HwpUnit out of range: " + text(value) + " (must be in [" + text(HwpUnit::min) + ", " +
                    text(HwpUnit::max) + "])");
}

void check_length(std::size_t count, std::size_t size, std::string_view expected) {
    // For a size of 4, three elements give `invalid length 3, expected an array of length 4`, and
    // five give `invalid length 5, expected fewer elements in array`.
    if (count != size) fail_length(count, count < size ? expected : "fewer elements in array");
}

Tagged read_tagged(const Json& json, std::span<const describe::Name> names) {
    const auto* name = json.get<Json::Text>();
    const Json* content = nullptr;
    if (!name) {
        const auto& object = expect<Json::Object>(json, "string or map");
        if (object.size() != 1) fail_value(json, "map with a single key");
        name = &object.front().key;
        content = &object.front().value;
    }
    const auto place = std::ranges::find(names, std::string_view(*name), &describe::Name::name);
    if (place == names.end()) fail_name(*name, names);
    return {static_cast<std::size_t>(place - names.begin()), content};
}

void refuse_content(const Tagged& tagged) {
    // {"Name": null} counts as the bare name.
    if (tagged.content && !tagged.content->is_null()) fail_type(*tagged.content, "unit");
}

void read_fields(const RecordType& type, const Json::Object& object, void* record) {
    const auto& fields = type.fields;
    // One bit for each field by its number, so a record type may exchange no more than 64.
    std::bitset<64> seen;
    std::size_t next = 0;  // keys mostly come in declared order: look there first
    for (const auto& [key, value] : object) {
        if (next == fields.size() || fields[next].name != key)
            next = static_cast<std::size_t>(std::ranges::find(fields, std::string_view(key), &describe::Field::name) -
                                            fields.begin());
        // A key that no field has is ignored. `next` stays at the end then, so the following key
        // is searched from the start.
        if (next == fields.size()) continue;
        if (seen[next]) fail_field("duplicate", key);
        fields[next].operations().read(value, member(record, fields[next]));
        seen.set(next++);
    }
    // Checked last, so that a fault within a field that is present is reported first. An absent
    // field that is not required keeps the value that the record held before the call.
    for (std::size_t i = 0; i < fields.size(); ++i)
        if (!seen[i] && fields[i].presence == describe::Presence::required) fail_field("missing", fields[i].name);
}

void read_record(const RecordType& type, const Json& json, void* record) {
    if (const auto* object = json.get<Json::Object>()) return read_fields(type, *object, record);
    const std::string expected = "struct " + std::string(type.name_in_errors);
    const auto& array = expect<Json::Array>(json, expected);
    const std::size_t count = type.fields.size();
    // Goes through the fields, not the elements, to find those that a short array leaves out: each
    // must be one that may_end_before() allows. Two elements for three required fields fail with
    // `invalid length 2` and an expected text that ends in `with 3 elements`.
    for (std::size_t i = 0; i < count; ++i) {
        const auto& field = type.fields[i];
        if (i < array.size()) field.operations().read(array[i], member(record, field));
        else if (!may_end_before(field.presence))
            fail_length(i, expected + " with " + std::to_string(count) + (count == 1 ? " element" : " elements"));
    }
    if (array.size() > count) fail_length(array.size(), "fewer elements in array");
}

}  // namespace quirebox
