// Contents/content.hpf: what the document is about, and which entries its other parts call by an id.
#pragma once

#include <functional>
#include <map>
#include <string>

#include "core/document.h"
#include "xml/tree.h"

namespace quirebox {

/// Empty when the block breaks its own rules or is larger than any program writes.
Metadata read_content_metadata(const XmlDocument& content);

/// Entry names by the ids of the manifest.
std::map<std::string, std::string, std::less<>> read_manifest(const XmlDocument& content);

}  // namespace quirebox
