// A document with its styles and pictures as a HWPX package.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "core/document.h"
#include "core/style_store.h"
#include "hwpx/warning.h"

namespace quirebox {

struct HwpxEncoded {
    std::string bytes;
    std::vector<HwpxWarning> warnings;
};

struct EncodeWish {
    bool saved_lines = false;
    bool deflated = true;  ///< a waste of time for a package that is only written to be compared
    /// Has the last word on the text of each section part.
    std::function<std::string(std::size_t section, std::string xml)> finish_section = {};
};

/// `images` by their names below BinData. The same document gives the same bytes. Throws HwpxError.
HwpxEncoded encode_hwpx_package(const Document& document, const HwpxStyleStore& styles,
                                const std::map<std::string, std::string>& images, EncodeWish wish = {});

}  // namespace quirebox
