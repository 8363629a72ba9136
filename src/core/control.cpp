#include "core/control.h"

namespace quirebox {

std::string wire_text(const RefTarget& target) {
    if (const auto* object = std::get_if<RefTarget::Object>(&target)) return "#" + std::to_string(object->value);
    return target.index() == RefTarget::Name ? std::get<RefTarget::Name>(target) : std::get<RefTarget::Raw>(target);
}

}  // namespace quirebox
