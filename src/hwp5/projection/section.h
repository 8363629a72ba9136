// Sections: their body, and what the controls in it set for the pages.
#pragma once

#include <vector>

#include "hwp5/projection/context.h"

namespace quirebox::hwp5 {

/// There must be at least one. Throws Hwp5Error when a stream is no series of records.
std::vector<Section> project_sections(ProjectionContext& context);

// Each changes the current section from the paragraph on that is being read.
void project_section_def(const Hwp5Control& control, ProjectionContext& context);
void project_columns(const Hwp5Control& control, ProjectionContext& context);
void project_header_footer(const Hwp5Control& control, ProjectionContext& context);
void project_page_number(const Hwp5Control& control, ProjectionContext& context);

}  // namespace quirebox::hwp5
