// What the reader and the writer of packages worked around.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "core/paragraph_path.h"

namespace quirebox {

/// A paragraph's saved lines, left out.
struct LayoutCacheDropped {
    ParagraphPath path;
    std::string reason;
    bool operator==(const LayoutCacheDropped&) const = default;
};

/// An attribute with a word that nobody knows, read as another.
struct UnknownEnumValue {
    std::string_view attribute;  ///< such as "hp:pageNum@pos"
    std::string raw;
    std::string_view fallback;
    bool operator==(const UnknownEnumValue&) const = default;
};

/// What the document model or a package has no place for.
struct ContentLeftOut {
    ParagraphPath path;
    std::string content;  ///< an element such as "hp:ole", or words
    bool operator==(const ContentLeftOut&) const = default;
};

using HwpxDecodeWarning = std::variant<LayoutCacheDropped, UnknownEnumValue, ContentLeftOut>;

/// One habit of a program can be worth a warning in a million places. The first of each kind are enough to tell.
struct HwpxDecodeWarnings : std::vector<HwpxDecodeWarning> {
    static constexpr std::size_t most = 10'000;  ///< of a kind

    void add(HwpxDecodeWarning warning) {
        if (counts_[warning.index()]++ < most) push_back(std::move(warning));
    }

private:
    std::array<std::size_t, std::variant_size_v<HwpxDecodeWarning>> counts_{};
};

/// The number head of a note, left out.
struct NoteHeadSkipped {
    ParagraphPath path;
    std::string reason;
    bool operator==(const NoteHeadSkipped&) const = default;
};

/// Notes that count on although their section wanted to start anew.
struct NoteRestartIgnored {
    ParagraphPath path;
    std::string reason;
    bool operator==(const NoteRestartIgnored&) const = default;
};

/// Characters that XML cannot hold, left out.
struct XmlForbiddenCharsRemoved {
    std::string part;
    std::string location;  ///< "element" or "element@attribute"
    std::size_t count = 0;
    bool operator==(const XmlForbiddenCharsRemoved&) const = default;
};

/// A picture that the document shows and nobody gave.
struct PictureMissing {
    std::string picture;
    bool operator==(const PictureMissing&) const = default;
};

using HwpxWarning = std::variant<LayoutCacheDropped, NoteHeadSkipped, NoteRestartIgnored, ContentLeftOut,
                                 XmlForbiddenCharsRemoved, PictureMissing>;

}  // namespace quirebox
