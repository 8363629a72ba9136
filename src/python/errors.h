// The one place where C++ exceptions become Python's.
#pragma once

#include <exception>

#include "ops/error.h"
#include "python/object.h"

namespace quirebox::python {

/// Raises quirebox.errors.QuireboxError. The class is looked up each time, as any Python code would.
void raise(const ops::OpsError& error);

/// Calls `body`, and gives `failed` when that ends in a Python exception. A fault of our own becomes the
/// module's InternalError, which is no Exception: code that expects bad documents does not swallow it.
template <class Body, class Result = decltype(std::declval<Body>()())>
Result guarded(PyObject* module, Result failed, Body body) {
    // A thread is given the memory for its exceptions when it first needs it. If that is to say that there is no memory
    // left, the C library ends the process. Asking for the current one has it done now.
    std::current_exception();
    try {
        return body();
    } catch (const Raised&) {
    } catch (const ops::OpsError& error) {
        raise(error);
    } catch (const std::bad_alloc&) {
        PyErr_NoMemory();
    } catch (const std::exception& error) {
        if (const Object type{PyObject_GetAttrString(module, "InternalError")})
            PyErr_SetString(type.get(), error.what());
    }
    return failed;
}

}  // namespace quirebox::python
