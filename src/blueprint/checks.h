// Whether the parts of a resolved template agree with each other. All throw BlueprintError for the first fault.
#pragma once

#include "blueprint/template.h"
#include "core/style_registry.h"

namespace quirebox {

/// The names of the styles, then the numberings, bullets and tabs.
void check_definitions(const Template& resolved);

/// The list that a style's paragraphs belong to.
std::optional<ResolvedListRef> checked_list(const std::string& style, const PartialParaShape& shape,
                                            const Template& resolved);

void check_tab_reference(const std::string& style, std::uint32_t id, const Template& resolved);

void check_markdown_mapping(const MarkdownMapping& mapping, const StyleRegistry& registry);

}  // namespace quirebox
