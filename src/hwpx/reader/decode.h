// A HWPX package as a document with its styles and pictures.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "core/document.h"
#include "core/style_store.h"
#include "hwpx/reader/context.h"
#include "xml/tree.h"

namespace quirebox {

/// A section part as it was read, and where its paragraphs and runs stand in it.
struct SourcePart {
    std::string name;
    XmlDocument xml;
    SourceNodes nodes;
};

struct HwpxDecoded {
    Document document;
    HwpxStyleStore style_store;
    std::map<std::string, std::string> images;  ///< by their names below BinData
    HwpxDecodeWarnings warnings;
    std::vector<SourcePart> sources;  ///< of the sections
};

/// What a caller has use for besides the document.
struct DecodeWish {
    bool images = false;
    bool sources = false;
};

/// Throws HwpxError.
HwpxDecoded decode_hwpx(std::string_view package, DecodeWish wish = {});

}  // namespace quirebox
