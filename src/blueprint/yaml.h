// One YAML document as a tree, and texts written so that they read back the same.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/message.h"

namespace quirebox {

/// Lines and columns count from 1.
struct YamlPlace {
    std::size_t line = 1, column = 1;
};

struct YamlError : Failure {
    using Failure::Failure;
    YamlError(const std::string& problem, YamlPlace place);
};

struct YamlNode {
    enum Kind : std::uint8_t { Scalar, Sequence, Mapping };

    Kind kind = Scalar;
    bool plain = false;  ///< a scalar without quotes; only such a one can be null, a number or a boolean
    YamlPlace place;
    std::string text;
    std::string tag;              ///< a local one, without its "!"
    std::vector<YamlNode> items;  ///< of a mapping: key, value, key, value ..., as written, repeated keys too

    bool is_empty() const { return plain && text.empty(); }
    bool is_null() const;
    std::optional<bool> boolean() const;
};

/// None when the text holds no document. An alias is a copy of what it names. Levels, nodes and copies are limited.
/// Throws YamlError, also for a second document.
std::optional<YamlNode> read_yaml(std::string_view text);

/// The text as a scalar on one line, in quotes unless every reader takes it for this text without them.
std::string write_yaml_scalar(std::string_view text);

}  // namespace quirebox
