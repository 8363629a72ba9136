/*
 * Builds a QuireboxError from the five parts of an operation's error and leaves it set as the
 * interpreter's current exception.
 */
#include "python/errors.h"

#include "python/results.h"

namespace quirebox::python {

// If a step fails, the exception that Python set for that failure stays in place, and the caller
// still returns its failure value.
void raise(const ops::OpsError& error) try {
    const Object errors = own(PyImport_ImportModule("quirebox.errors"));
    const Object type = own(PyObject_GetAttrString(errors.get(), "QuireboxError"));
    const auto text = [](std::string_view value) { return to_python(value.empty() ? Json() : Json(value)); };
    const Object exception = own(PyObject_CallFunctionObjArgs(
        type.get(), text(code_text(error.code)).get(), to_python(Json(error.message)).get(), text(error.hint).get(),
        to_python(error.details).get(), to_python(error.diagnostics).get(), nullptr));
    // The class is looked up at run time, so its call may return something that cannot be raised.
    if (PyExceptionInstance_Check(exception.get()))
        PyErr_SetObject(reinterpret_cast<PyObject*>(Py_TYPE(exception.get())), exception.get());
    else PyErr_SetString(PyExc_TypeError, "exceptions must derive from BaseException");
} catch (const Raised&) {
}

}  // namespace quirebox::python
