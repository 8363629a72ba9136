/*
 * Turns HWP 5.0 bytes into a package inside run_pipeline and returns them beside a JSON report,
 * whose one member lists the warnings that the conversion gave.
 */
#include "ops/convert_hwp5.h"

#include "convert/hwp5_to_hwpx.h"
#include "json/engines.h"
#include "ops/pipeline.h"

namespace quirebox::ops {
namespace {

struct ConvertHwp5Report {
    RECORD(ConvertHwp5Report, "");
    FIELD(std::vector<WarningRecord>, warnings, required, "");
};
EXCHANGE(ConvertHwp5Report);

}  // namespace

Output convert_hwp5(Bytes data, bool carry_layout_cache) {
    Converted converted = run_pipeline([&] { return convert_hwp5_to_hwpx(data, carry_layout_cache); });
    return {std::move(converted.bytes), to_json(ConvertHwp5Report{render_convert_warnings(converted.warnings)})};
}

}  // namespace quirebox::ops
