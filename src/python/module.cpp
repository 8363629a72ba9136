// The extension module quirebox._quirebox.
#include <Python.h>

#include "python/errors.h"
#include "python/functions.h"

namespace quirebox::python {

namespace {

// One instance exists for each row of the table, since the index in the type is what tells the C
// callback which row was called. `positional` counts only the positional arguments; the values of
// keywords follow them in `values`, in the order of `names`.
template <std::size_t I>
PyObject* entry(PyObject* module, PyObject* const* values, Py_ssize_t positional, PyObject* names) {
    return guarded(module, static_cast<PyObject*>(nullptr), [&] {
        constexpr const Function& function = functions[I];
        return function.run(function.signature, match(function.signature, {values, positional, names})).release();
    });
}

template <std::size_t... I>
std::array<PyMethodDef, sizeof...(I) + 1> make_methods(std::index_sequence<I...>) {
    // The flags must agree with the real parameters of `entry`, since the casts hide its type from
    // the compiler. The empty entry at the end stops Python's walk through the array.
    return {PyMethodDef{functions[I].signature.name.data(),
                        reinterpret_cast<PyCFunction>(reinterpret_cast<void (*)()>(entry<I>)),
                        METH_FASTCALL | METH_KEYWORDS, functions[I].text}...,
            PyMethodDef{}};
}

int fill_module(PyObject* module) {
    return guarded(module, -1, [module] {
        // Python's function objects keep pointing at these entries, so the array must outlive this
        // call.
        static auto methods = make_methods(std::make_index_sequence<std::size(functions)>{});
        check(PyModule_AddFunctions(module, methods.data()));
        // 100 << 20 is 104,857,600.
        check(PyModule_AddIntConstant(module, "MAX_FILE_SIZE", 100 << 20));
        const Object all = own(PyList_New(0));
        for (const auto& function : functions)
            check(PyList_Append(all.get(), own(PyUnicode_FromString(function.signature.name.data())).get()));
        check(PyList_Append(all.get(), own(PyUnicode_FromString("MAX_FILE_SIZE")).get()));
        check(PyModule_AddObjectRef(module, "__all__", all.get()));
        const Object internal_error = own(PyErr_NewExceptionWithDoc(
            "quirebox._quirebox.InternalError", "A fault of quirebox itself.", PyExc_BaseException, nullptr));
        // `guarded` looks the class up on the module by this name, so both places must agree. It
        // is not in `__all__`, so a star import leaves it out.
        check(PyModule_AddObjectRef(module, "InternalError", internal_error.get()));
        return 0;
    });
}

PyModuleDef_Slot slots[] = {{Py_mod_exec, reinterpret_cast<void*>(fill_module)}, {0, nullptr}};

// The method table is null here because `fill_module` adds the functions when the interpreter
// executes the module.
PyModuleDef definition = {PyModuleDef_HEAD_INIT,
                          "_quirebox",
                          "The extension module `quirebox._quirebox`.\n"
                          "\n"
                          "Private by design: the supported surface is the `quirebox` package that\n"
                          "wraps it, and these functions may change without notice.",
                          0,
                          nullptr,
                          slots,
                          nullptr,
                          nullptr,
                          nullptr};

}  // namespace

}  // namespace quirebox::python

PyMODINIT_FUNC PyInit__quirebox() { return PyModuleDef_Init(&quirebox::python::definition); }
