// Archives as bytes: new ones, and opened ones with some of their entries replaced.
//
// Times and attributes are fixed, and nothing is added to the headers: the same entries give the same bytes.
#pragma once

#include <map>
#include <span>
#include <string>
#include <string_view>

#include "zip/archive.h"

namespace quirebox {

struct NewEntry {
    std::string name;
    std::string_view data;
    bool deflated = true;
};

/// In the order given. Throws ZipError when two have the same name, or when they could not be read under the limits.
std::string write_archive(std::span<const NewEntry> entries, const ZipLimits& limits = {});

/// The archive with new contents for the entries named, each at its place and deflated only if it was. All others are
/// copied as they are stored. Throws ZipError when a name is not in the archive, or a content is beyond its limits.
std::string replace_entries(const Archive& archive, const std::map<std::string, std::string>& contents);

}  // namespace quirebox
