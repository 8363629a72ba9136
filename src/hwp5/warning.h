// What the reader of HWP 5.0 files skipped, dropped or replaced.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "hwpx/warning.h"

namespace quirebox {

struct Hwp5Warning {
    enum Kind : std::uint8_t {  // with the values that each carries, in the order of its message
        UnsupportedTag,         ///< the tag of a record that is unknown or damaged
        SkippedStream,          ///< its path
        DroppedControl,         ///< the kind of object, why
        ProjectionFallback,     ///< what the model has another value for, why
        ParserFallback,         ///< the step that failed, why
        LayoutCacheDropped,     ///< why
    };

    Kind kind;
    std::vector<std::string> values;
    bool operator==(const Hwp5Warning&) const = default;
};

/// The first of each kind, as many as the reader of packages tells of.
struct Hwp5Warnings : std::vector<Hwp5Warning> {
    void add(Hwp5Warning::Kind kind, std::vector<std::string> values) {
        if (counts_[kind]++ < HwpxDecodeWarnings::most) push_back({kind, std::move(values)});
    }

private:
    std::array<std::size_t, Hwp5Warning::LayoutCacheDropped + 1> counts_{};
};

}  // namespace quirebox
