// The JSON tree of a document.
#include "foundation/text.h"
#include "harness.h"

void quirebox::fuzz::try_input(std::string_view input) {
    if (is_utf8(input)) try_tree(input);  // Python hands over nothing else
}
