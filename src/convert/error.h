// Why a pipeline from one file format to another gave up.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "core/error_code.h"
#include "foundation/message.h"

namespace quirebox {

/// What could not be rendered, and where.
struct RenderFailureDetails {
    std::string_view code;  ///< such as "FONT_UNRESOLVED"
    std::optional<std::string> kind, location;
};

struct PipelineError : Failure {
    PipelineError(ErrorCode code, std::string message, std::optional<RenderFailureDetails> details = {})
        : Failure(std::move(message)), code(code), details(std::move(details)) {}

    ErrorCode code;
    std::optional<RenderFailureDetails> details;
};

/// Runs one stage of a pipeline, which fails with the component that does it. `message` stands around that one's.
template <class Fault>
auto run_stage(ErrorCode code, std::string_view message, auto work) {
    try {
        return work();
    } catch (const Fault& fault) {
        throw PipelineError(code, fill_message(message, {&fault.message, 1}));
    }
}

}  // namespace quirebox
