// The inventory of a stamped package: all of its click-here fields, and what the new ones were made from.
#pragma once

#include "hwpx/edit/stamp/stamper.h"
#include "json/value.h"

namespace quirebox {

/// {"schema_version", "source_sha256", "output_sha256", "fields"}, in the version of the map.
Json build_stamp_manifest(std::string_view source, const StampRequest& map, const StampedPackage& stamped,
                          const std::vector<FieldRecord>& fields);

}  // namespace quirebox
