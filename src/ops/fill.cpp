/*
 * Hands the bytes and the values by field name to fill_fields, and returns the new file with a
 * report of the filled fields and of the warnings from reading and writing.
 */
#include "ops/fill.h"

#include <utility>

#include "hwpx/edit/in_place/fill.h"
#include "json/engines.h"
#include "ops/error.h"
#include "ops/warning.h"

namespace quirebox::ops {
namespace {

constexpr Step<HwpxError> filling{ErrorCode::FILL_FAILED, "fill workflow error: {}"};

struct FillReport {
    RECORD(FillReport, "");
    FIELD(std::vector<FilledField>, filled, required, "");
    FIELD(std::vector<WarningRecord>, warnings, required, "");
};
EXCHANGE(FillReport);

}  // namespace

Output fill(Bytes data, const std::map<std::string, std::string>& values) {
    // An empty map is refused before the package is even opened.
    if (values.empty()) throw invalid_input("no field values given", ErrorCode::NO_VALUES);
    auto [package, filled] = editing(filling, [&] { return fill_fields(data, values); });
    return {std::move(package.bytes),
            to_json(FillReport{std::move(filled), render_warnings(package.read_warnings, package.write_warnings)})};
}

}  // namespace quirebox::ops
