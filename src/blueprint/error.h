// Why a style template cannot be loaded or resolved.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/message.h"

namespace quirebox {

class BlueprintError : public Failure {
public:
    enum Kind : std::uint8_t {  // with the values that each carries, in the order of its message
        YamlParse,              ///< the reader's message
        InvalidDimension,       ///< the text, like the next two
        InvalidPercentage,
        InvalidColor,
        CircularInheritance,  ///< the chain of names
        TemplateNotFound,     ///< the name
        InheritanceTooDeep,   ///< the depth, the largest one
        NoStyles,
        MissingField,             ///< the style, the field
        UnknownMappingStyle,      ///< the key, the style
        InvalidStyleName,         ///< the name, the reason
        InvalidTabReference,      ///< the style, the id, the reason
        DuplicateTabId,           ///< the id
        InvalidTabDefinition,     ///< the id, the reason
        DuplicateNumberingId,     ///< the id
        DuplicateBulletId,        ///< the id
        InvalidListLevel,         ///< the style, the level, the largest one
        UnknownDefinition,        ///< the style, the kind of definition, the id
        MixedHeadingType,         ///< the style
        LegacyHeadingType,        ///< the style, the heading type
        NonCheckableBullet,       ///< the style, the id
        CheckableBulletAsPlain,   ///< the style, the id
        InvalidBulletDefinition,  ///< the id, the reason
        Foundation,               ///< the message of the value type's error
    };

    BlueprintError(Kind kind, const std::vector<std::string>& values);

    Kind kind;
};

}  // namespace quirebox
