// The JSON tree of a document.
#include "foundation/text.h"
#include "harness.h"
#include "ops/from_json.h"

void quirebox::fuzz::try_input(std::string_view input) {
    if (!is_utf8(input)) return;  // Python hands over nothing else
    try_writing([&] { return ops::from_json(input, {}); });
}
