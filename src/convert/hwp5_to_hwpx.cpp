/*
 * Converts in four steps: decode the file, project its styles, validate the document, encode the
 * package. The stages turn the fault of their own component into a PipelineError and let other
 * exceptions pass.
 */
#include "convert/hwp5_to_hwpx.h"

#include <algorithm>
#include <iterator>

#include "convert/error.h"
#include "convert/hwp5_styles.h"
#include "core/error.h"
#include "core/validation.h"
#include "hwpx/error.h"
#include "hwpx/writer/encode.h"

namespace quirebox {

Converted convert_hwp5_to_hwpx(std::string_view bytes, bool carry_layout_cache) {
    using enum ErrorCode;
    Hwp5Decoded decoded = run_stage<Hwp5Error>(HWP5_DECODE_FAILED, "{}", [&] { return decode_hwp5_document(bytes); });
    // Adds its warnings to decoded.warnings, so it must run before they are moved out below.
    const HwpxStyleStore styles = carry_styles(decoded);
    run_stage<CoreError>(HWP5_CONVERT_FAILED, "decoded document failed validation: {}",
                         [&] { validate_document(decoded.document); });
    HwpxEncoded package = run_stage<HwpxError>(HWP5_CONVERT_FAILED, "HWPX encoding failed: {}", [&] {
        return encode_hwpx_package(decoded.document, styles, decoded.images, {.saved_lines = carry_layout_cache});
    });

    Converted converted{std::move(package.bytes)};
    // Reader and style warnings share this list, so they come before the writer's.
    std::ranges::move(decoded.warnings, std::back_inserter(converted.warnings));
    std::ranges::move(package.warnings, std::back_inserter(converted.warnings));
    return converted;
}

}  // namespace quirebox
