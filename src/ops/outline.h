// A reader's overview of a document: headings, tables, fields and bookmarks with their places.
#pragma once

#include "ops/operation.h"

namespace quirebox::ops {

Json outline(Bytes data);

}  // namespace quirebox::ops
