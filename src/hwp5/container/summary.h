// Title, author and times of a document: the property set in its stream HwpSummaryInformation.
#pragma once

#include <string_view>

#include "core/document.h"

namespace quirebox::hwp5 {

/// Throws Hwp5Error.
Metadata parse_summary_information(std::string_view bytes);

}  // namespace quirebox::hwp5
