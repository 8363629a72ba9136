// Matches the arguments of a call with a signature and reads each into the type that the operation takes.
// An operation with a new type of parameter needs a `read` for it here.
#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "ops/operation.h"
#include "python/object.h"
#include "python/signature.h"

namespace quirebox::python {

/// A call as the interpreter hands it over: the values, those by position first, and the names of the others.
struct Call {
    PyObject* const* values;
    Py_ssize_t positional;
    PyObject* names;  ///< a tuple, or null
};

/// The given values in the order of the parameters, null where the call leaves one out. They live as long as the call.
using Slots = std::array<PyObject*, std::tuple_size_v<decltype(Signature::parameters)>>;
Slots match(const Signature& signature, const Call& call);

/// The bytes of a document while an operation works on them without the interpreter lock: those of a
/// bytes object stay in place, those of a bytearray are copied, since other threads may change it.
struct Document {
    std::string copy;
    std::optional<std::string_view> in_place;
    operator ops::Bytes() const { return ops::Bytes(in_place.value_or(copy)); }
};

/// One str or a sequence of them. Its errors name the parameter themselves, and come after those of all others.
struct TextsArgument : ops::Texts {
    PyObject* object = nullptr;
    void read_last(std::string_view parameter);
};

inline void read(PyObject* object, TextsArgument& value) { value.object = object; }
void read(PyObject* object, Document& value);
void read(PyObject* object, std::string_view& value);
void read(PyObject* object, bool& value);
void read(PyObject* object, std::uint64_t& value);
void read(PyObject* object, std::string& value);
void read(PyObject* object, std::filesystem::path& value);  ///< a str, or a path-like object that stands for one
void read(PyObject* object, std::map<std::string, std::string>& value);  ///< a dict

/// Whether the object is of this type of collections.abc.
bool is_collection(PyObject* object, const char* kind);

/// The items of any sequence but a str.
std::vector<Object> items_of(PyObject* sequence);

template <class T>
void read(PyObject* object, std::vector<T>& values) {
    static_assert(!std::is_same_v<T, std::string_view>, "items may be gone before the call ends");
    for (const Object& item : items_of(object)) read(item.get(), values.emplace_back());
}

template <class T>
void read(PyObject* object, std::optional<T>& value) {
    if (object != Py_None) read(object, value.emplace());
}

/// What holds an argument of type T during the call.
template <class T>
struct Holder {
    using type = T;
};
template <>
struct Holder<ops::Bytes> {
    using type = Document;
};
template <>
struct Holder<ops::Texts> {
    using type = TextsArgument;
};
template <>
struct Holder<std::optional<ops::Bytes>> {
    using type = std::optional<Document>;
};

void initial(std::string_view text, bool& value);
void initial(std::string_view text, std::string_view& value);

/// Adds a note that names the parameter to the exception that is set.
void note_parameter(std::string_view name);

template <class T>
T read_argument(const Parameter& parameter, PyObject* object) {
    T value{};
    if (!object) {
        if constexpr (requires { initial(parameter.initial, value); }) initial(parameter.initial, value);
        return value;
    }
    try {
        read(object, value);
    } catch (const Raised&) {
        note_parameter(parameter.name);
        throw;
    }
    return value;
}

}  // namespace quirebox::python
