// The failures and warnings of the pipelines in src/convert, in the words that the caller sees.
#pragma once

#include <vector>

#include "convert/error.h"
#include "convert/warning.h"
#include "ops/error.h"
#include "ops/warning.h"

namespace quirebox::ops {

/// Pipelines have hints of their own, also for codes that other operations use.
OpsError pipeline_failure(const PipelineError& error);

auto run_pipeline(auto pipeline) {
    try {
        return pipeline();
    } catch (const PipelineError& error) {
        throw pipeline_failure(error);
    }
}

/// None of them has a hint.
std::vector<WarningRecord> render_convert_warnings(const std::vector<PipelineWarning>& warnings);

}  // namespace quirebox::ops
