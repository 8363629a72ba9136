// A HWP 5.0 file as a document of the model.
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "core/document.h"
#include "hwp5/records/doc_info.h"
#include "hwp5/warning.h"

namespace quirebox {

struct Hwp5Decoded {
    Document document;
    hwp5::Hwp5DocInfo style_source;
    std::map<std::string, std::string> images;         ///< those that text or borders show, by their names
    std::map<std::uint16_t, std::string> fill_images;  ///< the names of those of borders, by the number that these hold
    Hwp5Warnings warnings;
};

/// Throws Hwp5Error. Content that the model cannot hold is no error, but a warning.
Hwp5Decoded decode_hwp5_document(std::string_view bytes);

}  // namespace quirebox
