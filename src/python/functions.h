// The functions of quirebox._quirebox.
//
// A row is an operation of src/ops and its docstring, whose first line is the signature: names, kinds and
// defaults of the parameters are read from it, their types from the operation's C++ parameters. Arguments
// are converted (arguments.h), the operation runs without the interpreter lock, its result is converted
// (results.h), and an ops::Error arrives as QuireboxError. So a new function is one row, and its place in
// the table is its place in the module.
#pragma once

#include "ops/schema.h"
#include "python/function.h"

namespace quirebox::python {

// clang-format off
constexpr Function functions[] = {

function<ops::schema>(R"(schema(*, kind="document")
--

Returns the JSON schema of one exchange payload.

Args:
    kind: "document", "exported-document" (what `to_json` returns and `from_json`
        reads) or "exported-section" (what `export_section` returns and `patch` reads).

Returns:
    The schema (draft 2020-12).)"),

};
// clang-format on

}  // namespace quirebox::python
