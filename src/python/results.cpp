/*
 * Builds Python objects from what operations return. The to_python functions share one recursive
 * walk, convert, which turns a JSON tree into dicts, lists and scalars; the overloads for outputs
 * pack that tree into a tuple behind the file's bytes or the text. The overload for stamps then
 * edits the finished report in place.
 */
#include "python/results.h"

#include <array>

namespace quirebox::python {

namespace {

Object to_str(std::string_view text) {
    return own(PyUnicode_DecodeUTF8(text.data(), static_cast<Py_ssize_t>(text.size()), nullptr));
}

Object to_bytes(std::string_view bytes) {
    return own(PyBytes_FromStringAndSize(bytes.data(), static_cast<Py_ssize_t>(bytes.size())));
}

// A tree has few different keys, each a great many times. One str serves them all: that saves its
// making and its memory, and it carries its hash into every dict.
class Keys {
public:
    PyObject* operator()(std::string_view text) {
        const auto end = text.size() - 1;
        // Mixes the length with the first, middle and last byte: "id" gives 62 + 735 + 315 + 100 =
        // 1212, so slot 188. An empty text has no such bytes, and its wrapped end is not used.
        auto& key =
            text.empty() ? keys_[0] : keys_[(text.size() * 31 + text[0] * 7 + text[end / 2] * 3 + text[end]) % 512];
        // Different keys can share a slot, so the text decides, and a newcomer replaces the old
        // entry. A fresh slot has an empty text, which would match an empty key, hence the test of
        // the object.
        if (!key.object || key.text != text) {
            key.object = to_str(text);
            key.text = text;
        }
        return key.object.get();
    }

private:
    struct Key {
        std::string_view text;
        Object object;
    };
    std::array<Key, 512> keys_;
};

Object convert(const Json& value, Keys& keys) {
    if (const auto* text = value.get<Json::Text>()) return to_str(*text);
    if (const auto* object = value.get<Json::Object>()) {
        Object dict = own(PyDict_New());
        for (const auto& member : *object)
            check(PyDict_SetItem(dict.get(), keys(member.key), convert(member.value, keys).get()));
        return dict;
    }
    if (const auto* array = value.get<Json::Array>()) {
        // The list starts with null slots. PyList_SET_ITEM takes over a reference without counting
        // it, so each item is released into its slot.
        Object list = own(PyList_New(static_cast<Py_ssize_t>(array->size())));
        Py_ssize_t place = 0;
        for (const auto& item : *array) PyList_SET_ITEM(list.get(), place++, convert(item, keys).release());
        return list;
    }
    if (const auto* count = value.get<std::uint64_t>()) return own(PyLong_FromUnsignedLongLong(*count));
    if (const auto* number = value.get<std::int64_t>()) return own(PyLong_FromLongLong(*number));
    if (const auto* real = value.get<double>()) return own(PyFloat_FromDouble(*real));
    if (const auto* flag = value.get<bool>()) return own(PyBool_FromLong(*flag));
    return own(Py_NewRef(Py_None));
}

// A tree in the making holds no garbage, and searching it again and again doubles the time. No other thread
// notices, since the interpreter lock is held.
struct NoCollection {
    const int enabled = PyGC_Disable();
    ~NoCollection() {
        if (enabled) PyGC_Enable();
    }
};

}  // namespace

Object to_python(const Json& value) {
    // Declared before the keys, so collection resumes only after they are gone, also when convert
    // throws.
    const NoCollection pause;
    Keys keys;
    return convert(value, keys);
}

Object to_python(const ops::Output& value) {
    return own(PyTuple_Pack(2, to_bytes(value.file).get(), to_python(value.report).get()));
}

Object to_python(const ops::TextOutput& value) {
    const Object report = to_python(value.report), images = own(PyDict_New());
    for (const auto& [key, bytes] : value.images)
        check(PyDict_SetItem(images.get(), to_str(key).get(), to_bytes(bytes).get()));
    check(PyDict_SetItemString(report.get(), "images", images.get()));
    return own(PyTuple_Pack(2, to_str(value.text).get(), report.get()));
}

Object to_python(const ops::StampOutput& value) {
    Object result = to_python(static_cast<const ops::Output&>(value));
    // Gives a borrowed reference, or null when the dict or the key is absent, so a chain of
    // lookups needs just one test at its end.
    const auto item = [](PyObject* dict, const char* key) { return dict ? PyDict_GetItemString(dict, key) : nullptr; };
    PyObject* fields = item(item(PyTuple_GET_ITEM(result.get(), 1), "manifest"), "fields");
    for (Py_ssize_t i = 0; fields && i < PyList_GET_SIZE(fields); ++i) {
        PyObject* origin = item(PyList_GET_ITEM(fields, i), "stamp");
        // The span lies in the stamp itself or one level down, under "text".
        if (PyObject* text = item(origin, "text")) origin = text;
        if (PyObject* span = item(origin, "span"))
            check(PyDict_SetItemString(origin, "span", own(PyList_AsTuple(span)).get()));
    }
    return result;
}

}  // namespace quirebox::python
