/*
 * Runs operations on fuzz input and sorts the outcomes: a refusal by OpsError passes, and anything
 * else that is thrown leaves the fuzzer's entry point uncaught and so becomes a finding. A package
 * is first read as a JSON tree; only one that can be read goes on to the other queries, an edit, a
 * rewrite from its own tree and an edit of the result.
 */
#include "harness.h"

#include <cstdint>
#include <stdexcept>

#include "foundation/text.h"
#include "ops/diff.h"
#include "ops/fields.h"
#include "ops/from_json.h"
#include "ops/inspect.h"
#include "ops/outline.h"
#include "ops/read.h"
#include "ops/to_json.h"
#include "ops/to_md.h"
#include "ops/validate.h"

namespace quirebox::fuzz {

void require(bool holds, const char* what) {
    if (!holds) throw std::logic_error(what);
}

std::string try_writing(const std::function<ops::Output()>& operation) {
    ops::Output written;
    if (!accepts([&] { written = operation(); })) return {};
    require(is_utf8(json_text(written.report)), "Python can take the report");
    // This stands outside `accepts`, so a refusal to read what was just written is a finding too.
    ops::to_json(ops::Bytes(written.file), true);
    return std::move(written.file);
}

void try_package(ops::Bytes package) {
    Json report;
    // The report serves twice: its absence ends the attempt, and its `document` is what from_json
    // gets below.
    if (!accepts([&] { report = ops::to_json(package, true); })) return;
    require(is_utf8(json_text(report)), "Python can take the report");
    accepts([&] { ops::validate(package); });
    accepts([&] { ops::inspect(package, true); });
    accepts([&] { ops::outline(package); });
    accepts([&] { ops::fields(package); });
    accepts([&] { ops::read(package, 0, {}, {}, {}); });
    accepts([&] { ops::read(package, {}, {}, 0, {}); });
    accepts([&] { ops::export_section(package, 0, false); });
    accepts([&] { ops::diff(package, package); });
    for (const std::string_view mode : {"styled", "lossy", "lossless"})
        accepts([&] { require(is_utf8(ops::to_md(package, mode).text), "Python can take the Markdown"); });
    try_an_edit(package, package.size());
    const std::string anew = try_writing([&] { return ops::from_json(json_text(*report.find("document")), package); });
    try_an_edit(ops::Bytes(anew), package.size());  // which the checked edits take
}

}  // namespace quirebox::fuzz

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    quirebox::fuzz::try_input({reinterpret_cast<const char*>(data), size});
    return 0;
}
