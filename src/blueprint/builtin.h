// The two style templates that the system carries.
#pragma once

#include <string_view>
#include <vector>

#include "blueprint/inheritance.h"

namespace quirebox {

extern const std::string_view default_template_yaml;
extern const std::string_view gov_proposal_template_yaml;

/// Loads both texts when it is made, so it is worth making only for a template that has a parent.
class BuiltinTemplateResolver : public TemplateResolver {
public:
    BuiltinTemplateResolver();
    const Template* get(std::string_view name) const override;

private:
    std::vector<Template> templates_;
};

}  // namespace quirebox
