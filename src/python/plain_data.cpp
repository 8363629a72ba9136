/*
 * Reads loosely typed Python data: nested values as JSON text, and batches of cell edits from
 * mappings or data class instances. Both paths copy a container's items into owned references
 * before converting them, and use one tree builder. Python failures travel as Raised with the
 * exception already set, while a JsonError from a cell edit becomes a ValueError at the entry
 * point. The last function instead rewrites an exception that is already set, so that its message
 * names the parameter.
 */
#include "python/plain_data.h"

#include <cmath>
#include <utility>

#include "json/read.h"

namespace quirebox::python {
namespace {

// ---- Collections

[[noreturn]] void unsupported(PyObject* object) {
    PyErr_Format(PyExc_TypeError, "unsupported type %.200s", Py_TYPE(object)->tp_name);
    throw Raised();
}

bool is_bytes(PyObject* object) { return PyBytes_Check(object) || PyByteArray_Check(object); }

bool is_mapping(PyObject* object) { return PyDict_Check(object) || is_collection(object, "Mapping"); }

/// Of a sequence or a set.
std::vector<Object> elements_of(PyObject* object) {
    const bool is_list = PyList_Check(object) || PyAnySet_Check(object) || is_collection(object, "Sequence");
    if (!is_list) unsupported(object);
    // The copy into a new list keeps the walk steady even if converting an element runs Python
    // code that changes the original.
    return items_of(own(PySequence_List(object)).get());
}

using Entries = std::vector<std::pair<Object, Object>>;

Entries entries_of(PyObject* mapping) {
    std::vector<Object> keys = items_of(own(PyMapping_Keys(mapping)).get());
    std::vector<Object> values = items_of(own(PyMapping_Values(mapping)).get());
    Entries entries;
    // Keys and values come from two separate calls, which a mapping written in Python may answer
    // with different lengths; the surplus is dropped.
    for (std::size_t i = 0; i < std::min(keys.size(), values.size()); ++i)
        entries.emplace_back(std::move(keys[i]), std::move(values[i]));
    return entries;
}

/// Null when the object is no instance of a data class.
Object data_class_fields(PyObject* object) {
    if (PyDict_CheckExact(object)) return {};
    Object fields{PyObject_GetAttrString(object, "__dataclass_fields__")};
    // Only a missing attribute means that this is no data class; any other exception from the
    // lookup goes on to the caller.
    if (!fields && !PyErr_ExceptionMatches(PyExc_AttributeError)) throw Raised();
    PyErr_Clear();
    return fields;
}

/// Of a mapping or an instance of a data class.
Entries record_entries(PyObject* record) {
    const Object fields = data_class_fields(record);
    if (fields ? !PyDict_Check(fields.get()) : !is_mapping(record)) unsupported(record);
    if (!fields) return entries_of(record);
    const Object values = own(PyObject_GetAttrString(record, "__dict__"));
    Entries entries = entries_of(fields.get());
    // The entries first hold the field descriptors of the class. Each is replaced by the
    // instance's own value, so the names keep the order of the fields.
    for (auto& [name, value] : entries) value = own(PyObject_GetItem(values.get(), name.get()));
    return entries;
}

template <class T>
T read_as(PyObject* object) {
    T value{};
    read(object, value);
    return value;
}

/// Lives as long as the key.
std::string_view key_text(const Object& key) {
    if (PyUnicode_Check(key.get())) return read_as<std::string_view>(key.get());
    PyErr_SetString(PyExc_TypeError, "dict keys must have type str");
    throw Raised();
}

// ---- Trees

Json integer_of(PyObject* object) {
    int overflow = 0;
    const long long number = PyLong_AsLongLongAndOverflow(object, &overflow);
    // 9223372036854775808, one more than a long long holds, sets `overflow` and is read as
    // unsigned instead. A number below the signed range takes the same path.
    return overflow == 0 ? Json(number) : Json(read_as<std::uint64_t>(object));
}

/// A list may hold itself. The tree ends at the first value that lies deeper than the JSON parser follows, which then
/// says so.
struct TreeMaker {
    static constexpr int deepest = 128;
    bool takes_any_data = false;  ///< bytes and keys of other types, where they are only passed over
    bool is_cut = false;

    Json make(PyObject* object, int depth = 0) {
        // Once set, the flag turns every later value into null. Depth alone would not be enough: a
        // list that holds itself twice would double the work at each of the 128 levels.
        is_cut |= depth > deepest;
        if (object == Py_None || is_cut) return {};
        // Must come before the integer test, since bool is a subclass of int and True would become
        // 1.
        if (PyBool_Check(object)) return object == Py_True;
        if (PyLong_Check(object)) return integer_of(object);
        // JSON has no NaN or infinity, so these become null.
        if (PyFloat_Check(object))
            return std::isfinite(PyFloat_AS_DOUBLE(object)) ? Json(PyFloat_AS_DOUBLE(object)) : Json();
        // Must come before the sequence branch, since each element of a str is itself a str.
        if (PyUnicode_Check(object)) return read_as<std::string_view>(object);
        if (is_bytes(object) && !takes_any_data) unsupported(object);
        if (is_bytes(object)) return Json::Array();
        if (!PyList_Check(object) && is_mapping(object)) return make_object(object, depth);
        Json::Array array;
        for (const Object& element : elements_of(object)) array.push_back(make(element.get(), depth + 1));
        return array;
    }

    Json make_object(PyObject* mapping, int depth) {
        Json::Object members;
        for (const auto& [key, value] : entries_of(mapping)) {
            // The value is walked although its result is dropped, so an unsupported type inside it
            // still raises.
            if (takes_any_data && !PyUnicode_Check(key.get())) make(value.get(), depth + 1);
            else members.push_back({key_text(key), make(value.get(), depth + 1)});
        }
        return members;
    }
};

// ---- Cell edits

/// Nothing for a key that names no target.
std::optional<CellTarget> read_target(std::string_view key, const Json& value) {
    if (key == "at") return from_json<GridCoord>(value);
    if (key != "right_of" && key != "below") return {};
    return LabelTarget{key == "below" ? LabelTarget::Below : LabelTarget::RightOf,
                       std::string(expect<Json::Text>(value, "a string"))};
}

template <class T>
void read_once(std::string_view key, PyObject* object, std::optional<T>& value) {
    if (value) throw JsonError("duplicate field `" + std::string(key) + "`");
    read(object, value.emplace());
}

/// The first key that names a target counts. Throws JsonError for a fault that is not one of types.
CellEditSpec read_spec(PyObject* record) {
    std::optional<std::uint64_t> table;
    std::optional<std::string> text;
    Json::Object others;
    for (const auto& [name, value] : record_entries(record)) {
        const std::string_view key = key_text(name);
        // Other keys are only collected here, so a missing table or text is reported before a
        // malformed target.
        if (key == "table") read_once(key, value.get(), table);
        else if (key == "text") read_once(key, value.get(), text);
        else others.push_back({key, TreeMaker{.takes_any_data = true}.make(value.get())});
    }
    if (!table) throw JsonError("missing field `table`");
    if (!text) throw JsonError("missing field `text`");
    // With "right_of" before "below" in the record, the cell is found by "right_of", and "below"
    // is never interpreted.
    for (const auto& [key, value] : others)
        if (auto target = read_target(key, value)) return {*table, std::move(*target), std::move(*text)};
    throw JsonError("no variant of enum CellTarget found in flattened data");
}

}  // namespace

void read_plain_data(PyObject* object, ops::JsonText& text) { text = {json_text(TreeMaker().make(object))}; }

void read_plain_data(PyObject* object, ops::CellBatch& specs) try {
    // None leaves the batch absent, whereas an empty list gives a batch that is present and has no
    // edits.
    if (object == Py_None) return;
    specs.emplace();
    for (const Object& record : elements_of(object)) specs->push_back(read_spec(record.get()));
} catch (const JsonError& error) {
    PyErr_SetString(PyExc_ValueError, error.what());
    throw Raised();
}

void name_parameter(std::string_view parameter) {
    PyObject *type, *value, *trace;
    // Needs an exception to be set. Fetching clears it, so that the Python calls below can run,
    // and passes its references to `held`.
    PyErr_Fetch(&type, &value, &trace);
    PyErr_NormalizeException(&type, &value, &trace);
    const Object held[] = {Object(type), Object(value), Object(trace)};
    // For the parameter `section`, a ValueError saying "too large" becomes one saying "section:
    // too large".
    const Object message = own(PyUnicode_FromFormat("%s: %S", std::string(parameter).c_str(), value));
    // Some types, such as UnicodeEncodeError, cannot be made from a message alone.
    const Object same{type == PyExc_Exception ? nullptr : PyObject_CallOneArg(type, message.get())};
    // Drops the error of a failed attempt to make the same type, after which ValueError carries
    // the message.
    PyErr_Clear();
    PyErr_SetObject(same ? type : PyExc_ValueError, same ? same.get() : message.get());
}

}  // namespace quirebox::python
