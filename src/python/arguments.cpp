/*
 * Turns the raw values of a Python call into C++ values, and every refusal into a Python
 * exception. `match` sorts the values into slots by parameter and settles which are missing,
 * unknown or misplaced; the `read` overloads then convert one object each, and `initial` supplies
 * the value of a parameter left out. Errors travel in two halves: the interpreter's error
 * indicator is set first, then `Raised` unwinds the C++ frames. Sequences of texts are merely
 * remembered at first and converted later by `read_last`.
 */
#include "python/arguments.h"

#include <span>

namespace quirebox::python {

namespace {

// The message goes through "%s" because it can hold keyword names from the caller, in which a
// percent sign would otherwise count as a format. The signature's name must end in a NUL.
[[noreturn]] void fail(const Signature& signature, const std::string& message) {
    PyErr_Format(PyExc_TypeError, "%s() %s", signature.name.data(), message.c_str());
    throw Raised();
}

[[noreturn]] void wrong_type(const char* expected, PyObject* object) {
    PyErr_Format(PyExc_TypeError, "expected %s, not %.200s", expected, Py_TYPE(object)->tp_name);
    throw Raised();
}

// The view points into the UTF-8 form that the str object keeps for itself, so it is valid while
// that object lives. A str with a lone surrogate has no such form and raises.
std::string_view text_of(PyObject* object) {
    Py_ssize_t size{};
    const char* text = PyUnicode_AsUTF8AndSize(object, &size);
    if (!text) throw Raised();
    return {text, static_cast<std::size_t>(size)};
}

// "'section', 'anchor'", and how many there are.
struct Names {
    std::string list;
    int count = 0;
    void add(std::string_view name) {
        // Tests the count from before the increment, so the first name gets no comma.
        if (count++) list += ", ";
        list.append("'").append(name).append("'");
    }
};

void require(const Signature& signature, const Slots& slots, bool positional) {
    Names missing;
    for (std::size_t i = 0; i < signature.size; ++i) {
        const auto& parameter = signature.parameters[i];
        if (!slots[i] && parameter.required() && parameter.positional == positional) missing.add(parameter.name);
    }
    if (missing.count)
        fail(signature, "missing " + std::to_string(missing.count) + " required " +
                            (positional ? "positional" : "keyword") +
                            (missing.count == 1 ? " argument: " : " arguments: ") + missing.list);
}

}  // namespace

// Parameters by position must come first in the signature, since the values are copied to the
// front of the slots as they stand. Checking their number beforehand keeps that copy within the
// array. An unknown keyword is reported at once, misplaced ones are gathered into one message, and
// missing arguments come last, those by position before those by keyword.
Slots match(const Signature& signature, const Call& call) {
    const std::span parameters(signature.parameters.data(), signature.size);
    const auto positional = std::ranges::count_if(parameters, &Parameter::positional);
    if (call.positional > positional)
        fail(signature, "takes " + std::to_string(positional) + " positional arguments but " +
                            std::to_string(call.positional) + (call.positional == 1 ? " was" : " were") + " given");
    Slots slots{};
    std::copy_n(call.values, call.positional, slots.begin());

    Names misplaced;
    const Py_ssize_t named = call.names ? PyTuple_GET_SIZE(call.names) : 0;
    for (Py_ssize_t i = 0; i < named; ++i) {
        const auto name = text_of(PyTuple_GET_ITEM(call.names, i));
        const auto parameter = std::ranges::find(parameters, name, &Parameter::name);
        if (parameter == parameters.end())
            fail(signature, "got an unexpected keyword argument '" + std::string(name) + "'");
        // Values given by keyword follow those by position: in a call `f(a, key=b)`, `positional`
        // is 1 and the value for name 0 is `values[1]`.
        if (parameter->positional) misplaced.add(name);
        else slots[static_cast<std::size_t>(parameter - parameters.begin())] = call.values[call.positional + i];
    }
    if (misplaced.count)
        fail(signature, "got some positional-only arguments passed as keyword arguments: " + misplaced.list);
    require(signature, slots, true);
    require(signature, slots, false);
    return slots;
}

void note_parameter(std::string_view name) {
    PyObject *type, *value, *trace;
    // Fetching takes the error out of the indicator, since Python code must not be called while
    // one is set. Normalizing makes sure that `value` is an exception object that can take a note.
    // If adding it fails, that second error is dropped and the first one is restored without the
    // note.
    PyErr_Fetch(&type, &value, &trace);
    PyErr_NormalizeException(&type, &value, &trace);
    const std::string note = "while processing '" + std::string(name) + "'";
    if (const Object added{PyObject_CallMethod(value, "add_note", "s", note.c_str())}; !added) PyErr_Clear();
    PyErr_Restore(type, value, trace);
}

void read(PyObject* object, Document& value) {
    if (PyBytes_Check(object))
        value.in_place = {PyBytes_AS_STRING(object), static_cast<std::size_t>(PyBytes_GET_SIZE(object))};
    else if (PyByteArray_Check(object))
        value.copy.assign(PyByteArray_AS_STRING(object), static_cast<std::size_t>(PyByteArray_GET_SIZE(object)));
    else wrong_type("bytes or bytearray", object);
}

void read(PyObject* object, std::string_view& value) {
    if (!PyUnicode_Check(object)) wrong_type("str", object);
    value = text_of(object);
}

void read(PyObject* object, std::uint64_t& value) {
    // Accepts an int or anything with `__index__`, so a float is refused.
    const Object number = own(PyNumber_Index(object));
    value = PyLong_AsUnsignedLongLong(number.get());
    // The largest value is also what a failed conversion returns, so the indicator decides.
    // Negative numbers and those from 2^64 up raise an OverflowError.
    if (PyErr_Occurred()) throw Raised();
}

void read(PyObject* object, std::string& value) {
    std::string_view text;
    read(object, text);
    value = text;
}

void read(PyObject* object, std::filesystem::path& value) {
    // A path-like object may also stand for bytes, hence the second look at what it gives.
    const Object path = own(PyOS_FSPath(object));
    if (!PyUnicode_Check(path.get())) wrong_type("str", path.get());
    PyObject* encoded = nullptr;
    if (!PyUnicode_FSConverter(path.get(), &encoded)) throw Raised();  // refuses a NUL, where the path would end
    const Object bytes{encoded};
    value = PyBytes_AS_STRING(bytes.get());
}

void read(PyObject* object, std::map<std::string, std::string>& value) {
    if (!PyDict_Check(object)) wrong_type("dict", object);
    PyObject *key, *item;
    // Key and item are borrowed, and the dict must not change during the walk. Reading a str runs
    // no Python code that could do so.
    for (Py_ssize_t place = 0; PyDict_Next(object, &place, &key, &item);) {
        std::string name;
        read(key, name);
        read(item, value[std::move(name)]);
    }
}

std::vector<Object> items_of(PyObject* sequence) {
    if (PyUnicode_Check(sequence) || !PySequence_Check(sequence)) wrong_type("a Sequence other than str", sequence);
    std::vector<Object> items;
    // A range that is too long for memory fails here, and not once it has used all there is.
    if (const Py_ssize_t size = PySequence_Size(sequence); size < 0) PyErr_Clear();
    else items.reserve(std::min(static_cast<std::size_t>(size), items.max_size()));
    // Iteration decides what the items are; the size above merely reserves room, so a failure to
    // tell it is forgiven.
    const Object iterator = own(PyObject_GetIter(sequence));
    while (Object item{PyIter_Next(iterator.get())}) items.push_back(std::move(item));
    // A null from PyIter_Next means either the end or an error, and this tells them apart.
    if (PyErr_Occurred()) throw Raised();
    return items;
}

void initial(std::string_view text, bool& value) { value = text == "True"; }

// Takes off the quote at each end, so `'abc'` gives abc. The text must have both, and the view
// lasts as long as the signature's text.
void initial(std::string_view text, std::string_view& value) { value = text.substr(1, text.size() - 2); }

namespace {

/// Empty when the type has no such text.
std::string attribute_of(PyTypeObject* type, const char* name) {
    const Object value{PyObject_GetAttrString(reinterpret_cast<PyObject*>(type), name)};
    if (value && PyUnicode_Check(value.get())) return std::string(text_of(value.get()));
    PyErr_Clear();
    return {};
}

// Arrays and data frames give their truth values as a type of NumPy, which is no subclass of bool.
bool is_numpy_bool(PyTypeObject* type) {
    // The name of this type differs between versions of NumPy, so both are accepted.
    const auto name = attribute_of(type, "__name__");
    return (name == "bool_" || name == "bool") && attribute_of(type, "__module__") == "numpy";
}

[[noreturn]] void wrong_type_at(const std::string& place, const char* expected, PyObject* object) {
    const std::string name = attribute_of(Py_TYPE(object), "__name__");
    PyErr_Format(PyExc_TypeError, "%s: expected %s, got %s", place.c_str(), expected,
                 name.empty() ? "?" : name.c_str());
    throw Raised();
}

/// A sequence of anything but bytes.
bool may_hold_texts(PyObject* object) {
    // These three count as a Sequence in collections.abc, so they must be ruled out first.
    if (PyBytes_Check(object) || PyByteArray_Check(object) || PyMemoryView_Check(object)) return false;
    return is_collection(object, "Sequence");
}

}  // namespace

bool is_collection(PyObject* object, const char* kind) {
    const Object type = own(PyObject_GetAttrString(own(PyImport_ImportModule("collections.abc")).get(), kind));
    const int is_instance = PyObject_IsInstance(object, type.get());
    // A failed test gives -1, which would turn into true if it were returned unchecked.
    check(is_instance);
    return is_instance;
}

// A lone str becomes one text. Otherwise the items are fetched by index, and a wrong one is named
// by its place, as in `anchor[2]: expected str, got int`.
void TextsArgument::read_last(std::string_view parameter) {
    if (PyUnicode_Check(object)) return read(object, emplace_back());
    const std::string name(parameter);
    if (!may_hold_texts(object)) wrong_type_at(name, "a str or a sequence of str", object);
    const Py_ssize_t count = PySequence_Size(object);
    if (count < 0) throw Raised();
    for (Py_ssize_t i = 0; i < count; ++i) {
        const Object item = own(PySequence_GetItem(object, i));
        if (!PyUnicode_Check(item.get())) wrong_type_at(name + "[" + std::to_string(i) + "]", "str", item.get());
        read(item.get(), emplace_back());
    }
}

// Takes True, False and NumPy's booleans, but not other objects with a truth value, so 1 and None
// are refused.
void read(PyObject* object, bool& value) {
    PyTypeObject* type = Py_TYPE(object);
    if (PyBool_Check(object)) value = object == Py_True;
    else if (!is_numpy_bool(type)) wrong_type("bool", object);
    else if (!type->tp_as_number || !type->tp_as_number->nb_bool) {
        PyErr_Format(PyExc_TypeError, "object of type '%.200s' does not define a '__bool__' conversion", type->tp_name);
        throw Raised();
    } else {
        // The slot is called directly and may fail with -1, which has to be checked before it
        // becomes a bool.
        const int truth = type->tp_as_number->nb_bool(object);
        check(truth);
        value = truth;
    }
}

}  // namespace quirebox::python
