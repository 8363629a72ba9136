// What every operation takes and gives. An operation throws nothing but ops::OpsError (error.h), save for faults of our
// own.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "json/value.h"

namespace quirebox::ops {

/// The bytes of a file, which a caller may not mistake for text.
struct Bytes : std::string_view {
    using std::string_view::string_view;
    explicit Bytes(std::string_view bytes) : std::string_view(bytes) {}
};

/// Texts, of which a caller may give a single one without a list around it.
struct Texts : std::vector<std::string> {};

/// A new file and the report about it. An operation that makes no file gives the report alone.
struct Output {
    std::string file;
    Json report;
};

/// A text and the report about it, whose "images" these are.
struct TextOutput {
    std::string text;
    Json report;
    std::map<std::string, std::string> images;
};

}  // namespace quirebox::ops
