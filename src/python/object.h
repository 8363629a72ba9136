// Python objects held by C++.
#pragma once

#include <Python.h>

#include <memory>

namespace quirebox::python {

struct Release {
    void operator()(PyObject* object) const { Py_DECREF(object); }
};
using Object = std::unique_ptr<PyObject, Release>;

/// Thrown once the interpreter has its exception set.
struct Raised {};

/// Takes over a new reference; a null one means that the interpreter has raised.
inline Object own(PyObject* object) {
    if (!object) throw Raised();
    return Object(object);
}

/// For calls that return -1 when they have raised.
inline void check(int result) {
    if (result < 0) throw Raised();
}

}  // namespace quirebox::python
