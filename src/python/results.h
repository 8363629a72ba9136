// Turns what operations return into Python objects.
#pragma once

#include "ops/operation.h"
#include "python/object.h"

namespace quirebox::python {

Object to_python(const Json& value);
Object to_python(const ops::Output& value);      ///< a tuple of bytes and the report
Object to_python(const ops::TextOutput& value);  ///< a tuple of a str and the report

}  // namespace quirebox::python
