// The extension module quirebox._quirebox.
#include <Python.h>

namespace {

PyModuleDef_Slot slots[] = {{0, nullptr}};
PyModuleDef definition = {PyModuleDef_HEAD_INIT, "_quirebox", nullptr, 0, nullptr, slots, nullptr, nullptr, nullptr};

}  // namespace

PyMODINIT_FUNC PyInit__quirebox() { return PyModuleDef_Init(&definition); }
