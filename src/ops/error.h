// The error that ends an operation, as the caller sees it.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/cell_address.h"
#include "core/error.h"
#include "core/error_code.h"
#include "foundation/message.h"
#include "hwpx/edit/error.h"
#include "hwpx/error.h"
#include "hwpx/warning.h"
#include "json/value.h"
#include "markdown/error.h"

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

/// Throws unless a document of `count` sections has this one.
void require_section(std::uint64_t index, std::size_t count);

/// Throws when reading a package or writing it anew lost some of the document's meaning, since an edit must not pass
/// that on.
void refuse_lost_meaning(const HwpxDecodeWarnings& read, const std::vector<HwpxWarning>& written);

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
inline constexpr Step<HwpxError> opening_for_patch{ErrorCode::DECODE_FAILED, "HWPX decode failed: {}"};
inline constexpr Step<HwpxError> encoding{ErrorCode::ENCODE_FAILED};
inline constexpr Step<HwpxError> storing_styles{ErrorCode::STYLE_STORE_FAILED, "style store error: {}"};
inline constexpr Step<HwpxError> rebinding_styles{ErrorCode::STYLE_REBIND_FAILED, "style rebind error: {}"};
inline constexpr Step<CoreError> validating{ErrorCode::VALIDATION_FAILED};
inline constexpr Step<JsonError> reading_json{ErrorCode::JSON_PARSE_FAILED, "JSON error: {}"};
inline constexpr Step<ExchangeShapeError> checking_addresses{ErrorCode::GRID_ADDR_INVALID};

/// A step of the Markdown reader or writer. Some of their faults have codes of their own.
template <class Work>
auto with_markdown(ErrorCode otherwise, Work work) try {
    return work();
} catch (const MdError& error) {
    switch (error.kind) {
        case MdError::FileTooLarge: throw OpsError(ErrorCode::INPUT_TOO_LARGE, error.message);
        case MdError::AssetPlanMismatch: throw OpsError(ErrorCode::ASSET_PLAN_MISMATCH, error.message);
        case MdError::AssetIdentityConflict: throw OpsError(ErrorCode::ASSET_IDENTITY_CONFLICT, error.message);
        default: throw OpsError(otherwise, error.message);
    }
}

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
