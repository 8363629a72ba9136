// Turns what operations return into Python objects.
#pragma once

#include "ops/operation.h"
#include "ops/stamp.h"
#include "python/object.h"

namespace quirebox::python {

Object to_python(const Json& value);
Object to_python(const ops::Output& value);       ///< a tuple of bytes and the report
Object to_python(const ops::TextOutput& value);   ///< a tuple of a str and the report
Object to_python(const ops::StampOutput& value);  ///< as Output, with tuples for the spans in its manifest

}  // namespace quirebox::python
