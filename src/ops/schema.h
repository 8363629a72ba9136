// The JSON Schema of the trees that documents are exchanged in.
#pragma once

#include "ops/operation.h"

namespace quirebox::ops {

/// `kind` is "document", "exported-document" or "exported-section".
Json schema(std::string_view kind);

}  // namespace quirebox::ops
