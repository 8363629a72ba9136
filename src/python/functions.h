// The functions of quirebox._quirebox.
//
// A row is an operation of src/ops and its docstring, whose first line is the signature: names, kinds and
// defaults of the parameters are read from it, their types from the operation's C++ parameters. Arguments
// are converted (arguments.h), the operation runs without the interpreter lock, its result is converted
// (results.h), and an ops::Error arrives as QuireboxError. So a new function is one row, and its place in
// the table is its place in the module. A row looks like this:
//
//     function<ops::validate>(R"(validate(data, /)
//     --
//
//     Checks a document against the Core invariants.)"),
#pragma once

#include "python/function.h"

namespace quirebox::python {

constexpr std::array<Function, 0> functions{};

}  // namespace quirebox::python
