// Folds a template and those that it extends into one.
#pragma once

#include <string_view>

#include "blueprint/template.h"

namespace quirebox {

class TemplateResolver {
public:
    virtual ~TemplateResolver() = default;

    /// Null when there is none of that name. It lives as long as the resolver.
    virtual const Template* get(std::string_view name) const = 0;
};

/// The result extends nothing. What the template leaves unset comes from the nearest ancestor that sets it.
/// Throws BlueprintError.
Template resolve_template_inheritance(const Template& child, const TemplateResolver& resolver);

}  // namespace quirebox
