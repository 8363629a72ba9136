/*
 * Decodes a package and returns the records that collect_fields makes of its document, together
 * with the decoder's warnings in rendered form; the input bytes are only read.
 */
#include "ops/fields.h"

#include "core/field_list.h"
#include "hwpx/reader/decode.h"
#include "json/engines.h"
#include "ops/error.h"
#include "ops/warning.h"

namespace quirebox::ops {
namespace {

struct FieldsReport {
    RECORD(FieldsReport, "");
    FIELD(std::vector<FieldRecord>, fields, required, "");
    FIELD(std::vector<WarningRecord>, warnings, required, "");
};
EXCHANGE(FieldsReport);

}  // namespace

Json fields(Bytes data) {
    const HwpxDecoded decoded = decoding([&] { return decode_hwpx(data); });
    return to_json(FieldsReport{collect_fields(decoded.document), render_warnings(decoded.warnings)});
}

}  // namespace quirebox::ops
