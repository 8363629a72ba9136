// The JSON that an edit takes, a stamp map or an edited section, and behind a form feed the Markdown of its document.
#include "foundation/sha256.h"
#include "foundation/text.h"
#include "harness.h"
#include "ops/convert_md.h"
#include "ops/patch.h"
#include "ops/stamp.h"

void quirebox::fuzz::try_input(std::string_view input) {
    if (!is_utf8(input)) return;  // Python hands over nothing else
    ops::JsonText request{std::string(take_until('\f', input))};
    if (!accepts<JsonError>([&] { parse_json(request); })) return;
    std::string form;
    if (!accepts([&] { form = ops::convert_md(input, "default", {}).file; })) return;

    constexpr std::string_view digest = "DIGEST";  // which no mutation could guess
    if (const std::size_t place = request.find(digest); place != request.npos)
        request.replace(place, digest.size(), sha256_hex(form));
    try_writing([&] { return ops::stamp(ops::Bytes(form), request, true); });
    try_writing([&] { return ops::patch(ops::Bytes(form), 0, request); });
}
