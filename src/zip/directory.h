// Where things stand in the bytes of an archive.
//
// Only the directory is believed: programs that write to a pipe leave sizes and checksums out of the local headers.
#pragma once

#include <string_view>
#include <vector>

#include "zip/format.h"
#include "zip/limits.h"

namespace quirebox {

/// The entries in the directory's order. Throws ZipError.
std::vector<ZipEntry> read_directory(std::string_view archive, const ZipLimits& limits);

/// The data of an entry as it stands in the archive, stored or deflated. Throws ZipError when it is neither.
std::string_view packed_data(std::string_view archive, const ZipEntry& entry);

}  // namespace quirebox
