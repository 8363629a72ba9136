// The error that ends an operation, as the caller sees it.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/error.h"
#include "core/error_code.h"
#include "foundation/message.h"
#include "hwpx/edit/error.h"
#include "hwpx/error.h"
#include "hwpx/warning.h"
#include "json/value.h"

namespace quirebox::ops {

struct OpsError : Failure {
    OpsError(ErrorCode code, const std::string& message);

    ErrorCode code;
    std::string_view hint;  ///< what the caller can do about it; follows from the code, may be empty
    Json details;           ///< where rendering failed, else null
    Json diagnostics;       ///< the warnings that made the operation give up, else null
};

/// For a request that makes no sense: `text` says why.
OpsError invalid_input(const std::string& text, ErrorCode code = ErrorCode::INVALID_INPUT);

/// Throws when a written package lost some of the document's meaning, since an edit must not pass that on.
void refuse_lost_meaning(const std::vector<HwpxWarning>& warnings);

/// A step that another component does for an operation, which fails with the component:
///     const HwpxDecoded decoded = decoding([&] { return decode_hwpx(data); });
template <class Fault>
struct Step {
    ErrorCode code;
    std::string_view message = "{}";  ///< around that of the component

    template <class Work>
    auto operator()(Work work) const {
        try {
            return work();
        } catch (const Fault& fault) {
            throw OpsError(code, fill_message(message, std::vector{fault.message}));
        }
    }
};

inline constexpr Step<HwpxError> decoding{ErrorCode::DECODE_FAILED};
inline constexpr Step<HwpxError> encoding{ErrorCode::ENCODE_FAILED};
inline constexpr Step<HwpxError> storing_styles{ErrorCode::STYLE_STORE_FAILED, "style store error: {}"};
inline constexpr Step<HwpxError> rebinding_styles{ErrorCode::STYLE_REBIND_FAILED, "style rebind error: {}"};
inline constexpr Step<CoreError> validating{ErrorCode::VALIDATION_FAILED};
inline constexpr Step<JsonError> reading_json{ErrorCode::JSON_PARSE_FAILED, "JSON error: {}"};

/// The step of an edit, whose refusals bring their own codes. `codec` tells of a package that it cannot read or write.
template <class Work>
auto editing(Step<HwpxError> codec, Work work) {
    try {
        return codec(work);
    } catch (const EditError& refusal) {
        throw OpsError(refusal.code, refusal.message);
    }
}

}  // namespace quirebox::ops
