/*
 * Turns the JSON text of a stamp map into a StampRequest. The outermost value decides the form: an
 * array is read as text specs alone, an object as a whole request whose envelope is then checked.
 * The exchange() functions near the end put stricter readers in place of the usual ones, so nested
 * records are checked while they are read. Faults found by the JSON layer leave parse_stamp_map as
 * EditError, like those found by the checks here.
 */
#include "hwpx/edit/stamp/map.h"

#include <algorithm>

#include "foundation/text.h"
#include "hwpx/edit/error.h"
#include "json/engines.h"
#include "xml/characters.h"

namespace quirebox {
namespace {

/// For records in which a misspelt key must not go unnoticed. A fault in a value before that key comes first.
template <class Record>
void read_closed(const Json& json, void* record) {
    const RecordType& type = record_type<Record>();
    const auto* object = json.get<Json::Object>();
    const auto field_of = [&](const Json::Member& it) {
        return std::ranges::find(type.fields, std::string_view(it.key), &describe::Field::name);
    };
    const auto is_known = [&](const Json::Member& it) { return field_of(it) != type.fields.end(); };
    // Anything but an object, and an object whose keys are all known, goes to the usual reader,
    // which reports its own faults.
    if (!object || std::all_of(object->begin(), object->end(), is_known)) return read_record(type, json, record);

    const Json::Member* it = object->begin();
    // Some key is unknown here, so the loop ends at it. The values before it are read only so that
    // a fault in them throws first.
    for (; is_known(*it); ++it) field_of(*it)->operations().read(it->value, member(record, *field_of(*it)));
    // Two fields read as "expected `start` or `end`", any other number as "expected one of
    // `table`, `at`, `label`, `action`".
    const bool are_two = type.fields.size() == 2;
    std::string names;
    for (const describe::Field& field : type.fields)
        names.append(names.empty() ? "`" : are_two ? " or `" : ", `").append(field.name).append("`");
    throw JsonError("unknown field `" + std::string(it->key) + "`, expected " + (are_two ? "" : "one of ") + names);
}

// Only an array that is too short is handled here. For [5] the 5 is read first, so that a fault in
// it comes before the one about length; then 1 is checked against 2.
void read_span(const Json& json, void* span) {
    const auto* array = json.get<Json::Array>();
    if (!array || array->size() >= 2) return read_closed<TextSpan>(json, span);
    for (const Json& start : *array) read(start, static_cast<TextSpan*>(span)->start);
    check_length(array->size(), 2, "struct Range");
}

template <class Field>
void read_action(const Json& json, void* action) {
    static constexpr describe::Name names[] = {{"field"}, {"ignore"}};
    const Tagged tagged = read_tagged(json, names);
    // "ignore" leaves `field` empty, which is how the rest of the code tells it from a field to be
    // made.
    if (names[tagged.place].name == "ignore") return refuse_content(tagged);
    if (!tagged.content) fail_bare_name("struct variant");
    // The field is created first and then filled in place.
    read_fields(record_type<Field>(), expect<Json::Object>(*tagged.content, "struct variant"),
                &static_cast<StampAction<Field>*>(action)->field.emplace());
}

/// The JSON form of a record, but for how it is read.
template <class Record, auto reader = read_closed<Record>>
const describe::Operations& operations_with() {
    static const describe::Operations operations = [] {
        describe::Operations usual = make_operations<Record>();
        usual.read = reader;
        return usual;
    }();
    return operations;
}

void check_envelope(const StampRequest& map) {
    using enum ErrorCode;
    // Only a map in the object form comes here, so an object that claims version 1 is refused as
    // well.
    if (map.schema_version != StampRequest::current_version)
        throw EditError(INVALID_STAMP_MAP, "unsupported stamp map schema_version {} (expected {})", map.schema_version,
                        StampRequest::current_version);
    const std::string_view digest = map.source_sha256;
    // The length is checked along with the digits, since 63 valid digits would pass the search
    // alone. Capitals are allowed, as check_source compares without regard to case.
    if (digest.size() != 64 || digest.find_first_not_of("0123456789abcdefABCDEF") != digest.npos)
        throw EditError(INVALID_STAMP_MAP, "source_sha256 must be 64 hex chars, got {}", quirebox::quoted(digest));
    // Cells to be ignored have no field and are passed over. A text spec may go without a hint,
    // because its marker stands in.
    for (const CellStampSpec& spec : map.cells)
        if (const auto& field = spec.action.field; field && trimmed(field->hint).empty())
            throw EditError(INVALID_STAMP_MAP,
                            "cell spec {}: hint must not be blank (empty cells have no marker to fall back on)",
                            quirebox::quoted(field->name));
}

/// Refuses the characters that XML does not allow, and those of `changed`.
void check_characters(std::string_view what, std::string_view text, std::string_view changed) {
    for (std::string_view rest = text; !rest.empty();) {
        // Takes one character at a time, and at least one byte: a size of 0 would otherwise keep
        // the loop from ending.
        const std::string_view character = rest.substr(0, std::max<std::size_t>(character_size(rest), 1));
        // A character that is stripped down to nothing is one that XML does not allow.
        if (changed.contains(character) || strip_xml_invalid_chars(character).empty())
            throw EditError(ErrorCode::INVALID_STAMP_MAP, "field {} {} cannot hold the character {}", what,
                            quirebox::quoted(excerpt(text)), quirebox::quoted(character));
        rest.remove_prefix(character.size());
    }
}

/// A name becomes an attribute, where tabs and line ends turn into blanks. A hint becomes text, whose lines end in
/// "\n".
void check_fields(const auto& specs) {
    for (const auto& spec : specs) {
        const auto& field = spec.action.field;
        if (!field) continue;
        check_characters("name", field->name, "\t\n\r");
        // The hint is optional for texts but not for cells; going through an optional view serves
        // both, and a missing hint passes as empty.
        check_characters("hint", std::optional<std::string_view>(field->hint).value_or(""), "\r");
    }
}

}  // namespace

template <class Field>
const describe::Operations& StampAction<Field>::exchange() {
    static constexpr describe::Operations operations{.read = read_action<Field>};  // no report shows one
    return operations;
}

EXCHANGE(StampSpec);
const describe::Operations& TextSpan::exchange() { return operations_with<TextSpan, read_span>(); }
const describe::Operations& CellLabelClaim::exchange() { return operations_with<CellLabelClaim>(); }
const describe::Operations& CellStampSpec::exchange() { return operations_with<CellStampSpec>(); }
const describe::Operations& StampRequest::exchange() { return operations_with<StampRequest>(); }

// The try covers the whole body, so JsonError from parsing and from reading alike becomes
// INVALID_STAMP_MAP.
StampRequest parse_stamp_map(std::string_view text) try {
    const Json json = parse_json(text);
    StampRequest map;
    // An array sets no version, so the default of 1 stands and is_legacy() holds. It carries no
    // digest, hence no envelope check.
    if (json.get<Json::Array>()) {
        read(json, map.text);
    } else if (json.get<Json::Object>()) {
        read(json, map);
        check_envelope(map);
    } else {
        throw EditError(ErrorCode::INVALID_STAMP_MAP,
                        "stamp map must be a spec array (legacy) or a versioned object (v2)");
    }
    // Runs for both forms; the cells of a legacy map are simply empty.
    check_fields(map.text);
    check_fields(map.cells);
    return map;
} catch (const JsonError& error) {
    throw EditError(ErrorCode::INVALID_STAMP_MAP, "stamp map parse error: {}", error.message);
}

}  // namespace quirebox
